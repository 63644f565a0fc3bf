import { addDays } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import { parseRecordWithList } from '@app/services/server/server';

/** Position and status of a vehicle at a point in time. */
export interface TrackPoint {
  latitude: number | string;
  longitude: number | string;
  speed: number | string;
  /** "Stop", "Idle", "Overspeed", "Running" or ''. */
  vehicleStatus: string;
  timeStamp: string;
  /** Metres since the previous point. */
  odometer: number | string;
}

/** Parses the response to a track request. Returns `undefined` if it is not a track. */
export const readTrack = (response: unknown) =>
  parseRecordWithList<{ routeGeometry: TrackPoint[] }>(response, 'routeGeometry')?.routeGeometry;

/** Returns `undefined` for the position 0, 0, which devices report without GPS reception. */
export function toPosition({ latitude, longitude }: TrackPoint): Position | undefined {
  const [lat, lng] = [Number(latitude), Number(longitude)];
  return lat && lng ? { lat, lng } : undefined;
}

/** Returns the known positions of a track. */
export const pathOf = (points: readonly TrackPoint[]) =>
  points.map(toPosition).filter(position => position !== undefined);

export interface TimeRange {
  from: Date;
  to: Date;
}

/** Returns the range for "today", "yesterday", or a number of hours until now. */
export function getTimeRange(choice: string, now: Date): TimeRange {
  const startOfDay = addDays(now, 0);
  if (choice === 'today') return { from: startOfDay, to: now };
  if (choice === 'yesterday') return { from: addDays(now, -1), to: new Date(startOfDay.getTime() - 1000) };
  const hours = Number(choice);
  return { from: new Date(now.getTime() - hours * 3_600_000), to: now };
}

/** Returns the milliseconds between two steps of the playback for a value of the speed slider, from 0 to 1000. */
export function getStepInterval(sliderValue: number) {
  if (sliderValue < 0) return undefined;
  const intervals = [
    { upTo: 125, interval: 1000 },
    { upTo: 250, interval: 500 },
    { upTo: 500, interval: 125 },
    { upTo: 1000, interval: 65 },
  ];
  return intervals.find(({ upTo }) => sliderValue <= upTo)?.interval;
}
