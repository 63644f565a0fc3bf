import { Component, input, signal } from '@angular/core';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';

/** Popup with the vehicles whose subscriptions have expired. */
@Component({
  selector: 'app-subscription-alert',
  imports: [RecordDetailsComponent, PopupComponent, ScrollEndComponent],
  template: `
    <app-popup heading="Subscriptions to renew">
      <ul>
        @for (asset of assets().slice(0, shownCount()); track $index) {
          <li><app-record-details [record]="asset" /></li>
        } @empty {
          <li>No vehicles are listed.</li>
        }
      </ul>
      <app-scroll-end [(count)]="shownCount" [total]="assets().length" />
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

  protected readonly shownCount = signal(60);
}
