import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { edition } from '@env/editions';
import { CommonService } from '@app/services/common.service';
import { FilterPipe } from '@app/services/filters/filter.pipe';
import { SearchPipe } from '@app/services/filters/search.pipes';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { phoneLayout } from '@app/services/phone/device';
import { Session } from '@app/services/session/session';
import { SortKey, sortVehicles } from './sort-keys';

const firstCards = 20;
const moreCards = 10;

/** Phones have cards, and so have editions whose cards carry the actions. */
export const hasCards = () => phoneLayout.matches || edition().cardActions === 'direct';

/** Servers and charts have words of their own for some filters. */
const sameAs: Record<string, string> = { Total: 'All', Notransmit: 'No Transmission' };

/** Which vehicles the grid shows, and in which order. The page and the grid on it share one. */
@Injectable()
export class VehicleList {
  private readonly common = inject(CommonService);
  private readonly fleet = inject(LiveFleet);
  private readonly plates = new SearchPipe();
  private readonly selection = inject(FilterPipe);
  private readonly session = inject(Session);

  /** Those that the answer to a refresh by hand lacked. They stay until the grid is left. */
  private readonly missing = signal<LiveRecord[]>([]);
  readonly vehicles = computed(() => [
    ...this.fleet.records(),
    ...this.missing().filter(({ vin }) => !this.fleet.record(vin)),
  ]);

  /** "All", "Vin" for those behind a chart's column, or a status. */
  readonly filterValue = signal('All');
  readonly searchInput = signal('');
  readonly temperatureData = signal(false);

  /** What stands above the status filter: the filter popup's result, or all vehicles by one of the sort keys. */
  private readonly manualFilter = signal<{ by: SortKey | 'popup'; vins: string[] } | undefined>(undefined);
  readonly isFiltered = computed(() => this.manualFilter()?.by === 'popup');
  readonly sortedBy = computed(() =>
    this.isFiltered() ? undefined : (this.manualFilter()?.by as SortKey | undefined),
  );
  /** The status shown, unless the vehicles were chosen otherwise. */
  readonly status = computed(() => {
    const term = this.filterValue();
    return this.manualFilter() || term === 'Vin' ? undefined : term;
  });
  /** Whether vehicles are missing that no status tells: those outside a chart's column or a filter's result. */
  readonly isPicked = computed(() => !this.status() && !this.sortedBy());

  private readonly vins = computed(() => this.manualFilter()?.vins ?? this.session.data('vinGridViewData')?.data ?? []);
  /** Cards are drawn a few at a time. */
  readonly count = linkedSignal<unknown, number>({
    source: () => [this.searchInput(), this.manualFilter(), this.filterValue()],
    computation: () => (hasCards() ? firstCards : Infinity),
  });
  readonly shown = computed(() => {
    const found = this.plates.transform(this.vehicles(), this.searchInput()) ?? [];
    return this.selection.transform(found, this.status() ?? 'Vin', this.count(), this.vins()) ?? [];
  });

  /** Today's alerts of the chosen vehicle. */
  readonly vehicleAlertCount = signal(0);
  /** Counts the refreshes by hand. */
  readonly refreshes = signal(0);

  record(vin?: string) {
    return vin ? (this.fleet.record(vin) ?? this.missing().find(vehicle => vehicle.vin === vin)) : undefined;
  }

  /** Shows the vehicles of a status and forgets any other choice. */
  open(type: string) {
    const term = sameAs[type] ?? type;
    this.manualFilter.set(undefined);
    this.session.remove('modalFilterData');
    this.filterValue.set(term);
    this.session.write('statusChanger', term);
  }

  changeGridView({ type, count }: { type: string; count: number }) {
    if (count) return this.open(type);
    this.manualFilter.set(undefined);
    void this.common.presentToast("You didn't have any vehicle to show");
  }

  /** Sorts by a key, or ends the sorting when it is chosen again. The result of the filter popup goes before. */
  filterPage(key: SortKey | null) {
    const picked = this.session.data('modalFilterData');
    if (picked?.length) this.manualFilter.set({ by: 'popup', vins: picked.map(({ vin }) => vin) });
    else if (!key || key === this.sortedBy()) this.manualFilter.set(undefined);
    else this.manualFilter.set({ by: key, vins: sortVehicles(this.fleet.records(), key).map(({ vin }) => vin) });
  }

  showAll() {
    this.searchInput.set('');
    this.open('All');
  }

  loadMoreData() {
    this.count.update(count => count + moreCards);
  }

  /** Runs a refresh by hand, which tells whether the server answered. */
  async refresh(ask: () => Promise<boolean>) {
    const before = this.vehicles();
    const isAnswered = await ask();
    if (!isAnswered) return false;
    this.missing.set(before.filter(({ vin }) => !this.fleet.record(vin)));
    this.refreshes.update(n => n + 1);
    return true;
  }
}
