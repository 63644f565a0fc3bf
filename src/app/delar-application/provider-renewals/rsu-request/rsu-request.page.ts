import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Questions } from '@app/blocks/questions';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { ActivatableDevice, createActivationSender } from '../../shared/service-requests/provider-activation';
import { createCardSearch } from '../card-search';
import { batchSubmitOptions, buildBatch } from '../renewal-batch';
import {
  Decision,
  recipient,
  renewalRefusalMessage,
  buildRenewalEntry,
  buildRenewalRequest,
  renewalSubmitOptions,
} from '../renewal-request';
import { showAsReceived } from '../../shared/show-as-received';

/** A card that a dealer has asked to renew. Once we've sent it to the provider, it also has a service request (SR). */
export interface RequestedCard extends ActivatableDevice {
  rsurequestid: string;
  rsurequestdate: string;
  rsustatus: Decision;
  distributor: string;
  srno: string;
  srdate: string;
  srstatus: string;
}

/**
 * Decisions and renewals have different success texts. We accept both after either request, because the server may
 * return either one.
 */
const successResponse = showAsReceived(renewalSubmitOptions.successResponse, batchSubmitOptions.successResponse);

/** Returns a warning if the card was already sent to the provider or its renewal was rejected. */
function findRenewalWarning({ iccidno, rsustatus, srno }: RequestedCard) {
  if (srno) return `${iccidno}: already sent to the provider (${srno})`;
  return rsustatus === 'REJECTED' ? `${iccidno}: rejected` : undefined;
}

/**
 * Lists the renewals that dealers have requested. The back office approves or rejects them, and sends the cards to the
 * provider.
 */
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
  private readonly sendActivationRequest = createActivationSender(
    'Please check Provider CA requests to see whether the request was saved.',
  );
  private readonly server = inject(Server);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly cards = createCardSearch<RequestedCard, 'rsurequestid'>({
    fullList: { path: '/sensorise/getSensoriseRSURequest' },
    searchPath: '/sensorise/getSensoriseSearchRSURequest',
    nothingFoundMessage: 'Rsu Request Detail not available',
    extraFields: {
      rsurequestid: {
        label: 'Request',
        choices: () => this.loadRequestIds(),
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
      { label: 'APPROVED', cancelIfRowsChanged: true, onTicked: cards => this.saveDecision(cards, 'APPROVED') },
      { label: 'REJECTED', cancelIfRowsChanged: true, onTicked: cards => this.saveDecision(cards, 'REJECTED') },
      { label: 'RENEWAL', primary: true, cancelIfRowsChanged: true, onTicked: cards => this.sendForRenewal(cards) },
      { label: 'Request activation', cancelIfRowsChanged: true, onTicked: cards => this.requestActivation(cards) },
    ],
    actionGroups: { ticked: 'Ticked cards', row: 'One card', list: 'List' },
  };

  private loadRequestIds() {
    const request = get('/sensorise/getRsuRequest', { companyid: recipient.companyid, dealer: this.userId });
    return this.server.loadChoicesByKey(request, 'rsurequestid');
  }

  private async saveDecision(cards: readonly RequestedCard[], decision: Decision) {
    const entries = cards.map(card => buildRenewalEntry(card, this.userId, card.rsurequestid));
    const request = buildRenewalRequest(entries, this.userId, decision);
    const isSaved = await this.serverActions.submit(request, {
      ...renewalSubmitOptions,
      successResponse,
      skipRetryConfirmation: true,
    });
    if (isSaved) this.cards.clear();
  }

  /** Sends the cards to the provider. If some of them were already sent or rejected, asks for confirmation first. */
  private async sendForRenewal(cards: readonly RequestedCard[]) {
    const warnings = cards.map(findRenewalWarning).filter(warning => !!warning);
    if (warnings.length) {
      const question = { header: 'Renew these cards too?', message: warnings.join('\n'), okLabel: 'Renew all' };
      if (!(await this.questions.ask(question))) return;
    }

    const batch = buildBatch(cards.map(({ iccidno }) => iccidno));
    const request = post('/sensorise/getSensoriseRSU', batch, { ...recipient, updatedby: this.userId });
    const isSent = await this.serverActions.submit(request, {
      ...batchSubmitOptions,
      successResponse,
      refusalMessages: renewalRefusalMessage,
    });
    if (isSent) this.cards.clear();
  }

  private async requestActivation(cards: readonly RequestedCard[]) {
    if (await this.sendActivationRequest(cards)) this.cards.clear();
  }
}
