import { Component, inject, signal } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { VtsTripDetailsComponent } from './vts-trip-details/vts-trip-details.component';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';

/** The vehicle of a shared trip link. */
@Component({
  selector: 'app-livetrack',
  imports: [GridCardWebsiteComponent, PageComponent, VtsTripDetailsComponent],
  template: `
    @if (vehicle) {
      <app-page [heading]="vehicle.plateNo">
        <app-grid-card-website [commonData]="vehicle" pageName="livetrack" />
        @if (showsTrip()) {
          <app-vts-trip-details (read)="showsTrip.set(false)" />
        }
      </app-page>
    }
  `,
  styles: `
    app-vts-trip-details {
      max-width: 360px;
      margin-top: 8px;
    }
  `,
})
export class LivetrackPage {
  protected readonly vehicle = followed(inject(Session).data('trip') as LiveRecord | undefined);
  protected readonly showsTrip = signal(true);
}

/** The link's answer comes as the server sent it, with the odometer in metres. */
const followed = (vehicle?: LiveRecord): LiveRecord | undefined =>
  vehicle && { ...vehicle, odometer: Math.trunc(vehicle.odometer) / 1000, type: 'liveTracking' };
