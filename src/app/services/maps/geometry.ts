import type { Position } from '../phone/position';

/** The radius of the map projection's sphere, in metres. */
const earthRadius = 6_378_137;
const radians = Math.PI / 180;

/** Formats a circular zone for the servers: its centre, and the point on its edge due east of the centre. */
export const formatBounds = (centre: Position, rim: Position) =>
  [centre, rim].map(({ lat, lng }) => `${lat},${lng}`).join('|');

/** Parses a zone from a server. The radius is in whole metres. Returns `undefined` if there is no valid zone. */
export function parseBounds(bounds: string | null) {
  const [lat, lng, rimLat, rimLng] = (bounds ?? '').split(/[|,]/).map(Number);
  const radius = calculateRadius(lat, lng, rimLat, rimLng);
  return Number.isNaN(radius) ? undefined : { centre: { lat, lng }, radius };
}

/** Returns the great-circle distance between two points in whole metres. */
export function calculateRadius(lat1: number, lng1: number, lat2: number, lng2: number) {
  const [height, width] = [(lat2 - lat1) * radians, (lng2 - lng1) * radians];
  const a = Math.sin(height / 2) ** 2 + Math.cos(lat1 * radians) * Math.cos(lat2 * radians) * Math.sin(width / 2) ** 2;
  return Math.round(earthRadius * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a)));
}

/**
 * Converts a radius in metres to units of the tile map's projection, in which the map draws circles. The further from
 * the equator, the more units a metre has.
 */
export const projectedRadius = (latitude: number, metres: number) =>
  earthRadius * 2 * Math.asin(Math.sin(metres / (2 * earthRadius)) / Math.cos(latitude * radians));

/** Returns the point at a distance in metres from another, along the great circle that starts due east. */
export function findPointToEast({ lat, lng }: Position, metres: number): Position {
  const angle = metres / earthRadius;
  const [from, to] = [lat * radians, Math.asin(Math.sin(lat * radians) * Math.cos(angle))];
  const turn = Math.atan2(Math.sin(angle) * Math.cos(from), Math.cos(angle) - Math.sin(from) * Math.sin(to));
  return { lat: to / radians, lng: lng + turn / radians };
}

/**
 * Whether a step continues a line straight on. An animated marker makes up to a hundred small steps a second, which can
 * be drawn as one line then.
 */
export function isStraightContinuation([start, end]: number[][], [from, to]: number[][]) {
  if (end[0] !== from[0] || end[1] !== from[1]) return false;
  const [x1, y1, x2, y2] = [end[0] - start[0], end[1] - start[1], to[0] - from[0], to[1] - from[1]];
  return Math.abs(x1 * y2 - y1 * x2) <= 0.001 * Math.hypot(x1, y1) * Math.hypot(x2, y2) && x1 * x2 + y1 * y2 >= 0;
}

/** Formats the zone with a radius in metres for the servers. `parseBounds` returns the same radius. */
export const formatZone = (centre: Position, metres: number) =>
  formatBounds(centre, {
    lat: centre.lat,
    lng: centre.lng + projectedRadius(centre.lat, metres) / earthRadius / radians,
  });

/** Returns the distance between two points in kilometres, by the formula for the lists of nearby places. */
export function distanceInKilometres(from: Position, to: Position) {
  const [lat1, lat2, width] = [from.lat * radians, to.lat * radians, (from.lng - to.lng) * radians];
  const cosine = Math.sin(lat1) * Math.sin(lat2) + Math.cos(lat1) * Math.cos(lat2) * Math.cos(width);
  return (Math.acos(Math.min(1, cosine)) / radians) * 60 * 1.1515 * 1.609344;
}
