// @vitest-environment node
import { expect, it } from 'vitest';
import { distance, toPoint } from '../city/streets.ts';
import { simulateNextReport } from '../city/traffic.ts';
import { formatDate, startOfDay, startOfNextDay } from '../dates.ts';
import { createWorld } from './create-world.ts';
import { listDetailedActivities } from './driving.ts';
import type { SchoolBusDriver } from './school-buses.ts';

/**
 * All tests below share this world, so the dates added here and the stop removed in the last test
 * stay changed for whatever runs afterwards.
 */
const world = createWorld();
const { school } = world;
const noonOn = (date: string) => new Date(`${date}T12:00`);
/** Asha boards the bus at 7:17 and is absent every fifth day. */
const [asha] = school.students;

// Both end dates count, so the 14th and 15th are holidays. The entry for the 18th has another type
// and leaves that a school day.
school.dates.add({ id: 'x', fromDate: '2024-03-14', toDate: '2024-03-15', type: 'Disable', reason: 'Floods' });
school.dates.add({ id: 'y', fromDate: '2024-03-18', toDate: '2024-03-18', type: 'Notification Send', reason: 'Exam' });

// The order of checks matters: the 15th is a holiday even when requested on the 1st, because
// holidays are tested before future dates. The 17th is five days before the absence on the 22nd,
// but it's a Sunday, which wins.
it.each([
  ['2024-03-14', noonOn('2024-03-20'), 'holiday'],
  ['2024-03-15', noonOn('2024-03-01'), 'holiday'],
  ['2024-03-17', noonOn('2024-03-20'), undefined],
  ['2024-03-18', noonOn('2024-03-20'), 'present'],
  ['2024-03-22', noonOn('2024-03-22'), 'absent'],
  ['2024-03-19', new Date('2024-03-19T07:16'), undefined],
  ['2024-03-19', new Date('2024-03-19T07:17'), 'present'],
  ['2024-03-20', noonOn('2024-03-19'), undefined],
])('the attendance on %s, requested on %s, is %s', (date, now, mark) => {
  expect(school.findAttendance(asha, date, now)).toBe(mark);
});

it('school buses arrived at their stops on time on past school days', () => {
  let day = startOfDay(Date.now(), -1);
  while (!school.isSchoolDay(formatDate(new Date(day)))) day = startOfDay(day, -1);
  for (const bus of world.fleet('lotus')) {
    const activities = listDetailedActivities(bus, day, startOfNextDay(day));
    for (const trip of school.trips.filterBy('vin', bus.record.vin)) {
      const stopsOnMap = school.listStops(trip).filter(({ latlng }) => latlng);
      for (const { latlng, arrivalTime } of stopsOnMap) {
        const [lat, lng] = latlng.split(',').map(Number);
        const dueTime = new Date(`${formatDate(new Date(day))}T${arrivalTime}`).getTime();
        // A stay is an activity with zero speed. For a stop due at 07:17:00, it must begin after
        // 07:15:30 and before 07:18:30.
        const stay = activities.find(({ speed, begin }) => !speed && Math.abs(begin - dueTime) < 90_000);
        expect(distance(stay!.from, toPoint({ lat, lng }))).toBeLessThan(1);
      }
    }
  }
});

it('a bus drives from stop to stop, and leaves out a stop that is removed on the way', () => {
  const [bus] = world.fleet('lotus');
  const driver = bus.driver as SchoolBusDriver;
  const visitedStops = new Set<string>();
  const drive = (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      bus.secondsSinceReport = 1;
      simulateNextReport(bus, world.random);
      // The school has no `stop`, so waiting there records nothing.
      const currentStop = driver.describeProgress().find(({ isHere }) => isHere)?.stop;
      if (currentStop) visitedStops.add(currentStop.stopName);
    }
  };
  const [toSchool, home] = school.trips.filterBy('vin', bus.record.vin).map(trip => school.listStops(trip));
  // The bus must not have reached the last stop of the trip home by now, or its name would already
  // be in the set.
  drive(900);
  const removedStop = home.at(-1)!;
  school.stops.remove(removedStop);
  drive(1500);
  // `home` was read before the removal, so its last entry is still the removed stop.
  const remainingStops = [...toSchool.slice(1), ...home.slice(0, -1)].map(({ stopName }) => stopName);
  // Order and additional stops don't matter here.
  expect([...visitedStops]).toEqual(expect.arrayContaining(remainingStops));
  expect(visitedStops).not.toContain(removedStop.stopName);
});
