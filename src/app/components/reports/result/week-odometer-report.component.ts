import { Component, computed, input } from '@angular/core';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { toDateFieldValue } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';
import { OdometerRow } from '../rows';

/** Result of the odometer report: a chart of the distance per day. */
@Component({
  selector: 'app-week-odometer-report',
  imports: [ChartComponent],
  template: `<app-chart label="Odometer in kilometers" [chart]="chart()" />`,
  styles: ':host { --chart-height: 400px; display: block }',
})
export class WeekOdometerReportComponent {
  readonly rows = input.required<readonly OdometerRow[]>();

  protected readonly chart = computed((): Chart => {
    const values = this.rows().map(({ odometer }) => parseWholeNumber(odometer));
    const maximum = Math.max(...values);
    // About ten grid lines.
    const step = Math.round(maximum / 10);
    return {
      kind: 'columns',
      categories: this.rows().map(({ date }) => toDateFieldValue(date).split('-')[2] ?? ''),
      series: [{ name: 'Odometer in kilometers', values }],
      colours: ['rgb(38, 194, 129)'],
      unit: ' km',
      ...(step && { step, range: [0, step * Math.ceil(maximum / step)] }),
    };
  });
}
