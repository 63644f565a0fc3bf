import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { Request } from '@app/services/server/request';
import { EsimDevice } from '../cards/esim-device';
import { profileColumns } from '../cards/profile-columns';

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
    columns: [{ field: 'vltdsno', title: 'VLTD No' }, { field: 'imei', title: 'IMEI', names: true }, ...profileColumns],
  };
}
