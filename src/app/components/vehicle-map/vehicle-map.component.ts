import { Component, effect, input, signal } from '@angular/core';
import { MapComponent } from '@app/blocks/map/map.component';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { getPosition, hasPosition, LiveRecord } from '@app/services/live/live-record';
import { getLiveTrackIcon, getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import { moveMarker } from './move-marker';

/**
 * Shows a single vehicle on a map. When the vehicle moves, the map only follows if the marker would leave the visible
 * area.
 */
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
  /** URL of the marker's icon. Defaults to the vehicle's outline in its status colour. */
  readonly picture = input<string>();

  protected readonly map = signal<BoundMap | undefined>(undefined);
  /** VIN of the vehicle whose marker is on the map. */
  private markedVin?: string;

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.updateMarker(map, this.vehicle());
    });
  }

  private updateMarker(map: BoundMap, vehicle: LiveRecord) {
    const { vin, status, icon: vehicleKind } = vehicle;
    const markerId = this.markerId();
    const picture = this.picture() ?? getLiveTrackIcon(statusColor[status], getVehicleOutline(vehicleKind));
    const isPositionKnown = hasPosition(vehicle);
    const isMarkerOnMap = vin === this.markedVin;
    if (isPositionKnown && isMarkerOnMap) {
      moveMarker(map, markerId, { position: getPosition(vehicle), icon: picture });
      return;
    }
    map.clearLayers([markerLayer, drawingLayer]);
    if (isPositionKnown) map.addMarker(getPosition(vehicle), markerId, picture);
    this.markedVin = isPositionKnown ? vin : undefined;
  }
}
