import { Component, computed, inject, input } from '@angular/core';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { CommonService } from '@app/services/common.service';
import { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary-card.component';
import { dayChart, partsOf, totalCount } from './day-chart';

/** How a vehicle spent a day: standing, driving, idling and towed. */
@Component({
  selector: 'app-day-summary',
  imports: [ChartComponent],
  template: `
    <app-chart label="Yesterday" [chart]="chart()" />
    <dl>
      @for (part of parts(); track part.type) {
        <dt><i [style.background]="part.colour"></i>{{ part.type }}</dt>
        <dd>{{ part.value }}</dd>
      }
    </dl>
    <dl>
      <dt>Distance</dt>
      <dd>{{ summary().odometer }} km</dd>
      <dt>Top speed</dt>
      <dd>{{ summary().maxSpeed }} km/h</dd>
      <dt>Alerts</dt>
      <dd>{{ alerts() }}</dd>
    </dl>
  `,
  styleUrl: './day-summary.component.css',
})
export class DaySummaryComponent {
  private readonly common = inject(CommonService);

  readonly summary = input.required<ExecutiveSummary>();

  protected readonly alerts = computed(() => totalCount(this.summary()));
  protected readonly parts = computed(() =>
    partsOf(this.summary()).map(({ type, colour, duration }) => ({
      type,
      colour,
      value: this.common.timeConverter(duration, 'display'),
    })),
  );
  protected readonly chart = computed((): Chart =>
    dayChart(this.summary(), duration => this.common.timeConverter(duration, 'minutes')),
  );
}
