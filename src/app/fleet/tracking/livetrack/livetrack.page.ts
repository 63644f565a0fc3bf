import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { PageComponent } from '@app/blocks/page/page.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { VtslivetrackComponent } from '@app/components/vtslivetrack/vtslivetrack.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Session } from '@app/services/session/session';
import { VtsTripDetailsComponent } from './vts-trip-details/vts-trip-details.component';

/** Full-page live map of the selected vehicle, or of the vehicle in a shared trip. */
@Component({
  selector: 'app-livetrack',
  imports: [NodataImageComponent, PageComponent, VtslivetrackComponent, VtsTripDetailsComponent],
  template: `
    <app-page fills titleSuffix="Live track" [heading]="vehicle ? vehicle.plateNo || 'Vehicle' : 'No vehicle'">
      @if (vehicle) {
        <app-vtslivetrack [shared]="sharedVehicle">
          @if (showsTripDetails()) {
            <app-vts-trip-details [trip]="sharedVehicle!" (timeout)="showsTripDetails.set(false)" />
          }
        </app-vtslivetrack>
      } @else {
        <app-nodata-image>Choose a vehicle in the grid first.</app-nodata-image>
      }
    </app-page>
  `,
  styles: `
    app-vtslivetrack {
      flex: 1;
      min-height: 0;
    }

    app-vts-trip-details {
      position: absolute;
      z-index: 1;
      bottom: 64px;
      left: 8px;
      max-width: 280px;
    }
  `,
})
export class LivetrackPage {
  /**
   * Whether the page shows one of the user's own vehicles, in which case the URL ends with "vin". For shared trips, it
   * ends with the link's key or a plate number.
   */
  private readonly isOwnVehicle = inject(ActivatedRoute).snapshot.params['key'] === 'vin';
  protected readonly sharedVehicle = this.isOwnVehicle ? undefined : inject(Session).getData('trip');
  protected readonly vehicle = this.sharedVehicle ?? inject(SelectedVehicle).record();
  protected readonly showsTripDetails = signal(!!this.sharedVehicle);
}
