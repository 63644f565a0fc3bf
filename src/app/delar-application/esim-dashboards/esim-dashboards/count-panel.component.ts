import { Component, computed, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { parseWholeNumber } from '@app/services/numbers';
import { DealerStackedChartComponent, DeviceCounts } from './dealer-stacked-chart.component';

/** Names of the periods, by the values that the dealer portal expects. */
const periods = {
  currentmonth: 'This month',
  lastmonth: 'Last month',
  currentyear: 'This year',
  customrange: 'Custom',
};

const start = { chosen: '', days: 'currentmonth', fromDate: '', toDate: '' };

/**
 * A chart with its own period and, if there are `choices`, its own dealer or provider. A new selection takes effect
 * immediately, but with the period "Custom" only when the user presses "Apply".
 */
@Component({
  selector: 'app-count-panel',
  imports: [ChoiceFieldComponent, DealerStackedChartComponent, formParts, IonButton],
  template: `
    <app-dealer-stacked-chart
      [barName]="barName()"
      [dealerName]="applied().chosen"
      [header]="applied().chosen"
      [days]="applied().days"
      [fromDate]="applied().fromDate"
      [toDate]="applied().toDate"
      (deviceTotalActivatedCount)="count($event, 'sales')"
      (deviceTotalPurchaseCount)="count($event, 'purchased')"
      (endisMappedDevice)="count($event, 'totalrenewalcount')"
    >
      @if (total() !== undefined) {
        <span>{{ total() }} in total</span>
      }
      <select [attr.aria-label]="'Period for ' + barName()" (change)="choose({ days: $any($event.target).value })">
        @for (each of periods; track each[0]) {
          <option [value]="each[0]" [selected]="each[0] === choice().days">{{ each[1] }}</option>
        }
      </select>
      @if (choices().length) {
        <app-choice-field
          class="tool"
          [label]="'Filter ' + barName()"
          [placeholder]="choices()[0]"
          [choices]="choices()"
          [value]="choice().chosen"
          (valueChange)="choose({ chosen: $event || choices()[0] })"
        />
      }
      @if (choice().days === 'customrange') {
        <form class="tool" ignoreUnsaved [formRoot]="range">
          <app-input label="From" type="date" [formField]="range.fromDate" />
          <app-input label="To" type="date" [formField]="range.toDate" />
          <ion-button class="tool" type="submit" fill="outline">Apply</ion-button>
        </form>
      }
    </app-dealer-stacked-chart>
  `,
  styles: `
    span {
      color: var(--ink-soft);
      font-size: var(--text-note);
    }

    form {
      margin-top: 8px;
    }

    /* On phones, the dealer or provider has a line of its own. */
    @media (max-width: 767px) {
      app-choice-field.tool {
        flex-basis: 100%;
        margin-top: 8px;
      }
    }
  `,
})
export class CountPanelComponent {
  readonly barName = input.required<string>();
  /** Dealers or providers to choose from. The first one is selected initially and when the user clears the field. */
  readonly choices = input<readonly string[]>([]);

  protected readonly periods = Object.entries(periods);
  /** The selected options. The chart uses them only once they are in `applied`. */
  protected readonly choice = this.withFirstChoice();
  protected readonly applied = this.withFirstChoice();

  protected readonly range = form(this.choice, {
    submission: { action: async () => this.applied.set(this.choice()) },
  });

  /** The applied options as one string, to detect changes. "All" and an empty selection are the same. */
  private readonly question = computed(() => {
    const { chosen, ...rest } = this.applied();
    return Object.values({ ...rest, chosen: chosen === 'All' ? '' : chosen }).join();
  });
  /**
   * Sum of the counts in the chart. Reset to `undefined` when the applied options change, so that no stale sum is
   * shown.
   */
  protected readonly total = linkedSignal<unknown, number | undefined>({
    source: this.question,
    computation: () => undefined,
  });

  /**
   * Creates a signal with the selected options. When the choices have loaded, the first one is selected. The period
   * stays, because the user may already have changed it.
   */
  private withFirstChoice() {
    return linkedSignal<readonly string[], typeof start>({
      source: this.choices,
      computation: ([first = ''], before) => ({ ...(before?.value ?? start), chosen: first }),
    });
  }

  /** Adds up one field of all rows and shows the sum as the total. */
  protected count({ data = [] }: DeviceCounts, field: string) {
    this.total.set(data.reduce((sum, row) => sum + parseWholeNumber(row[field]), 0));
  }

  /** Changes some of the options. They are applied immediately, except for a custom range. */
  protected choose(change: Partial<typeof start>) {
    const choice = { ...this.choice(), ...change };
    const isRange = choice.days === 'customrange';
    this.choice.set(isRange ? choice : { ...choice, fromDate: '', toDate: '' });
    if (!isRange) this.applied.set(this.choice());
  }
}
