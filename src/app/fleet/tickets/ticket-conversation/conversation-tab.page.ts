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
import { Helpdesk, noTickets, Ticket } from '../helpdesk';
import { AddTicketComponent } from '../ticket/add-ticket.component';
import { TicketconnectorComponent } from '../ticket/ticketconnector.component';
import { ConversationComponent } from './conversation.component';

/** The conversation of the selected ticket: beside the list on desktops, in a popup on phones. */
@Component({
  selector: 'app-conversation-tab',
  imports: [ConversationComponent, IonButton, IonIcon, NgTemplateOutlet, PopupComponent, TicketconnectorComponent],
  template: `
    @if (popup) {
      <app-popup size="large" fills [heading]="open().subject">
        <ng-container [ngTemplateOutlet]="conversation" />
        <ion-button foot="start" fill="outline" (click)="addTicket()">New ticket</ion-button>
      </app-popup>
    } @else {
      <header>
        <button type="button" class="icon-button" aria-label="Close conversation" (click)="leave()">
          <ion-icon name="arrow-back-outline" aria-hidden="true" />
        </button>
        <h2>{{ open().subject }}</h2>
      </header>
      <ng-container [ngTemplateOutlet]="conversation" />
    }
    <ng-template #conversation>
      @for (ticket of tickets(); track ticket.id) {
        <section><app-ticketconnector [items]="ticket" (opened)="choose(ticket)" /></section>
      }
      @for (ticket of [open().id]; track ticket) {
        <app-conversation inTab noMicrophone="Audio can't play" [ticket]="ticket" [draft]="draftFor(ticket)" />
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
  readonly left = output();

  private readonly conversation = viewChild(ConversationComponent);
  protected readonly open = linkedSignal(() => ({ id: this.id(), subject: this.sub() }));

  private readonly contact = serverResource(() => {
    this.id();
    return this.helpdesk.ownContact().pipe(
      map(contact => contact ?? 'none'),
      catchError(() => of(null)),
    );
  }, undefined);
  /** A ticket that the user has added here and not opened yet. */
  private readonly addedTicket = signal<Ticket | undefined>(undefined);
  protected readonly tickets = computed(() => {
    const addedTicket = this.addedTicket();
    if (addedTicket) return [addedTicket];
    return this.contact.value() === 'none' ? [noTickets] : [];
  });

  /** The unsent text for each ticket. */
  private readonly drafts = new Map<string, WritableSignal<string>>();

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: () => this.hasOtherDrafts() });
  }

  protected draftFor(ticket: string) {
    const draft = this.drafts.get(ticket) ?? signal('');
    this.drafts.set(ticket, draft);
    return draft;
  }

  protected async addTicket() {
    this.addedTicket.set(await this.popups.open(AddTicketComponent));
    this.contact.reload();
  }

  /** Asks before files or a recording are discarded by opening another ticket. Typed text is kept in `drafts`. */
  async mayChange(ticket: string) {
    return ticket === this.open().id || !this.conversation()?.holdsFiles() || this.questions.confirmLeaving();
  }

  protected async leave() {
    const holdsReply = this.hasOtherDrafts() || this.conversation()?.holdsReply();
    if (!holdsReply || (await this.questions.confirmLeaving())) this.left.emit();
  }

  /** Whether there is unsent text for another ticket than the open one. */
  private hasOtherDrafts() {
    return [...this.drafts].some(([ticket, draft]) => draft() && ticket !== this.open().id);
  }

  protected async choose({ id, subject }: Ticket) {
    if (!(await this.mayChange(String(id)))) return;
    const chosen = { id: String(id), subject };
    this.session.write('coversationId', chosen.id);
    this.session.write('subject', subject);
    this.addedTicket.set(undefined);
    this.open.set(chosen);
  }
}
