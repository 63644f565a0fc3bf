import { Component, computed, input } from '@angular/core';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import {
  ExecutiveSummary,
  ExecutiveSummaryCardComponent,
} from '@app/components/executive-summary-card/executive-summary-card.component';
import { durationHours } from '@app/services/dates';

/** How long a vehicle was stopped, running, idle and towed, how far it went, and how many alerts it raised. */
@Component({
  selector: 'app-overall-summary',
  imports: [ChartComponent, ExecutiveSummaryCardComponent],
  template: `
    <app-executive-summary-card [commonData]="rows()[0]" />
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
  `,
})
export class OverallSummaryPage {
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
}
