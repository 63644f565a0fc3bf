import { Component, inject, input, signal } from '@angular/core';
import { readonly, required } from '@angular/forms/signals';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { mustNotContainCommas } from '@app/components/vehicle-registration/vehicle-registration';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { serverResource, isKnownToBeEmpty } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { titleCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { usesPhoneLogin, buildCompanyRecords } from '../../shared/companies/company-records';
import { getCustomerFormError, requireTenDigits } from '../../shared/companies/customer-rules';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { EsimDevice } from '../../shared/cards/esim-device';
import { emptyVehicle, createVehicleSaver } from './new-vehicle';

const emptyCompany = { companyName: '', email: '', contactNo: '', address: '', city: '', country: '' };
const modes = ['Vehicle', 'New company'] as const;

/** Adds a vehicle with the given device to a company. The user can create the company in the same popup. */
@Component({
  selector: 'app-company-creation',
  imports: [ModeSwitchComponent, recordParts],
  template: `
    @let companyFields = companyForm.entries;
    @let vehicleFields = vehicleForm.entries;
    <app-record-form
      popup
      heading="New vehicle for a company"
      [subject]="device().imei"
      [submitLabel]="mode() === 'New company' ? 'Add' : 'Submit'"
      [record]="mode() === 'New company' ? companyForm : vehicleForm"
    >
      @if (!isCompanyCreated()) {
        <app-mode-switch label="What to create" [modes]="modes" [(mode)]="mode" />
      }
      @if (mode() === 'New company') {
        <app-input label="Company name" autocapitalize="none" [formField]="companyFields.companyName" />
        <app-input label="E-mail" type="email" [formField]="companyFields.email" />
        <app-input label="Contact number" type="tel" [formField]="companyFields.contactNo" />
        <app-input label="Address" [formField]="companyFields.address" />
        <app-input label="City" [formField]="companyFields.city" />
        <app-choice-field label="Country" [choices]="countries" [formField]="companyFields.country" />
      } @else {
        <app-choice-field
          label="Company"
          [choices]="companies"
          [formField]="vehicleFields.companyId"
          (valueChange)="deselectUnknownCompany($event)"
        />
        <app-input label="Plate number" autocapitalize="characters" [formField]="vehicleFields.plateNo" />
        <app-choice-field label="Asset category" [choices]="categories" [formField]="vehicleFields.assetCategory" />
        <app-input label="Engine number" [formField]="vehicleFields.engineno" />
        <app-input label="Chassis number" [formField]="vehicleFields.chassisno" />
      }
    </app-record-form>
  `,
})
export class CompanyCreationComponent {
  private readonly companyCreation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly preferences = inject(Preferences);
  private readonly saveVehicle = createVehicleSaver();
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  readonly value = input.required<EsimDevice>();
  protected readonly device = this.value;

  protected readonly modes = modes;
  protected readonly mode = signal<(typeof modes)[number]>('Vehicle');
  protected readonly isCompanyCreated = signal(false);
  /** Whether the company field is read-only. We lock it after selecting the company from the "New company" form. */
  private readonly isCompanyLocked = signal(false);
  protected readonly categories = titleCaseAssetCategories;
  protected readonly companies = serverResource(() => this.lists.loadCompanyIds(), []);
  protected readonly countries = serverResource(
    () => this.preferences.loadChoices('countries', this.dealer.companyId),
    [],
  );
  protected readonly countryCodes = serverResource<Record<string, string>>(
    () => this.preferences.loadRecord('countrycode', this.dealer.companyId),
    {},
  );

  protected readonly companyForm = recordForm({
    waitFor: this.countryCodes,
    defaults: () => emptyCompany,
    optionalFields: ['country'],
    rules: ({ companyName, contactNo, country }) => {
      mustNotContainCommas(companyName, () => !usesPhoneLogin());
      requireTenDigits(contactNo);
      required(country, { when: () => !isKnownToBeEmpty(this.countries) });
    },
    validate: ({ contactNo }, isValid) => (isValid ? undefined : getCustomerFormError(contactNo)),
    showMessageAs: 'toast',
    save: company => this.createCompany(company),
  });

  protected readonly vehicleForm = recordForm({
    defaults: () => ({ companyId: '', ...emptyVehicle }),
    optionalFields: ['engineno', 'chassisno'],
    rules: ({ companyId }) => readonly(companyId, this.isCompanyLocked),
    validate: async ({ companyId }) => {
      if (!companyId) return 'Please Select the Company';
      const completionStatus = await this.companyCreation.findCompletionStatus(companyId);
      if (completionStatus === 'noResponse') return noResponseText;
      if (completionStatus === 'finished') return undefined;
      return `${companyId} has no users yet. Please press “Add” under “New company” again.`;
    },
    save: ({ companyId, ...vehicle }) => this.saveVehicle(vehicle, { companyId, imeiNo: this.device().imei }),
    dedupeKey: () => this.device().imei,
  });

  /**
   * The list can include companies that the dealer no longer has. If the user selects one of them, we deselect it and
   * show an error.
   */
  protected async deselectUnknownCompany(companyId = '') {
    if (!companyId) return;
    const request = get('/global/getDealerAddressInfo', {
      companyid: companyId,
      suffix: this.dealer.companySuffix,
    });
    const address = await this.progress.track(this.server.loadRecord(request));
    // The server sends an empty record if the dealer has no such company.
    const isUnknownCompany = !!address && !Object.keys(address).length;
    const isStillSelected = this.vehicleForm.entries.companyId().value() === companyId;
    if (!isUnknownCompany || !isStillSelected) return;
    this.selectCompany('');
    await this.dialogs.showAlert('Company Does Not Exits', 'error');
  }

  /** Creates the company and its users, then switches to the vehicle form. */
  private async createCompany(company: typeof emptyCompany) {
    const { companyName, contactNo, country } = company;
    // The form doesn't ask for login details, so derive them from the company's name and contact number.
    const initialLogin = { loginId: companyName, firstName: companyName, password: contactNo };
    const records = buildCompanyRecords(
      { ...company, ...initialLogin },
      this.countryCodes.value()[country],
      this.dealer,
    );
    let selectedId: string | undefined;
    const isCreated = await this.companyCreation.createWithUniqueContactNumber({
      ...records,
      // The server expects the name that the user entered, even if the company's ID is its phone number.
      query: { ...records.query, companyid: companyName },
      // This runs before the company's users are created, so the company stays selected if that step fails.
      onCompanyIdKnown: companyId => {
        selectedId = companyId;
        this.selectAndLockCompany(companyId);
      },
    });
    if (!isCreated) {
      this.deselectForeignCompany(selectedId);
      return;
    }
    // If the server's response left out the ID, the company hasn't been selected yet.
    if (!selectedId) this.selectAndLockCompany(records.company.companyID);
    this.isCompanyCreated.set(true);
    this.companies.reload();
    this.mode.set('Vehicle');
    await this.dialogs.showAlert('Successfully Presisted', 'success');
  }

  /**
   * If an ID is taken, the company that has it gets selected. Deselects it again unless it's the dealer's own, because
   * the vehicle would end up with another dealer's customer.
   */
  private deselectForeignCompany(companyId = '') {
    const isOwnCompany = this.companyCreation.isUnfinished(companyId) || this.companies.value().includes(companyId);
    if (!companyId || isOwnCompany) return;
    this.isCompanyLocked.set(false);
    this.selectCompany('');
  }

  /** Selects the company from the "New company" form, and locks the field so that the user can't pick another one. */
  private selectAndLockCompany(companyId: string) {
    this.isCompanyLocked.set(true);
    this.selectCompany(companyId);
  }

  private selectCompany(companyId: string) {
    this.vehicleForm.entries.companyId().value.set(companyId);
  }
}
