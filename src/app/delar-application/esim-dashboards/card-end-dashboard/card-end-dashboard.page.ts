import { Component, computed, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import {
  CardQuery,
  createDealerChoices,
  createSimCardFigures,
  emptyFigureCells,
  getInitialDealer,
  Stage,
  stageNames,
} from '../card-figures';
import { cardEndPeriods } from '../periods';
import { StageCountsComponent } from '../stage-counts.component';
import { CardEndGridComponent } from './dashboardgrid/card-end-grid.component';

const { names: periodNames, findRange } = cardEndPeriods;
const exportTitle = 'Renewal Analysis Dashboard';

/** Number of cards that expire in a given year, per provider. Only covers the selected period. */
export interface YearlyCardEndCounts {
  year: string | number;
  technojacks: number;
  sensorise: number;
  intalia: number;
  airtelm2m: number;
  total: number;
}

/**
 * Shows the cards that expire within a period, either as totals by year and provider or as a list for the selected
 * stage.
 */
@Component({
  selector: 'app-card-end-dashboard',
  imports: [
    CardEndGridComponent,
    ChoiceFieldComponent,
    formParts,
    IonButton,
    ListPage,
    PageComponent,
    StageCountsComponent,
  ],
  template: `
    <app-page heading="Card end dates">
      <section>
        <form class="tool" ignoreUnsaved [formRoot]="filterForm">
          @if (dealerChoices.canChooseDealer) {
            <app-choice-field
              class="tool"
              label="Dealer"
              placeholder="Dealer"
              [choices]="dealerChoices.dealers"
              [formField]="filterForm.dealer"
            />
          }
          <select aria-label="Period" [formField]="filterForm.period">
            @for (name of periodNames; track name) {
              <option [value]="name">{{ name }}</option>
            }
          </select>
          @if (isCustomPeriod()) {
            <app-input label="From" type="date" [formField]="filterForm.fromdate" />
            <app-input label="To" type="date" [formField]="filterForm.todate" />
          }
          <ion-button class="tool" type="submit">Submit</ion-button>
        </form>
        <app-stage-counts overviewLabel="By year" [counts]="figures.stageCounts" [(selectedStage)]="selectedStage" />
        @if (selectedStage(); as stage) {
          <app-list-page part [heading]="stageNames[stage]" [table]="figures.cardTable" />
        } @else {
          <app-list-page part heading="Card end dates by year" [table]="yearsTable" />
          <app-card-end-grid [asked]="cardQuery()" />
        }
      </section>
    </app-page>
  `,
  styles: `
    section {
      display: flex;
      flex-direction: column;
      gap: 8px;
      min-height: 100%;
    }
  `,
})
export class CardEndDashboardPage {
  private readonly dialogs = inject(Dialogs);

  protected readonly dealerChoices = createDealerChoices();
  protected readonly periodNames = periodNames;
  protected readonly stageNames = stageNames;

  private readonly filter = signal({
    dealer: getInitialDealer(),
    period: periodNames[0],
    fromdate: '',
    todate: '',
  });
  protected readonly filterForm = form(this.filter, { submission: { action: async () => this.applyFilter() } });
  /** Whether the user enters the dates instead of picking a named period. */
  protected readonly isCustomPeriod = computed(() => !findRange(this.filter().period));

  /** The filter behind the data on the page. Only changes when the user presses "Submit". */
  private readonly appliedFilter = signal(this.filter());
  protected readonly cardQuery = computed(() => toCardQuery(this.appliedFilter()));
  /** If `undefined`, the page shows the figures by year. */
  protected readonly selectedStage = signal<Stage | undefined>(undefined);

  protected readonly figures = createSimCardFigures({
    countsPath: '/esim/getDeviceEndCount',
    cardsPath: '/esim/getDeviceEnd',
    exportTitle,
    query: this.cardQuery,
    selectedStage: this.selectedStage,
  });
  protected readonly yearsTable: Table<YearlyCardEndCounts> = {
    rows: listResource(() => get('/esim/getCurrentMonthCardEndCount', { ...this.cardQuery() })),
    emptyMessage: 'No cards',
    emptyCells: emptyFigureCells,
    columns: [
      { field: 'year', title: 'Year', centred: true },
      { field: 'technojacks', title: 'Techno Jacks', kind: 'number', centred: true },
      { field: 'sensorise', title: 'Sensorise', kind: 'number', centred: true },
      { field: 'intalia', title: 'Intalia', kind: 'number', centred: true },
      { field: 'airtelm2m', title: 'Airtel M2M', kind: 'number', centred: true },
      { field: 'total', title: 'Total', kind: 'number', centred: true },
    ],
    exports: [excelFile(exportTitle)],
  };

  private applyFilter() {
    const rangeError = findRangeError(toCardQuery(this.filter()));
    if (rangeError) {
      void this.dialogs.showAlert(rangeError);
      return;
    }
    // Copy the filter, so pressing "Submit" reloads the data even if nothing has changed.
    this.appliedFilter.set({ ...this.filter() });
  }
}

/** Returns an error message if the date range is incomplete or ends before it starts, otherwise `undefined`. */
function findRangeError({ fromdate, todate }: CardQuery) {
  if (!fromdate || !todate) return 'Please Select Date Range';
  if (todate < fromdate) return 'Please ensure that the from date is earlier than the to date.';
  return undefined;
}

/** Converts the filter to a query. Without a dealer, the query covers all dealers. */
const toCardQuery = ({
  dealer,
  period,
  fromdate,
  todate,
}: CardQuery & { period: (typeof periodNames)[number] }): CardQuery => ({
  dealer: dealer || 'All',
  ...(findRange(period) ?? { fromdate, todate }),
});
