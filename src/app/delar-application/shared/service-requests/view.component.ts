import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { Request } from '@app/services/server/request';
import { EsimDevice } from '../cards/esim-device';

/** The devices of a service request. */
@Component({
  selector: 'app-view',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Detail" [of]="devices" />`,
})
export class ViewComponent {
  /** What asks for them. */
  readonly value = input.required<Request>();

  protected readonly devices: Table<EsimDevice> = {
    rows: listed<EsimDevice>(() => this.value()),
    empty: { text: '--', also: [0] },
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'imei', title: 'IMEI', names: true },
      { field: 'iccidno1', title: 'ICCID No 1' },
      { field: 'sim1', title: 'SIM 1' },
      { field: 'provider1', title: 'Provider 1' },
      { field: 'imsi1', title: 'IMSI 1' },
      { field: 'iccidno2', title: 'ICCID No 2' },
      { field: 'sim2', title: 'SIM 2' },
      { field: 'provider2', title: 'Provider 2' },
      { field: 'imsi2', title: 'IMSI 2' },
    ],
  };
}
