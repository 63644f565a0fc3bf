import type { Position } from '@app/services/phone/position';

/** Parses "latitude, longitude". Returns `undefined` for other text, such as an address with a house number. */
export function parsePosition(text: string): Position | undefined {
  const parts = text.split(',').map(part => part.trim());
  const [lat, lng] = parts.map(Number);
  const isPosition = parts.length === 2 && !parts.includes('') && Math.abs(lat) <= 90 && Math.abs(lng) <= 180;
  return isPosition ? { lat, lng } : undefined;
}

const compassPattern = /^\s*([\d.]+)\s*°?\s*([NS])\s*,\s*([\d.]+)\s*°?\s*([EW])\s*$/i;

/** Like `parsePosition`, but also accepts the format that web pages use: "12.9716° N, 77.5946° E". */
export function parseTypedPosition(text: string) {
  const match = compassPattern.exec(text);
  if (!match) return parsePosition(text);
  const [, lat, northOrSouth, lng, eastOrWest] = match;
  const latitudeSign = /S/i.test(northOrSouth) ? '-' : '';
  const longitudeSign = /W/i.test(eastOrWest) ? '-' : '';
  return parsePosition(`${latitudeSign}${lat},${longitudeSign}${lng}`);
}
