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

/** Number of cards that are shown at first, and added whenever the user reaches the end of the list. */
const cardsPerStep = 60;

/** Shows one of the device lists that the server sends with the dealer's login. */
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

  /** Number of cards that are shown. Restored if the user returns to the page, and reset by each new search. */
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

/** Removes blanks and converts to lower case, because plates and numbers are written in different ways. */
const normalize = (text: string) => text.replace(/\s/g, '').toLowerCase();

/** Returns a value as a string, or dashes if it is missing. The server itself sends dashes for most missing values. */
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
