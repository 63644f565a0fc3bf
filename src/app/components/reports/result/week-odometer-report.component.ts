import { Component, computed, input } from '@angular/core';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { toDateFieldValue } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';
import { OdometerRow } from '../rows';

/** Target number of grid lines. We round the distance between them to whole kilometres, so the actual number varies. */
const gridLineCount = 10;

/** Returns "25" for 2026-03-25. */
const getDayOfMonth = (date: string) => toDateFieldValue(date).split('-')[2] ?? '';

/** Shows the odometer report as a chart of the distance per day. */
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
  // If the longest distance is under 5 km, the step rounds to 0, so let the chart choose its own grid lines.
  if (kilometresBetweenLines === 0) return {};
  const axisEnd = kilometresBetweenLines * Math.ceil(longestDistance / kilometresBetweenLines);
  return { axisStep: kilometresBetweenLines, valueRange: [0, axisEnd] };
}
