import type { Position } from '../phone/position';

/** The radius of the map projection's sphere, in metres. */
const earthRadius = 6_378_137;
const radians = Math.PI / 180;

/** A zone as the servers store it: its centre, and the point of its rim due east of the centre. */
export const boundsString = (centre: Position, rim: Position) =>
  [centre, rim].map(({ lat, lng }) => `${lat},${lng}`).join('|');

/** The centre of a stored zone and its radius in whole metres on the ground; nothing where the server has none. */
export function readBounds(bounds: string | null) {
  const [lat, lng, rimLat, rimLng] = (bounds ?? '').split(/[|,]/).map(Number);
  const radius = calculateRadius(lat, lng, rimLat, rimLng);
  return Number.isNaN(radius) ? undefined : { centre: { lat, lng }, radius };
}

/** The great-circle distance of two points in whole metres. */
export function calculateRadius(lat1: number, lng1: number, lat2: number, lng2: number) {
  const [height, width] = [(lat2 - lat1) * radians, (lng2 - lng1) * radians];
  const a = Math.sin(height / 2) ** 2 + Math.cos(lat1 * radians) * Math.cos(lat2 * radians) * Math.sin(width / 2) ** 2;
  return Math.round(earthRadius * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a)));
}

/**
 * The tile map draws circles in units of its projection, which shrink on the ground towards the poles. This is the
 * radius to give it for a zone that covers so many metres, and that reads back as many.
 */
export const projectedRadius = (latitude: number, metres: number) =>
  earthRadius * 2 * Math.asin(Math.sin(metres / (2 * earthRadius)) / Math.cos(latitude * radians));

/** The point so many metres from another, setting out due east along a great circle. */
export function eastOf({ lat, lng }: Position, metres: number): Position {
  const angle = metres / earthRadius;
  const [from, to] = [lat * radians, Math.asin(Math.sin(lat * radians) * Math.cos(angle))];
  const turn = Math.atan2(Math.sin(angle) * Math.cos(from), Math.cos(angle) - Math.sin(from) * Math.sin(to));
  return { lat: to / radians, lng: lng + turn / radians };
}

/**
 * Whether a step begins at the end of a line and goes on in its direction. An animated marker leaves a hundred small
 * steps a second, which so become one line instead of a hundred.
 */
export function continues([start, end]: number[][], [from, to]: number[][]) {
  if (end[0] !== from[0] || end[1] !== from[1]) return false;
  const [x1, y1, x2, y2] = [end[0] - start[0], end[1] - start[1], to[0] - from[0], to[1] - from[1]];
  return Math.abs(x1 * y2 - y1 * x2) <= 0.001 * Math.hypot(x1, y1) * Math.hypot(x2, y2) && x1 * x2 + y1 * y2 >= 0;
}

/** A zone so many metres around its centre, as the servers store it: it reads back as many. */
export const zoneAround = (centre: Position, metres: number) =>
  boundsString(centre, {
    lat: centre.lat,
    lng: centre.lng + projectedRadius(centre.lat, metres) / earthRadius / radians,
  });

/** Kilometres between two points, by the rule that the lists of what is nearby go by. */
export function arcKilometres(from: Position, to: Position) {
  const [lat1, lat2, width] = [from.lat * radians, to.lat * radians, (from.lng - to.lng) * radians];
  const cosine = Math.sin(lat1) * Math.sin(lat2) + Math.cos(lat1) * Math.cos(lat2) * Math.cos(width);
  return (Math.acos(Math.min(1, cosine)) / radians) * 60 * 1.1515 * 1.609344;
}
