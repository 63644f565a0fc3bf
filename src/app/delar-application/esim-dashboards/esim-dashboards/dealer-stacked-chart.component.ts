import { Component, computed, inject, input, output } from '@angular/core';
import { map, Observable, tap } from 'rxjs';
import { Chart } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { formatDay } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';
import { get, serverUrl } from '@app/services/server/request';
import { Server, parseRecordWithList } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { today } from '@app/services/today';

/** One row of counts. Servers may omit counts that are 0. */
type Row = Record<string, string | number | null | undefined>;
export interface DeviceCounts {
  data?: Row[];
}

interface Kind {
  path: string;
  /** Whose devices are counted: those of the selected dealer, of the logged-in dealer or of a SIM provider. */
  of: 'chosen dealer' | 'own' | 'provider';
  category: 'date' | 'status';
  /** Names of the data series, by the field that contains their values. */
  series: Record<string, string>;
  colours: string[];
}

const counted = { category: 'status', series: { count1: 'Count' } } as const;

const simPurchased: Kind = { path: 'getSimPurchasedCount', of: 'provider', ...counted, colours: ['#8e4eeb'] };

const kinds: Record<string, Kind | undefined> = {
  'Device Sales': {
    path: 'getDealerDeviceSales',
    of: 'chosen dealer',
    category: 'date',
    series: { sales: 'Sales', Active: 'Active' },
    colours: ['#2458c5', '#1eb15d'],
  },
  'Device Mapped Details': { path: 'getDeviceMappeddetail', of: 'provider', ...counted, colours: ['#1198aa'] },
  'Device Purchased': {
    path: 'getDevicePurchased',
    of: 'own',
    category: 'date',
    series: { purchased: 'Purchased', Active: 'Active' },
    colours: ['#f28918', '#1eb15d'],
  },
  'Device Renewal': {
    path: 'getDealerDeviceRenewal',
    of: 'own',
    category: 'date',
    series: { totalrenewalcount: 'Total Renewal Count', totalrenewalactivecount: 'Total Renewal Active Count' },
    colours: ['#d6437c', '#1198aa'],
  },
};

/**
 * Chart of the devices that were sold, mapped, purchased or renewed in a period, with data from the dealer portal.
 * `barName` is the heading and selects the kind of data. With any other heading, the chart shows the SIM cards that
 * were purchased from a provider.
 */
@Component({
  selector: 'app-dealer-stacked-chart',
  imports: [ChartPanelComponent],
  template: `<app-chart-panel [heading]="barName()" [load]="load"><ng-content /></app-chart-panel>`,
})
export class DealerStackedChartComponent {
  private readonly server = inject(Server);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly isMaker = inject(DealerSession).isBackOffice;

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

  /** The kind of data in the chart. For renewals, the back office uses a different path, which covers all dealers. */
  private readonly kind = computed((): Kind => {
    const kind = kinds[this.barName()] ?? simPurchased;
    const isForMaker = this.barName() === 'Device Renewal' && this.isMaker;
    return isForMaker ? { ...kind, path: 'getDeviceRenewal', of: 'chosen dealer' } : kind;
  });

  /**
   * The request for the counts. Compared by URL, so that a change from no dealer to "All" doesn't send the same request
   * again.
   */
  private readonly request = computed(
    () => {
      const query = { ...this.counted(), days: this.days(), fromdate: this.fromDate(), todate: this.toDate() };
      return get(serverUrl('portal', `/dealer/esim/${this.kind().path}`), query);
    },
    { equal: (one, other) => one.url === other.url },
  );

  protected readonly load = (): Observable<Chart | null> => {
    // Read the current date, so that the chart reloads at midnight: the server calculates periods such as "this month"
    // from it.
    today();
    return this.server.loadParsed(this.request(), countsIn).pipe(
      tap(counts => counts && this.handOver(counts)),
      map(counts => counts && chartOf(this.kind(), counts.data ?? [])),
    );
  };

  /** Returns the query parameter that determines whose devices are counted. */
  private counted(): Record<string, string> {
    const { of } = this.kind();
    if (of === 'provider') return { serviceprovider: this.header() };
    if (of === 'own') return { dealerid: this.dealer.userId };
    return { dealerid: this.dealerName() === 'All' ? '' : this.dealerName() };
  }

  /** Emits the counts, so that the parent component can show their total. */
  private handOver(counts: DeviceCounts) {
    const name = this.barName();
    if (name === 'Device Sales') this.deviceTotalActivatedCount.emit(counts);
    if (name === 'Device Purchased') this.deviceTotalPurchaseCount.emit(counts);
    if (name === 'Device Renewal') this.endisMappedDevice.emit(counts);
  }
}

/** Parses the counts. For some kinds of data, the response is a bare list instead of a record with a list. */
const countsIn = (answer: unknown) =>
  parseRecordWithList<DeviceCounts>(Array.isArray(answer) ? { data: answer } : answer, 'data');

const chartOf = ({ category, series, colours }: Kind, rows: Row[]): Chart => ({
  kind: 'columns',
  categories: rows.map(row => formatDay(row[category] ?? '')),
  series: Object.entries(series).map(([field, name]) => ({
    name,
    values: rows.map(row => parseWholeNumber(row[field])),
  })),
  colours,
  valueTitle: 'Device Count',
});
