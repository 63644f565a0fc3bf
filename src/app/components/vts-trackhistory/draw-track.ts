import { parseDateTime, formatTimeBetween } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import type { BoundMap } from '@app/services/maps/bound-map';
import { toPosition, type TrackPoint } from './track';

const pictures: Record<string, string> = {
  Stop: 'oldred',
  Idle: 'oldblue',
  Overspeed: 'oldorange',
  Running: 'oldgreen',
};
/** What can be marked along the way. */
export const markerKinds = ['Stop', 'Idle', 'Overspeed', 'Running'] as const;

/** The two flags, and a marker at each point between them whose status is among those asked for. */
export function drawMarkers(map: BoundMap, points: readonly TrackPoint[], asked: ReadonlySet<string>, running: string) {
  points.slice(1, -1).forEach((point, i) => {
    const { vehicleStatus: status } = point;
    const place = toPosition(point);
    if (!place || !asked.has(status)) return;
    const stands = status === 'Stop' || status === 'Idle';
    const content = {
      ...point,
      vehicleStatus: status === 'Running' ? running : status,
      ...(stands && {
        duration: formatTimeBetween(parseDateTime(points[i + 2].timeStamp), parseDateTime(point.timeStamp)),
      }),
    };
    map.addMarkerWithInfoWindow(place, content, `assets/trackHistoryIcons/${pictures[status]}.svg`);
  });

  // The flags stand on top: whoever leaves home in the morning stops there in the evening.
  const placed = points.filter(toPosition);
  const flag = (point: TrackPoint, status: string, picture: string) => {
    const speed = hasValue(point.speed) ? Math.trunc(Number(point.speed)) : undefined;
    map.addMarkerWithInfoWindow(
      toPosition(point)!,
      { status, speed, latlng: toPosition(point), timeStamp: point.timeStamp },
      `assets/vtstrackhisIcon/${picture}.svg`,
    );
  };
  flag(placed[0], 'Beginning of Trip', 'startFlag');
  flag(placed.at(-1)!, 'End of Trip', 'endFlag');
}
