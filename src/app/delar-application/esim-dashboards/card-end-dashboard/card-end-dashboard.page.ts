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
import { Asked, cardDealers, cardFigures, noFigure, ownCards, Stage, stages } from '../card-figures';
import { endPeriods } from '../periods';
import { StageCountsComponent } from '../stage-counts.component';
import { CardEndGridComponent } from './dashboardgrid/card-end-grid.component';

const { names, daysOf } = endPeriods;
const title = 'Renewal Analysis Dashboard';

/** Number of cards that end in a year, by provider. */
export interface EndingYear {
  year: string | number;
  technojacks: number;
  sensorise: number;
  intalia: number;
  airtelm2m: number;
  total: number;
}

/** Shows the cards that end in a period: either their number by year and provider, or a list of those at one stage. */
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
        <form class="tool" ignoreUnsaved [formRoot]="choice">
          @if (dealers.canChoose) {
            <app-choice-field
              class="tool"
              label="Dealer"
              placeholder="Dealer"
              [choices]="dealers.all"
              [formField]="choice.dealer"
            />
          }
          <select aria-label="Period" [formField]="choice.period">
            @for (name of periods; track name) {
              <option [value]="name">{{ name }}</option>
            }
          </select>
          @if (isOwn()) {
            <app-input label="From" type="date" [formField]="choice.fromdate" />
            <app-input label="To" type="date" [formField]="choice.todate" />
          }
          <ion-button class="tool" type="submit">Submit</ion-button>
        </form>
        <app-stage-counts overview="By year" [counts]="figures.counts" [(chosen)]="stage" />
        @if (stage(); as stage) {
          <app-list-page part [heading]="stages[stage]" [table]="figures.table" />
        } @else {
          <app-list-page part heading="Card end dates by year" [table]="years" />
          <app-card-end-grid [asked]="asked()" />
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

  protected readonly dealers = cardDealers();
  protected readonly periods = names;
  protected readonly stages = stages;

  private readonly draft = signal({
    dealer: ownCards(),
    period: names[0],
    fromdate: '',
    todate: '',
  });
  protected readonly choice = form(this.draft, { submission: { action: async () => this.submit() } });
  /** Whether the user enters the days instead of selecting a named period. */
  protected readonly isOwn = computed(() => !daysOf(this.draft().period));

  /** The entries that were submitted last. Submitting the same entries again reloads the data. */
  private readonly submitted = signal(this.draft());
  protected readonly asked = computed(() => askedWith(this.submitted()));
  /** The selected stage. If `undefined`, the page shows the figures by year. */
  protected readonly stage = signal<Stage | undefined>(undefined);

  protected readonly figures = cardFigures({
    counts: '/esim/getDeviceEndCount',
    devices: '/esim/getDeviceEnd',
    title,
    asked: this.asked,
    stage: this.stage,
  });
  protected readonly years: Table<EndingYear> = {
    rows: listResource(() => get('/esim/getCurrentMonthCardEndCount', { ...this.asked() })),
    emptyMessage: 'No cards',
    emptyCells: noFigure,
    columns: [
      { field: 'year', title: 'Year', centred: true },
      { field: 'technojacks', title: 'Techno Jacks', kind: 'number', centred: true },
      { field: 'sensorise', title: 'Sensorise', kind: 'number', centred: true },
      { field: 'intalia', title: 'Intalia', kind: 'number', centred: true },
      { field: 'airtelm2m', title: 'Airtel M2M', kind: 'number', centred: true },
      { field: 'total', title: 'Total', kind: 'number', centred: true },
    ],
    exports: [excelFile(title)],
  };

  /** Applies the entries, unless the range of days is incomplete or ends before it starts. */
  private submit() {
    const entries = { ...this.draft() };
    const { fromdate, todate } = askedWith(entries);
    const problem =
      (!(fromdate && todate) && 'Please Select Date Range') ||
      (todate < fromdate && 'Please ensure that the from date is earlier than the to date.');
    if (problem) void this.dialogs.showConfirm(problem);
    else this.submitted.set(entries);
  }
}

/** Converts the entries of the form to a query. Without a dealer, the query covers all dealers. */
const askedWith = ({ dealer, period, fromdate, todate }: Asked & { period: (typeof names)[number] }): Asked => ({
  dealer: dealer || 'All',
  ...(daysOf(period) ?? { fromdate, todate }),
});
