import { addDays } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import { parseRecordWithList } from '@app/services/server/server';

/** Where a vehicle was at a moment, and what it did there. */
export interface TrackPoint {
  latitude: number | string;
  longitude: number | string;
  speed: number | string;
  /** "Stop", "Idle", "Overspeed", "Running" or nothing. */
  vehicleStatus: string;
  timeStamp: string;
  /** Metres since the point before. */
  odometer: number | string;
}

export const readTrack = (answer: unknown) =>
  parseRecordWithList<{ routeGeometry: TrackPoint[] }>(answer, 'routeGeometry')?.routeGeometry;

/** Nothing for a point from a device that had lost sight of the satellites; it reports the position 0, 0. */
export function toPosition({ latitude, longitude }: TrackPoint): Position | undefined {
  const [lat, lng] = [Number(latitude), Number(longitude)];
  return lat && lng ? { lat, lng } : undefined;
}

export const pathOf = (points: readonly TrackPoint[]) => points.map(toPosition).filter(place => place !== undefined);

export interface TimeRange {
  from: Date;
  to: Date;
}

export function getTimeRange(choice: string, now: Date): TimeRange {
  const today = addDays(now, 0);
  if (choice === 'today') return { from: today, to: now };
  if (choice === 'yesterday') return { from: addDays(now, -1), to: new Date(today.getTime() - 1000) };
  return { from: new Date(now.getTime() - Number(choice) * 3_600_000), to: now };
}

/** Milliseconds between two steps of a playback, by the place of the slider; nothing beyond its ends. */
export function getStepInterval(scale: number) {
  const bands = [
    [125, 1000],
    [250, 500],
    [500, 125],
    [1000, 65],
  ];
  return scale < 0 ? undefined : bands.find(([end]) => scale <= end)?.[1];
}
