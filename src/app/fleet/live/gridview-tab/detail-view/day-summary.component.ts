import { Component, computed, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import {
  countAlerts,
  ExecutiveSummary,
  getStatusDurations,
  buildSummaryChart,
} from '@app/components/executive-summary-card/executive-summary';
import { formatDuration } from '@app/services/dates';
import { OrDashPipe } from '@app/services/missing-values';

/**
 * Sums up what a vehicle did yesterday: how long it spent in each status, its distance and top speed, and the number of
 * alerts.
 */
@Component({
  selector: 'app-day-summary',
  imports: [DistancePipe, ChartComponent, OrDashPipe],
  template: `
    <app-chart label="Yesterday" [chart]="chart()" />
    <dl>
      @for (status of statusDurations(); track status.type) {
        <dt><i [style.background]="status.colour"></i>{{ status.type }}</dt>
        <dd>{{ status.duration }}</dd>
      }
    </dl>
    <dl>
      <dt>Distance</dt>
      <dd>{{ summary().odometer | distance: 'all' }}</dd>
      <dt>Top speed</dt>
      <dd>{{ summary().maxSpeed | orDash }} km/h</dd>
      <dt>Alerts</dt>
      <dd>{{ alertCount() }}</dd>
    </dl>
  `,
  styleUrl: './day-summary.component.css',
})
export class DaySummaryComponent {
  readonly summary = input.required<ExecutiveSummary>();

  protected readonly alertCount = computed(() => countAlerts(this.summary()));
  protected readonly statusDurations = computed(() =>
    getStatusDurations(this.summary()).map(status => ({ ...status, duration: formatDuration(status.duration) })),
  );
  protected readonly chart = computed((): Chart => ({
    ...buildSummaryChart('Yesterday', this.summary()),
    legend: 'off',
  }));
}
