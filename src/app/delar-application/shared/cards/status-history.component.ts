import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { EsimDevice } from './esim-device';

/** A service request for a device, with the resulting card status and dates. */
export interface CardHistoryEntry {
  requestid: string;
  requestdate: string;
  requesteddealer: string;
  invoiceno: string;
  imei: string;
  commercialactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  latestcomment: string;
}

/** Lists a device's service requests, with the resulting card status and dates. */
@Component({
  selector: 'app-status-history',
  imports: [ListPage],
  template: `<app-list-page popup heading="{{ heading() }} of {{ device().imei }}" [table]="history" />`,
})
export class StatusHistoryComponent {
  readonly heading = input.required<string>();
  readonly device = input.required<EsimDevice>();

  protected readonly history: Table<CardHistoryEntry> = {
    rows: listResource<CardHistoryEntry>(() => get(serverPaths.statusHistory, { imeino: this.device().imei })),
    columns: [
      { field: 'requestid', title: 'Request No' },
      { field: 'requestdate', title: 'Request Date', kind: 'date' },
      { field: 'commercialactivationdate', title: 'Card Activated Date', kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'latestcomment', title: 'Comment', multiline: true },
    ],
  };
}
