import { parseDateTime, formatTimeBetween } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import type { BoundMap } from '@app/services/maps/bound-map';
import { toPosition, type TrackPoint } from './track';

/** Status of a point → name of its icon. */
const iconNames: Record<string, string> = {
  Stop: 'oldred',
  Idle: 'oldblue',
  Overspeed: 'oldorange',
  Running: 'oldgreen',
};
/** Statuses whose points can be marked on the map. */
export const markerKinds = ['Stop', 'Idle', 'Overspeed', 'Running'] as const;

/**
 * Adds a marker for each point with one of the `selectedStatuses`, and the flags at the start and at the end.
 * `runningLabel` is the device model's word for "Running".
 */
export function drawMarkers(
  map: BoundMap,
  points: readonly TrackPoint[],
  selectedStatuses: ReadonlySet<string>,
  runningLabel: string,
) {
  const pointsBetweenFlags = points.slice(1, -1);
  pointsBetweenFlags.forEach((point, i) => {
    const { vehicleStatus: status } = point;
    const position = toPosition(point);
    if (!position || !selectedStatuses.has(status)) return;
    const nextPoint = points[i + 2];
    const isStanding = status === 'Stop' || status === 'Idle';
    const content = {
      ...point,
      vehicleStatus: status === 'Running' ? runningLabel : status,
      ...(isStanding && {
        duration: formatTimeBetween(parseDateTime(nextPoint.timeStamp), parseDateTime(point.timeStamp)),
      }),
    };
    map.addMarkerWithInfoWindow(position, content, `assets/trackHistoryIcons/${iconNames[status]}.svg`);
  });

  // Add the flags last, so that they are on top: vehicles often stop where they started.
  const pointsWithPosition = points.filter(toPosition);
  const addFlag = (point: TrackPoint, status: string, iconName: string) => {
    const speed = hasValue(point.speed) ? Math.trunc(Number(point.speed)) : undefined;
    map.addMarkerWithInfoWindow(
      toPosition(point)!,
      { status, speed, latlng: toPosition(point), timeStamp: point.timeStamp },
      `assets/vtstrackhisIcon/${iconName}.svg`,
    );
  };
  addFlag(pointsWithPosition[0], 'Beginning of Trip', 'startFlag');
  addFlag(pointsWithPosition.at(-1)!, 'End of Trip', 'endFlag');
}
