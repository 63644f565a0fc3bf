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

const initialCardCount = 20;

/** Whether the grid shows cards instead of a table: on phones, and in editions with action buttons on the cards. */
export const hasCards = () => phoneLayout.matches || edition().cardActions === 'direct';

/** Other names that servers and charts use for a status. */
const statusAliases: Record<string, string> = { Total: 'All', Notransmit: 'No Transmission' };

/** The state of the list, as the user has left it. */
export interface ListState {
  opened: string;
  search: string;
  showsTemperatures: boolean;
  arrangement?: { by: SortKey | 'popup'; vins: string[] };
  count: number;
  place: GridViewState;
}

/** Holds which vehicles the grid shows, and in which order. The page and its components share one instance. */
@Injectable()
export class VehicleList {
  private readonly byPlate = new SearchPipe();
  private readonly byStatus = new FilterPipe();
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  /** Vehicles that were missing in the response to a manual refresh. They stay in the list until the page closes. */
  private readonly missingVehicles = signal<LiveRecord[]>([]);
  readonly vehicles = computed(() => [
    ...this.fleet.records(),
    ...this.missingVehicles().filter(({ vin }) => !this.fleet.getRecord(vin)),
  ]);

  /** A status, "All", or "Vin" for the vehicles of a chart's column. */
  private readonly opened = signal('All');
  readonly search = signal('');
  readonly showsTemperatures = signal(false);

  /** Takes precedence over the status: the result of the filter popup, or all vehicles sorted by a key. */
  private readonly arrangement = signal<ListState['arrangement']>(undefined);
  readonly isFiltered = computed(() => this.arrangement()?.by === 'popup');
  readonly sortedBy = computed(() => (this.isFiltered() ? undefined : (this.arrangement()?.by as SortKey | undefined)));
  /** The status shown, or `undefined` if the list comes from the filter, the sorting or a chart. */
  readonly status = computed(() => (this.arrangement() || this.opened() === 'Vin' ? undefined : this.opened()));
  /** Whether the list is limited to a chart's column or to the result of the filter popup. */
  readonly isPicked = computed(() => !this.status() && !this.sortedBy());

  private readonly vins = computed(
    () => this.arrangement()?.vins ?? this.session.getData('vinGridViewData')?.data ?? [],
  );
  readonly selected = computed(() => {
    const found = this.byPlate.transform(this.vehicles(), this.search());
    return this.byStatus.transform(found, this.status() ?? 'Vin', Infinity, this.vins()) ?? [];
  });

  /** Number of rendered vehicles. Cards are added while the user scrolls; the table takes all vehicles at once. */
  readonly count = linkedSignal<unknown, number>({
    source: () => [this.search(), this.arrangement(), this.opened()],
    computation: () => (hasCards() ? initialCardCount : Infinity),
  });
  readonly shown = computed(() => this.selected().slice(0, this.count()));

  /** Scroll position of the list, and the column that it is sorted by. */
  place: GridViewState = {};

  /** Number of today's alerts of the selected vehicle. */
  readonly alertCount = signal(0);
  /** Number of successful manual refreshes. Other resources reload when it changes. */
  readonly refreshes = signal(0);

  record(vin?: string) {
    return vin ? (this.fleet.getRecord(vin) ?? this.missingVehicles().find(vehicle => vehicle.vin === vin)) : undefined;
  }

  getState(): ListState {
    return {
      opened: this.opened(),
      search: this.search(),
      showsTemperatures: this.showsTemperatures(),
      arrangement: this.arrangement(),
      count: this.count(),
      place: this.place,
    };
  }

  restore({ opened, search, showsTemperatures, arrangement, count, place }: ListState) {
    this.opened.set(opened);
    this.search.set(search);
    this.showsTemperatures.set(showsTemperatures);
    this.arrangement.set(arrangement);
    this.count.set(count);
    this.place = place;
    this.session.write('statusChanger', opened);
  }

  /** Shows the vehicles of a status, and removes the filter and the sorting. */
  open(type: string) {
    const status = statusAliases[type] ?? type;
    this.arrangement.set(undefined);
    this.session.remove('modalFilterData');
    this.opened.set(status);
    this.session.write('statusChanger', status);
  }

  openStatus({ type, count }: { type: string; count: number }) {
    if (count) return this.open(type);
    this.arrangement.set(undefined);
    void this.dialogs.presentToast("You didn't have any vehicle to show");
  }

  /** Shows the whole fleet sorted by a key. An empty key returns to the vehicles of the status. */
  sortBy(key: SortKey | '') {
    this.arrangement.set(
      key ? { by: key, vins: sortVehicles(this.fleet.records(), key).map(({ vin }) => vin) } : undefined,
    );
  }

  /** Shows the vehicles that the filter popup has stored in the session. */
  applyFilter() {
    const picked = this.session.getData('modalFilterData');
    this.arrangement.set(picked?.length ? { by: 'popup', vins: picked.map(({ vin }) => vin) } : undefined);
  }

  reset(type: string) {
    this.search.set('');
    this.open(type);
  }

  /** Runs a manual refresh, and keeps the vehicles that are missing in its response. Returns whether it succeeded. */
  async refresh(refreshFleet: () => Promise<boolean>) {
    const previousVehicles = this.vehicles();
    const isRefreshed = await refreshFleet();
    if (!isRefreshed) return false;
    this.missingVehicles.set(previousVehicles.filter(({ vin }) => !this.fleet.getRecord(vin)));
    this.refreshes.update(n => n + 1);
    return true;
  }
}
