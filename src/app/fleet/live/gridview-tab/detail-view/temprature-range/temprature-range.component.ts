import { Component, computed, inject, input } from '@angular/core';
import { Chart, strong } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { utcDayText } from '@app/services/dates';
import { latest, steady } from '@app/services/latest';
import { environment } from '@env/environment';

/** The hours of the day, and for each sensor its reading at every one of them. */
type Readings = [{ Hours: string[] }, Record<string, number[]>];

/** Today's temperatures of one vehicle. */
@Component({
  selector: 'app-temprature-range',
  imports: [ChartComponent],
  template: `
    <h2>Temperatures today</h2>
    <app-chart id="tempratureRange" label="Temperatures today" [chart]="chart()" [loading]="readings.loading()" />
  `,
  styles: `
    :host {
      --chart-height: 200px;

      display: block;
    }

    h2 {
      margin-bottom: 8px;
      font-size: 14px;
      line-height: 20px;
    }
  `,
})
export class TempratureRangeComponent {
  private readonly ajax = inject(AjaxService);

  /** VIN */
  readonly gridView = input<string>();

  private readonly today = utcDayText(new Date());

  protected readonly readings = latest<Readings | undefined>(() => {
    const vin = this.gridView();
    if (!vin) return undefined;
    return this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/simcard/chartSummary/temperature`, {
      vin,
      fromDate: `${this.today} 00:00:00`,
      toDate: `${this.today} 23:59:59`,
    });
  }, undefined);

  private readonly shown = steady(this.readings);

  protected readonly chart = computed((): Chart | undefined => {
    const readings = this.shown();
    if (!readings?.length) return undefined;
    const [{ Hours }, sensors] = readings;
    return {
      kind: 'line',
      categories: Hours,
      series: Object.entries(sensors).map(([name, values]) => ({ name, values })),
      range: [-40, 40],
      valueTitle: 'Temperature (°C)',
      tip: ({ series, category, value }) => strong`Temperature Sensor ${series}\n Range: ${value} at ${category}`,
    };
  });
}
