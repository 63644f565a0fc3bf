import { Component, computed, input } from '@angular/core';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { toDateFieldValue } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';
import { OdometerRow } from '../rows';

/** Approximate number of grid lines. */
const gridLineCount = 10;

/** Returns "25" for 2026-03-25. */
const getDayOfMonth = (date: string) => toDateFieldValue(date).split('-')[2] ?? '';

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
    const distances = this.rows().map(({ odometer }) => parseWholeNumber(odometer));
    const longestDistance = Math.max(...distances);
    // Kilometres between two grid lines. Below 5 km, this is 0, and the chart chooses the lines.
    const axisStep = Math.round(longestDistance / gridLineCount);
    const axis: Partial<Chart> = axisStep
      ? { axisStep, valueRange: [0, axisStep * Math.ceil(longestDistance / axisStep)] }
      : {};
    return {
      kind: 'columns',
      categories: this.rows().map(({ date }) => getDayOfMonth(date)),
      series: [{ name: 'Odometer in kilometers', values: distances }],
      colours: ['rgb(38, 194, 129)'],
      unit: ' km',
      ...axis,
    };
  });
}
