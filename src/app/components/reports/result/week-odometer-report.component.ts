import { Component, computed, input } from '@angular/core';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { toDateFieldValue } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';
import { OdometerRow } from '../rows';

/** Grid lines up to the longest distance. Their step is rounded, so there may be a few more or fewer. */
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
    return {
      kind: 'columns',
      categories: this.rows().map(({ date }) => getDayOfMonth(date)),
      series: [{ name: 'Odometer in kilometers', values: distances }],
      colours: ['rgb(38, 194, 129)'],
      unit: ' km',
      ...buildAxisOptions(longestDistance),
    };
  });
}

function buildAxisOptions(longestDistance: number): Partial<Chart> {
  const kilometresBetweenLines = Math.round(longestDistance / gridLineCount);
  // Below 5 km, the chart chooses the lines.
  if (kilometresBetweenLines === 0) return {};
  const axisEnd = kilometresBetweenLines * Math.ceil(longestDistance / kilometresBetweenLines);
  return { axisStep: kilometresBetweenLines, valueRange: [0, axisEnd] };
}
