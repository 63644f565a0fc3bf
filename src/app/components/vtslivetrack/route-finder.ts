import { inject, Injectable } from '@angular/core';
import { firstValueFrom, of, timeout } from 'rxjs';
import { environment } from '@env/environment';
import type { Position } from '@app/services/phone/position';
import { getExternal } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Response from the directions service. Error responses contain `error` or `message`. */
export interface Directions {
  features?: {
    /** Longitude first, then latitude. */
    geometry: { coordinates: [number, number][] };
    /** The distance is in metres. */
    properties?: { summary?: { distance?: number } };
  }[];
  error?: unknown;
  message?: unknown;
}

/**
 * How long to wait for a route, in milliseconds. After that, we use a straight line, so the marker doesn't fall too far
 * behind the vehicle.
 */
const routeTimeout = 5000;

/** Works out which route a vehicle probably took between two reports. */
@Injectable({ providedIn: 'root' })
export class RouteFinder {
  private readonly server = inject(Server);

  /**
   * Returns the route along the streets, or a straight line if we don't find a plausible one. `drivenKilometres` is the
   * distance that the vehicle reported.
   */
  async findRoute(start: Position, end: Position, drivenKilometres?: number): Promise<Position[]> {
    const request = getExternal(`${environment.map.routing}/ors/v2/directions/driving-car`, {
      start: formatLngLat(start),
      end: formatLngLat(end),
    });
    const response = this.server
      .loadRecord<Directions>(request)
      .pipe(timeout({ each: routeTimeout, with: () => of(null) }));
    const directions = await firstValueFrom(response);
    return extractRoute(directions, drivenKilometres) ?? [start, end];
  }
}

const formatLngLat = ({ lat, lng }: Position) => `${lng},${lat}`;

/** How far a route can exceed the driven distance before we assume the vehicle took a different one. */
const tolerance = { factor: 1.5, metres: 10 };

/**
 * Returns the route from a response, or `undefined` if there is none.
 *
 * If the route is much longer than the distance driven, the vehicle must have gone another way, so we only return the
 * start and the end. We do the same if either distance is unknown.
 */
export function extractRoute(directions: Directions | null, drivenKilometres = NaN): Position[] | undefined {
  if (!directions || 'error' in directions || 'message' in directions) return undefined;
  const [feature] = directions.features ?? [];
  if (!feature?.geometry?.coordinates?.length) return undefined;
  const route = feature.geometry.coordinates.map(([lng, lat]) => ({ lat, lng }));
  const routeMetres = Math.trunc(feature.properties?.summary?.distance ?? NaN);
  const drivenMetres = Math.trunc(drivenKilometres * 1000);
  const isPlausible = routeMetres / tolerance.factor <= drivenMetres + tolerance.metres;
  return isPlausible ? route : [route[0], route.at(-1)!];
}
