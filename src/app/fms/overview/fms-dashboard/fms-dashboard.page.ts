import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { map, tap } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { Chart, Point } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { formatAmount } from '@app/blocks/data-grid/column';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { FiguresComponent } from '@app/components/books/figures.component';
import { EntrySummary } from '@app/components/books/summary';
import { parseDay } from '@app/services/dates';
import { ExitQuestion } from '@app/services/exit-question';
import { listResource } from '@app/services/server-resource';
import { parseNumber } from '@app/services/numbers';
import { get, serverUrl } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { today } from '@app/services/today';
import { PieData, TripCount, TripPieData } from './figures';
import { getPeriodDates, Period, periods } from './periods';

/** Placeholders for when the server has no data for the selected period. */
const emptyPie: PieData = { color: ['#4652a2'], type: [['No Data', 0]] };
const emptyTripPie: TripPieData = { color: ['#e06b8f'], type: [['No Data', 0]], count: [{ close: 0, open: 0 }] };
const emptySummary: EntrySummary = {
  TotalExpenseCount: 0,
  TotalExpense: 0,
  TotalIncomeCount: 0,
  List: 'Loss',
  TotalIncome: 0,
  value: '0',
};

const entryPies = [
  { id: 'OverallExpense', heading: 'Expenses by group', path: 'getFmsOverAllExpense' },
  { id: 'vehicleExpense', heading: 'Expenses by vehicle', path: 'getFmsVehicleExpense' },
  { id: 'fuelExpense', heading: 'Fuel by vehicle', path: 'getFmsFuelExpense' },
  { id: 'Overallincome', heading: 'Incomes by group', path: 'getFmsOverAllIncome' },
  { id: 'vehicleincome', heading: 'Incomes by vehicle', path: 'getFmsVehicleIncome' },
  { id: 'Profitablevehicle', heading: 'Profit by vehicle', path: 'getFmsProfitVehicle' },
  { id: 'Lossable', heading: 'Loss by vehicle', path: 'getFmsLossVehicle' },
];

/** Dashboard with charts of a haulier's income, expenses and trips in the selected period. */
@Component({
  selector: 'app-fms-dashboard',
  imports: [ResourceStatusComponent, ChartPanelComponent, FiguresComponent, ModeSwitchComponent, PageComponent],
  template: `
    <app-page heading="Income and expense">
      <app-mode-switch label="Period" [modes]="periods" [(mode)]="period" />
      <div class="pies">
        <app-resource-status class="panel" [resource]="summary"
          ><app-figures large [totals]="totals()"
        /></app-resource-status>
        @for (pie of entryPies; track pie.id) {
          <app-chart-panel [id]="pie.id" [heading]="pie.heading" [load]="pie.load" />
        }
        <app-chart-panel id="Overalltrip" heading="Trips" [load]="loadTripPie">
          @if (tripCount(); as count) {
            <span>{{ count.open }} open, {{ count.close }} closed</span>
          }
        </app-chart-panel>
      </div>
    </app-page>
  `,
  styleUrl: './fms-dashboard.page.css',
})
export class FmsDashboardPage {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly periods = periods;
  protected readonly period = signal<Period>('Yesterday');
  private readonly periodDates = computed(() => getPeriodDates(this.period(), parseDay(today())));

  protected readonly summary = listResource<EntrySummary>(() => this.buildRequest('getOverAllIncomeAndExpense'));
  /** Totals for the selected period, as pairs of label and amount. */
  protected readonly totals = computed(() => {
    const [summary = emptySummary] = this.summary.value();
    const totals: [label: string, amount: string | number][] = [
      [`Total Income (${summary.TotalIncomeCount ?? '–'})`, summary.TotalIncome],
      [`Total Expense (${summary.TotalExpenseCount ?? '–'})`, summary.TotalExpense],
    ];
    const { List: profitOrLoss, value: balance } = summary;
    if (profitOrLoss) totals.push([profitOrLoss, balance]);
    return totals;
  });

  protected readonly entryPies = entryPies.map(({ id, heading, path }) => ({
    id,
    heading,
    load: () =>
      this.loadFigures(path, emptyPie).pipe(
        map(figures => figures && { ...buildPieChart(heading, figures), legend: formatLegendText }),
      ),
  }));

  /** Number of open and closed trips. Reset when the period changes. */
  protected readonly tripCount = linkedSignal<unknown, TripCount | undefined>({
    source: this.periodDates,
    computation: () => undefined,
  });
  protected readonly loadTripPie = () =>
    this.loadFigures('getTripChart', emptyTripPie).pipe(
      tap(figures => this.tripCount.set(figures?.count?.[0])),
      map(figures => figures && buildPieChart('Trips', figures)),
    );

  constructor() {
    inject(ExitQuestion).askOnBackButton();
  }

  /**
   * Loads the data for a pie chart. Emits `emptyFigures` if the server has no data, and `null` if there's no valid
   * response.
   */
  private loadFigures<T extends PieData>(path: string, emptyFigures: T) {
    return this.server.loadRecord<T>(this.buildRequest(path)).pipe(
      map(figures => {
        if (!figures) return null;
        if (!Object.keys(figures).length) return emptyFigures;
        return Array.isArray(figures.type) ? figures : null;
      }),
    );
  }

  private buildRequest(path: string) {
    return get(serverUrl('fmsUrl', `/dashboard/${path}`), {
      companyid: this.session.user().companyId,
      ...this.periodDates(),
    });
  }
}

const formatLegendText = ({ category, value }: Point) => `${formatAmount(value)}  ${category}`;

/** Builds a pie chart. Negative values, such as losses, become positive, because a slice can't be negative. */
const buildPieChart = (name: string, { color, type: slices }: PieData): Chart => ({
  kind: 'pie',
  categories: slices.map(([sliceName]) => sliceName),
  series: [{ name, values: slices.map(([, value]) => Math.abs(parseNumber(value)) || 0) }],
  colours: color,
  tooltip: ({ category, percentage: share }) => [`${category}\nPercentage: `, `${share.toFixed(1)}%`],
});
