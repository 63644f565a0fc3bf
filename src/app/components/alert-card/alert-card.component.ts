import { Component, computed, input } from '@angular/core';
import { findTimeToday, toSortableDate } from '@app/services/dates';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';
import { Alert, getAlertLabel, getColourClass, isUrgent } from './alert';

/** Card colours, keyed by the alert's colour class. */
const cardColours: Record<string, string> = {
  idle: statusColor['Idle'],
  overspeed: statusColor['Overspeed'],
  engineon: statusColor['Running'],
  engineoff: '#5d6777',
  powercut: statusColor['PowerFail'],
  wokeup: '#00a894',
  stop: statusColor['Stop'],
  temprature: statusColor['Towed'],
};

/** Card for a single alert, coloured by type. */
@Component({
  selector: 'app-alert-card',
  template: `
    <span class="type">{{ type() }}</span>
    <div>
      @if (showVehicle()) {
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
    '[class]': 'colourClass()',
    '[class.one]': '!showVehicle()',
    '[class.urgent]': 'isUrgent(data())',
    '[style.--tone]': 'cardColours[colourClass()]',
  },
})
export class AlertCardComponent {
  readonly data = input.required<Alert>();
  /** Whether to show the plate number. Lists about a single vehicle don't need it. */
  readonly showVehicle = input(true);
  /** Opens the alert's vehicle. If this is set, the plate number becomes a button. */
  readonly open = input<(alert: Alert) => unknown>();

  protected readonly isUrgent = isUrgent;
  protected readonly cardColours = cardColours;
  protected readonly colourClass = computed(() => getColourClass(this.data()));
  protected readonly type = computed(() => getAlertLabel(this.data()));
  /** Only the time for today's alerts, otherwise the date and time. */
  protected readonly time = computed(() => {
    const dateAndTime = toSortableDate(this.data().timeStamp);
    return findTimeToday(dateAndTime, today()) ?? dateAndTime;
  });
}
