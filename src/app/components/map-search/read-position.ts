import type { Position } from '@app/services/phone/position';

/** Parses "latitude, longitude". Returns `undefined` for other text, such as an address with a house number. */
export function readPosition(text: string): Position | undefined {
  const parts = text.split(',').map(part => part.trim());
  const [lat, lng] = parts.map(Number);
  const isPosition = parts.length === 2 && !parts.includes('') && Math.abs(lat) <= 90 && Math.abs(lng) <= 180;
  return isPosition ? { lat, lng } : undefined;
}

const degreesPattern = /^\s*([\d.]+)\s*°?\s*([NS])\s*,\s*([\d.]+)\s*°?\s*([EW])\s*$/i;
const addSign = (degrees: string, direction: string) => (/[SW]/i.test(direction) ? `-${degrees}` : degrees);

/** Parses "latitude, longitude", also in the format that web pages use: "12.9716° N, 77.5946° E". */
export const parseTypedPosition = (text: string) =>
  readPosition(
    text.replace(degreesPattern, (_, lat: string, northOrSouth: string, lng: string, eastOrWest: string) =>
      [addSign(lat, northOrSouth), addSign(lng, eastOrWest)].join(),
    ),
  );
