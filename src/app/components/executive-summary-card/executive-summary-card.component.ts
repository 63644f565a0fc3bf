import { Component, computed, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { durationHours, durationWords } from '@app/services/dates';
import { statusColor } from '@app/services/live/vehicle-outlines';

/** What a vehicle did in a period. Durations are days, hours, minutes and seconds, joined by colons. */
export interface ExecutiveSummary {
  plateNo: string;
  operatorName?: string;
  groupName?: string;
  begin: string;
  beginLocation: string;
  end: string;
  endLocation: string;
  maxSpeed: number | string;
  odometer: number | string;
  runningDuration: string;
  stopDuration: string;
  idleDuration: string;
  towedDuration: string;
  /** Type of alert → how many there were. */
  alertCount: Record<string, number | string>;
}

@Component({
  selector: 'app-executive-summary-card',
  host: { class: 'panel' },
  imports: [DistancePipe],
  template: `
    <header>
      <h3>{{ commonData().plateNo }}</h3>
      <span>{{ commonData().operatorName }}</span>
    </header>
    <div class="share" aria-hidden="true">
      @for (part of parts(); track part.status) {
        <i [style.flex-grow]="part.hours" [style.background]="part.colour"></i>
      }
    </div>
    <dl>
      @for (part of parts(); track part.status) {
        <div>
          <dt><i [style.background]="part.colour"></i>{{ part.status }}</dt>
          <dd>{{ part.text }}</dd>
        </div>
      }
      <div>
        <dt>Distance</dt>
        <dd>{{ commonData().odometer | distance }}</dd>
      </div>
      <div>
        <dt>Maximum speed</dt>
        <dd>{{ commonData().maxSpeed }} km/h</dd>
      </div>
      <div>
        <dt>Alerts</dt>
        <dd>{{ alerts() }}</dd>
      </div>
    </dl>
    @if (geofence()) {
      <p>
        <time>{{ commonData().begin }}</time> {{ commonData().beginLocation }}
      </p>
      <p>
        <time>{{ commonData().end }}</time> {{ commonData().endLocation }}
      </p>
    }
  `,
  styleUrl: './executive-summary-card.component.css',
})
export class ExecutiveSummaryCardComponent {
  readonly commonData = input.required<ExecutiveSummary>();
  /** Shows where the period began and ended. */
  readonly geofence = input(true);

  protected readonly alerts = computed(() =>
    Object.values(this.commonData().alertCount).reduce<number>((sum, count) => sum + parseInt(String(count), 10), 0),
  );

  protected readonly parts = computed(() => {
    const { runningDuration, stopDuration, idleDuration, towedDuration } = this.commonData();
    const part = (status: string, duration: string) => ({
      status,
      colour: statusColor[status],
      hours: durationHours(duration),
      text: durationWords(duration),
    });
    return [
      part('Running', runningDuration),
      part('Stop', stopDuration),
      part('Idle', idleDuration),
      part('Towed', towedDuration),
    ];
  });
}
