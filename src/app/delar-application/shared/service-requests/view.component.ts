import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { Request } from '@app/services/server/request';
import { EsimDevice } from '../cards/esim-device';
import { profileColumns } from '../cards/profile-columns';

/** Lists the devices in a service request. */
@Component({
  selector: 'app-view',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Detail" [table]="devices" />`,
})
export class ViewComponent {
  readonly value = input.required<Request>();
  private readonly devicesRequest = this.value;

  protected readonly devices: Table<EsimDevice> = {
    rows: listResource<EsimDevice>(() => this.devicesRequest()),
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'imei', title: 'IMEI', rowHeader: true },
      ...profileColumns,
    ],
  };
}
