import { Component, effect, input, signal } from '@angular/core';
import { MapComponent, OpenMap } from '@app/blocks/map/map.component';
import { LiveRecord } from '@app/services/live/live-record';
import { getLiveTrackIcon, statusColor, vehicleModel } from '@app/services/live/vehicle-outlines';

/** One vehicle on a map. Its marker follows it, and the view stays where the user has moved it. */
@Component({
  selector: 'app-vehicle-map',
  imports: [MapComponent],
  template: `<app-map (ready)="open.set($event)" />`,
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

  protected readonly open = signal<OpenMap | undefined>(undefined);
  private shownVin?: string;

  constructor() {
    effect(() => {
      const open = this.open();
      if (open) this.show(open, this.vehicle());
    });
  }

  private show({ maps, map }: OpenMap, { vin, latitude: lat, longitude: lng, status, icon }: LiveRecord) {
    const marker = this.markerId();
    const picture = this.picture() ?? getLiveTrackIcon(statusColor[status], vehicleModel[icon?.toUpperCase()]);
    const isKnown = Number.isFinite(lat) && Number.isFinite(lng);
    if (isKnown && vin === this.shownVin) return maps.moveMarker(map, marker, lng, lat, picture, '', []);
    maps.clearLayers(map, [1, 2]);
    if (isKnown) maps.addMarker(map, { lat, lng }, marker, picture);
    this.shownVin = isKnown ? vin : undefined;
  }
}
