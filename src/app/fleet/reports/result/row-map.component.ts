import { Component, effect, input, signal } from '@angular/core';
import { MapComponent } from '@app/blocks/map/map.component';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';

/** Where the chosen row of a report was; always on the tile map. */
@Component({
  selector: 'app-row-map',
  imports: [MapComponent],
  template: `<app-map tilesOnly [start]="place()" (ready)="map.set($event)" />`,
  styles: ':host, app-map { display: block; height: 100% }',
})
export class RowMapComponent {
  readonly place = input.required<Position>();
  readonly icon = input.required<string>();

  protected readonly map = signal<BoundMap | undefined>(undefined);

  constructor() {
    effect(() => {
      const [map, place, icon] = [this.map(), this.place(), this.icon()];
      map?.clearLayers([1, 2]);
      map?.addMarker(place, 'start', `assets/vtstrackhisIcon/${icon}.svg`);
    });
  }
}
