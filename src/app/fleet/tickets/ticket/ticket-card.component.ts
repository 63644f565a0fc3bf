import { Component, inject, signal, viewChild } from '@angular/core';
import { catchError, of, switchMap } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { Popups } from '@app/blocks/popup/popups';
import { serverResource } from '@app/services/server-resource';
import { phoneLayout } from '@app/services/phone/device';
import { Session } from '@app/services/session/session';
import { Helpdesk, Ticket } from '../helpdesk';
import { ConversationTabPage } from '../ticket-conversation/conversation-tab.page';
import { AddTicketComponent } from './add-ticket.component';
import { TicketconnectorComponent } from './ticketconnector.component';

interface SelectedTicket {
  id: string;
  subject: string;
}

/** The company's tickets. Selecting one opens its conversation next to the list, or in a popup on phones. */
@Component({
  selector: 'app-ticket-card',
  imports: [ResourceStatusComponent, ConversationTabPage, TicketconnectorComponent],
  template: `
    <section [class.beside]="selectedTicket()">
      <app-resource-status fills [resource]="tickets" emptyMessage="No Tickets Available">
        <div class="tickets">
          @for (ticket of tickets.value(); track ticket.id) {
            <app-ticketconnector [items]="ticket" (opened)="getConversation(ticket)" />
          }
        </div>
      </app-resource-status>
    </section>
    @if (selectedTicket(); as ticket) {
      <app-conversation-tab [id]="ticket.id" [sub]="ticket.subject" (closed)="goBack()" />
    }
  `,
  styles: `
    :host {
      container-type: inline-size;
      display: flex;
      flex: 1;
      min-height: 0;
    }

    section {
      display: flex;
      overflow: auto;
      flex: 1;
      flex-direction: column;
      padding: 4px 16px 16px;
    }

    @media (max-width: 767px) {
      section {
        padding: 8px;
      }
    }

    app-resource-status {
      display: flex;
      flex: 1;
      flex-direction: column;
    }

    section.beside {
      flex: 0 0 360px;
      border-right: 1px solid var(--line);
    }

    .tickets {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(288px, 1fr));
      gap: 12px;
    }

    app-conversation-tab {
      flex: 1;
      min-width: 0;
    }

    /* If there isn't enough room for both, the open conversation replaces the list. Closing it brings the list back. */
    @container (max-width: 860px) {
      section.beside {
        display: none;
      }
    }
  `,
})
export class TicketCardComponent {
  private readonly helpdesk = inject(Helpdesk);
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  protected readonly tickets = serverResource<Ticket[]>(
    () =>
      this.helpdesk.loadAndStoreContactId().pipe(
        switchMap(contactId => (contactId ? this.helpdesk.loadTickets(contactId) : of([]))),
        catchError(() => of(null)),
      ),
    [],
  );
  private readonly conversation = viewChild(ConversationTabPage);
  /** The ticket open next to the list. Phones open conversations in a popup instead, without setting this. */
  protected readonly selectedTicket = signal<SelectedTicket | undefined>(undefined);

  /** Opens the form for a new ticket. */
  async openModel() {
    await this.popups.open(AddTicketComponent);
    this.tickets.reload();
  }

  /** Opens the conversation of a ticket. */
  protected async getConversation({ id, subject }: Ticket) {
    const ticket = { id: String(id), subject };
    if (phoneLayout.matches) await this.openInPopup(ticket);
    else await this.openBesideList(ticket);
  }

  private async openInPopup({ id, subject }: SelectedTicket) {
    await this.popups.open(ConversationTabPage, { id, sub: subject });
    this.tickets.reload();
  }

  private async openBesideList(ticket: SelectedTicket) {
    const openConversation = this.conversation();
    const canOpen = !openConversation || (await openConversation.confirmOpening(ticket.id));
    if (!canOpen) return;
    this.session.write('coversationId', ticket.id);
    this.session.write('subject', ticket.subject);
    this.selectedTicket.set(ticket);
  }

  /** Closes the conversation. */
  protected goBack() {
    this.selectedTicket.set(undefined);
  }
}
