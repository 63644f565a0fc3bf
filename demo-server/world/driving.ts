/**
 * The driving history of every vehicle. It's simulated up to the vehicle's first report, and based on what the vehicle
 * actually reports from then on. The app's tracks, charts, alerts and reports get their driving data from here, so they
 * agree with each other.
 */
import type { Status } from '@app/services/live/live-record';
import { pointBetween } from '../city/streets.ts';
import { formatHoursAndMinutes, startOfDay, startOfNextDay } from '../dates.ts';
import type { Vehicle } from '../world.ts';
import {
  joinActivities,
  planDay,
  planDayUntilFirstReport,
  type Activity,
  type DayPart,
  type PlannedJourney,
} from './simulated-days.ts';

/**
 * Returns what a vehicle did between two times, without gaps. Ignores the future and any time before the device was
 * installed.
 */
export const listActivities = (vehicle: Vehicle, from: number, to: number) =>
  joinActivities(readHistory(vehicle, from, to, 'journeys'));

/**
 * Like `listActivities`, but keeps a separate activity for each road or report instead of merging those with the same
 * status.
 */
export const listDetailedActivities = (vehicle: Vehicle, from: number, to: number) =>
  readHistory(vehicle, from, to, 'roads');

/** Returns the total distance in metres, the top speed in km/h, and the milliseconds spent in each status. */
export function sumActivities(activities: Activity[]) {
  const totals = { metres: 0, topSpeed: 0, durationByStatus: {} as Partial<Record<Status, number>> };
  for (const { status, begin, end, metres, speed } of activities) {
    totals.metres += metres;
    totals.topSpeed = Math.max(totals.topSpeed, speed);
    totals.durationByStatus[status] = (totals.durationByStatus[status] ?? 0) + end - begin;
  }
  return totals;
}

type Totals = ReturnType<typeof sumActivities>;

/**
 * Each vehicle's totals for past days, keyed by the midnight at which the day starts. Cached because they're slow to
 * calculate.
 */
const pastTotals = new WeakMap<Vehicle, Map<number, Totals>>();

/** Returns the totals of the day that starts at `midnight`. */
export function sumActivitiesOfDay(vehicle: Vehicle, midnight: number): Totals {
  const totalsByDay = pastTotals.get(vehicle) ?? new Map<number, Totals>();
  pastTotals.set(vehicle, totalsByDay);
  const cachedTotals = totalsByDay.get(midnight);
  if (cachedTotals) return cachedTotals;
  const end = startOfNextDay(midnight);
  const totals = sumActivities(listActivities(vehicle, midnight, end));
  const isPastDay = end < Date.now();
  if (isPastDay) totalsByDay.set(midnight, totals);
  return totals;
}

/**
 * Updates two fields of the live record: `engineHours` (today's total) and `timeDifference` (the time spent in the
 * current status).
 */
export function updateDurations(vehicle: Vehicle) {
  const { record, reports } = vehicle;
  if (!reports.length) return;
  const now = Date.now();
  const { Running = 0, Overspeed = 0, Idle = 0 } = sumActivitiesOfDay(vehicle, startOfDay(now)).durationByStatus;
  record.engineHours = formatHoursAndMinutes(Running + Overspeed + Idle);

  const dayBeforeLastReport = startOfDay(reports.at(-1)!.time, -1);
  vehicle.statusSince ??= listActivities(vehicle, dayBeforeLastReport, now).at(-1)?.begin ?? now;
  record.timeDifference = formatHoursAndMinutes(now - vehicle.statusSince);
}

/** Returns the odometer reading at a time in the past, in metres. */
export function calculateOdometerAt(vehicle: Vehicle, time: number) {
  const metresSince = sumActivities(listActivities(vehicle, time, Date.now())).metres;
  return Math.max(0, vehicle.record.odometer - Math.round(metresSince));
}

/**
 * "roads" splits a journey into one activity per road, plus one for each red light. "journeys" merges consecutive
 * activities with the same status, except in journeys that only partly fall within the period.
 */
type Detail = 'roads' | 'journeys';

/**
 * Returns a vehicle's activities between two times. Ignores the future and any time before the device was installed.
 */
function readHistory(vehicle: Vehicle, earliest: number, latest: number, detail: Detail) {
  if (!vehicle.reports.length) return [];
  const from = Math.max(earliest, Date.parse(vehicle.installedAt));
  const to = Math.min(latest, Date.now());
  const activities = [...listSimulatedActivities(vehicle, from, to, detail), ...listReportedActivities(vehicle)];
  return activities.filter(isNotEmpty).flatMap(activity => cutToPeriod(activity, from, to));
}

const isNotEmpty = ({ begin, end, metres }: Activity) => end > begin || metres > 0;

/** Returns the activities of all simulated days that overlap a period, including activities outside the period. */
function listSimulatedActivities(vehicle: Vehicle, from: number, to: number, detail: Detail) {
  const firstReportTime = vehicle.reports[0].time;
  const parts: DayPart[] = [];
  for (let midnight = startOfDay(from); midnight < Math.min(to, firstReportTime); midnight = startOfNextDay(midnight)) {
    const isLastDay = midnight === startOfDay(firstReportTime);
    parts.push(...(isLastDay ? planDayUntilFirstReport(vehicle) : planDay(vehicle, midnight)));
  }

  return parts.flatMap(part => ('journey' in part ? listActivitiesOfJourney(part, from, to, detail) : part));
}

function listActivitiesOfJourney({ begin, journey }: PlannedJourney, from: number, to: number, detail: Detail) {
  const willBeCut = begin < from || begin + journey.duration > to;
  // To trim a journey to the period, we need to know where the vehicle was along the way. Only the detailed activities
  // tell us.
  const needsDetails = detail === 'roads' || willBeCut;
  const activities = needsDetails ? journey.listDetailedActivities() : journey.activities;
  return activities.map(activity => ({ ...activity, begin: begin + activity.begin, end: begin + activity.end }));
}

/**
 * Returns what a vehicle has done since its first report. The last activity has the current status and lasts until now.
 */
function listReportedActivities({ reports, record }: Vehicle) {
  const activities = reports.slice(1).map(({ time: end, status, speed, metres, point: to }, i): Activity => {
    const { time: begin, point: from } = reports[i];
    return { status, begin, end, metres, speed, from, to };
  });
  const { time: begin, point } = reports.at(-1)!;
  const { status, speed } = record;
  return [...activities, { status, begin, end: Date.now(), metres: 0, speed, from: point, to: point }];
}

/** Trims an activity to a period. Returns an empty array if the activity is entirely outside it. */
function cutToPeriod(activity: Activity, from: number, to: number): Activity[] {
  if (activity.begin >= from && activity.end <= to) return [activity];
  if (activity.begin >= to || activity.end <= from) return [];
  const begin = Math.max(activity.begin, from);
  const end = Math.min(activity.end, to);
  const duration = activity.end - activity.begin;
  const findPosition = (time: number) => pointBetween(activity.from, activity.to, (time - activity.begin) / duration);
  const metres = (activity.metres * (end - begin)) / duration;
  return [{ ...activity, begin, end, metres, from: findPosition(begin), to: findPosition(end) }];
}
