import type { Position } from '@app/services/phone/position';

/** Reads "latitude, longitude". An address that begins with a house number is no position. */
export function readPosition(text: string): Position | undefined {
  const parts = text.split(',').map(part => part.trim());
  const [lat, lng] = parts.map(Number);
  const isPosition = parts.length === 2 && !parts.includes('') && Math.abs(lat) <= 90 && Math.abs(lng) <= 180;
  return isPosition ? { lat, lng } : undefined;
}
