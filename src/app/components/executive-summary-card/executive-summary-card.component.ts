import { Component, computed, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { toSeconds, formatDuration, toSortableDate } from '@app/services/dates';
import { OrDashPipe } from '@app/services/missing-values';
import { countAlerts, ExecutiveSummary, getStatusDurations } from './executive-summary';

/** Card that sums up a vehicle's activity over a period. */
@Component({
  selector: 'app-executive-summary-card',
  host: { class: 'panel' },
  imports: [DistancePipe, OrDashPipe],
  template: `
    <header>
      <h3>{{ commonData().plateNo }}</h3>
      <span>{{ commonData().operatorName }}</span>
    </header>
    <div class="status-bar" aria-hidden="true">
      @for (status of statuses(); track status.type) {
        <i [style.flex-grow]="status.seconds" [style.background]="status.colour"></i>
      }
    </div>
    <dl>
      @for (status of statuses(); track status.type) {
        <div>
          <dt><i [style.background]="status.colour"></i>{{ status.type }}</dt>
          <dd>{{ status.duration }}</dd>
        </div>
      }
      <div>
        <dt>Distance</dt>
        <dd>{{ commonData().odometer | distance: 'all' }}</dd>
      </div>
      <div>
        <dt>Top speed</dt>
        <dd>{{ commonData().maxSpeed | orDash }} km/h</dd>
      </div>
      <div>
        <dt>Alerts</dt>
        <dd>{{ alertCount() }}</dd>
      </div>
    </dl>
    @if (geofence()) {
      <p>
        <time>{{ toSortableDate(commonData().begin) }}</time> {{ commonData().beginLocation }}
      </p>
      <p>
        <time>{{ toSortableDate(commonData().end) }}</time> {{ commonData().endLocation }}
      </p>
    }
  `,
  styleUrl: './executive-summary-card.component.css',
})
export class ExecutiveSummaryCardComponent {
  readonly commonData = input.required<ExecutiveSummary>();
  /** Whether to show where the vehicle was at the start and end of the period. */
  readonly geofence = input(true);

  protected readonly toSortableDate = toSortableDate;
  protected readonly alertCount = computed(() => countAlerts(this.commonData()));
  /** Time spent in each status. */
  protected readonly statuses = computed(() =>
    getStatusDurations(this.commonData()).map(({ type, colour, duration }) => ({
      type,
      colour,
      seconds: toSeconds(duration),
      duration: formatDuration(duration),
    })),
  );
}
