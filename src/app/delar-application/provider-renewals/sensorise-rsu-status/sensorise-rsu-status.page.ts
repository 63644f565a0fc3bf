import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { phoneLayout } from '@app/services/phone/device';
import { get } from '@app/services/server/request';
import { buildBatch, CardDevice, deviceColumns, createBatchSender } from '../renewal-batch';
import { RsuHistoryComponent } from './rsu-history.component';
import { missingValueDashes } from '../empty-cells';

/** Lists the SIM cards that are up for renewal, and sends the ticked ones to the provider as a batch. */
@Component({
  selector: 'app-sensorise-rsu-status',
  imports: [ListPage],
  template: `<app-list-page heading="Cards to renew" [table]="table" />`,
})
export class SensoriseRsuStatusPage {
  private readonly popups = inject(Popups);
  private readonly sendBatch = createBatchSender();

  protected readonly cards = listResource<CardDevice>(() => get('/sensorise/getSensoriseRSUStatus'));

  protected readonly table: Table<CardDevice> = {
    rows: this.cards,
    key: 'iccidno1',
    ticks: 'many',
    emptyMessage: 'No cards to renew',
    emptyCells: missingValueDashes,
    columns: [
      ...deviceColumns,
      {
        // The labels differ on purpose. Keep the misspelling on phones.
        button: phoneLayout.matches ? 'RSU Historys' : 'RSU History',
        onClick: card => void this.popups.open(RsuHistoryComponent, { value: card }),
      },
    ],
    actions: [
      {
        label: 'Send for renewal',
        primary: true,
        cancelIfRowsChanged: true,
        onTicked: cards => this.sendForRenewal(cards),
      },
    ],
  };

  private async sendForRenewal(cards: readonly CardDevice[]) {
    const isSent = await this.sendBatch(buildBatch(cards.map(({ iccidno1 }) => iccidno1)));
    if (isSent) this.cards.reload();
  }
}
