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

/** Other names that servers and charts use for a status. */
const statusAliases: Record<string, string> = { Total: 'All', Notransmit: 'No Transmission' };

/** Vehicles that are shown regardless of the status: the result of the filter popup, or the whole fleet, sorted. */
type CustomList = { source: 'filter popup'; vins: string[] } | { source: 'sorting'; sortKey: SortKey; vins: string[] };

/** The side panels of the vehicle grid. */
export type PanelName = 'gridview' | 'livetrack' | 'trackhistory' | 'nearby' | 'reports' | 'geofence' | 'trip';

/** Everything that is restored when the user returns to the list with the back button. */
export interface ListState {
  statusFilter: string;
  searchText: string;
  showsTemperatures: boolean;
  customList?: CustomList;
  shownCount: number;
  viewState: VehicleList['viewState'];
}

/** Determines which vehicles the grid shows, and in which order. The page and its components share one instance. */
@Injectable()
export class VehicleList {
  private readonly searchPipe = new SearchPipe();
  private readonly filterPipe = new FilterPipe();
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  /** Vehicles that were missing in the response to a manual refresh. They stay in the list until the page closes. */
  private readonly missingVehicles = signal<LiveRecord[]>([]);
  readonly vehicles = computed(() => [
    ...this.fleet.records(),
    ...this.missingVehicles().filter(({ vin }) => !this.fleet.getRecord(vin)),
  ]);

  /** A status, "All", or "Vin" for the vehicles in the chart column that the user clicked. */
  private readonly statusFilter = signal('All');
  readonly searchText = signal('');
  readonly showsTemperatures = signal(false);

  /** If this is set, the status filter has no effect. */
  private readonly customList = signal<CustomList | undefined>(undefined);
  readonly isFiltered = computed(() => this.customList()?.source === 'filter popup');
  readonly sortedBy = computed(() => {
    const customList = this.customList();
    return customList?.source === 'sorting' ? customList.sortKey : undefined;
  });
  /** The status whose vehicles are shown, or "All"; `undefined` if a filter, a chart or the sorting determines them. */
  readonly activeStatus = computed(() => {
    const hasStatus = !this.customList() && this.statusFilter() !== 'Vin';
    return hasStatus ? this.statusFilter() : undefined;
  });
  /** Whether the list is limited to a chart's column or to the result of the filter popup. */
  readonly isLimitedToVins = computed(() => !this.activeStatus() && !this.sortedBy());

  /** The vehicles to show if no status is active. */
  private readonly listedVins = computed(
    () => this.customList()?.vins ?? this.session.getData('vinGridViewData')?.data ?? [],
  );
  readonly matchingVehicles = computed(() => {
    const foundVehicles = this.searchPipe.transform(this.vehicles(), this.searchText());
    return this.filterPipe.transform(foundVehicles, this.activeStatus() ?? 'Vin', Infinity, this.listedVins()) ?? [];
  });

  /** Number of rendered cards. Further ones are added while the user scrolls. */
  readonly shownCount = linkedSignal<unknown, number>({
    source: () => [this.searchText(), this.customList(), this.statusFilter()],
    computation: () => initialCardCount,
  });
  /** The vehicles to render. The table takes all at once. */
  readonly shownVehicles = computed(() =>
    isCardView() ? this.matchingVehicles().slice(0, this.shownCount()) : this.matchingVehicles(),
  );

  /** Scroll positions of the table and the cards, and the column that the table is sorted by. */
  viewState: GridViewState & { cardsTop?: number } = {};

  /** The panel beside the table. Kept here, because its component is destroyed when the list changes to cards. */
  readonly selectedPanel = signal<PanelName>('gridview');

  /** Number of today's alerts of the selected vehicle. */
  readonly alertCount = signal(0);
  /** Number of successful manual refreshes. The alerts in the side panel reload when this number changes. */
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
    // Restore the count last, because it is reset whenever one of the filters changes.
    this.shownCount.set(state.shownCount);
    this.viewState = state.viewState;
    this.session.write('statusChanger', state.statusFilter);
  }

  /** Shows the vehicles of a status, and removes the filter and the sorting. */
  setStatusFilter(type: string) {
    const status = statusAliases[type] ?? type;
    this.customList.set(undefined);
    this.session.remove('modalFilterData');
    this.statusFilter.set(status);
    this.session.write('statusChanger', status);
  }

  /**
   * Shows the vehicles of a status, or a message if there are none. Removes the filter and the sorting in both cases.
   */
  selectStatus({ type, count }: { type: string; count: number }) {
    if (count) {
      this.setStatusFilter(type);
      return;
    }
    this.customList.set(undefined);
    void this.dialogs.presentToast("You didn't have any vehicle to show");
  }

  /** Shows the whole fleet sorted by a key. An empty key returns to the vehicles of the status filter. */
  sortBy(sortKey: SortKey | '') {
    if (!sortKey) {
      this.customList.set(undefined);
      return;
    }
    const sortedVehicles = sortVehicles(this.fleet.records(), sortKey);
    this.customList.set({ source: 'sorting', sortKey, vins: sortedVehicles.map(({ vin }) => vin) });
  }

  /** Shows the vehicles that the filter popup has stored in the session. Without any, returns to the status filter. */
  applyFilter() {
    const filteredVehicles = this.session.getData('modalFilterData') ?? [];
    const hasResult = filteredVehicles.length > 0;
    this.customList.set(
      hasResult ? { source: 'filter popup', vins: filteredVehicles.map(({ vin }) => vin) } : undefined,
    );
  }

  /** Shows the vehicles of a status, and removes all other filters and the sorting. */
  reset(type: string) {
    this.searchText.set('');
    this.setStatusFilter(type);
  }

  /** Runs a manual refresh, and keeps the vehicles that are missing in its response. Returns whether it succeeded. */
  async refresh(refreshFleet: () => Promise<boolean>) {
    const previousVehicles = this.vehicles();
    const isRefreshed = await refreshFleet();
    if (!isRefreshed) return false;
    this.missingVehicles.set(previousVehicles.filter(({ vin }) => !this.fleet.getRecord(vin)));
    this.refreshCount.update(refreshCount => refreshCount + 1);
    return true;
  }
}
