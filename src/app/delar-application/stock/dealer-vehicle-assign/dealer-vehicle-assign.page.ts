import { Component, inject, signal } from '@angular/core';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';
import { SearchDealerAssignPipe } from '@app/services/filters/search.pipes';
import { listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';

export interface Vehicle {
  vin: string;
  imei: string;
  plateNo: string;
  companyId: string;
}

export interface SubDealer {
  id: string;
  name: string;
}

const successMessages = {
  'Dealer Vehicle Assigned Successfully': 'Updated Successfully',
  'Dealer Vehicle UnAssigned Successfully': 'Updated Successfully',
};

/** Lets dealers assign vehicles to themselves and unassign them again. */
@Component({
  selector: 'app-dealer-vehicle-assign',
  imports: [ChoiceFieldComponent, ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="Assign vehicles to me" [table]="table">
      <ng-container ngProjectAs="[search]">
        <app-mode-switch label="Vehicles" [modes]="['Unassigned', 'Assigned']" [(mode)]="mode" />
        <app-choice-field
          class="tool"
          label="Sub-dealer"
          placeholder="Sub-dealer"
          [choices]="dealers"
          [textOf]="getName"
          [(value)]="subDealer"
        />
        <input
          #search
          type="search"
          placeholder="Search by IMEI"
          aria-label="Search by IMEI"
          (input)="searchedImei.set(search.value)"
        />
      </ng-container>
    </app-list-page>
  `,
})
export class DealerVehicleAssignPage {
  private readonly serverActions = inject(ServerActions);
  private readonly imeiFilter = new SearchDealerAssignPipe();
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly mode = signal<'Unassigned' | 'Assigned'>('Unassigned');
  protected readonly subDealer = signal<SubDealer | undefined>(undefined);
  protected readonly searchedImei = signal('');

  protected readonly dealers = listResource<SubDealer>(() =>
    get('/login/getSubDealer', { companyid: this.dealer.companyId }),
  );
  protected readonly getName = ({ name }: SubDealer) => name;

  protected readonly vehicles = listResource<Vehicle>(() => this.buildVehiclesRequest());

  protected readonly table: Table<Vehicle> = {
    rows: this.vehicles,
    key: 'vin',
    searchResults: () => this.imeiFilter.transform(this.vehicles.value(), this.searchedImei()),
    ticks: 'many',
    columns: [
      { field: 'imei', title: 'IMEI No' },
      { field: 'plateNo', title: 'Plate No' },
      { field: 'vin', title: 'VIN' },
      { field: 'companyId', title: 'Company Id' },
    ],
    actions: [
      { label: 'Clear', when: () => !!this.subDealer(), run: () => this.subDealer.set(undefined) },
      {
        label: 'Assign to me',
        icon: 'enter-outline',
        primary: true,
        refreshRowsFirst: true,
        when: () => this.mode() === 'Unassigned',
        confirmation: {
          header: 'Assign Dealer',
          message: 'Are you sure? You want to assign this stock to your company ',
          okLabel: 'Confirm',
        },
        onTicked: vehicles => this.submitVehicles('/login/saveDealerVehicles', vehicles),
      },
      {
        label: 'Unassign',
        icon: 'exit-outline',
        isDestructive: true,
        when: () => this.mode() === 'Assigned',
        confirmation: {
          header: 'Unassign Dealer',
          message: 'Are you sure? You want to unassign this stock to your company ',
          okLabel: 'Confirm',
        },
        onTicked: vehicles => this.submitVehicles('/login/DeleteDealerVehicles', vehicles),
      },
    ],
  };

  private buildVehiclesRequest() {
    const { userId, companyId } = this.dealer;
    const subDealerId = this.subDealer()?.id;
    if (this.mode() === 'Assigned') {
      return subDealerId
        ? get('/login/getAssignedCompanyVehicles', { userid: userId, dealer: subDealerId })
        : get('/login/getAssignedVehicles', { userid: userId });
    }
    return subDealerId
      ? get('/login/getUnassignedCompanyVehicles', { companyid: companyId, userid: userId, dealer: subDealerId })
      : get('/login/getUnassignedVehicles', { companyid: companyId, userid: userId });
  }

  private async submitVehicles(path: string, vehicles: readonly Vehicle[]) {
    const { userId } = this.dealer;
    const assignments = vehicles.map(({ vin }) => ({ vin, companyId: manufacturer.vehicleOwner, userId }));
    const isSaved = await this.serverActions.submit(post(path, assignments), {
      successResponse: successMessages,
      ...removalOptions,
      showMessageAs: 'toast',
      showRefusalAs: 'alert',
    });
    if (isSaved) this.vehicles.reload();
  }
}
