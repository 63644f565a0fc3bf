import { parseDateTime } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import type { RowLocation } from './report';

/** Nothing, unless both are numbers. Devices that know no place report 0, 0. */
export function toPosition(latitude?: string, longitude?: string): Position | undefined {
  const [lat, lng] = [parseFloat(latitude ?? ''), parseFloat(longitude ?? '')];
  return Number.isFinite(lat) && Number.isFinite(lng) && (lat || lng) ? { lat, lng } : undefined;
}

/** Reads a latitude and a longitude that are joined by a comma. */
export const parsePosition = (text?: string | null) => toPosition(...(text ?? '').split(','));

/** Nothing, unless both times have a day. */
export const toRowRoute = (way: NonNullable<RowLocation['route']>) =>
  Number.isNaN(+parseDateTime(way.from) + +parseDateTime(way.to)) ? undefined : way;

export const toRowLocation = (position: Position | undefined, icon: string, route?: RowLocation['route']): RowLocation | undefined =>
  position || route ? { position, icon, route } : undefined;
