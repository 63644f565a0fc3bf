import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Session } from '@app/services/session/session';
import { hasHelpdesk } from '../helpdesk';
import { TicketCardComponent } from './ticket-card.component';

/** What a company has asked the helpdesk, with a way back to the conversation that was open last. */
@Component({
  selector: 'app-ticket',
  imports: [NodataImageComponent, PageComponent, RouterLink, TicketCardComponent],
  template: `
    <app-page heading="Tickets" fills>
      @if (hasHelpdesk && session.text('subject')) {
        <a bar routerLink="/ticket-conversation">{{ session.text('subject') }}</a>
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
  `,
})
export class TicketPage {
  protected readonly session = inject(Session);

  protected readonly hasHelpdesk = hasHelpdesk();
}
