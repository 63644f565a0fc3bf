import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { serverResource } from '@app/services/server-resource';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { DashboardgridComponent } from './dashboardgrid.component';

const pending = [
  { name: 'Pending activations', grid: 1 },
  { name: 'Pending renewals', grid: 2 },
  { name: 'Pending one-year extensions', grid: 3 },
  { name: 'Pending top-ups', grid: 4 },
];

/** Summaries of the invoices of all dealers. Only the back office sees them. */
const ofAllDealers = [
  { name: 'Invoice summary', grid: 5 },
  { name: 'Renewals by month', tab: 'renewal' },
  { name: 'Top-ups by month', tab: 'topup' },
  { name: 'One-year extensions by month', tab: 'extend' },
  { name: 'BSNL certificates by month', tab: 'bsnl' },
];

interface List {
  name: string;
  grid?: number;
  tab?: string;
}

/**
 * Lists the pending service requests of a dealer. The back office can select any dealer, and also sees summaries of the
 * invoices of all dealers.
 */
@Component({
  selector: 'app-esim-home',
  imports: [ChoiceFieldComponent, DashboardgridComponent],
  template: `
    <app-dashboardgrid [dealer]="isPending() ? dealer() : 'All'" [grid]="list().grid ?? ''" [tab]="list().tab ?? ''">
      <select aria-label="List" (change)="list.set(lists[$any($event.target).selectedIndex])">
        @for (each of lists; track each.name) {
          <option>{{ each.name }}</option>
        }
      </select>
      @if (isMaker && isPending()) {
        <app-choice-field class="tool" label="Dealer" placeholder="Dealer" [choices]="dealers" [(value)]="dealer" />
      }
    </app-dashboardgrid>
  `,
})
export class EsimHomePage {
  private readonly dealerLists = inject(DealerLists);
  private readonly session = inject(DealerSession);
  private readonly userId = this.session.dealer.userId;

  protected readonly isMaker = this.session.isBackOffice;
  protected readonly lists: List[] = this.isMaker ? [...pending, ...ofAllDealers] : pending;
  protected readonly list = signal(this.lists[0]);
  protected readonly isPending = computed(() => pending.some(({ name }) => name === this.list().name));

  protected readonly dealers = serverResource(
    () => (this.isMaker ? this.dealerLists.loadEsimDealers() : undefined),
    [],
  );
  protected readonly dealer = linkedSignal<string | undefined>(() =>
    this.isMaker ? this.dealers.value()[0] : this.userId,
  );
}
