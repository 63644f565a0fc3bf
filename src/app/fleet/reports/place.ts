import type { Position } from '@app/services/phone/position';

/** Nothing, unless both are numbers. */
export function placeOf(latitude?: string, longitude?: string): Position | undefined {
  const [lat, lng] = [parseFloat(latitude ?? ''), parseFloat(longitude ?? '')];
  return Number.isFinite(lat) && Number.isFinite(lng) ? { lat, lng } : undefined;
}
