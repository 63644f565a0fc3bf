import { Component, inject } from '@angular/core';
import { map } from 'rxjs';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { DealerSession } from '@app/services/session/dealer-session';
import { hasValue } from '@app/services/missing-values';
import { serverResource, mapResource } from '@app/services/server-resource';
import { get, post, remove } from '@app/services/server/request';
import { logUnexpectedResponse, Server } from '@app/services/server/server';

interface Vehicle {
  companyId: string;
  plateNo: string;
  imeiNo: string;
  status: string;
  vin: string;
}

export interface AssignableVehicles {
  /** The company that vehicles are assigned to and removed from. */
  company: string;
  vehicledetail: Vehicle[];
}

/** Lets dealers move their customers' vehicles to their own company, and back again. */
@Component({
  selector: 'app-dealer-assign',
  imports: [ListPage],
  template: `<app-list-page heading="Assign vehicles to company" [table]="vehicles" />`,
})
export class DealerAssignPage {
  private readonly serverActions = inject(ServerActions);
  private readonly server = inject(Server);
  private readonly dealerSuffix = inject(DealerSession).dealer.companySuffix;

  private readonly dealerVehicles = serverResource(() => this.loadDealerVehicles(), { company: '', vehicledetail: [] });

  protected readonly vehicles: Table<Vehicle> = {
    rows: mapResource(this.dealerVehicles, ({ vehicledetail }) => vehicledetail),
    key: 'vin',
    ticks: 'many',
    emptyCells: { text: '---' },
    columns: [
      { field: 'companyId', title: 'Company Id' },
      { field: 'plateNo', title: 'Plate No', rowHeader: true },
      { field: 'imeiNo', title: 'IMEI No' },
      { field: 'status', title: 'Status' },
    ],
    actions: [
      {
        label: 'Assign',
        icon: 'enter-outline',
        primary: true,
        refreshRowsFirst: true,
        confirmation: { header: ' Confirm', message: 'Are you sure you want to assign?' },
        onTicked: vehicles => this.assign(vehicles),
      },
      {
        label: 'Remove',
        icon: 'exit-outline',
        isDestructive: true,
        confirmation: { header: ' Confirm', message: 'Are you sure you want to remove?' },
        onTicked: vehicles => this.remove(vehicles),
      },
      { label: 'Refresh', icon: 'refresh-outline', run: () => this.dealerVehicles.reload() },
    ],
  };

  private loadDealerVehicles() {
    const request = get('/global/getAssignVehicle', { dealerid: this.dealerSuffix });
    // An empty list is fine without a company, but we need the company to assign or remove vehicles.
    const isComplete = ({ company, vehicledetail }: AssignableVehicles) => hasValue(company) || !vehicledetail.length;
    return this.server.loadRecordWithList<AssignableVehicles>(request, 'vehicledetail').pipe(
      map(dealerVehicles => {
        if (!dealerVehicles || isComplete(dealerVehicles)) return dealerVehicles;
        logUnexpectedResponse(request, dealerVehicles, 'a record with a value in "company"');
        return null;
      }),
    );
  }

  private async assign(vehicles: readonly Vehicle[]) {
    const request = post('/global/saveAssignVehicle', getVins(vehicles), this.buildCompanyQuery());
    const options = { successResponse: 'Vehicle Assigned Successfully', skipRetryConfirmation: true };
    if (await this.serverActions.submit(request, options)) this.dealerVehicles.reload();
  }

  private async remove(vehicles: readonly Vehicle[]) {
    const request = remove('/global/removeAssignedVehicle', this.buildCompanyQuery(), { body: getVins(vehicles) });
    const options = { successResponse: 'Vehicle Removed Successfully', ...removalOptions };
    if (await this.serverActions.submit(request, options)) this.dealerVehicles.reload();
  }

  private buildCompanyQuery() {
    return { companyid: this.dealerVehicles.value().company };
  }
}

const getVins = (vehicles: readonly Vehicle[]) => vehicles.map(({ vin }) => vin);
