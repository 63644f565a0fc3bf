import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
  WritableSignal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { catchError, map, of } from 'rxjs';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { serverResource } from '@app/services/server-resource';
import { Session } from '@app/services/session/session';
import { Helpdesk, noTicketsPlaceholder, Ticket } from '../helpdesk';
import { AddTicketComponent } from '../ticket/add-ticket.component';
import { TicketconnectorComponent } from '../ticket/ticketconnector.component';
import { ConversationComponent } from './conversation.component';

/**
 * The selected ticket's conversation. Phones show it in a popup. On larger screens, it appears next to the ticket list,
 * or replaces the list if there isn't enough room for both.
 */
@Component({
  selector: 'app-conversation-tab',
  imports: [ConversationComponent, IonButton, IonIcon, NgTemplateOutlet, PopupComponent, TicketconnectorComponent],
  template: `
    @if (popup) {
      <app-popup size="large" fills [heading]="openTicket().subject">
        <ng-container [ngTemplateOutlet]="conversation" />
        <ion-button foot="start" fill="outline" (click)="addTicket()">New ticket</ion-button>
      </app-popup>
    } @else {
      <header>
        <button type="button" class="icon-button" aria-label="Close conversation" (click)="close()">
          <ion-icon name="arrow-back-outline" aria-hidden="true" />
        </button>
        <h2>{{ openTicket().subject }}</h2>
      </header>
      <ng-container [ngTemplateOutlet]="conversation" />
    }
    <ng-template #conversation>
      @for (ticket of listedTickets(); track ticket.id) {
        <section><app-ticketconnector [items]="ticket" (opened)="switchToTicket(ticket)" /></section>
      }
      <!-- This loop has a single item. It recreates the conversation when the user opens another ticket. -->
      @for (ticketId of [openTicket().id]; track ticketId) {
        <app-conversation
          inTab
          noMicrophoneMessage="Audio can't play"
          [ticketId]="ticketId"
          [draft]="getDraft(ticketId)"
        />
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }

    app-popup {
      --popup-height: 78dvh;
    }

    section {
      padding: 16px 16px 0;
    }

    header {
      display: flex;
      align-items: center;
      gap: 8px;
      padding: 8px 16px;
      border-bottom: 1px solid var(--line);
    }

    h2 {
      overflow-wrap: anywhere;
    }
  `,
})
export class ConversationTabPage {
  private readonly helpdesk = inject(Helpdesk);
  protected readonly popup = inject(Popup, { optional: true });
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);

  readonly id = input.required<string>();
  readonly sub = input.required<string>();
  readonly closed = output();

  private readonly conversation = viewChild(ConversationComponent);
  protected readonly openTicket = linkedSignal(() => ({ id: this.id(), subject: this.sub() }));

  private readonly contactStatus = serverResource<ContactStatus>(() => {
    // Read the ID so that we reload the contact whenever the user selects another ticket in the list.
    this.id();
    return this.helpdesk.loadAndStoreContactId().pipe(
      map((contactId): ContactStatus => (contactId === undefined ? 'missing' : 'found')),
      catchError(() => of(null)),
    );
  }, 'unknown');
  /** A ticket that the user has created here but not opened yet. */
  private readonly addedTicket = signal<Ticket | undefined>(undefined);
  /**
   * Shown above the conversation: the ticket that the user has just added, or a placeholder if the company has no
   * contact in the helpdesk.
   */
  protected readonly listedTickets = computed(() => {
    const addedTicket = this.addedTicket();
    if (addedTicket) return [addedTicket];
    return this.contactStatus.value() === 'missing' ? [noTicketsPlaceholder] : [];
  });

  /** Unsent text, keyed by ticket ID. */
  private readonly drafts = new Map<string, WritableSignal<string>>();

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: () => this.hasOtherDrafts() });
  }

  /** Returns the signal for a ticket's unsent text. Creates an empty one if necessary. */
  protected getDraft(ticketId: string) {
    const draft = this.drafts.get(ticketId) ?? signal('');
    this.drafts.set(ticketId, draft);
    return draft;
  }

  protected async addTicket() {
    this.addedTicket.set(await this.popups.open(AddTicketComponent));
    this.contactStatus.reload();
  }

  /**
   * Returns whether we can open this ticket. Asks the user first if that would discard unsent files or a recording.
   * Typed text isn't lost, because it stays in `drafts`.
   */
  async confirmOpening(ticketId: string) {
    const isOpen = ticketId === this.openTicket().id;
    return isOpen || !this.conversation()?.hasUnsentFiles() || this.questions.confirmLeaving();
  }

  protected async close() {
    const hasUnsentReply = this.hasOtherDrafts() || this.conversation()?.hasUnsentReply();
    if (!hasUnsentReply || (await this.questions.confirmLeaving())) this.closed.emit();
  }

  /** Whether there's unsent text for any ticket other than the open one. */
  private hasOtherDrafts() {
    return [...this.drafts].some(([ticketId, draft]) => draft() && ticketId !== this.openTicket().id);
  }

  protected async switchToTicket(ticket: Ticket) {
    const ticketId = String(ticket.id);
    if (!(await this.confirmOpening(ticketId))) return;
    this.session.write('coversationId', ticketId);
    this.session.write('subject', ticket.subject);
    this.addedTicket.set(undefined);
    this.openTicket.set({ id: ticketId, subject: ticket.subject });
  }
}

/** Whether the company has a contact in the helpdesk. */
type ContactStatus = 'found' | 'missing' | 'unknown';
