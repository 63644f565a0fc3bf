import { inject, Injectable } from '@angular/core';
import { firstValueFrom, of, timeout } from 'rxjs';
import { environment } from '@env/environment';
import type { Position } from '@app/services/phone/position';
import { getExternal } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Response of the directions service. Errors have the key `error` or `message`. */
export interface Directions {
  features?: {
    /** Longitude and latitude. */
    geometry: { coordinates: [number, number][] };
    /** Metres. */
    properties?: { summary?: { distance?: number } };
  }[];
  error?: unknown;
  message?: unknown;
}

/** Milliseconds to wait for a route. With a later route, the marker would be late for the vehicle's next report. */
const routeTimeout = 5000;

/** Finds the route of a vehicle between two reports. */
@Injectable({ providedIn: 'root' })
export class RouteFinder {
  private readonly server = inject(Server);

  /**
   * Returns the route along the streets, or a straight line if there is none. `drivenKilometres` is the distance that
   * the vehicle has reported.
   */
  async findRoute(from: Position, to: Position, drivenKilometres?: number): Promise<Position[]> {
    const [start, end] = [from, to].map(({ lat, lng }) => `${lng},${lat}`);
    const request = getExternal(`${environment.map.routing}/ors/v2/directions/driving-car`, { start, end });
    const response = this.server
      .loadRecord<Directions>(request)
      .pipe(timeout({ each: routeTimeout, with: () => of(null) }));
    return extractRoute(await firstValueFrom(response), drivenKilometres) ?? [from, to];
  }
}

/**
 * Returns the route from a response, or `undefined` if it has none. If the route is much longer than the driven
 * distance, the vehicle took another one. Then only its start and end are returned.
 */
export function extractRoute(directions: Directions | null, drivenKilometres = NaN): Position[] | undefined {
  if (!directions || 'error' in directions || 'message' in directions) return undefined;
  const [feature] = directions.features ?? [];
  if (!feature?.geometry?.coordinates?.length) return undefined;
  const route = feature.geometry.coordinates.map(([lng, lat]) => ({ lat, lng }));
  const routeMetres = Math.trunc(feature.properties?.summary?.distance ?? NaN);
  const drivenMetres = Math.trunc(drivenKilometres * 1000);
  const isPlausible = routeMetres / 1.5 <= drivenMetres + 10;
  return isPlausible ? route : [route[0], route.at(-1)!];
}
