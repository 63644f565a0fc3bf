import { Component, computed, inject, input, output } from '@angular/core';
import { map, Observable } from 'rxjs';
import { Chart } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { formatDay } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';
import { get, serverUrl } from '@app/services/server/request';
import { Server, parseRecordWithList } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { today } from '@app/services/today';

/** One row of counts. Servers may omit counts that are 0. */
type CountRow = Record<string, string | number | null | undefined>;
export interface DeviceCounts {
  data?: CountRow[];
}

interface ChartKind {
  path: string;
  /** Whose devices or SIM cards are counted. */
  devicesOf: 'selected dealer' | 'logged-in dealer' | 'SIM provider';
  categoryField: 'date' | 'status';
  /** Display names of the data series, keyed by the field that contains their values. */
  seriesNames: Record<string, string>;
  colours: string[];
}

const countsByStatus = { categoryField: 'status', seriesNames: { count1: 'Count' } } as const;

const simPurchases: ChartKind = {
  path: 'getSimPurchasedCount',
  devicesOf: 'SIM provider',
  ...countsByStatus,
  colours: ['#8e4eeb'],
};

const chartKinds: Record<string, ChartKind | undefined> = {
  'Device Sales': {
    path: 'getDealerDeviceSales',
    devicesOf: 'selected dealer',
    categoryField: 'date',
    seriesNames: { sales: 'Sales', Active: 'Active' },
    colours: ['#2458c5', '#1eb15d'],
  },
  'Device Mapped Details': {
    path: 'getDeviceMappeddetail',
    devicesOf: 'SIM provider',
    ...countsByStatus,
    colours: ['#1198aa'],
  },
  'Device Purchased': {
    path: 'getDevicePurchased',
    devicesOf: 'logged-in dealer',
    categoryField: 'date',
    seriesNames: { purchased: 'Purchased', Active: 'Active' },
    colours: ['#f28918', '#1eb15d'],
  },
  'Device Renewal': {
    path: 'getDealerDeviceRenewal',
    devicesOf: 'logged-in dealer',
    categoryField: 'date',
    seriesNames: { totalrenewalcount: 'Total Renewal Count', totalrenewalactivecount: 'Total Renewal Active Count' },
    colours: ['#d6437c', '#1198aa'],
  },
};

/**
 * Chart of the devices that were sold, mapped, purchased or renewed in a period, with data from the dealer portal.
 * `barName` is the heading, but also determines which of the `chartKinds` to load. With a heading that isn't listed
 * there, the chart shows the SIM cards purchased from a provider.
 */
@Component({
  selector: 'app-dealer-stacked-chart',
  imports: [ChartPanelComponent],
  template: `<app-chart-panel [heading]="barName()" [load]="loadChart"><ng-content /></app-chart-panel>`,
})
export class DealerStackedChartComponent {
  private readonly server = inject(Server);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly isBackOffice = inject(DealerSession).isBackOffice;

  readonly barName = input.required<string>();
  /** The selected dealer. Both "All" and an empty string mean all dealers. */
  readonly dealerName = input('');
  /** The selected SIM provider. */
  readonly header = input('');
  readonly days = input.required<string>();
  readonly fromDate = input('');
  readonly toDate = input('');

  readonly deviceTotalActivatedCount = output<DeviceCounts>();
  readonly deviceTotalPurchaseCount = output<DeviceCounts>();
  readonly endisMappedDevice = output<DeviceCounts>();

  /**
   * Settings for the current kind of chart. For renewals, the back office uses a separate endpoint that isn't limited
   * to the logged-in dealer.
   */
  private readonly chartKind = computed((): ChartKind => {
    const kind = chartKinds[this.barName()] ?? simPurchases;
    const coversAllDealers = this.barName() === 'Device Renewal' && this.isBackOffice;
    return coversAllDealers ? { ...kind, path: 'getDeviceRenewal', devicesOf: 'selected dealer' } : kind;
  });

  /**
   * The request for the counts. We compare it by URL, so switching from no dealer to "All" doesn't load the same data
   * again.
   */
  private readonly request = computed(
    () => {
      const url = serverUrl('portal', `/dealer/esim/${this.chartKind().path}`);
      return get(url, {
        ...this.buildOwnerParameter(),
        days: this.days(),
        fromdate: this.fromDate(),
        todate: this.toDate(),
      });
    },
    { equal: (previous, current) => previous.url === current.url },
  );

  protected readonly loadChart = (): Observable<Chart | null> => {
    // Read today's date, so the chart reloads at midnight. The server uses the current date to work out periods such as
    // "this month".
    today();
    return this.server.loadParsed(this.request(), parseCounts).pipe(
      map(counts => {
        if (!counts) return null;
        this.emitCounts(counts);
        return buildChart(this.chartKind(), counts.data ?? []);
      }),
    );
  };

  /** Returns the query parameter that determines whose devices or SIM cards are counted. */
  private buildOwnerParameter(): Record<string, string> {
    const { devicesOf } = this.chartKind();
    if (devicesOf === 'SIM provider') return { serviceprovider: this.header() };
    if (devicesOf === 'logged-in dealer') return { dealerid: this.dealer.userId };
    return { dealerid: this.dealerName() === 'All' ? '' : this.dealerName() };
  }

  /** Emits the counts so the parent component can show their total. Only sales, purchases and renewals have one. */
  private emitCounts(counts: DeviceCounts) {
    const name = this.barName();
    if (name === 'Device Sales') this.deviceTotalActivatedCount.emit(counts);
    if (name === 'Device Purchased') this.deviceTotalPurchaseCount.emit(counts);
    if (name === 'Device Renewal') this.endisMappedDevice.emit(counts);
  }
}

/** Parses the counts. Some endpoints return a bare list instead of a record that contains it. */
const parseCounts = (response: unknown) =>
  parseRecordWithList<DeviceCounts>(Array.isArray(response) ? { data: response } : response, 'data');

const buildChart = ({ categoryField, seriesNames, colours }: ChartKind, rows: CountRow[]): Chart => ({
  kind: 'columns',
  categories: rows.map(row => formatDay(row[categoryField] ?? '')),
  series: Object.entries(seriesNames).map(([field, name]) => ({
    name,
    values: rows.map(row => parseWholeNumber(row[field])),
  })),
  colours,
  valueTitle: 'Device Count',
});
