import { Component, inject, signal } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { VtslivetrackComponent } from '@app/components/vtslivetrack/vtslivetrack.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { Session } from '@app/services/session/session';
import { VtsTripDetailsComponent } from './vts-trip-details/vts-trip-details.component';

/** Follows the chosen vehicle, or that of a shared trip link, on a page of its own. */
@Component({
  selector: 'app-livetrack',
  imports: [NodataImageComponent, PageComponent, VtslivetrackComponent, VtsTripDetailsComponent],
  template: `
    <app-page fills tab="Live track" [heading]="vehicle?.plateNo ?? 'No vehicle'">
      @if (vehicle) {
        <app-vtslivetrack />
      } @else {
        <app-nodata-image />
      }
      @if (showsTrip()) {
        <app-vts-trip-details (read)="showsTrip.set(false)" />
      }
    </app-page>
  `,
  styles: `
    app-vtslivetrack {
      flex: 1;
      min-height: 0;
    }

    app-nodata-image {
      margin: auto;
    }

    app-vts-trip-details {
      position: absolute;
      z-index: 1;
      bottom: 120px;
      left: 8px;
      max-width: 280px;
    }
  `,
})
export class LivetrackPage {
  private readonly session = inject(Session);

  protected readonly vehicle = inject(ChosenVehicle).record();
  protected readonly showsTrip = signal(!!this.vehicle && this.session.data('trip')?.['vin'] === this.vehicle.vin);
}
