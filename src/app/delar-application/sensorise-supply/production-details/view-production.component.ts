import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PackedDevice } from '../packed-device';
import { missingValueDashes } from '../empty-cells';

/** Shows the devices in a box. */
@Component({
  selector: 'app-view-production',
  imports: [ListPage],
  template: `<app-list-page popup heading="Box {{ boxNumber() }}" [table]="devices" />`,
})
export class ViewProductionComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly value = input.required<string>();
  protected readonly boxNumber = this.value;

  protected readonly devices: Table<PackedDevice> = {
    rows: listResource<PackedDevice>(() =>
      get('/sensorise/getSensoriseProductionDetail', { companyid: this.companyId, serialno: this.boxNumber() }),
    ),
    emptyCells: missingValueDashes,
    columns: [
      { field: 'iccidno', title: 'Iccid Number' },
      { field: 'imei', title: 'Imei Number', rowHeader: true },
      { field: 'vltdsno', title: 'Vltd SNo' },
    ],
  };
}
