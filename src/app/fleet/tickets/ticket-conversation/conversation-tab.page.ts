import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { AddTicketComponent } from '../ticket/add-ticket.component';
import { ConversationComponent } from './conversation.component';

/** The conversation of the ticket chosen in the list: beside it on desktops, in a popup on phones. */
@Component({
  selector: 'app-conversation-tab',
  imports: [ConversationComponent, IonButton, IonIcon, NgTemplateOutlet, PopupComponent],
  template: `
    @if (popup) {
      <app-popup size="large" fills [heading]="sub()">
        <ng-container [ngTemplateOutlet]="conversation" />
        <ion-button foot fill="outline" (click)="addTicket()">New ticket</ion-button>
      </app-popup>
    } @else {
      <header>
        <button type="button" class="icon-button" aria-label="Close conversation" (click)="left.emit()">
          <ion-icon name="arrow-back-outline" aria-hidden="true" />
        </button>
        <h2>{{ sub() }}</h2>
      </header>
      <ng-container [ngTemplateOutlet]="conversation" />
    }
    <ng-template #conversation>
      @for (ticket of [id()]; track ticket) {
        <app-conversation inTab noMicrophone="Audio can't play" [ticket]="ticket" />
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;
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
  protected readonly popup = inject(Popup, { optional: true });
  private readonly popups = inject(Popups);

  readonly id = input.required<string>();
  readonly sub = input.required<string>();
  readonly left = output();

  protected addTicket() {
    return this.popups.open(AddTicketComponent);
  }
}
