import { Component, effect, inject, signal, untracked } from '@angular/core';
import { dashes, FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { buildExports } from '../../registers';
import { getCompanyIds } from '../../school';
import { BroadcastAdditionalComponent } from '../broadcast-additional/broadcast-additional.component';
import { SentSms } from '../sent-sms';

const columns: FieldColumn<SentSms>[] = [
  { field: 'category', title: 'Category', centred: true },
  { field: 'fromMobile', title: 'From Mobile', centred: true },
  { field: 'toMobile', title: 'To Mobile', rowHeader: true, centred: true },
  { field: 'msg', title: 'Message', centred: true },
  { field: 'eventTimeStamp', title: 'Event Time', kind: 'date', centred: true },
  { field: 'serverTimeStamp', title: 'Server Time', kind: 'date', centred: true },
];

/** The text messages that the school has sent to parents. */
@Component({
  selector: 'app-broadcast-sms',
  imports: [ListPage],
  template: `<app-list-page heading="Messages to parents" [table]="messageTable" />`,
})
export class BroadcastSmsPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly companyIds = getCompanyIds(inject(Session).user());

  private readonly messages = listResource<SentSms>(() => get('/report/getbrodcastSms', this.companyIds));
  /** Whether the user has pressed "Refresh" and the messages are still loading. */
  private readonly isRefreshing = signal(false);

  protected readonly messageTable: Table<SentSms> = {
    rows: this.messages,
    columns,
    emptyCells: dashes,
    emptyMessage: 'No messages yet',
    card: { headingField: 'toMobile' },
    actions: [
      { label: 'New message', icon: 'send-outline', primary: true, run: () => void this.openMessageForm() },
      { label: 'Refresh', icon: 'refresh-outline', run: () => this.refresh() },
    ],
    exports: buildExports({ title: 'Broadcast Sms Report', columns, printoutTitle: 'Broad cast sms report' }),
  };

  constructor() {
    effect(() => {
      const hasRefreshed = !this.messages.loading() && untracked(this.isRefreshing);
      if (!hasRefreshed) return;
      this.isRefreshing.set(false);
      if (!this.messages.failed()) void this.dialogs.presentToast('Data refreshed successfully.', 'success');
    });
  }

  private async openMessageForm() {
    await this.popups.open(BroadcastAdditionalComponent);
    this.messages.reload();
  }

  private refresh() {
    this.isRefreshing.set(true);
    this.messages.reload();
  }
}
