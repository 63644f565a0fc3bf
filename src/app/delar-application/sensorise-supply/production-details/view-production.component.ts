import { Component, inject, input } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { PackedDevice } from '../packed-device';

/** The devices in a box. */
@Component({
  selector: 'app-view-production',
  imports: [ListPage],
  template: `
    <app-list-page
      popup
      [heading]="'Box ' + value()"
      [rows]="devices"
      [columns]="columns"
      [empty]="{ text: '---', also: [0, ','] }"
    />
  `,
})
export class ViewProductionComponent {
  private readonly server = inject(Server);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  /** The box's number. */
  readonly value = input.required<string>();

  protected readonly devices = latest(
    () =>
      this.server.list<PackedDevice>(
        get('/sensorise/getSensoriseProductionDetail', { companyid: this.companyid, serialno: this.value() }),
      ),
    [],
  );

  protected readonly columns: Column<PackedDevice>[] = [
    { field: 'iccidno', title: 'Iccid Number' },
    { field: 'imei', title: 'Imei Number', names: true },
    { field: 'vltdsno', title: 'Vltd SNo' },
  ];
}
