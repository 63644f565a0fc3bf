import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsTripSummaryComponent } from '@app/components/vts-trip-summary/vts-trip-summary.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';

/** The selected vehicle's trips as a full page, mainly for phones. */
@Component({
  selector: 'app-vehicle-trip-summary',
  imports: [PageComponent, VtsTripSummaryComponent],
  template: `
    <app-page heading="Trips of {{ selectedVehicle.displayName() }}">
      <app-vts-trip-summary />
    </app-page>
  `,
})
export class VehicleTripSummaryPage {
  protected readonly selectedVehicle = inject(SelectedVehicle);
}
