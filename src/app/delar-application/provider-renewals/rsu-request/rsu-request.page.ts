import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Questions } from '@app/blocks/questions';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { ActivatedDevice, createActivationSender } from '../../shared/service-requests/provider-activation';
import { createCardSearch } from '../card-search';
import { batchSaved } from '../renewal-batch';
import {
  Decision,
  place,
  refusedRenewal,
  buildRenewalEntry,
  renewalRequest,
  renewalRequested,
} from '../renewal-request';

/** A card whose renewal a dealer has requested, with the provider's service request (SR) for it. */
export interface RequestedCard extends ActivatedDevice {
  rsurequestid: string;
  rsurequestdate: string;
  rsustatus: Decision;
  distributor: string;
  srno: string;
  srdate: string;
  srstatus: string;
}

/** The server may return either success text for both requests. */
const successResponse = Object.fromEntries(
  [renewalRequested.successResponse, batchSaved.successResponse].map(text => [text, text]),
);

/** Returns a warning if the card was already sent to the provider, or its renewal was rejected. */
function findRenewalWarning({ rsustatus, srno }: RequestedCard) {
  if (srno) return `already sent to the provider (${srno})`;
  return rsustatus === 'REJECTED' && 'rejected';
}

/** Lists the renewals that dealers have requested. The back office decides, and sends the cards to the provider. */
@Component({
  selector: 'app-rsu-request',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Provider renewal requests" [table]="table">
      <app-search search [resource]="cards" />
    </app-list-page>
  `,
})
export class RSURequestPage {
  private readonly serverActions = inject(ServerActions);
  private readonly questions = inject(Questions);
  private readonly requestActivation = createActivationSender(
    'Please check Provider CA requests to see whether the request was saved.',
  );
  private readonly server = inject(Server);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly cards = createCardSearch<RequestedCard, 'rsurequestid'>({
    all: { path: '/sensorise/getSensoriseRSURequest' },
    found: '/sensorise/getSensoriseSearchRSURequest',
    none: 'Rsu Request Detail not available',
    further: {
      rsurequestid: {
        label: 'Request',
        choices: () =>
          this.server.loadChoicesByKey(
            get('/sensorise/getRsuRequest', { companyid: place.companyid, dealer: this.userId }),
            'rsurequestid',
          ),
      },
    },
  });

  protected readonly table: Table<RequestedCard> = {
    rows: this.cards,
    key: ({ rsurequestid, iccidno }) => `${rsurequestid} ${iccidno}`,
    ticks: 'many',
    prompt: 'Search to see the renewals that dealers have requested.',
    emptyCells: { text: '---', alsoEmpty: [0] },
    columns: [
      { field: 'rsurequestid', title: 'RSU Request ID' },
      { field: 'rsurequestdate', title: 'RSU Request Date', kind: 'date' },
      { field: 'rsustatus', title: 'RSU Request Status' },
      { field: 'iccidno', title: 'Iccid Number', rowHeader: true },
      { field: 'imei', title: 'Imei Number' },
      { field: 'distributor', title: 'Distributor' },
      { field: 'srno', title: 'SR Number' },
      { field: 'srdate', title: 'SR Date', kind: 'date' },
      { field: 'srstatus', title: 'SR Status' },
    ],
    actions: [
      { label: 'APPROVED', requiresUnchangedRows: true, onTicked: cards => this.decide(cards, 'APPROVED') },
      { label: 'REJECTED', requiresUnchangedRows: true, onTicked: cards => this.decide(cards, 'REJECTED') },
      { label: 'RENEWAL', primary: true, requiresUnchangedRows: true, onTicked: cards => this.renew(cards) },
      { label: 'Request activation', requiresUnchangedRows: true, onTicked: cards => this.activate(cards) },
    ],
    actionGroups: { ticked: 'Ticked cards', row: 'One card', list: 'List' },
  };

  private async decide(cards: readonly RequestedCard[], decision: Decision) {
    const request = renewalRequest(
      cards.map(card => buildRenewalEntry(card, this.userId, card.rsurequestid)),
      this.userId,
      decision,
    );
    const isSaved = await this.serverActions.submit(request, {
      ...renewalRequested,
      successResponse,
      retryWithoutAsking: true,
    });
    if (isSaved) this.cards.clear();
  }

  private async renew(cards: readonly RequestedCard[]) {
    const doubtful = cards.filter(findRenewalWarning).map(card => `${card.iccidno}: ${findRenewalWarning(card)}`);
    const question = { header: 'Renew these cards too?', message: doubtful.join('\n'), ok: 'Renew all' };
    if (doubtful.length && !(await this.questions.ask(question))) return;
    const entries = cards.map(({ iccidno: iccid }) => ({ iccid }));
    const isSent = await this.serverActions.submit(
      post('/sensorise/getSensoriseRSU', entries, { ...place, updatedby: this.userId }),
      { ...batchSaved, successResponse, refusalMessages: refusedRenewal },
    );
    if (isSent) this.cards.clear();
  }

  private async activate(cards: readonly RequestedCard[]) {
    if (await this.requestActivation(cards)) this.cards.clear();
  }
}
