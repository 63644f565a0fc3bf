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
const step = 60;

/** Shows one of the device lists that the server sends with the dealer's login. */
@Component({
  selector: 'app-assert-status-list',
  imports: [AssertListCardComponent, NodataImageComponent, PageComponent, ScrollEndComponent],
  template: `
    <app-page [heading]="heading()" [scrollState]="left">
      <input
        type="search"
        placeholder="Plate, IMEI, SIM or company"
        aria-label="Search devices"
        [value]="search()"
        (input)="search.set($any($event.target).value)"
      />
      <div class="cards">
        @for (device of found().slice(0, count()); track $index) {
          <app-assert-list-card [cardDetail]="device" />
        } @empty {
          <app-nodata-image>{{ search() ? 'No device matches' : 'No devices' }}</app-nodata-image>
        }
      </div>
      <app-scroll-end [(count)]="count" [total]="found().length" [step]="step" />
    </app-page>
  `,
  styleUrl: './assert-status-list.page.css',
})
export class AssertStatusListPage {
  private readonly dealer = inject(DealerSession).dealer;

  /** Name of the list, from the URL. */
  readonly name = input.required<string>();

  protected readonly step = step;
  protected readonly heading = computed(() => headings[this.name()] ?? 'Devices');
  protected readonly left = restorePageState({ search: '', count: step, top: 0 });
  protected readonly search = signal(this.left.search);
  protected readonly found = computed(() => {
    const wanted = this.search().replace(/\s/g, '').toLowerCase();
    const devices = this.dealer.assets[this.name() as AssetList] ?? [];
    return devices
      .map(toDetail)
      .filter(device => Object.values(device).some(text => text.replace(/\s/g, '').toLowerCase().includes(wanted)));
  });

  protected readonly count = linkedSignal<unknown, number>({
    source: this.found,
    computation: (_, before) => (before ? step : this.left.count),
  });

  constructor() {
    effect(() => void Object.assign(this.left, { search: this.search(), count: this.count() }));
  }
}

/** Returns a value as a string, or dashes if it is missing. The server itself sends dashes for most missing values. */
const known = (value: unknown) => String(value || '---');

const toDetail = (device: InventoryDevice): Required<AssetDetail> => ({
  imei: known(device.imeiNo),
  companyId: known(device.companyId),
  plateNo: known(device.plateNo),
  sim: known(device.simcardNo),
  additionalSim: known(device.additional_simcard1),
  warrantyExpiryDate: known(device.warrantyExpiryDate),
  lastReport: known(toSortableDate(device.serverTimeStamp)).slice(0, 16),
});
