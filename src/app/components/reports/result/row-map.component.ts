import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { concat, from, map, of, takeWhile, toArray } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
import { toPath, parseTrack } from '@app/components/vts-trackhistory/track';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';
import { Server } from '@app/services/server/server';
import { RowLocation } from '../report';
import { buildRouteRequests } from '../route-requests';

const getMarkerIcon = (name: string) => `assets/vtstrackhisIcon/${name}.svg`;

/**
 * Shows the position or route of a report's selected row on a map. Always uses the tile map, even if the user prefers
 * the commercial one.
 */
@Component({
  selector: 'app-row-map',
  imports: [ResourceStatusComponent, MapComponent],
  template: `
    <app-map tilesOnly (ready)="map.set($event)" />
    @if (path.failed()) {
      <app-resource-status [resource]="path" />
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

  readonly location = input.required<RowLocation>();
  /** Emits if the row's track is empty, or if there's nothing to show because we can't find the vehicle. */
  readonly trackMissing = output();

  protected readonly map = signal<BoundMap | undefined>(undefined);

  private readonly vin = computed(() => {
    const { route } = this.location();
    return route && this.fleet.findVin(route);
  });
  /**
   * Positions along the route, or an empty array if there is no track. `undefined` until the track has loaded, or if
   * there's only a position to show.
   */
  protected readonly path = serverResource<Position[] | undefined>(() => {
    const { position, route } = this.location();
    const vin = this.vin();
    if (route && vin) return from(this.serverActions.withLoader(this.loadPath(vin, route)));
    // Without a VIN, we can't load a track. If there's no position to show either, report the track as missing, but
    // only once the fleet has loaded, because we may find the VIN there.
    return !position && this.fleet.loaded() ? of([]) : undefined;
  }, undefined);

  constructor() {
    effect(() => {
      const map = this.map();
      const { position, icon, route } = this.location();
      const path = this.path.value();
      if (!map) return;

      map.clearLayers([markerLayer, drawingLayer]);
      const start = position ?? path?.[0];
      const end = route?.endPosition ?? path?.at(-1);
      if (start) map.addMarker(start, 'start', getMarkerIcon(icon));
      if (end) map.addMarker(end, 'end', getMarkerIcon('endFlag'));
      if (!path) return;
      if (path.length) {
        map.createLine(path);
        map.fitBounds(drawingLayer);
      } else {
        void this.dialogs.presentToast('No data available');
        this.trackMissing.emit();
      }
    });
  }

  /** Loads the route's track, one request after another. If a request fails, skips the rest and emits `null`. */
  private loadPath(vin: string, { from, to }: { from: string; to: string }) {
    const requests = buildRouteRequests(vin, from, to);
    const dailyTracks = requests.map(request => this.server.loadParsed(request, parseTrack));
    // Also emit the `null` of a failed request. Otherwise, an incomplete route would look like a complete one.
    const includesFailedTrack = true;
    return concat(...dailyTracks).pipe(
      takeWhile(track => track !== null, includesFailedTrack),
      toArray(),
      map(tracks => (tracks.every(track => track !== null) ? tracks.flatMap(track => toPath(track)) : null)),
    );
  }
}
