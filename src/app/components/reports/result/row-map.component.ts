import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { concat, from, map, of, takeWhile, toArray } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
import { pathOf, readTrack } from '@app/components/vts-trackhistory/track';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';
import { Server } from '@app/services/server/server';
import { RowLocation } from '../report';
import { buildRouteRequests } from '../way-requests';

const picture = (name: string) => `assets/vtstrackhisIcon/${name}.svg`;

/** Where the chosen row of a report was, or the way that it tells of; always on the tile map. */
@Component({
  selector: 'app-row-map',
  imports: [ResourceStatusComponent, MapComponent],
  template: `
    <app-map tilesOnly (ready)="map.set($event)" />
    @if (way.failed()) {
      <app-resource-status [of]="way" />
    }
  `,
  styles: `
    :host,
    app-map {
      display: block;
      height: 100%;
    }

    app-resource-status {
      position: absolute;
      bottom: 8px;
      left: 8px;
      padding: 0 12px;
      border-radius: var(--radius);
      background: var(--surface);
    }
  `,
})
export class RowMapComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly server = inject(Server);

  readonly sight = input.required<RowLocation>();
  /** There is no way to be shown. */
  readonly missing = output();

  protected readonly map = signal<BoundMap | undefined>(undefined);

  private readonly vin = computed(() => {
    const { route } = this.sight();
    return route && this.fleet.vinOf(route);
  });
  protected readonly way = serverResource<Position[] | undefined>(() => {
    const [{ position, route }, vin] = [this.sight(), this.vin()];
    if (route && vin) return from(this.serverActions.withLoader(this.askForWay(vin, route.from, route.to)));
    // Nothing is known of a vehicle that is not in the fleet.
    return !position && this.fleet.loaded() ? of([]) : undefined;
  }, undefined);

  constructor() {
    effect(() => {
      const [map, { position, icon, route }, path] = [this.map(), this.sight(), this.way.value()];
      if (!map) return;
      map.clearLayers([1, 2]);
      const [start, end] = [position ?? path?.[0], route?.end ?? path?.at(-1)];
      if (start) map.addMarker(start, 'start', picture(icon));
      if (end) map.addMarker(end, 'end', picture('endFlag'));
      if (path?.length) {
        map.createLine(path);
        map.fitBounds(2);
      } else if (path) {
        void this.dialogs.presentToast('No data available');
        this.missing.emit();
      }
    });
  }

  private askForWay(vin: string, begin: string, end: string) {
    const parts = buildRouteRequests(vin, begin, end).map(request => this.server.parsed(request, readTrack));
    return concat(...parts).pipe(
      takeWhile(part => part !== null, true),
      toArray(),
      map(parts => (parts.includes(null) ? null : parts.flatMap(part => pathOf(part!)))),
    );
  }
}
