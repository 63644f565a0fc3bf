import { Component, computed, inject, input } from '@angular/core';
import { CommonService } from '@app/services/common.service';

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
  template: `
    <header>
      <h3>{{ x().plateNo }}</h3>
      <span>{{ x().operatorName }}</span>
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
        <dd>{{ x().odometer }} km</dd>
      </div>
      <div>
        <dt>Maximum speed</dt>
        <dd>{{ x().maxSpeed }} km/h</dd>
      </div>
      <div>
        <dt>Alerts</dt>
        <dd>{{ total() }}</dd>
      </div>
    </dl>
    @if (geofence()) {
      <p>
        <time>{{ x().begin }}</time> {{ x().beginLocation }}
      </p>
      <p>
        <time>{{ x().end }}</time> {{ x().endLocation }}
      </p>
    }
  `,
  styleUrl: './executive-summary-card.component.css',
})
export class ExecutiveSummaryCardComponent {
  private readonly common = inject(CommonService);

  readonly commonData = input.required<ExecutiveSummary>();
  /** Shows where the period began and ended. */
  readonly geofence = input(true);

  protected readonly x = this.commonData;
  protected readonly total = computed(() =>
    Object.values(this.x().alertCount).reduce<number>((sum, count) => sum + parseInt(String(count), 10), 0),
  );

  protected readonly parts = computed(() => {
    const { runningDuration, stopDuration, idleDuration, towedDuration } = this.x();
    const part = (status: string, duration: string) => ({
      status,
      colour: this.common.color[status],
      hours: this.common.timeConverter(duration, 'minutes'),
      text: this.common.timeConverter(duration, 'display'),
    });
    return [
      part('Running', runningDuration),
      part('Stop', stopDuration),
      part('Idle', idleDuration),
      part('Towed', towedDuration),
    ];
  });
}
