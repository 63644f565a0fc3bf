import { Component, computed, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { parseWholeNumber } from '@app/services/numbers';
import { DealerStackedChartComponent, DeviceCounts } from './dealer-stacked-chart.component';

/** Display names of the periods, keyed by the values that the server expects. */
const periodNames = {
  currentmonth: 'This month',
  lastmonth: 'Last month',
  currentyear: 'This year',
  customrange: 'Custom',
};

const initialOptions = { dealerOrProvider: '', period: 'currentmonth', fromDate: '', toDate: '' };

/**
 * A chart with a period filter and, if there are `choices`, a filter for the dealer or provider. Changes apply
 * immediately, except for a custom period, which only applies once the user presses "Apply".
 */
@Component({
  selector: 'app-count-panel',
  imports: [ChoiceFieldComponent, DealerStackedChartComponent, formParts, IonButton],
  template: `
    <app-dealer-stacked-chart
      [barName]="barName()"
      [dealerName]="appliedOptions().dealerOrProvider"
      [header]="appliedOptions().dealerOrProvider"
      [days]="appliedOptions().period"
      [fromDate]="appliedOptions().fromDate"
      [toDate]="appliedOptions().toDate"
      (deviceTotalActivatedCount)="showTotal($event, 'sales')"
      (deviceTotalPurchaseCount)="showTotal($event, 'purchased')"
      (endisMappedDevice)="showTotal($event, 'totalrenewalcount')"
    >
      @if (total() !== undefined) {
        <span>{{ total() }} in total</span>
      }
      <select
        [attr.aria-label]="'Period for ' + barName()"
        (change)="changeOptions({ period: $any($event.target).value })"
      >
        @for (period of periods; track period.value) {
          <option [value]="period.value" [selected]="period.value === selectedOptions().period">
            {{ period.name }}
          </option>
        }
      </select>
      @if (choices().length) {
        <app-choice-field
          class="tool"
          [label]="'Filter ' + barName()"
          [placeholder]="choices()[0]"
          [choices]="choices()"
          [value]="selectedOptions().dealerOrProvider"
          (valueChange)="changeOptions({ dealerOrProvider: $event || choices()[0] })"
        />
      }
      @if (selectedOptions().period === 'customrange') {
        <form class="tool" ignoreUnsaved [formRoot]="rangeForm">
          <app-input label="From" type="date" [formField]="rangeForm.fromDate" />
          <app-input label="To" type="date" [formField]="rangeForm.toDate" />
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

    /* On phones, put the dealer or provider filter on a line of its own. */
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
  /**
   * Dealers or providers to choose from. The first one is the default, and gets selected again if the user clears the
   * field.
   */
  readonly choices = input<readonly string[]>([]);

  protected readonly periods = Object.entries(periodNames).map(([value, name]) => ({ value, name }));
  /** What the user has selected in the filters. The chart only uses `appliedOptions`. */
  protected readonly selectedOptions = this.createOptionsSignal();
  protected readonly appliedOptions = this.createOptionsSignal();

  protected readonly rangeForm = form(this.selectedOptions, {
    submission: { action: async () => this.appliedOptions.set(this.selectedOptions()) },
  });

  /**
   * The applied options as a string, so we can tell when they change. "All" counts as no selection, because both mean
   * all dealers.
   */
  private readonly optionsKey = computed(() => {
    const { dealerOrProvider, period, fromDate, toDate } = this.appliedOptions();
    const selectedName = dealerOrProvider === 'All' ? '' : dealerOrProvider;
    return [selectedName, period, fromDate, toDate].join();
  });
  /**
   * Total number of devices sold, purchased or renewed, depending on the chart. Reset whenever the applied options
   * change, so we don't show a stale total.
   */
  protected readonly total = linkedSignal<unknown, number | undefined>({
    source: this.optionsKey,
    computation: () => undefined,
  });

  /**
   * Creates a signal for the filter options. Selects the first choice once the choices have loaded, but keeps the
   * period, because the user may already have changed it.
   */
  private createOptionsSignal() {
    return linkedSignal<readonly string[], typeof initialOptions>({
      source: this.choices,
      computation: ([firstChoice = ''], previous) => ({
        ...(previous?.value ?? initialOptions),
        dealerOrProvider: firstChoice,
      }),
    });
  }

  /** Adds up one field across all rows and shows the result as the total. */
  protected showTotal({ data: rows = [] }: DeviceCounts, countField: string) {
    const total = rows.reduce((sum, row) => sum + parseWholeNumber(row[countField]), 0);
    this.total.set(total);
  }

  /**
   * Changes some of the options. They apply immediately, unless the period is "Custom": then we wait for the user to
   * press "Apply". Once the chart shows a custom range, selecting another dealer or provider also applies immediately.
   * Otherwise, the chart would still show the previous one's numbers below the new name.
   */
  protected changeOptions(changes: Partial<typeof initialOptions>) {
    const options = { ...this.selectedOptions(), ...changes };
    if (options.period === 'customrange') {
      this.selectedOptions.set(options);
      const { dealerOrProvider } = options;
      const showsCustomRange = this.appliedOptions().period === 'customrange';
      if (showsCustomRange) this.appliedOptions.update(applied => ({ ...applied, dealerOrProvider }));
      return;
    }
    const optionsWithoutRange = { ...options, fromDate: '', toDate: '' };
    this.selectedOptions.set(optionsWithoutRange);
    this.appliedOptions.set(optionsWithoutRange);
  }
}
