import { Component, computed, inject, signal } from '@angular/core';
import { MapComponent } from '@app/blocks/map/map.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { vehiclePicture } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';

/** Where the vehicles are. A click on one tells which it is. */
@Component({
  selector: 'app-mapview-tab',
  imports: [MapComponent, PageComponent],
  template: `
    <app-page heading="Map view" fills>
      @if (fleet.known()) {
        <app-map cluster (ready)="draw($event)" (markerClick)="plateNo.set($event.plateNo)" />
      }
      @if (vehicle(); as vehicle) {
        <p role="status">
          <strong>{{ vehicle.plateNo }}</strong> {{ vehicle.status }}, {{ vehicle.speed }} km/h,
          {{ vehicle.lastUpdDate }}
        </p>
      }
    </app-page>
  `,
  styles: `
    p {
      padding: 12px 16px;
      border-top: 1px solid var(--line);
      background: var(--surface);
    }
  `,
})
export class MapviewTabPage {
  protected readonly fleet = inject(LiveFleet);

  protected readonly plateNo = signal('');
  protected readonly vehicle = computed(() => this.fleet.records().find(({ plateNo }) => plateNo === this.plateNo()));

  constructor() {
    inject(FleetSnapshot).standIn();
  }

  protected draw(map: BoundMap) {
    const placed = this.fleet.records().filter(({ latitude, longitude }) => latitude && longitude);
    map.addClusteringMarkers(
      placed.map(({ latitude: lat, longitude: lng }) => ({ lat, lng })),
      placed.map(vehicle => ({
        img: vehiclePicture(vehicle.icon, vehicle.status),
        plateNo: vehicle.plateNo,
        status: vehicle.status,
        timeStamp: vehicle.timeStamp,
        lat: vehicle.latitude,
        lng: vehicle.longitude,
        data: vehicle,
      })),
    );
    map.fitBoundsForCluster();
  }
}
