// @vitest-environment node
import { expect, it } from 'vitest';
import { distance } from '../city/streets.ts';
import { simulateSinceLastReport } from '../city/traffic.ts';
import { startOfDay } from '../dates.ts';
import { createWorld } from './create-world.ts';
import { odometerAt, listDetailedActivities, listActivities, sumActivities } from './driving.ts';

const world = createWorld();
const fleet = world.fleet('acme');
const today = startOfDay(Date.now());

it('lets every vehicle drive without gaps, from one day to the next and up to where it is now', () => {
  for (const vehicle of [...fleet, ...world.fleet('lotus')]) {
    const driven = listDetailedActivities(vehicle, startOfDay(today, -7), Date.now());
    driven.slice(1).forEach((step, i) => {
      expect(step.begin).toBeCloseTo(driven[i].end, 0);
      // In the first minutes of a day, nobody can have come from home to where he was seen then.
      if (driven[i].end !== startOfDay(vehicle.reports[0].time))
        expect(distance(driven[i].to, step.from)).toBeLessThan(1);
    });
    if (driven.length) expect(distance(driven.at(-1)!.to, vehicle.driver.point)).toBeLessThan(1);
  }
});

it('tells the same distance and times however the past is cut', () => {
  for (const vehicle of fleet) {
    const [from, to] = [startOfDay(today, -3), today];
    const whole = sumActivities(listActivities(vehicle, from, to));
    const cuts = [from, from + 40_011_000, from + 125_017_000, from + 130_000_000, to];
    const pieces = sumActivities(cuts.slice(1).flatMap((end, i) => listActivities(vehicle, cuts[i], end)));
    const fine = sumActivities(listDetailedActivities(vehicle, from, to));
    for (const { metres, topSpeed, time } of [pieces, fine]) {
      expect(metres).toBeCloseTo(whole.metres, 3);
      expect(topSpeed).toBe(whole.topSpeed);
      expect(time.Idle ?? 0).toBeCloseTo(whole.time.Idle ?? 0, 0);
    }
    expect(odometerAt(vehicle, to) - odometerAt(vehicle, from)).toBeCloseTo(whole.metres, -1);
  }
});

it('adds what vehicles report to what they did before', () => {
  const vehicle = fleet.find(({ record }) => record.status === 'Running')!;
  const { odometer } = vehicle.record;
  const before = sumActivities(listActivities(vehicle, today, Date.now())).metres;
  Object.assign(vehicle, { silentFor: 60, changesIn: 600 });
  simulateSinceLastReport(vehicle, world.random);
  expect(vehicle.record.odometer).toBeGreaterThan(odometer);
  const after = sumActivities(listActivities(vehicle, today, Date.now() + 1)).metres;
  expect(after - before).toBeCloseTo(vehicle.record.odometer - odometer, -1);
});
