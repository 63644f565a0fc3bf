import { parseDateTime } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import type { RowLocation } from './report';

/** Returns `undefined` if a coordinate is missing, or for 0, 0, which devices report without GPS reception. */
export function toPosition(latitude?: string, longitude?: string): Position | undefined {
  const [lat, lng] = [parseFloat(latitude ?? ''), parseFloat(longitude ?? '')];
  const isKnown = lat !== 0 || lng !== 0;
  return Number.isFinite(lat) && Number.isFinite(lng) && isKnown ? { lat, lng } : undefined;
}

/** Parses "latitude,longitude". */
export const parseReportedPosition = (text?: string | null) => toPosition(...(text ?? '').split(','));

/** Returns the route only if both times have a date: without one, no track can be loaded. */
export function toRowRoute(route: NonNullable<RowLocation['route']>) {
  const hasDates = [route.from, route.to].every(time => !Number.isNaN(parseDateTime(time).getTime()));
  return hasDates ? route : undefined;
}

/** Returns `undefined` if there is nothing to show on the map. */
export const toRowLocation = (
  position: Position | undefined,
  icon: string,
  route?: RowLocation['route'],
): RowLocation | undefined => (position || route ? { position, icon, route } : undefined);
