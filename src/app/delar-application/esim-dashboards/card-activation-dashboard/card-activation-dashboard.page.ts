import { Component, computed, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { dateRange, upToToday } from '@app/blocks/form/days';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { cardDealers, cardFigures, ownCards, Stage } from '../card-figures';
import { activationPeriods } from '../periods';
import { StageCountsComponent } from '../stage-counts.component';

const { names, daysOf } = activationPeriods;
type Period = (typeof names)[number];
const noDays = { fromdate: '', todate: '' };

/** Lists the cards that were activated or renewed in a period, by stage. */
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
    <app-list-page heading="Card activations" [table]="figures.table">
      <ng-container ngProjectAs="[search]">
        <div>
          @if (dealers.canChoose) {
            <app-choice-field
              appFocusFirstEmpty
              class="tool"
              label="Dealer"
              placeholder="Dealer"
              [choices]="dealers.all"
              [value]="dealer()"
              (valueChange)="chooseDealer($event)"
            />
            <ion-button class="tool" fill="outline" (click)="clear()">Clear</ion-button>
          }
          <app-mode-switch
            label="Period"
            [modes]="periods"
            [mode]="period()"
            (modeChange)="choose($event)"
            (again)="isOwn() || choose(period())"
          />
          @if (isOwn()) {
            <form class="tool" ignoreUnsaved [formRoot]="range">
              <app-input label="From" type="date" [formField]="range.fromdate" />
              <app-input label="To" type="date" [formField]="range.todate" />
              <ion-button class="tool" type="submit" fill="outline" [disabled]="!range().valid()">Apply</ion-button>
            </form>
          }
        </div>
        <app-stage-counts [counts]="figures.counts" [(chosen)]="stage" />
      </ng-container>
    </app-list-page>
  `,
  styles: `
    /* The dealer and the period have a line of their own. The figures below share theirs with the tools of the list. */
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
  protected readonly dealers = cardDealers();
  protected readonly dealer = signal<string | undefined>(this.dealers.canChoose ? '' : ownCards());

  protected readonly periods = names;
  /** The selected period. Every `set` counts as a change, so that selecting the same period again reloads the data. */
  protected readonly period = signal<Period>('Today', { equal: () => false });
  /** Whether the user enters the days instead of selecting a named period. */
  protected readonly isOwn = computed(() => !daysOf(this.period()));
  protected readonly stage = signal<Stage | undefined>('CA');

  private readonly typed = signal(noDays);
  /** The days that the user has applied. Used only if the period is "Custom". */
  private readonly applied = signal<typeof noDays | undefined>(undefined);
  protected readonly range = form(
    this.typed,
    ({ fromdate, todate }) => {
      dateRange(fromdate, todate);
      upToToday(todate);
    },
    { submission: { action: async () => this.applied.set({ ...this.typed() }) } },
  );

  /** The query for the cards; `undefined` until both a dealer and a period are selected. */
  private readonly asked = computed(() => {
    const days = this.isOwn() ? this.applied() : daysOf(this.period());
    const dealer = this.dealer();
    return dealer && days ? { dealer, ...days } : undefined;
  });
  protected readonly figures = cardFigures({
    counts: '/esim/getDeviceActivationCount',
    devices: '/esim/getDeviceActivation',
    title: 'Card Activation Details',
    asked: this.asked,
    stage: this.stage,
  });

  /** Selects a dealer. Also applies the days in the date fields if they are valid. */
  protected chooseDealer(dealer?: string) {
    this.dealer.set(dealer);
    this.applied.set(this.range().valid() ? this.typed() : undefined);
  }

  /** Selects a period and clears the date fields. */
  protected choose(period: Period) {
    this.period.set(period);
    this.applied.set(undefined);
    this.range().reset(noDays);
  }

  /** Restores the initial state of the page, without a dealer. */
  protected clear() {
    this.dealer.set('');
    this.stage.set('CA');
    this.choose('Today');
    this.dealers.all.reload();
  }
}
