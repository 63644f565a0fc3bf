import { Component, effect, input, signal } from '@angular/core';
import { MapComponent } from '@app/blocks/map/map.component';
import { hasPosition, LiveRecord } from '@app/services/live/live-record';
import { getLiveTrackIcon, outlineOf, statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';

/** One vehicle on a map. Its marker follows it, and the view stays where the user has moved it. */
@Component({
  selector: 'app-vehicle-map',
  imports: [MapComponent],
  template: `<app-map (ready)="map.set($event)" />`,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class VehicleMapComponent {
  readonly vehicle = input.required<LiveRecord>();
  readonly markerId = input.required<string>();
  /** The address of a picture, in place of the vehicle's outline in the colour of its status. */
  readonly picture = input<string>();

  protected readonly map = signal<BoundMap | undefined>(undefined);
  private shownVin?: string;

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.show(map, this.vehicle());
    });
  }

  private show(map: BoundMap, vehicle: LiveRecord) {
    const { vin, latitude: lat, longitude: lng, status, icon } = vehicle;
    const marker = this.markerId();
    const picture = this.picture() ?? getLiveTrackIcon(statusColor[status], outlineOf(icon));
    const isKnown = hasPosition(vehicle);
    if (isKnown && vin === this.shownVin) {
      map.moveMarker(marker, lng, lat, picture, '', []);
      return map.keepInSight({ lat, lng });
    }
    map.clearLayers([1, 2]);
    if (isKnown) map.addMarker({ lat, lng }, marker, picture);
    this.shownVin = isKnown ? vin : undefined;
  }
}
