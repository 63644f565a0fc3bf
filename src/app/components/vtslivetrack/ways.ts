import { inject, Injectable } from '@angular/core';
import { firstValueFrom, of, timeout } from 'rxjs';
import { environment } from '@env/environment';
import type { Position } from '@app/services/phone/position';
import { getExternal } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** What directions services answer; a refusal has an `error` or a `message`. */
export interface Directions {
  features?: {
    /** Longitude first. */
    geometry: { coordinates: [number, number][] };
    /** Metres. */
    properties?: { summary?: { distance?: number } };
  }[];
  error?: unknown;
  message?: unknown;
}

/** Later the marker would wait for the way, and the next report is due. */
const patience = 5000;

/** The way between two reports of a vehicle, along the streets. */
@Injectable({ providedIn: 'root' })
export class RouteFinder {
  private readonly server = inject(Server);

  /** Takes the kilometres that the vehicle says it has driven. */
  async findRoute(from: Position, to: Position, travelled?: number): Promise<Position[]> {
    const [start, end] = [from, to].map(({ lat, lng }) => `${lng},${lat}`);
    const request = getExternal(`${environment.map.routing}/ors/v2/directions/driving-car`, { start, end });
    const answer = this.server.record<Directions>(request).pipe(timeout({ each: patience, with: () => of(null) }));
    return extractRoute(await firstValueFrom(answer), travelled) ?? [from, to];
  }
}

/** A way much longer than the vehicle has driven is not the one it took: then it is the straight line. */
export function extractRoute(answer: Directions | null, travelled = NaN): Position[] | undefined {
  const [found] = answer?.features ?? [];
  if (!answer || !found?.geometry?.coordinates?.length || 'error' in answer || 'message' in answer) return undefined;
  const way = found.geometry.coordinates.map(([lng, lat]) => ({ lat, lng }));
  const isTaken = Math.trunc(found.properties?.summary?.distance ?? NaN) / 1.5 <= Math.trunc(travelled * 1000) + 10;
  return isTaken ? way : [way[0], way.at(-1)!];
}
