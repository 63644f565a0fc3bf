import { Component, inject, signal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { DealerSession } from '@app/services/session/dealer-session';
import { createCardSearch } from '../card-search';
import { buildRenewalEntry, buildRenewalRequest, renewalSubmitOptions } from '../renewal-request';
import { RenewalDetailsComponent } from './renewal-details.component';

export interface RenewableCard {
  iccidno: string;
  imei: string;
  sim1: string;
  sim2: string;
  /** Despite its name, this is the dealer who has the card. */
  srno: string;
  /** The date of the latest renewal request. */
  srdate: string;
}

/** Lets dealers request card renewals and enter the owner of the vehicle that a card is in. */
@Component({
  selector: 'app-rsu-details',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Provider card renewal" [table]="table" [(current)]="current" [(ticked)]="ticked">
      <app-search search [resource]="cards" />
    </app-list-page>
  `,
})
export class RSUDetailsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly current = signal<RenewableCard | undefined>(undefined);
  protected readonly ticked = signal<readonly RenewableCard[]>([]);

  protected readonly cards = createCardSearch<RenewableCard>({
    fullList: { path: '/sensorise/getSensoriseRenewalICCID', query: { dealer: this.userId } },
    searchPath: '/sensorise/getSensoriseSearchRenewalICCID',
    nothingFoundMessage: 'Rsu Detail not available',
  });

  protected readonly table: Table<RenewableCard> = {
    rows: this.cards,
    key: 'iccidno',
    ticks: 'many',
    prompt: 'Search to see the cards that can be renewed.',
    emptyCells: { text: '---', alsoEmpty: [0] },
    columns: [
      // Despite its name, this field contains the dealer.
      { field: 'srno', title: 'Distributor' },
      { field: 'srdate', title: 'RSU Request Date', kind: 'date' },
      { field: 'iccidno', title: 'Iccid Number', rowHeader: true },
      { field: 'imei', title: 'Imei Number' },
      { field: 'sim1', title: 'Sim 1' },
      { field: 'sim2', title: 'Sim 2' },
      { button: 'Detail', title: 'Detail', onClick: card => void this.openCustomerDetails(card) },
    ],
    actions: [
      {
        label: 'Request renewal',
        primary: true,
        cancelIfRowsChanged: true,
        onTicked: cards => this.requestRenewal(cards),
      },
    ],
  };

  private async openCustomerDetails(card: RenewableCard) {
    await this.popups.open(RenewalDetailsComponent, { value: card.iccidno });
    this.ticked.set([]);
    this.current.set(undefined);
  }

  private async requestRenewal(cards: readonly RenewableCard[]) {
    const entries = cards.map(card => buildRenewalEntry(card, this.userId));
    const request = buildRenewalRequest(entries, this.userId);
    const isSaved = await this.serverActions.submit(request, renewalSubmitOptions);
    if (isSaved) this.cards.clear();
  }
}
