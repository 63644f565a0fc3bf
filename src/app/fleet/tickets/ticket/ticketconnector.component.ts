import { Component, computed, inject, input, output } from '@angular/core';
import { CardComponent } from '@app/blocks/card/card.component';
import { toSortableDate } from '@app/services/dates';
import { Session } from '@app/services/session/session';
import { Ticket } from '../helpdesk';

const statusNames: Record<string, string> = { 2: 'open', 3: 'pending', 4: 'Resolved', 5: 'closed' };

/**
 * Card for a ticket. It's highlighted if this is the ticket stored in the session, even after its conversation has been
 * closed.
 */
@Component({
  selector: 'app-ticketconnector',
  imports: [CardComponent],
  template: `<app-card
    [class.front]="isOpen()"
    [heading]="items().subject"
    [details]="details()"
    [onClick]="isPlaceholder() ? undefined : open"
  />`,
  styles: `
    .front {
      border-color: var(--accent);
      background: var(--accent-soft);
    }
  `,
})
export class TicketconnectorComponent {
  private readonly session = inject(Session);

  readonly items = input.required<Ticket>();
  readonly opened = output();

  protected readonly open = () => this.opened.emit();
  /** Whether this is the "No Tickets Available" placeholder, which can't be opened. */
  protected readonly isPlaceholder = computed(() => !this.items().id);
  protected readonly isOpen = computed(() => String(this.items().id) === this.session.getText('coversationId'));
  protected readonly details = computed(() => {
    const { id, status, created_at, updated_at } = this.items();
    return [
      { label: 'Number', text: String(id) },
      { label: 'Status', text: statusNames[status ?? ''] },
      { label: 'Created', text: toSortableDate(created_at) },
      { label: 'Updated', text: toSortableDate(updated_at) },
    ];
  });
}
