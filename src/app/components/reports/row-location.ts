import { parseDateTime } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import type { RowLocation } from './report';

/** Returns `undefined` if a coordinate is missing, or for 0, 0, which devices report without GPS reception. */
export function toPosition(latitude?: string, longitude?: string): Position | undefined {
  const lat = parseFloat(latitude ?? '');
  const lng = parseFloat(longitude ?? '');
  const hasCoordinates = Number.isFinite(lat) && Number.isFinite(lng);
  const hasReception = lat !== 0 || lng !== 0;
  return hasCoordinates && hasReception ? { lat, lng } : undefined;
}

/** Parses "latitude,longitude". */
export function parseReportedPosition(text?: string | null) {
  const [latitude, longitude] = (text ?? '').split(',');
  return toPosition(latitude, longitude);
}

/** Returns `undefined` if there is nothing to show on the map. */
export function buildRowLocation({ position, icon, route }: RowLocation): RowLocation | undefined {
  // The track can only be loaded if both times have a date.
  const loadableRoute = route && hasDate(route.from) && hasDate(route.to) ? route : undefined;
  return position || loadableRoute ? { position, icon, route: loadableRoute } : undefined;
}

const hasDate = (time: string) => !Number.isNaN(parseDateTime(time).getTime());
