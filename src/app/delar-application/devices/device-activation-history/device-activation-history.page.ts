import { Component, inject, signal } from '@angular/core';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { lookUp } from '@app/blocks/list-page/look-up';
import { Popups } from '@app/blocks/popup/popups';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { CommentComponent } from '../../shared/cards/comment.component';
import { SearchEntryComponent } from '../../shared/search-entry.component';

/** What became of one request for a device's card. */
export interface ActivationRecord {
  imeino: string;
  iccidno1: string;
  /** "CA", or "RE1" to "RE5". */
  stage: string;
  requestdate: string;
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  purcomment: string;
  /** JSON text of a list. */
  comment: string;
}

/** When a device's card was activated and renewed, with the comments made on it. */
@Component({
  selector: 'app-device-activation-history',
  imports: [SearchEntryComponent, ListPage],
  template: `
    <app-list-page heading="Activation history" [of]="table">
      <app-search-entry search [(text)]="imei" (sent)="records.search()" />
    </app-list-page>
  `,
})
export class DeviceActivationHistoryPage {
  private readonly popups = inject(Popups);
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly imei = signal('');
  protected readonly records = lookUp<ActivationRecord>(() =>
    get(openPaths.activationHistory, { imeino: this.imei(), dealer: this.dealer }),
  );

  protected readonly table: Table<ActivationRecord> = {
    rows: this.records,
    first: 'Search for an IMEI to see when its card was activated and renewed.',
    none: "Nothing is known of this device's activation",
    columns: [
      { field: 'imeino', title: 'IMEI No', width: 150 },
      { field: 'iccidno1', title: 'ICCID No', width: 180 },
      { field: 'stage', title: 'Stage', width: 80 },
      { field: 'requestdate', title: 'Request Date', width: 130, kind: 'date' },
      { field: 'cardactivationdate', title: 'Card Activated Date', width: 150, kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', width: 130, kind: 'date' },
      { field: 'cardstatus', title: 'Card Status', width: 110 },
      { field: 'purcomment', title: 'Comment', width: 200 },
    ],
    actions: [
      {
        label: 'Comments',
        missing: 'Please select a row to see its comments',
        onRow: ({ imeino: imei, comment }) => void this.popups.open(CommentComponent, { value: { imei, comment } }),
      },
      { label: 'Clear', when: this.records.known, run: () => this.clear() },
    ],
    exports: [sheet('Device Activation Hitory')],
  };

  private clear() {
    this.imei.set('');
    this.records.clear();
  }
}
