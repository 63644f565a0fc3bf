import { Component, inject, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Session } from '@app/services/session/session';
import { hasHelpdesk } from '../helpdesk';
import { TicketCardComponent } from './ticket-card.component';

/** The company's tickets. If a ticket is stored in the session, a link opens it on its own page. */
@Component({
  selector: 'app-ticket',
  imports: [IonButton, IonIcon, NodataImageComponent, PageComponent, RouterLink, TicketCardComponent],
  template: `
    <app-page heading="Tickets" fills>
      @if (hasHelpdesk && session.getText('subject')) {
        <a bar routerLink="/ticket-conversation">{{ session.getText('subject') }}</a>
      }
      @if (hasHelpdesk) {
        <ion-button bar class="tool" (click)="ticketList()?.openModel()">
          <ion-icon slot="start" name="add-outline" aria-hidden="true" />New ticket
        </ion-button>
      }
      @if (hasHelpdesk) {
        <app-ticket-card />
      } @else {
        <app-nodata-image>No helpdesk is set up.</app-nodata-image>
      }
    </app-page>
  `,
  styles: `
    a {
      overflow: hidden;
      max-width: min(320px, 40vw);
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    /* Leaves room for the heading. */
    @media (max-width: 767px) {
      a {
        max-width: 24vw;
      }
    }
  `,
})
export class TicketPage {
  protected readonly session = inject(Session);

  protected readonly ticketList = viewChild(TicketCardComponent);

  protected readonly hasHelpdesk = hasHelpdesk();
}
