import type { Position } from '../phone/position';

/** The earth's radius in metres, as used by the map projection. */
const earthRadius = 6_378_137;
/** Radians per degree. */
const radians = Math.PI / 180;

/**
 * Formats a circular zone for the servers as `lat,lng|lat,lng`: the centre, followed by the point on the edge due east
 * of it.
 */
export const formatBounds = (centre: Position, edge: Position) =>
  [centre, edge].map(({ lat, lng }) => `${lat},${lng}`).join('|');

/**
 * Parses a zone in the format of `formatBounds`. The radius is in whole metres. Returns `undefined` if the zone is
 * missing or invalid.
 */
export function parseBounds(bounds: string | null) {
  const [lat, lng, edgeLat, edgeLng] = (bounds ?? '').split(/[|,]/).map(Number);
  const radius = calculateRadius(lat, lng, edgeLat, edgeLng);
  return Number.isNaN(radius) ? undefined : { centre: { lat, lng }, radius };
}

/** Returns the great-circle distance between two points in whole metres, using the haversine formula. */
export function calculateRadius(lat1: number, lng1: number, lat2: number, lng2: number) {
  const latDifference = (lat2 - lat1) * radians;
  const lngDifference = (lng2 - lng1) * radians;
  const haversine =
    Math.sin(latDifference / 2) ** 2 +
    Math.cos(lat1 * radians) * Math.cos(lat2 * radians) * Math.sin(lngDifference / 2) ** 2;
  const angle = 2 * Math.atan2(Math.sqrt(haversine), Math.sqrt(1 - haversine));
  return Math.round(earthRadius * angle);
}

/**
 * Converts a radius in metres to projection units, which the tile map uses for circles. The further you are from the
 * equator, the more units there are to a metre.
 */
export const toProjectedRadius = (latitude: number, metres: number) =>
  earthRadius * 2 * Math.asin(Math.sin(metres / (2 * earthRadius)) / Math.cos(latitude * radians));

/**
 * Returns the point you reach by setting off due east and following the great circle for the given number of metres.
 */
export function findPointToEast({ lat, lng }: Position, metres: number): Position {
  const angle = metres / earthRadius;
  const startLat = lat * radians;
  const endLat = Math.asin(Math.sin(startLat) * Math.cos(angle));
  const lngDifference = Math.atan2(
    Math.sin(angle) * Math.cos(startLat),
    Math.cos(angle) - Math.sin(startLat) * Math.sin(endLat),
  );
  return { lat: endLat / radians, lng: lng + lngDifference / radians };
}

/**
 * Whether the second segment starts where the first one ends and continues in the same direction. An animated marker
 * takes many small steps a second, so the maps merge straight stretches of its trail into one segment.
 */
export function isStraightContinuation([start1, end1]: number[][], [start2, end2]: number[][]) {
  const isConnected = end1[0] === start2[0] && end1[1] === start2[1];
  if (!isConnected) return false;
  const [x1, y1] = [end1[0] - start1[0], end1[1] - start1[1]];
  const [x2, y2] = [end2[0] - start2[0], end2[1] - start2[1]];
  const maxSineOfAngle = 0.001;
  const isParallel = Math.abs(x1 * y2 - y1 * x2) <= maxSineOfAngle * Math.hypot(x1, y1) * Math.hypot(x2, y2);
  const isOpposite = x1 * x2 + y1 * y2 < 0;
  return isParallel && !isOpposite;
}

/** Formats a circular zone for the servers, given its radius in metres. `parseBounds` returns the same radius. */
export function formatZone(centre: Position, metres: number) {
  const lngDifference = toProjectedRadius(centre.lat, metres) / earthRadius / radians;
  return formatBounds(centre, { lat: centre.lat, lng: centre.lng + lngDifference });
}

const milesPerNauticalMile = 1.1515;
const kilometresPerMile = 1.609344;

/** Returns the distance between two points in kilometres, for the lists of nearby places and vehicles. */
export function calculateKilometres(from: Position, to: Position) {
  const fromLat = from.lat * radians;
  const toLat = to.lat * radians;
  const lngDifference = (from.lng - to.lng) * radians;
  const cosine = Math.sin(fromLat) * Math.sin(toLat) + Math.cos(fromLat) * Math.cos(toLat) * Math.cos(lngDifference);
  // Rounding errors can push the cosine just past 1, where `Math.acos` returns `NaN`.
  const degrees = Math.acos(Math.min(1, cosine)) / radians;
  // A nautical mile is a sixtieth of a degree.
  const nauticalMiles = degrees * 60;
  return nauticalMiles * milesPerNauticalMile * kilometresPerMile;
}
