import { Component, computed, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { requireDateRange, upToToday } from '@app/blocks/form/days';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { createDealerChoices, createSimCardFigures, getInitialDealer, Stage } from '../card-figures';
import { activationPeriods } from '../periods';
import { StageCountsComponent } from '../stage-counts.component';

const { names: periodNames, findRange } = activationPeriods;
type Period = (typeof periodNames)[number];
const emptyRange = { fromdate: '', todate: '' };

/** Shows how many SIM cards were activated or renewed in a given period, and lists those at the selected stage. */
@Component({
  selector: 'app-card-activation-dashboard',
  imports: [
    ChoiceFieldComponent,
    FocusFirstEmpty,
    formParts,
    IonButton,
    ListPage,
    ModeSwitchComponent,
    StageCountsComponent,
  ],
  template: `
    <app-list-page heading="Card activations" [table]="figures.cardTable">
      <ng-container ngProjectAs="[search]">
        <div>
          @if (dealerChoices.canChooseDealer) {
            <app-choice-field
              appFocusFirstEmpty
              class="tool"
              label="Dealer"
              placeholder="Dealer"
              [choices]="dealerChoices.dealers"
              [value]="selectedDealer()"
              (valueChange)="selectDealer($event)"
            />
            <ion-button class="tool" fill="outline" (click)="reset()">Clear</ion-button>
          }
          <app-mode-switch
            label="Period"
            [modes]="periodNames"
            [mode]="selectedPeriod()"
            (modeChange)="selectPeriod($event)"
            (again)="reloadPeriod()"
          />
          @if (isCustomPeriod()) {
            <form class="tool" ignoreUnsaved [formRoot]="rangeForm">
              <app-input label="From" type="date" [formField]="rangeForm.fromdate" />
              <app-input label="To" type="date" [formField]="rangeForm.todate" />
              <ion-button class="tool" type="submit" fill="outline" [disabled]="!rangeForm().valid()">Apply</ion-button>
            </form>
          }
        </div>
        <app-stage-counts [counts]="figures.stageCounts" [(selectedStage)]="selectedStage" />
      </ng-container>
    </app-list-page>
  `,
  styles: `
    /* The dealer and period take up a full line. The card counts share the next line with the table's tools. */
    div {
      display: flex;
      flex: 1 0 100%;
      flex-wrap: wrap;
      align-items: start;
      gap: 8px;
      min-width: 0;
    }

    app-stage-counts {
      flex: 1;
    }
  `,
})
export class CardActivationDashboardPage {
  protected readonly dealerChoices = createDealerChoices();
  protected readonly selectedDealer = signal<string | undefined>(
    this.dealerChoices.canChooseDealer ? '' : getInitialDealer(),
  );

  protected readonly periodNames = periodNames;
  /** The selected period. Every `set` counts as a change, so that selecting the same period again reloads the data. */
  protected readonly selectedPeriod = signal<Period>('Today', { equal: () => false });
  /** Whether the user enters a date range instead of picking a predefined period. */
  protected readonly isCustomPeriod = computed(() => !findRange(this.selectedPeriod()));
  protected readonly selectedStage = signal<Stage | undefined>('CA');

  private readonly enteredRange = signal(emptyRange);
  /**
   * The custom date range, once it's been applied with "Apply" or by selecting a dealer. Ignored for predefined
   * periods.
   */
  private readonly appliedRange = signal<typeof emptyRange | undefined>(undefined);
  protected readonly rangeForm = form(
    this.enteredRange,
    ({ fromdate, todate }) => {
      requireDateRange(fromdate, todate);
      upToToday(todate);
    },
    { submission: { action: async () => this.appliedRange.set({ ...this.enteredRange() }) } },
  );

  /** Determines which cards to load. `undefined` until there's both a dealer and a date range. */
  private readonly cardQuery = computed(() => {
    const dealer = this.selectedDealer();
    const dateRange = this.isCustomPeriod() ? this.appliedRange() : findRange(this.selectedPeriod());
    return dealer && dateRange ? { dealer, ...dateRange } : undefined;
  });
  protected readonly figures = createSimCardFigures({
    countsPath: '/esim/getDeviceActivationCount',
    cardsPath: '/esim/getDeviceActivation',
    exportTitle: 'Card Activation Details',
    query: this.cardQuery,
    selectedStage: this.selectedStage,
  });

  /**
   * Selects a dealer, and also applies the custom date range if it's valid. If it isn't, the previously applied range
   * is cleared.
   */
  protected selectDealer(dealer?: string) {
    this.selectedDealer.set(dealer);
    this.appliedRange.set(this.rangeForm().valid() ? this.enteredRange() : undefined);
  }

  /** Selects a period and clears the date fields. */
  protected selectPeriod(period: Period) {
    this.selectedPeriod.set(period);
    this.appliedRange.set(undefined);
    this.rangeForm().reset(emptyRange);
  }

  /** Reloads the data if the user clicks the current period again. "Custom" has an "Apply" button for that. */
  protected reloadPeriod() {
    if (!this.isCustomPeriod()) this.selectPeriod(this.selectedPeriod());
  }

  /** Resets the page to its initial state, with no dealer selected. */
  protected reset() {
    this.selectedDealer.set('');
    this.selectedStage.set('CA');
    this.selectPeriod('Today');
    this.dealerChoices.dealers.reload();
  }
}
