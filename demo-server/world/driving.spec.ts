// @vitest-environment node
import { expect, it } from 'vitest';
import { distance } from '../city/streets.ts';
import { simulateNextReport } from '../city/traffic.ts';
import { startOfDay } from '../dates.ts';
import { createWorld } from './create-world.ts';
import { listActivities, listDetailedActivities, calculateOdometerAt, sumActivities } from './driving.ts';

/**
 * All tests share this world, and the last one changes a vehicle in it.
 */
const world = createWorld();
const fleet = world.fleet('acme');
const today = startOfDay(Date.now());

it('the history of a vehicle has no gaps, and ends where the vehicle is now', () => {
  for (const vehicle of [...fleet, ...world.fleet('lotus')]) {
    const activities = listDetailedActivities(vehicle, startOfDay(today, -7), Date.now());
    activities.slice(1).forEach((activity, i) => {
      // `slice(1)` shifts the indexes by one, so `activities[i]` is the activity just before
      // `activity`.
      const previous = activities[i];
      expect(activity.begin).toBeCloseTo(previous.end, 0);
      // If the first report came shortly after midnight, the vehicle had no time to drive there from home. Its history
      // then jumps to the new position at midnight.
      const isStartOfFirstDay = previous.end === startOfDay(vehicle.reports[0].time);
      if (!isStartOfFirstDay) expect(distance(previous.to, activity.from)).toBeLessThan(1);
    });
    // A vehicle without reports has an empty history, so there's no end position to compare.
    if (activities.length) expect(distance(activities.at(-1)!.to, vehicle.driver.point)).toBeLessThan(1);
  }
});

it('distances and times are the same for a period and for the sum of its parts', () => {
  for (const vehicle of fleet) {
    const [from, to] = [startOfDay(today, -3), today];
    const periodTotals = sumActivities(listActivities(vehicle, from, to));
    // The inner cuts fall at odd times of day, for example 40,011 seconds or about 11:07 on the
    // first day. They can land inside a journey, which `listActivitiesOfJourney` then has to split
    // into roads before trimming.
    const cutTimes = [from, from + 40_011_000, from + 125_017_000, from + 130_000_000, to];
    const sumOfParts = sumActivities(cutTimes.slice(1).flatMap((end, i) => listActivities(vehicle, cutTimes[i], end)));
    const sumOfDetails = sumActivities(listDetailedActivities(vehicle, from, to));
    for (const { metres, topSpeed, durationByStatus } of [sumOfParts, sumOfDetails]) {
      expect(metres).toBeCloseTo(periodTotals.metres, 3);
      // Trimming shortens the time and distance of an activity but keeps its speed, so the maximum
      // must match exactly.
      expect(topSpeed).toBe(periodTotals.topSpeed);
      // A status that didn't occur has no key, hence the zeros.
      expect(durationByStatus.Idle ?? 0).toBeCloseTo(periodTotals.durationByStatus.Idle ?? 0, 0);
    }
    // Each reading is rounded to whole metres, so this tolerates a difference of just under 5
    // metres.
    expect(calculateOdometerAt(vehicle, to) - calculateOdometerAt(vehicle, from)).toBeCloseTo(periodTotals.metres, -1);
  }
});

it('new reports are added to the history', () => {
  const vehicle = fleet.find(({ record }) => record.status === 'Running')!;
  const { odometer } = vehicle.record;
  // The time since the latest report counts as 0 metres, so this sum can't grow until another
  // report is added.
  const metresBefore = sumActivities(listActivities(vehicle, today, Date.now())).metres;
  // A new world sets 0 seconds since the report and a random 10 to 600 until the change. Fixed
  // values replace both.
  Object.assign(vehicle, { secondsSinceReport: 60, secondsUntilChange: 600 });
  simulateNextReport(vehicle, world.random);
  expect(vehicle.record.odometer).toBeGreaterThan(odometer);
  const metresAfter = sumActivities(listActivities(vehicle, today, Date.now() + 1)).metres;
  expect(metresAfter - metresBefore).toBeCloseTo(vehicle.record.odometer - odometer, -1);
});
