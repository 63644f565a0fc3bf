import { parseDateTime, formatTimeBetween } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import type { BoundMap } from '@app/services/maps/bound-map';
import { toPosition, type TrackPoint } from './track';

/** File names of the marker icons, keyed by vehicle status. */
const iconNames: Record<string, string> = {
  Stop: 'oldred',
  Idle: 'oldblue',
  Overspeed: 'oldorange',
  Running: 'oldgreen',
};
/** Statuses whose markers the user can show or hide. */
export const markableStatuses = ['Stop', 'Idle', 'Overspeed', 'Running'] as const;

/**
 * Marks the start and end of the track with flags, and adds a marker for each point in between whose status is in
 * `markedStatuses`. `labelForRunning` is the text to show for "Running", which depends on the device model.
 */
export function drawMarkers(
  map: BoundMap,
  points: readonly TrackPoint[],
  markedStatuses: ReadonlySet<string>,
  labelForRunning: string,
) {
  points.forEach((point, i) => {
    const hasFlag = i === 0 || i === points.length - 1;
    const position = toPosition(point);
    const status = point.vehicleStatus;
    if (hasFlag || !position || !markedStatuses.has(status)) return;
    const details = describePoint(point, points[i + 1], labelForRunning);
    map.addMarkerWithInfoWindow(position, details, `assets/trackHistoryIcons/${iconNames[status]}.svg`);
  });

  // Vehicles often stop where they started, so add the flags last to keep them on top of other markers.
  const pointsWithPosition = points.filter(toPosition);
  addFlag(map, pointsWithPosition[0], 'Beginning of Trip', 'startFlag');
  addFlag(map, pointsWithPosition.at(-1)!, 'End of Trip', 'endFlag');
}

/** Returns the details for a point's info window, including the duration if the vehicle was standing still. */
function describePoint(point: TrackPoint, nextPoint: TrackPoint, labelForRunning: string) {
  const status = point.vehicleStatus;
  if (status === 'Running') return { ...point, vehicleStatus: labelForRunning };
  const isStanding = status === 'Stop' || status === 'Idle';
  if (!isStanding) return point;
  const duration = formatTimeBetween(parseDateTime(nextPoint.timeStamp), parseDateTime(point.timeStamp));
  return { ...point, duration };
}

function addFlag(map: BoundMap, point: TrackPoint, title: string, iconName: string) {
  const position = toPosition(point)!;
  const speed = hasValue(point.speed) ? Math.trunc(Number(point.speed)) : undefined;
  map.addMarkerWithInfoWindow(
    position,
    { status: title, speed, latlng: position, timeStamp: point.timeStamp },
    `assets/vtstrackhisIcon/${iconName}.svg`,
  );
}
