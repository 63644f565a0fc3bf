import { Component, computed, input } from '@angular/core';
import { findTimeToday, toSortableDate } from '@app/services/dates';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';
import { Alert, alertLabel, colourClass, isUrgent } from './alert';

const tones: Record<string, string> = {
  idle: statusColor['Idle'],
  overspeed: statusColor['Overspeed'],
  engineon: statusColor['Running'],
  engineoff: '#5d6777',
  powercut: statusColor['PowerFail'],
  wokeup: '#00a894',
  stop: statusColor['Stop'],
  temprature: statusColor['Towed'],
};

/** One alert in the colour of its type. */
@Component({
  selector: 'app-alert-card',
  template: `
    <span class="type">{{ type() }}</span>
    <div>
      @if (isOfFleet()) {
        <strong [attr.title]="data().plateNo">
          @if (open(); as open) {
            <button type="button" (click)="open(data())">{{ data().plateNo || '–' }}</button>
          } @else {
            {{ data().plateNo || '–' }}
          }
        </strong>
      }
      <span class="what">
        {{ data().description }}
        @if (data().operatorName) {
          <small>· {{ data().operatorName }}</small>
        }
      </span>
      <time>{{ time() }}</time>
    </div>
  `,
  styleUrl: './alert-card.component.css',
  host: {
    class: 'panel',
    '[class]': 'colour()',
    '[class.one]': '!isOfFleet()',
    '[class.urgent]': 'isUrgent(data())',
    '[style.--tone]': 'tones[colour()]',
  },
})
export class AlertCardComponent {
  readonly data = input.required<Alert>();
  /** Names the vehicle, where its neighbours are other vehicles' alerts. */
  readonly isOfFleet = input(true);
  /** Leads to the vehicle. */
  readonly open = input<(alert: Alert) => unknown>();

  protected readonly isUrgent = isUrgent;
  protected readonly tones = tones;
  protected readonly colour = computed(() => colourClass(this.data()));
  protected readonly type = computed(() => alertLabel(this.data()));
  protected readonly time = computed(() => {
    const moment = toSortableDate(this.data().timeStamp);
    return findTimeToday(moment, today()) ?? moment;
  });
}
