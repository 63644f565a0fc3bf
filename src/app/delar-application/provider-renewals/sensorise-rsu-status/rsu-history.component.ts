import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { CardDevice, deviceColumns } from '../renewal-batch';

/** Lists a SIM card's past renewals. */
@Component({
  selector: 'app-rsu-history',
  imports: [ListPage],
  template: `<app-list-page popup heading="RSU history of {{ card().iccidno1 }}" [table]="renewals" />`,
})
export class RsuHistoryComponent {
  readonly value = input.required<CardDevice>();
  protected readonly card = this.value;

  protected readonly renewals: Table<CardDevice> = {
    rows: listResource<CardDevice>(() => get('/sensorise/getSensoriseRSUHistory', { iccidno: this.card().iccidno1 })),
    emptyMessage: 'No renewals yet',
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: deviceColumns,
  };
}
