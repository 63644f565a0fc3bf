import { Component, computed, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { durationInSeconds, formatDuration, toSortableDate } from '@app/services/dates';
import { OrDashPipe } from '@app/services/missing-values';
import { alertsIn, ExecutiveSummary, partsOf } from './executive-summary';

@Component({
  selector: 'app-executive-summary-card',
  host: { class: 'panel' },
  imports: [DistancePipe, OrDashPipe],
  template: `
    <header>
      <h3>{{ commonData().plateNo }}</h3>
      <span>{{ commonData().operatorName }}</span>
    </header>
    <div class="share" aria-hidden="true">
      @for (part of parts(); track part.type) {
        <i [style.flex-grow]="part.seconds" [style.background]="part.colour"></i>
      }
    </div>
    <dl>
      @for (part of parts(); track part.type) {
        <div>
          <dt><i [style.background]="part.colour"></i>{{ part.type }}</dt>
          <dd>{{ part.text }}</dd>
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
        <dd>{{ alerts() }}</dd>
      </div>
    </dl>
    @if (geofence()) {
      <p>
        <time>{{ yearFirst(commonData().begin) }}</time> {{ commonData().beginLocation }}
      </p>
      <p>
        <time>{{ yearFirst(commonData().end) }}</time> {{ commonData().endLocation }}
      </p>
    }
  `,
  styleUrl: './executive-summary-card.component.css',
})
export class ExecutiveSummaryCardComponent {
  readonly commonData = input.required<ExecutiveSummary>();
  /** Shows where the period began and ended. */
  readonly geofence = input(true);

  protected readonly yearFirst = toSortableDate;
  protected readonly alerts = computed(() => alertsIn(this.commonData()));
  protected readonly parts = computed(() =>
    partsOf(this.commonData()).map(({ type, colour, duration }) => ({
      type,
      colour,
      seconds: durationInSeconds(duration),
      text: formatDuration(duration),
    })),
  );
}
