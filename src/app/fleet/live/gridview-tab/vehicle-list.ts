import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { edition } from '@env/editions';
import type { GridViewState } from '@app/blocks/data-grid/grid-engine';
import { Dialogs } from '@app/services/dialogs';
import { FilterPipe } from '@app/services/filters/filter.pipe';
import { SearchPipe } from '@app/services/filters/search.pipes';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { isPhoneLayout } from '@app/services/phone/device';
import { Session } from '@app/services/session/session';
import { SortKey, sortVehicles } from './sort-keys';

const initialCardCount = 20;

/** Whether the grid shows cards instead of a table: on phones, and in editions with action buttons on the cards. */
export const isCardView = () => isPhoneLayout() || edition().cardActions === 'direct';

/** Alternative status names that servers and charts use, with the status filter that each one stands for. */
const statusAliases: Record<string, string> = { Total: 'All', Notransmit: 'No Transmission' };

/** A list that overrides the status filter: either the filter popup's result, or the whole fleet in sorted order. */
type CustomList = { source: 'filter popup'; vins: string[] } | { source: 'sorting'; sortKey: SortKey; vins: string[] };

/** Panels that can open beside the vehicle list. */
export type PanelName = 'gridview' | 'livetrack' | 'trackhistory' | 'nearby' | 'reports' | 'geofence' | 'trip';

/** Everything we restore when the user comes back to the list with the back button. */
export interface ListState {
  statusFilter: string;
  searchText: string;
  showsTemperatures: boolean;
  customList?: CustomList;
  shownCount: number;
  viewState: VehicleList['viewState'];
}

/** Decides which vehicles the grid shows, and in what order. The page and its components share one instance. */
@Injectable()
export class VehicleList {
  private readonly searchPipe = new SearchPipe();
  private readonly filterPipe = new FilterPipe();
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  /**
   * Vehicles that were missing from the response to a manual refresh. We keep them in the list until the page closes.
   */
  private readonly missingVehicles = signal<LiveRecord[]>([]);
  readonly vehicles = computed(() => [
    ...this.fleet.records(),
    ...this.missingVehicles().filter(({ vin }) => !this.fleet.getRecord(vin)),
  ]);

  /** A status, "All", or "Vin" for the vehicles in the chart column that the user clicked. */
  private readonly statusFilter = signal('All');
  readonly searchText = signal('');
  readonly showsTemperatures = signal(false);

  /** Overrides the status filter if it's set. */
  private readonly customList = signal<CustomList | undefined>(undefined);
  readonly isFiltered = computed(() => this.customList()?.source === 'filter popup');
  readonly sortedBy = computed(() => {
    const customList = this.customList();
    return customList?.source === 'sorting' ? customList.sortKey : undefined;
  });
  /**
   * The status whose vehicles are shown, or "All". `undefined` if the list comes from the filter popup, a chart or
   * sorting instead.
   */
  readonly activeStatus = computed(() => {
    const hasStatus = !this.customList() && this.statusFilter() !== 'Vin';
    return hasStatus ? this.statusFilter() : undefined;
  });
  /** Whether the list only shows the vehicles from a chart column or from the filter popup. */
  readonly isLimitedToVins = computed(() => !this.activeStatus() && !this.sortedBy());

  /** VINs of the vehicles to show while no status is active. */
  private readonly listedVins = computed(
    () => this.customList()?.vins ?? this.session.getData('vinGridViewData')?.data ?? [],
  );
  readonly matchingVehicles = computed(() => {
    const foundVehicles = this.searchPipe.transform(this.vehicles(), this.searchText());
    return this.filterPipe.transform(foundVehicles, this.activeStatus() ?? 'Vin', Infinity, this.listedVins()) ?? [];
  });

  /** Number of cards to render. Grows as the user scrolls down. */
  readonly shownCount = linkedSignal<unknown, number>({
    source: () => [this.searchText(), this.customList(), this.statusFilter()],
    computation: () => initialCardCount,
  });
  /** The vehicles to show: a few at a time as cards, but all at once in the table. */
  readonly shownVehicles = computed(() =>
    isCardView() ? this.matchingVehicles().slice(0, this.shownCount()) : this.matchingVehicles(),
  );

  /** Scroll positions of the table and the cards, and the table's column sorting. */
  viewState: GridViewState & { cardsTop?: number } = {};

  /**
   * The panel that the user has selected beside the table. Stored here because the panel's component is destroyed when
   * the layout switches to cards.
   */
  readonly selectedPanel = signal<PanelName>('gridview');

  /** Number of alerts that the selected vehicle has had today. 0 while its details are closed or still loading. */
  readonly alertCount = signal(0);
  /** Number of successful manual refreshes. The side panel reloads its alerts whenever this changes. */
  readonly refreshCount = signal(0);

  findVehicle(vin?: string) {
    if (!vin) return undefined;
    return this.fleet.getRecord(vin) ?? this.missingVehicles().find(vehicle => vehicle.vin === vin);
  }

  getState(): ListState {
    return {
      statusFilter: this.statusFilter(),
      searchText: this.searchText(),
      showsTemperatures: this.showsTemperatures(),
      customList: this.customList(),
      shownCount: this.shownCount(),
      viewState: this.viewState,
    };
  }

  restoreState(state: ListState) {
    this.statusFilter.set(state.statusFilter);
    this.searchText.set(state.searchText);
    this.showsTemperatures.set(state.showsTemperatures);
    this.customList.set(state.customList);
    // Restore the count last, because changing any of the filters resets it.
    this.shownCount.set(state.shownCount);
    this.viewState = state.viewState;
    this.session.write('statusChanger', state.statusFilter);
  }

  /** Filters the list by a status, "All" or "Vin". Clears the filter popup's result and the sorting. */
  setStatusFilter(type: string) {
    const status = statusAliases[type] ?? type;
    this.customList.set(undefined);
    this.session.remove('modalFilterData');
    this.statusFilter.set(status);
    this.session.write('statusChanger', status);
  }

  /**
   * Shows the vehicles with the given status, or a message if there aren't any. Either way, clears the filter popup's
   * result and the sorting.
   */
  selectStatus({ type, count }: { type: string; count: number }) {
    if (count) {
      this.setStatusFilter(type);
      return;
    }
    this.customList.set(undefined);
    void this.dialogs.presentToast("You didn't have any vehicle to show");
  }

  /** Shows the whole fleet, sorted by the given key. An empty key goes back to the status filter. */
  sortBy(sortKey: SortKey | '') {
    if (!sortKey) {
      this.customList.set(undefined);
      return;
    }
    const sortedVehicles = sortVehicles(this.fleet.records(), sortKey);
    this.customList.set({ source: 'sorting', sortKey, vins: sortedVehicles.map(({ vin }) => vin) });
  }

  /**
   * Shows the vehicles that the filter popup has saved in the session. If there are none, goes back to the status
   * filter.
   */
  applyFilter() {
    const filteredVehicles = this.session.getData('modalFilterData') ?? [];
    const hasResult = filteredVehicles.length > 0;
    this.customList.set(
      hasResult ? { source: 'filter popup', vins: filteredVehicles.map(({ vin }) => vin) } : undefined,
    );
  }

  /** Filters the list by a status, "All" or "Vin". Clears the search, the filter popup's result and the sorting. */
  reset(type: string) {
    this.searchText.set('');
    this.setStatusFilter(type);
  }

  /**
   * Runs a manual refresh, but keeps vehicles that are missing from the response. Returns whether the refresh
   * succeeded.
   */
  async refresh(refreshFleet: () => Promise<boolean>) {
    const previousVehicles = this.vehicles();
    const isRefreshed = await refreshFleet();
    if (!isRefreshed) return false;
    this.missingVehicles.set(previousVehicles.filter(({ vin }) => !this.fleet.getRecord(vin)));
    this.refreshCount.update(refreshCount => refreshCount + 1);
    return true;
  }
}
