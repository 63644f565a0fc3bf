import { parseDateTime } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import type { Sight } from './report';

/** Nothing, unless both are numbers. Devices that know no place report 0, 0. */
export function placeOf(latitude?: string, longitude?: string): Position | undefined {
  const [lat, lng] = [parseFloat(latitude ?? ''), parseFloat(longitude ?? '')];
  return Number.isFinite(lat) && Number.isFinite(lng) && (lat || lng) ? { lat, lng } : undefined;
}

/** Reads a latitude and a longitude that are joined by a comma. */
export const placeFrom = (text?: string | null) => placeOf(...(text ?? '').split(','));

/** Nothing, unless both times have a day. */
export const wayOf = (way: NonNullable<Sight['way']>) =>
  Number.isNaN(+parseDateTime(way.from) + +parseDateTime(way.to)) ? undefined : way;

export const sightOf = (place: Position | undefined, icon: string, way?: Sight['way']): Sight | undefined =>
  place || way ? { place, icon, way } : undefined;
