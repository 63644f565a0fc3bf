import { Component, inject } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { Popups } from '@app/blocks/popup/popups';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { CommentComponent } from '../../shared/cards/comment.component';

/** One activation or renewal of a device's card. */
export interface ActivationRecord {
  imei: string;
  iccidno1: string;
  /** "CA" for the activation, "RE1" to "RE5" for the renewals. */
  stage: string;
  requestdate: string;
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  purcomment: string;
  /** All comments, as a JSON-encoded list. `purcomment` is just the latest one. */
  comment: string;
}

/** Shows when a device's SIM card was activated and renewed, along with any comments. */
@Component({
  selector: 'app-device-activation-history',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Activation history" [table]="table">
      <app-search search [resource]="records" />
    </app-list-page>
  `,
})
export class DeviceActivationHistoryPage {
  private readonly popups = inject(Popups);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly records = searchResource<ActivationRecord, 'imeino'>({
    fields: { imeino: { label: 'IMEI', kind: 'number', required: true } },
    request: ({ imeino }) => get(serverPaths.activationHistory, { imeino, dealer: this.userId }),
  });

  protected readonly table: Table<ActivationRecord> = {
    rows: this.records,
    prompt: 'Search for an IMEI to see when its card was activated and renewed.',
    emptyMessage: 'No activation is recorded for this device',
    columns: [
      { field: 'imei', title: 'IMEI No' },
      { field: 'iccidno1', title: 'ICCID No' },
      { field: 'stage', title: 'Stage' },
      { field: 'requestdate', title: 'Request Date', kind: 'date' },
      { field: 'cardactivationdate', title: 'Card Activated Date', kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'purcomment', title: 'Comment' },
    ],
    actions: [
      {
        label: 'Comments',
        noRowMessage: 'Please select a row to see its comments',
        onRow: ({ imei, comment }) => void this.popups.open(CommentComponent, { value: { imei, comment } }),
      },
    ],
    exports: [excelFile('Device Activation Hitory')],
  };
}
