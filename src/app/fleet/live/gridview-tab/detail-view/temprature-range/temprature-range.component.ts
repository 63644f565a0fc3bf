import { Component, computed, inject, input } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Chart, strong } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { shortTime, utcDayText } from '@app/services/dates';
import { latest, steady } from '@app/services/latest';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { utcToday } from '@app/services/today';

/** The hours of the day, and for each sensor its reading at every one of them. A vehicle may have no sensor. */
export type Readings = [{ Hours: string[] | null }, Record<string, number[] | null>] | [];

/** The temperatures of one vehicle on the day on which it opens, also when that is over. */
@Component({
  selector: 'app-temprature-range',
  imports: [AnswerComponent, ChartComponent],
  template: `
    <h2>{{ heading() }}</h2>
    @if (readings.failed()) {
      <app-answer [of]="readings" />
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

  private readonly day = utcDayText(new Date());
  protected readonly heading = computed(
    () => `Temperatures ${this.day === utcToday() ? 'today' : `on ${shortTime(this.day, utcToday())}`}`,
  );

  protected readonly readings = latest<Readings>(() => {
    const vin = this.vin();
    const period = { fromDate: `${this.day} 00:00:00`, toDate: `${this.day} 23:59:59` };
    return vin
      ? this.server.ask(post('/simcard/chartSummary/temperature', { vin, ...period }), readReadings)
      : undefined;
  }, []);

  private readonly shown = steady(this.readings);

  protected readonly chart = computed((): Chart | undefined => {
    const readings = this.shown();
    if (!readings.length) return undefined;
    const [{ Hours }, sensors] = readings;
    return {
      kind: 'line',
      categories: Hours ?? [],
      series: Object.entries(sensors).map(([name, values]) => ({ name, values: values ?? [] })),
      range: [-40, 40],
      valueTitle: 'Temperature (°C)',
      tip: ({ series, category, value }) => strong`Temperature Sensor ${series}\n Range: ${value} at ${category}`,
    };
  });
}

/** Servers write null for what they have not measured. */
function readReadings(answer: unknown): Readings | undefined {
  if (!Array.isArray(answer)) return undefined;
  const [hours, sensors] = answer as Partial<Readings>;
  if (hours?.Hours && sensors) return [hours, sensors];
  return !answer.length || answer.includes(null) || hours?.Hours === null ? [] : undefined;
}
