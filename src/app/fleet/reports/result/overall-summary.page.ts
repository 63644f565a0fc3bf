import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { Popups } from '@app/blocks/popup/popups';
import {
  ExecutiveSummary,
  ExecutiveSummaryCardComponent,
} from '@app/components/executive-summary-card/executive-summary-card.component';
import { durationHours } from '@app/services/dates';
import { LiveFleet } from '@app/services/live/live-fleet';
import { RowTrackPage } from './row-track.page';

/** How long a vehicle was stopped, running, idle and towed, how far it went, and how many alerts it raised. */
@Component({
  selector: 'app-overall-summary',
  imports: [ChartComponent, ExecutiveSummaryCardComponent, IonButton],
  template: `
    <div>
      <app-executive-summary-card [commonData]="rows()[0]" />
      <ion-button class="tool" fill="outline" (click)="showTrackingHistory()">Track history</ion-button>
    </div>
    <app-chart label="Status in days" [chart]="chart()" />
  `,
  styles: `
    :host {
      --chart-height: 320px;

      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(320px, 100%), 1fr));
      align-items: start;
      gap: 16px;
    }

    ion-button {
      margin-top: 8px;
    }
  `,
})
export class OverallSummaryPage {
  private readonly fleet = inject(LiveFleet);
  private readonly popups = inject(Popups);

  readonly rows = input.required<readonly ExecutiveSummary[]>();

  protected readonly chart = computed((): Chart => {
    const { stopDuration, runningDuration, idleDuration, towedDuration } = this.rows()[0];
    const hours = [stopDuration, runningDuration, idleDuration, towedDuration].map(durationHours);
    return {
      kind: 'ring',
      categories: ['Stop', 'Running', 'Idle', 'Towed'],
      series: [{ name: 'Status in days', values: hours.map(value => Math.round(value * 100) / 100) }],
      colours: ['#eb3636', '#36eb9d', '#36a2eb', '#eb368d'],
      unit: ' h',
      tip: ({ category, share }) => [`${category} : ${Math.floor(share + 0.5)}%`],
    };
  });

  /** The row names its vehicle by the plate alone. */
  protected showTrackingHistory() {
    const { plateNo, begin: begintime, end: endtime } = this.rows()[0];
    const vin = this.fleet.records().find(vehicle => vehicle.plateNo === plateNo)?.vin;
    if (vin) void this.popups.open(RowTrackPage, { report: { vin, plateNo, begintime, endtime } });
  }
}
