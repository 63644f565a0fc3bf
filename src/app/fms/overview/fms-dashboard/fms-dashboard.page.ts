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
import { Figures, TripCount, TripFigures } from './figures';
import { getPeriodDates, Period, periods } from './periods';

const nothing: Figures = { color: ['#4652a2'], type: [['No Data', 0]] };
const noTrips: TripFigures = { color: ['#e06b8f'], type: [['No Data', 0]], count: [{ close: 0, open: 0 }] };
const noSummary: EntrySummary = {
  TotalExpenseCount: 0,
  TotalExpense: 0,
  TotalIncomeCount: 0,
  List: 'Loss',
  TotalIncome: 0,
  value: '0',
};

const pies = [
  { id: 'OverallExpense', heading: 'Expenses by group', path: 'getFmsOverAllExpense' },
  { id: 'vehicleExpense', heading: 'Expenses by vehicle', path: 'getFmsVehicleExpense' },
  { id: 'fuelExpense', heading: 'Fuel by vehicle', path: 'getFmsFuelExpense' },
  { id: 'Overallincome', heading: 'Incomes by group', path: 'getFmsOverAllIncome' },
  { id: 'vehicleincome', heading: 'Incomes by vehicle', path: 'getFmsVehicleIncome' },
  { id: 'Profitablevehicle', heading: 'Profit by vehicle', path: 'getFmsProfitVehicle' },
  { id: 'Lossable', heading: 'Loss by vehicle', path: 'getFmsLossVehicle' },
];

/** Charts of the income, expenses and trips of a haulier's vehicles in a period. */
@Component({
  selector: 'app-fms-dashboard',
  imports: [ResourceStatusComponent, ChartPanelComponent, FiguresComponent, ModeSwitchComponent, PageComponent],
  template: `
    <app-page heading="Income and expense">
      <app-mode-switch label="Period" [modes]="periods" [(mode)]="period" />
      <div class="pies">
        <app-resource-status class="panel" [resource]="summary"
          ><app-figures large [totals]="sums()"
        /></app-resource-status>
        @for (pie of pies; track pie.id) {
          <app-chart-panel [id]="pie.id" [heading]="pie.heading" [load]="pie.load" />
        }
        <app-chart-panel id="Overalltrip" heading="Trips" [load]="loadTrips">
          @if (trips(); as count) {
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
  private readonly days = computed(() => getPeriodDates(this.period(), parseDay(today())));

  protected readonly summary = listResource<EntrySummary>(() => this.request('getOverAllIncomeAndExpense'));
  protected readonly sums = computed(() => {
    const [{ TotalIncome, TotalIncomeCount, TotalExpense, TotalExpenseCount, List, value } = noSummary] =
      this.summary.value();
    return [
      [`Total Income (${TotalIncomeCount ?? '–'})`, TotalIncome] as const,
      [`Total Expense (${TotalExpenseCount ?? '–'})`, TotalExpense] as const,
      ...(List ? [[List, value] as const] : []),
    ];
  });

  protected readonly pies = pies.map(pie => ({
    ...pie,
    load: () =>
      this.ask(pie.path, nothing).pipe(
        map(figures => figures && { ...pieOf(pie.heading, figures), legend: sumAndName }),
      ),
  }));

  /** Number of open and closed trips. Reset when the user selects another period. */
  protected readonly trips = linkedSignal<unknown, TripCount | undefined>({
    source: this.days,
    computation: () => undefined,
  });
  protected readonly loadTrips = () =>
    this.ask('getTripChart', noTrips).pipe(
      tap(figures => this.trips.set(figures?.count?.[0])),
      map(figures => figures && pieOf('Trips', figures)),
    );

  constructor() {
    inject(ExitQuestion).askOnBackButton();
  }

  private ask<T extends Figures>(path: string, none: T) {
    return this.server.loadRecord<T>(this.request(path)).pipe(
      map(answer => {
        if (answer && !Object.keys(answer).length) return none;
        return Array.isArray(answer?.type) ? answer : null;
      }),
    );
  }

  private request(path: string) {
    return get(serverUrl('fmsUrl', `/dashboard/${path}`), {
      companyid: this.session.user().companyId,
      ...this.days(),
    });
  }
}

const sumAndName = ({ category, value }: Point) => `${formatAmount(value)}  ${category}`;

/** Builds a pie chart. Negative values, such as losses, become positive, because a slice can't be negative. */
const pieOf = (name: string, { color, type }: Figures): Chart => ({
  kind: 'pie',
  categories: type.map(([slice]) => slice),
  series: [{ name, values: type.map(([, value]) => Math.abs(parseNumber(value)) || 0) }],
  colours: color,
  tooltip: ({ category, percentage: share }) => [`${category}\nPercentage: `, `${share.toFixed(1)}%`],
});
