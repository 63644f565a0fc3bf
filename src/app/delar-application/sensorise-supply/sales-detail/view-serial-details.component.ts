import { Component, inject, input } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { PackedDevice } from '../packed-device';

export type SoldDevice = Pick<PackedDevice, 'iccidno' | 'imei'>;

/** The devices in a box that was sold. */
@Component({
  selector: 'app-view-serial-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Details" [rows]="devices" [columns]="columns" />`,
})
export class ViewSerialDetailsComponent {
  private readonly server = inject(Server);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  /** The box's number. */
  readonly value = input.required<string>();

  protected readonly devices = latest(
    () =>
      this.server.list<SoldDevice>(
        get('/sensorise/getSensoriseSerialNoImeiNo', { companyid: this.companyid, serialno: this.value() }),
      ),
    [],
  );

  protected readonly columns: Column<SoldDevice>[] = [
    { field: 'iccidno', title: 'Iccid Number' },
    { field: 'imei', title: 'Imei Number', names: true },
  ];
}
