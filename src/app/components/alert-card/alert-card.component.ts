import { Component, computed, input } from '@angular/core';
import { findTimeToday, toSortableDate } from '@app/services/dates';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';
import { Alert, getAlertLabel, getColourClass, isUrgent } from './alert';

/** Colour class of an alert → colour of its card. */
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

/** Card of one alert, in the colour of its type. */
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
  /** Shows the plate number. Not needed in a list about a single vehicle. */
  readonly showVehicle = input(true);
  /** Opens the vehicle. If set, the plate number is a button. */
  readonly open = input<(alert: Alert) => unknown>();

  protected readonly isUrgent = isUrgent;
  protected readonly cardColours = cardColours;
  protected readonly colourClass = computed(() => getColourClass(this.data()));
  protected readonly type = computed(() => getAlertLabel(this.data()));
  /** The time for alerts of today, otherwise date and time. */
  protected readonly time = computed(() => {
    const dateAndTime = toSortableDate(this.data().timeStamp);
    return findTimeToday(dateAndTime, today()) ?? dateAndTime;
  });
}
