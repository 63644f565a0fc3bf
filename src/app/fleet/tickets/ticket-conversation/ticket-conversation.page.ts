import { Component, inject } from '@angular/core';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { Session } from '@app/services/session/session';
import { hasHelpdesk } from '../helpdesk';
import { ConversationComponent } from './conversation.component';
import { ImageConversationComponent } from './image-conversation.component';

/** Full-page view of a ticket's conversation. The ticket comes from the session, not from the URL. */
@Component({
  selector: 'app-ticket-conversation',
  imports: [ConversationComponent, NodataImageComponent, PageComponent],
  template: `
    <app-page fills [heading]="subject || 'Ticket'">
      @if (!hasHelpdesk) {
        <app-nodata-image>No helpdesk is set up.</app-nodata-image>
      } @else if (ticketId) {
        <app-conversation
          noMicrophoneMessage="Audio device not supported"
          [ticketId]="ticketId"
          (picturePressed)="enlargeImage($event)"
        />
      } @else {
        <app-nodata-image>Choose a ticket in the list first.</app-nodata-image>
      }
    </app-page>
  `,
})
export class TicketConversationPage {
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  protected readonly hasHelpdesk = hasHelpdesk();
  /**
   * Read only once. Otherwise, if this page opened without a ticket, one that the user opens in another browser tab
   * would suddenly appear here.
   */
  protected readonly ticketId = this.session.getText('coversationId');
  protected readonly subject = this.session.getText('subject');

  protected enlargeImage(image: string) {
    return this.popups.open(ImageConversationComponent, { image });
  }
}
