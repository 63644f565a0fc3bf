import { Component, computed, input } from '@angular/core';
import { dayText } from '@app/services/dates';
import { Alert, alertLabel, colourClass } from './alert';

/** One alert in the colour of its type. */
@Component({
  selector: 'app-alert-card',
  template: `
    <span class="type">{{ type() }}</span>
    @if (isOfFleet()) {
      <strong [title]="data().plateNo">{{ data().plateNo || '–' }}</strong>
    }
    <span class="what">
      {{ data().description }}
      @if (data().operatorName) {
        <small>· {{ data().operatorName }}</small>
      }
    </span>
    <time>{{ time() }}</time>
  `,
  styleUrl: './alert-card.component.css',
  host: { '[class]': 'colour()', '[class.one]': '!isOfFleet()' },
})
export class AlertCardComponent {
  readonly data = input.required<Alert>();
  /** Names the vehicle, where its neighbours are other vehicles' alerts. */
  readonly isOfFleet = input(true);

  protected readonly colour = computed(() => colourClass(this.data()));
  protected readonly type = computed(() => alertLabel(this.data()));
  protected readonly time = computed(() => this.data().timeStamp?.replace(`${dayText()} `, ''));
}
