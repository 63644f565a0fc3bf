import { Component, computed, inject, signal } from '@angular/core';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { normalizeCode } from '@app/services/filters/text-filter';
import { serverResource } from '@app/services/server-resource';
import { get, remove, toPathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { CompanyVehicle, Customer, DealerLists, getCompanyLabel } from '../../shared/dealers/dealer-lists';
import { AddCompanyVehiclePage } from './add-company-vehicle.page';
import { buildVehicleDeletion, parseLinkedRecords, unknownVehicle } from './vehicle-records';

/**
 * Lists a company's vehicles. Starts with the company that the dealer last chose, either here or when assigning a
 * device in "Stocks".
 */
@Component({
  selector: 'app-company-vehicle',
  imports: [ChoiceFieldComponent, ListPage],
  template: `
    <app-list-page [heading]="company()?.companyName ?? 'Company vehicles'" [table]="table" back="/dashboard">
      <app-choice-field
        search
        class="tool"
        label="Company"
        placeholder="Company"
        [choices]="companies"
        [textOf]="getCompanyLabel"
        [value]="company()"
        (valueChange)="selectCompany($event)"
      />
      <input
        #search
        search
        [hidden]="!company()"
        type="search"
        autocapitalize="characters"
        autocorrect="off"
        placeholder="Search by plate"
        aria-label="Search by plate"
        [value]="searchedPlate()"
        (input)="searchedPlate.set(search.value)"
      />
    </app-list-page>
  `,
  styles: `
    /* Leaves room for the company's ID, which we show because several companies may have the same name. */
    app-choice-field.tool {
      flex-basis: 320px;
    }

    /* Leaves room for the buttons on the same line. */
    @media (max-width: 767px) {
      input {
        flex: 1 1 100px;
      }
    }
  `,
})
export class CompanyVehiclePage {
  private readonly serverActions = inject(ServerActions);
  private readonly dealerSession = inject(DealerSession);
  private readonly dialogs = inject(Dialogs);
  private readonly dealerLists = inject(DealerLists);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly company = computed(() => this.session.getData('selectedCompanyData'));
  protected readonly companies = serverResource(() => this.dealerLists.loadCustomers(), []);
  protected readonly getCompanyLabel = getCompanyLabel;
  protected readonly vehicles = serverResource(() => {
    const company = this.company();
    return company && this.dealerLists.loadVehicles(company.companyId);
  }, []);
  protected readonly searchedPlate = signal('');

  protected readonly table: Table<CompanyVehicle> = {
    rows: this.vehicles,
    key: 'vin',
    searchResults: () => this.findSearchResults(),
    prompt: 'Choose a company to see its vehicles.',
    emptyMessage: 'This company has no vehicles yet. Press “Add” to create one for its device.',
    columns: [
      { field: 'plateNo', title: 'Plate No' },
      { field: 'imei', title: 'IMEI No' },
      { field: 'sim', title: 'SIM No' },
      { field: 'vin', title: 'VIN' },
      { field: 'warrantyExpiryDate', title: 'Warranty until', kind: 'date' },
    ],
    actions: [
      { label: 'Add', icon: 'add-outline', primary: true, when: () => !!this.company(), run: () => this.addVehicle() },
      {
        label: 'Delete',
        icon: 'trash-outline',
        isDestructive: true,
        confirmation: ({ plateNo, vin }) => ({
          header: 'Are you sure?',
          message: `You want to Delete ${plateNo || vin}`,
          password: {
            placeholder: 'Enter the password',
            isCorrect: password => this.dealerSession.isPassword(password),
            wrongPasswordMessage: 'Password does not match',
          },
        }),
        onRow: vehicle => this.deleteVehicle(vehicle),
      },
    ],
  };

  /** Returns the vehicles whose plate number contains the search text, or `undefined` if the search field is empty. */
  private findSearchResults() {
    const searchedPlate = normalizeCode(this.searchedPlate());
    if (!searchedPlate) return undefined;
    return this.vehicles.value().filter(({ plateNo }) => plateNo && normalizeCode(plateNo).includes(searchedPlate));
  }

  protected selectCompany(company: Customer | undefined) {
    this.searchedPlate.set('');
    if (company) this.session.write('selectedCompanyData', company);
    else this.session.remove('selectedCompanyData');
  }

  private async addVehicle() {
    await this.popups.open(AddCompanyVehiclePage, { selectedCompany: this.company() });
    // Reload even if the user closed the popup before the server responded, because the vehicle may have been added.
    this.vehicles.reload();
  }

  private async deleteVehicle(vehicle: CompanyVehicle) {
    const vehicleFilter = toPathSegments(JSON.stringify({ vin: vehicle.vin }));
    const linkedRecords = await this.serverActions.withLoader(
      this.server.loadParsed(get(`/api/vts/superadmin/company/assets/deleted${vehicleFilter}`), parseLinkedRecords),
    );
    if (!linkedRecords) return this.dialogs.presentToast('Something went wrong', 'error');
    if (linkedRecords === unknownVehicle) return this.dialogs.presentToast('Vehicle data not available', 'error');

    const body = buildVehicleDeletion(this.company()!, vehicle, linkedRecords);
    const isDeleted = await this.serverActions.submit(remove('/api/vts/company/assets', {}, { body }), {
      successResponse: { persisted: 'Your vehicle deleted successfully' },
      refusalMessages: 'Something wrong! Try again later...',
      ...removalOptions,
      showMessageAs: 'toast',
    });
    if (isDeleted) this.vehicles.reload();
  }
}
