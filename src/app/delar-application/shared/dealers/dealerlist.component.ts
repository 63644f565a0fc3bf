import { Component, inject, input, signal } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Questions } from '@app/blocks/questions';
import { DealerSession } from '@app/services/session/dealer-session';
import { AssigndealerPipe } from '@app/services/filters/search.pipes';
import { serverResource } from '@app/services/server-resource';
import { formatDeviceCount } from '../cards/device-count';
import { DealerLists, SubDealer } from './dealer-lists';
import { StockTransfer } from './stock-transfer';

/** Lets the user pick a sub-dealer, and assigns the devices to it. */
@Component({
  selector: 'app-dealerlist',
  imports: [ResourceStatusComponent, PopupComponent, AssigndealerPipe],
  template: `
    <app-popup size="small" heading="Assign to a dealer">
      <input
        #search
        type="search"
        placeholder="Search dealers"
        aria-label="Search dealers"
        (input)="searchText.set(search.value)"
      />
      <app-resource-status [resource]="dealers">
        <ul>
          @for (dealer of dealers.value() | assigndealer: searchText(); track dealer.id) {
            <li>
              <button type="button" (click)="assignDevices(dealer)">{{ dealer.name }}</button>
            </li>
          } @empty {
            <li class="none">No dealer</li>
          }
        </ul>
      </app-resource-status>
      <p foot="start">{{ formatDeviceCount(imeis()) }}</p>
    </app-popup>
  `,
  styleUrl: './pick-list.css',
})
export class DealerlistComponent {
  private readonly dealerLists = inject(DealerLists);
  readonly popup = inject<Popup<'Stock Assigned Successfully'>>(Popup);
  private readonly questions = inject(Questions);
  private readonly stockTransfer = inject(StockTransfer);
  private readonly ownSuffix = inject(DealerSession).dealer.companySuffix;

  readonly imeis = input.required<string[]>();

  protected readonly formatDeviceCount = formatDeviceCount;
  protected readonly dealers = serverResource(() => this.dealerLists.loadSubDealers(), []);
  protected readonly searchText = signal('');

  protected async assignDevices({ id, name }: SubDealer) {
    const isConfirmed = await this.questions.ask({
      header: 'Assign Stock',
      message: `Are you sure? You want to add this stock to this company ${name}`,
      okLabel: 'Confirm',
    });
    if (!isConfirmed) return;
    const transfer = { fromDelar: this.ownSuffix, toDelar: String(id), imeiNo: this.imeis() };
    if (await this.stockTransfer.transferDevices([transfer])) await this.popup.close('Stock Assigned Successfully');
  }
}
