/*
 * Lets the user pick a list and, in the back office, a dealer, and passes both choices to the
 * dashboard grid, which does the loading. An entry of `lists` carries either a `grid` number or a
 * `tab` name, and the template sends an empty string for the one that is absent. Pending lists use
 * the selected dealer. The invoice summaries pass 'All' instead, because the grid loads nothing
 * without a dealer.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { serverResource } from '@app/services/server-resource';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { DashboardgridComponent } from './dashboardgrid.component';

/**
 * Names must stay unique across both arrays: the template tracks options by name, and
 * `isPendingList` recognizes a pending list by its name.
 */
const pendingRequestLists = [
  { name: 'Pending activations', grid: 1 },
  { name: 'Pending renewals', grid: 2 },
  { name: 'Pending one-year extensions', grid: 3 },
  { name: 'Pending top-ups', grid: 4 },
];

/** Invoice summaries across all dealers, for the back office only. */
const invoiceSummaries = [
  { name: 'Invoice summary', grid: 5 },
  { name: 'Renewals by month', tab: 'renewal' },
  { name: 'Top-ups by month', tab: 'topup' },
  { name: 'One-year extensions by month', tab: 'extend' },
  { name: 'BSNL certificates by month', tab: 'bsnl' },
];

interface DashboardList {
  name: string;
  grid?: number;
  tab?: string;
}

/**
 * Lists a dealer's pending service requests. The back office can choose the dealer, and also gets invoice summaries
 * across all dealers.
 */
@Component({
  selector: 'app-esim-home',
  imports: [ChoiceFieldComponent, DashboardgridComponent],
  template: `
    <app-dashboardgrid
      [dealer]="isPendingList() ? selectedDealer() : 'All'"
      [grid]="selectedList().grid ?? ''"
      [tab]="selectedList().tab ?? ''"
    >
      <select aria-label="List" (change)="selectedList.set(lists[$any($event.target).selectedIndex])">
        @for (list of lists; track list.name) {
          <option>{{ list.name }}</option>
        }
      </select>
      @if (isBackOffice && isPendingList()) {
        <app-choice-field
          class="tool"
          label="Dealer"
          placeholder="Dealer"
          [choices]="dealers"
          [(value)]="selectedDealer"
        />
      }
    </app-dashboardgrid>
  `,
})
export class EsimHomePage {
  private readonly dealerLists = inject(DealerLists);
  private readonly session = inject(DealerSession);
  private readonly userId = this.session.dealer.userId;

  protected readonly isBackOffice = this.session.isBackOffice;
  /**
   * The template finds the chosen entry by its position in the drop-down, so the options must be
   * rendered in exactly this order.
   */
  protected readonly lists: DashboardList[] = this.isBackOffice
    ? [...pendingRequestLists, ...invoiceSummaries]
    : pendingRequestLists;
  protected readonly selectedList = signal(this.lists[0]);
  /**
   * For example, 'Renewals by month' has no match among the pending lists, so the dealer field
   * disappears and the grid gets 'All'.
   */
  protected readonly isPendingList = computed(() =>
    pendingRequestLists.some(({ name }) => name === this.selectedList().name),
  );

  /**
   * Outside the back office the loader returns `undefined`, so no dealers are requested.
   */
  protected readonly dealers = serverResource(
    () => (this.isBackOffice ? this.dealerLists.loadEsimDealers() : undefined),
    [],
  );
  /**
   * Starts as the first dealer once the dealers arrive, and stays `undefined` until then, which
   * keeps the grid from loading. The user's choice overwrites it until `dealers` changes. Other
   * users keep their own ID.
   */
  protected readonly selectedDealer = linkedSignal<string | undefined>(() =>
    this.isBackOffice ? this.dealers.value()[0] : this.userId,
  );
}
