import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createBoughtBoxSearchFields } from '../../shared/supply/box-fields';
import { ActivatableDevice, createActivationSender } from '../../shared/service-requests/provider-activation';
import { manufacturerCompanyId } from '../../shared/service-requests/request-lines';

/** Lets dealers request activation for devices in the boxes they've bought. */
@Component({
  selector: 'app-dealer-detail',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="CA request" [table]="table">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class DealerDetailPage {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly sendActivationRequest = createActivationSender();

  protected readonly devices = searchResource<ActivatableDevice, 'invoiceno' | 'serialno'>({
    fields: createBoughtBoxSearchFields('sensorise'),
    request: ({ invoiceno, serialno }) =>
      get(serverPaths.boughtDevices, {
        companyid: manufacturerCompanyId,
        invoiceno,
        dealer: this.userId,
        serialno,
      }),
    searchOnChange: true,
  });

  protected readonly table: Table<ActivatableDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    prompt: 'Choose an invoice to see its devices, and tick those to be activated for commercial use (CA).',
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'iccidno', title: 'ICCID No' },
      { field: 'imei', title: 'IMEI No', rowHeader: true },
      { field: 'carequestdate', title: 'CA Request Date', kind: 'date' },
      { field: 'createdby', title: 'Created by' },
    ],
    actions: [
      {
        label: 'Request activation',
        primary: true,
        cancelIfRowsChanged: true,
        onTicked: devices => this.requestActivation(devices),
      },
    ],
  };

  private async requestActivation(devices: readonly ActivatableDevice[]) {
    if (await this.sendActivationRequest(devices)) this.devices.clear();
  }
}
