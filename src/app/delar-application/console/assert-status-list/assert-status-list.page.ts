import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { restorePageState } from '@app/blocks/page/restore-page-state';
import { PageComponent } from '@app/blocks/page/page.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { AssertListCardComponent, AssetDetail } from './assert-list-card/assert-list-card.component';
import { toSortableDate } from '@app/services/dates';
import { DealerSession } from '@app/services/session/dealer-session';
import { AssetList, InventoryDevice } from '@app/services/session/login-response';

const headings: Record<string, string> = {
  All: 'All devices',
  Online: 'Online devices',
  Offline: 'Offline devices',
  Stocks: 'Devices in stock',
  Expiry: 'Devices with expired warranty',
};

/** Number of cards to show at first, and to add each time the user scrolls near the end of the list. */
const cardsPerStep = 60;

/** Shows one of the device lists from the dealer's login response. */
@Component({
  selector: 'app-assert-status-list',
  imports: [AssertListCardComponent, NodataImageComponent, PageComponent, ScrollEndComponent],
  template: `
    <app-page hasScrollArrows [heading]="heading()" [scrollState]="pageState">
      <input
        type="search"
        placeholder="Plate, IMEI, SIM or company"
        aria-label="Search devices"
        [value]="search()"
        (input)="search.set($any($event.target).value)"
      />
      <div class="cards">
        @for (device of matchingDevices().slice(0, shownCount()); track $index) {
          <app-assert-list-card [cardDetail]="device" />
        } @empty {
          <app-nodata-image>{{ search() ? 'No device matches' : 'No devices' }}</app-nodata-image>
        }
      </div>
      <app-scroll-end [(count)]="shownCount" [total]="matchingDevices().length" [step]="cardsPerStep" />
    </app-page>
  `,
  styleUrl: './assert-status-list.page.css',
})
export class AssertStatusListPage {
  private readonly dealer = inject(DealerSession).dealer;

  /** Route parameter that selects the list of devices to show, e.g. "Offline". */
  readonly name = input.required<string>();

  protected readonly cardsPerStep = cardsPerStep;
  protected readonly heading = computed(() => headings[this.name()] ?? 'Devices');
  protected readonly pageState = restorePageState({ search: '', shownCount: cardsPerStep, top: 0 });
  protected readonly search = signal(this.pageState.search);
  protected readonly matchingDevices = computed(() => {
    const searchText = normalize(this.search());
    const devices = this.dealer.assets[this.name() as AssetList] ?? [];
    return devices
      .map(toAssetDetail)
      .filter(device => Object.values(device).some(text => normalize(text).includes(searchText)));
  });

  /** Number of cards to show. Restored when the user navigates back to the page, and reset when the search changes. */
  protected readonly shownCount = linkedSignal<unknown, number>({
    source: this.matchingDevices,
    computation: (_, previous) => (previous ? cardsPerStep : this.pageState.shownCount),
  });

  constructor() {
    effect(() => {
      this.pageState.search = this.search();
      this.pageState.shownCount = this.shownCount();
    });
  }
}

/** Strips whitespace and lowercases the text, because plates and numbers aren't always written the same way. */
const normalize = (text: string) => text.replace(/\s/g, '').toLowerCase();

/** Converts a value to a string. Missing values become "---", which is also what the server sends for most of them. */
const textOrDashes = (value: unknown) => String(value || '---');

const toAssetDetail = (device: InventoryDevice): Required<AssetDetail> => ({
  imei: textOrDashes(device.imeiNo),
  companyId: textOrDashes(device.companyId),
  plateNo: textOrDashes(device.plateNo),
  sim: textOrDashes(device.simcardNo),
  additionalSim: textOrDashes(device.additional_simcard1),
  warrantyExpiryDate: textOrDashes(device.warrantyExpiryDate),
  lastReport: textOrDashes(toSortableDate(device.serverTimeStamp)).slice(0, 'yyyy-MM-dd HH:mm'.length),
});
