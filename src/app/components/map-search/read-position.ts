import type { Position } from '@app/services/phone/position';

/** Reads "latitude, longitude". An address that begins with a house number is no position. */
export function readPosition(text: string): Position | undefined {
  const parts = text.split(',').map(part => part.trim());
  const [lat, lng] = parts.map(Number);
  const isPosition = parts.length === 2 && !parts.includes('') && Math.abs(lat) <= 90 && Math.abs(lng) <= 180;
  return isPosition ? { lat, lng } : undefined;
}

const onWebPages = /^\s*([\d.]+)\s*°?\s*([NS])\s*,\s*([\d.]+)\s*°?\s*([EW])\s*$/i;
const signed = (degrees: string, side: string) => (/[SW]/i.test(side) ? `-${degrees}` : degrees);

/** The same, also as people copy it from web pages: "12.9716° N, 77.5946° E". */
export const parseTypedPosition = (text: string) =>
  readPosition(
    text.replace(onWebPages, (_, lat: string, northSouth: string, lng: string, eastWest: string) =>
      [signed(lat, northSouth), signed(lng, eastWest)].join(),
    ),
  );
