import { addDays } from '@app/services/dates';
import type { Position } from '@app/services/phone/position';
import { parseRecordWithList } from '@app/services/server/server';

/** A vehicle's position and status at a point in time. */
export interface TrackPoint {
  latitude: number | string;
  longitude: number | string;
  speed: number | string;
  /** "Stop", "Idle", "Overspeed", "Running" or ''. */
  vehicleStatus: string;
  timeStamp: string;
  /** Metres driven since the previous point, not the total. */
  odometer: number | string;
}

/** Parses the response to a track request. Returns `undefined` if the response isn't a track. */
export const parseTrack = (response: unknown) =>
  parseRecordWithList<{ routeGeometry: TrackPoint[] }>(response, 'routeGeometry')?.routeGeometry;

/** Returns `undefined` if a coordinate is 0 or missing, because devices without a GPS signal report 0, 0. */
export function toPosition({ latitude, longitude }: TrackPoint): Position | undefined {
  const lat = Number(latitude);
  const lng = Number(longitude);
  return lat && lng ? { lat, lng } : undefined;
}

/** Returns the positions along a track, skipping points without one. */
export const toPath = (points: readonly TrackPoint[]) =>
  points.map(toPosition).filter(position => position !== undefined);

export interface TimeRange {
  from: Date;
  to: Date;
}

const millisecondsPerHour = 3_600_000;

/** Converts a range option to dates. The option is "today", "yesterday" or a number of hours, counted back from now. */
export function getTimeRange(option: string, now: Date): TimeRange {
  const startOfToday = addDays(now, 0);
  if (option === 'today') return { from: startOfToday, to: now };
  if (option === 'yesterday') {
    const endOfYesterday = new Date(startOfToday.getTime() - 1000);
    return { from: addDays(now, -1), to: endOfYesterday };
  }
  const hours = Number(option);
  return { from: new Date(now.getTime() - hours * millisecondsPerHour), to: now };
}

/**
 * Maps the speed slider's position (0 to 1000) to the delay between playback steps, in milliseconds. Returns
 * `undefined` if the position is out of range.
 */
export function getStepInterval(sliderValue: number) {
  if (sliderValue < 0) return undefined;
  const speeds = [
    { maxSliderValue: 125, stepInterval: 1000 },
    { maxSliderValue: 250, stepInterval: 500 },
    { maxSliderValue: 500, stepInterval: 125 },
    { maxSliderValue: 1000, stepInterval: 65 },
  ];
  return speeds.find(({ maxSliderValue }) => sliderValue <= maxSliderValue)?.stepInterval;
}
