import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PackedDevice } from '../packed-device';

export type SoldDevice = Pick<PackedDevice, 'iccidno' | 'imei'>;

/** Shows the devices in a box that was sold. */
@Component({
  selector: 'app-view-serial-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Details" [table]="devices" />`,
})
export class ViewSerialDetailsComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly value = input.required<string>();
  private readonly boxNumber = this.value;

  protected readonly devices: Table<SoldDevice> = {
    rows: listResource<SoldDevice>(() =>
      get('/sensorise/getSensoriseSerialNoImeiNo', { companyid: this.companyId, serialno: this.boxNumber() }),
    ),
    columns: [
      { field: 'iccidno', title: 'Iccid Number' },
      { field: 'imei', title: 'Imei Number', rowHeader: true },
    ],
  };
}
