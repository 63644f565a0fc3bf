import { Component, computed, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { Chart, emphasizeValues } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { formatTimeOrDate, toIsoDateUtc } from '@app/services/dates';
import { serverResource, keepValueWhileLoading } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { utcToday } from '@app/services/today';

/**
 * The hours of the day, followed by each sensor's temperatures at those hours. Empty if there are no readings, e.g.
 * because the vehicle has no sensors.
 */
export type Readings =
  [hourLabels: { Hours: string[] | null }, temperaturesBySensor: Record<string, number[] | null>] | [];

/** Chart of a vehicle's temperatures today. If it's left open past midnight UTC, it keeps showing the same day. */
@Component({
  selector: 'app-temprature-range',
  imports: [ResourceStatusComponent, ChartComponent],
  template: `
    <h2>{{ heading() }}</h2>
    @if (readings.failed()) {
      <app-resource-status [resource]="readings" />
    } @else {
      <app-chart id="tempratureRange" [label]="heading()" [chart]="chart()" [loading]="readings.loading()" />
    }
  `,
  styles: `
    :host {
      --chart-height: 200px;

      display: block;
    }

    h2 {
      margin-bottom: 8px;
      font-size: var(--text);
      line-height: 20px;
    }
  `,
})
export class TempratureRangeComponent {
  private readonly server = inject(Server);

  readonly vin = input<string>();

  private readonly day = toIsoDateUtc(new Date());
  protected readonly heading = computed(() => {
    const today = utcToday();
    return this.day === today ? 'Temperatures today' : `Temperatures on ${formatTimeOrDate(this.day, today)}`;
  });

  protected readonly readings = serverResource<Readings>(() => {
    const vin = this.vin();
    if (!vin) return undefined;
    const period = { fromDate: `${this.day} 00:00:00`, toDate: `${this.day} 23:59:59` };
    return this.server.loadParsed(post('/simcard/chartSummary/temperature', { vin, ...period }), parseReadings);
  }, []);

  private readonly shownReadings = keepValueWhileLoading(this.readings);

  protected readonly chart = computed((): Chart | undefined => {
    const readings = this.shownReadings();
    if (!readings.length) return undefined;
    const [hourLabels, temperaturesBySensor] = readings;
    return {
      kind: 'line',
      categories: hourLabels.Hours ?? [],
      series: Object.entries(temperaturesBySensor).map(([name, values]) => ({ name, values: values ?? [] })),
      valueRange: [-40, 40],
      valueTitle: 'Temperature (°C)',
      tooltip: ({ series, category, value }) =>
        emphasizeValues`Temperature Sensor ${series}\n Range: ${value} at ${category}`,
    };
  });
}

/**
 * Validates the response. Servers may send `null` for missing readings. Returns `undefined` if the format is unknown.
 */
function parseReadings(response: unknown): Readings | undefined {
  if (!Array.isArray(response)) return undefined;
  const [hourLabels, temperaturesBySensor] = response as Partial<Readings>;
  if (hourLabels?.Hours && temperaturesBySensor) return [hourLabels, temperaturesBySensor];
  const hasNoReadings = !response.length || response.includes(null) || hourLabels?.Hours === null;
  return hasNoReadings ? [] : undefined;
}
