import { parseDateTime } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import type { RowLocation } from './report';

/**
 * Returns `undefined` if a coordinate is missing, or if both are 0, which is what devices report without a GPS signal.
 */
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
  // We can only load the track if both timestamps include a date.
  const loadableRoute = route && hasDate(route.from) && hasDate(route.to) ? route : undefined;
  return position || loadableRoute ? { position, icon, route: loadableRoute } : undefined;
}

const hasDate = (time: string) => !Number.isNaN(parseDateTime(time).getTime());
