import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { edition } from '@env/editions';
import type { GridViewState } from '@app/blocks/data-grid/grid-engine';
import { Dialogs } from '@app/services/dialogs';
import { FilterPipe } from '@app/services/filters/filter.pipe';
import { SearchPipe } from '@app/services/filters/search.pipes';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { phoneLayout } from '@app/services/phone/device';
import { Session } from '@app/services/session/session';
import { SortKey, sortVehicles } from './sort-keys';

const firstCards = 20;

/** Phones have cards, and so have editions whose cards carry the actions. */
export const hasCards = () => phoneLayout.matches || edition().cardActions === 'direct';

/** Servers and charts have words of their own for some filters. */
const sameAs: Record<string, string> = { Total: 'All', Notransmit: 'No Transmission' };

/** What the user has made of the list. */
export interface ListLook {
  opened: string;
  search: string;
  showsTemperatures: boolean;
  arranged?: { by: SortKey | 'popup'; vins: string[] };
  count: number;
  place: GridViewState;
}

/** Which vehicles the grid shows, and in which order. The page and the grid on it share one. */
@Injectable()
export class VehicleList {
  private readonly byPlate = new SearchPipe();
  private readonly byStatus = new FilterPipe();
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  /** Those that the answer to a refresh by hand lacked. They stay until the grid is left. */
  private readonly missing = signal<LiveRecord[]>([]);
  readonly vehicles = computed(() => [
    ...this.fleet.records(),
    ...this.missing().filter(({ vin }) => !this.fleet.record(vin)),
  ]);

  /** "All", "Vin" for those behind a chart's column, or a status. */
  private readonly opened = signal('All');
  readonly search = signal('');
  readonly showsTemperatures = signal(false);

  /** What stands above the status: the filter popup's result, or all vehicles by one of the sort keys. */
  private readonly arranged = signal<ListLook['arranged']>(undefined);
  readonly isFiltered = computed(() => this.arranged()?.by === 'popup');
  readonly sortedBy = computed(() => (this.isFiltered() ? undefined : (this.arranged()?.by as SortKey | undefined)));
  /** The status shown, unless the vehicles were chosen otherwise. */
  readonly status = computed(() => (this.arranged() || this.opened() === 'Vin' ? undefined : this.opened()));
  /** Whether vehicles are missing that no status tells: those outside a chart's column or a filter's result. */
  readonly isPicked = computed(() => !this.status() && !this.sortedBy());

  private readonly vins = computed(() => this.arranged()?.vins ?? this.session.data('vinGridViewData')?.data ?? []);
  readonly selected = computed(() => {
    const found = this.byPlate.transform(this.vehicles(), this.search());
    return this.byStatus.transform(found, this.status() ?? 'Vin', Infinity, this.vins()) ?? [];
  });

  /** Cards are drawn a few at a time. */
  readonly count = linkedSignal<unknown, number>({
    source: () => [this.search(), this.arranged(), this.opened()],
    computation: () => (hasCards() ? firstCards : Infinity),
  });
  readonly shown = computed(() => this.selected().slice(0, this.count()));

  /** How far the list is scrolled, and its order by a heading. */
  place: GridViewState = {};

  /** Today's alerts of the chosen vehicle. */
  readonly alertCount = signal(0);
  /** Counts the refreshes by hand. */
  readonly refreshes = signal(0);

  record(vin?: string) {
    return vin ? (this.fleet.record(vin) ?? this.missing().find(vehicle => vehicle.vin === vin)) : undefined;
  }

  look(): ListLook {
    return {
      opened: this.opened(),
      search: this.search(),
      showsTemperatures: this.showsTemperatures(),
      arranged: this.arranged(),
      count: this.count(),
      place: this.place,
    };
  }

  restore({ opened, search, showsTemperatures, arranged, count, place }: ListLook) {
    this.opened.set(opened);
    this.search.set(search);
    this.showsTemperatures.set(showsTemperatures);
    this.arranged.set(arranged);
    this.count.set(count);
    this.place = place;
    this.session.write('statusChanger', opened);
  }

  /** Shows the vehicles of a status and forgets any other choice. */
  open(type: string) {
    const status = sameAs[type] ?? type;
    this.arranged.set(undefined);
    this.session.remove('modalFilterData');
    this.opened.set(status);
    this.session.write('statusChanger', status);
  }

  openStatus({ type, count }: { type: string; count: number }) {
    if (count) return this.open(type);
    this.arranged.set(undefined);
    void this.dialogs.presentToast("You didn't have any vehicle to show");
  }

  /** All vehicles of the fleet, or without a key those of the status again. */
  sortBy(key: SortKey | '') {
    this.arranged.set(
      key ? { by: key, vins: sortVehicles(this.fleet.records(), key).map(({ vin }) => vin) } : undefined,
    );
  }

  /** Shows what the filter popup has left in the session. */
  takeFilter() {
    const picked = this.session.data('modalFilterData');
    this.arranged.set(picked?.length ? { by: 'popup', vins: picked.map(({ vin }) => vin) } : undefined);
  }

  begin(type: string) {
    this.search.set('');
    this.open(type);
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
