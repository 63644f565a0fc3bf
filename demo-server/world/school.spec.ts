// @vitest-environment node
import { expect, it } from 'vitest';
import { distance, toPoint } from '../city/streets.ts';
import { simulateSinceLastReport } from '../city/traffic.ts';
import { formatDate, startOfDay } from '../dates.ts';
import { createWorld } from './create-world.ts';
import { listDetailedActivities } from './driving.ts';
import { SchoolBusDriver } from './school-buses.ts';

const world = createWorld();
const { school } = world;
const noon = (day: string) => new Date(`${day}T12:00`);
/** Gets on at 7:17, and misses each fifth day. */
const [asha] = school.students;

school.dates.add({ id: 'x', fromDate: '2024-03-14', toDate: '2024-03-15', type: 'Disable', reason: 'Floods' });
school.dates.add({ id: 'y', fromDate: '2024-03-18', toDate: '2024-03-18', type: 'Notification Send', reason: 'Exam' });

it.each([
  ['2024-03-14', noon('2024-03-20'), 'holiday'],
  ['2024-03-15', noon('2024-03-01'), 'holiday'],
  ['2024-03-17', noon('2024-03-20'), undefined],
  ['2024-03-18', noon('2024-03-20'), 'present'],
  ['2024-03-22', noon('2024-03-22'), 'absent'],
  ['2024-03-19', new Date('2024-03-19T07:16'), undefined],
  ['2024-03-19', new Date('2024-03-19T07:17'), 'present'],
  ['2024-03-20', noon('2024-03-19'), undefined],
])('marks %s, as seen at %s, as %s', (day, now, mark) => {
  expect(school.attendanceOn(asha, day, now)).toBe(mark);
});

it('lets buses call at their stops by the timetable on past school days', () => {
  let day = startOfDay(Date.now(), -1);
  while (!school.isSchoolDay(formatDate(new Date(day)))) day = startOfDay(day, -1);
  for (const bus of world.fleet('lotus')) {
    const driven = listDetailedActivities(bus, day, startOfDay(day, 1));
    for (const trip of school.trips.filterBy('vin', bus.record.vin)) {
      for (const { latlng, arrivalTime } of school.stopsOf(trip).filter(({ latlng }) => latlng)) {
        const [lat, lng] = latlng.split(',').map(Number);
        const time = new Date(`${formatDate(new Date(day))}T${arrivalTime}`).getTime();
        const there = driven.find(({ speed, begin }) => !speed && Math.abs(begin - time) < 90_000);
        expect(distance(there!.from, toPoint({ lat, lng }))).toBeLessThan(1);
      }
    }
  }
});

it('lets a bus drive on from stop to stop, also when one is taken away', () => {
  const [bus] = world.fleet('lotus');
  const drive = bus.driver as SchoolBusDriver;
  const here = () => drive.describeProgress().find(({ isHere }) => isHere)?.stop?.stopName;
  const visited = new Set<string | undefined>();
  const pass = (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      bus.secondsSinceReport = 1;
      simulateSinceLastReport(bus, world.random);
      visited.add(here());
    }
  };
  const [toSchool, home] = school.trips.filterBy('vin', bus.record.vin).map(trip => school.stopsOf(trip));
  pass(900);
  const last = home.at(-1)!;
  school.stops.remove(last);
  pass(1500);
  const names = [...visited].filter(Boolean);
  expect(names).toEqual(
    expect.arrayContaining([...toSchool.slice(1), ...home.slice(0, -1)].map(stop => stop.stopName)),
  );
  expect(names).not.toContain(last.stopName);
});
