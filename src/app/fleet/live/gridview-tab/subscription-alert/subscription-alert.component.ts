import { Component, input } from '@angular/core';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/** Lists the vehicles whose subscriptions have run out. */
@Component({
  selector: 'app-subscription-alert',
  imports: [FactsComponent, PopupComponent],
  template: `
    <app-popup heading="Subscriptions to renew">
      <ul>
        @for (asset of assets(); track $index) {
          <li><app-facts [of]="asset" /></li>
        } @empty {
          <li>No vehicles are named.</li>
        }
      </ul>
    </app-popup>
  `,
  styles: `
    ul {
      display: grid;
      gap: 8px;
    }

    li {
      padding: 4px 12px;
      border: 1px solid var(--line);
      border-radius: var(--radius);
    }
  `,
})
export class SubscriptionAlertComponent {
  readonly assets = input<unknown[]>([]);
}
