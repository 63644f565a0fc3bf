import { Component, input } from '@angular/core';
import { WeekOdometerComponent } from '@app/components/week-odometer/week-odometer.component';
import { TemperatureGridViewComponent } from './temperature-grid-view/temperature-grid-view.component';
import { TempratureRangeComponent } from './temprature-range/temprature-range.component';

/** A vehicle's recent daily distances. Cold stores also get temperatures, door openings and power cuts. */
@Component({
  selector: 'app-vehicle-history',
  imports: [TemperatureGridViewComponent, TempratureRangeComponent, WeekOdometerComponent],
  template: `
    @if (isColdStore()) {
      <app-temprature-range [vin]="vin()" />
      <app-temperature-grid-view [vin]="vin()" />
    }
    <app-week-odometer [vin]="vin()" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
    }
  `,
})
export class VehicleHistoryComponent {
  readonly vin = input.required<string>();
  readonly isColdStore = input.required<boolean>();
}
