// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { Child } from '@app/parent-app/shared/child';
import type { LiveMessage } from '@app/services/live/live-record';
import type { Trip } from '@app/skt/route/trip';
import type { StudentRow } from '@app/skt/student/student';
import { startServer } from '../server.ts';

let server: Awaited<ReturnType<typeof startServer>>;
beforeAll(async () => {
  server = await startServer({ log: () => undefined });
});
beforeEach(() => server.demo.reset());
afterAll(() => server.close());

async function ask<T = unknown>(method: string, path: string, body?: object) {
  const headers = { authorization: 'Basic ZGVtbzpkZW1v' };
  const answer = await fetch(`${server.address}/fleettracking${path}`, { method, headers, body: JSON.stringify(body) });
  const text = await answer.text();
  return (/^[[{]/.test(text) ? JSON.parse(text) : text) as T;
}
const ids = 'schoolId=lotus&branchId=lotus&companyId=lotus&SchoolId=lotus';
const students = () => ask<StudentRow[]>('GET', `/student/getStudent?${ids}`);
const trips = () => ask<Trip[]>('GET', `/routetrip/getRoute?${ids}`);

it('brings a new trip from the office to the parent, and keeps what is in use', async () => {
  const [plateNo] = await ask<string[]>('GET', '/routetrip/getVehiclename?trip=PickUp&plateno=&compId=lotus');
  const trip = { plateNo, name: 'PickUp', tripName: 'Early', tripStarttime: '06:30', tripEndtime: '07:00' };
  expect(await ask('POST', '/routetrip/addroute', trip)).toEqual({ message: 'Added Successfully' });
  expect(await ask('POST', '/routetrip/addroute', trip)).toEqual({ message: `${plateNo} already has a PickUp trip` });
  const { tripId, routeName } = (await trips()).at(-1)!;
  await ask('POST', '/routetrip/updateroute', { ...trip, tripId, routeName: 'BUS-N', routetype: routeName });

  const latlng = '12.98,77.6|12.98,77.604491576420598';
  await ask('POST', '/routetrip/addBusstop', { tripId, stopName: 'Well', arrivalTime: '06:40', latlng });
  const [stop] = await ask<{ stopPointId: string }[]>('GET', `/routetrip/getBusstop?${ids}&tripId=${tripId}`);
  expect(stop).toMatchObject({ latlng: '12.98,77.6', editlatlng: latlng });
  const ride = { stin: 'ST108', pickupId: stop.stopPointId, dropIp: '', geoloc: '' };
  expect(await ask('POST', '/student/config/studentroute', ride)).toEqual({ message: 'success' });

  expect(await ask('GET', '/parentapp/routeMap?parentId=9000000004&stin=ST108')).toMatchObject([
    { routeName: 'BUS-N, Early', routesDatas: [{ stop: 'Well', crossedStatus: 'No' }] },
  ]);
  expect(await ask('DELETE', `/routetrip/deleteBusstop?stopPointId=${stop.stopPointId}`)).not.toBe('success');
  expect(await ask('DELETE', `/routetrip/deleteRoute?tripid=${tripId}`)).toHaveProperty('message');
  await ask('GET', `/student/delete/studenttrip?stin=ST108&tripid=${stop.stopPointId}&trip=PickUp`);
  expect(await ask('DELETE', `/routetrip/deleteRoute?tripid=${tripId}`)).toBe('Deleted');
});

it('shows nobody the bus whose device is disabled, until it is enabled again', async () => {
  const bus = () =>
    ask<Child[]>('GET', '/parentapp/dashboard?parentId=9000000001').then(([child]) => child.SelectedVin ?? undefined);
  const live = () =>
    ask<LiveMessage>('POST', '/Dashboarddata/vehicle', { companyID: 'lotus', vin }).then(({ liveDatas }) => liveDatas);
  const change = (type: string) => ask('POST', `/site/vehicleuserremoved?type=${type}&disabledby=north`, [{ imei }]);
  const { vin, imeiNo: imei } = (await bus())!;
  await change('disable');
  expect([await bus(), await live()]).toEqual([undefined, {}]);
  expect(await ask('GET', '/parentapp/routeMap?parentId=9000000001&stin=ST101')).toEqual([]);
  await change('enable');
  expect([await bus(), await live()]).toMatchObject([{ vin }, { [vin]: { vin } }]);
});

it('adds all students of a spreadsheet or none', async () => {
  const before = (await students()).length;
  const row = (i: number) => ({
    StudentName: `Student ${i}`,
    RollNo: String(i),
    ParentName: 'Ila Sen',
    ParentMobileNumber: '9000000777',
    ParentEmail: '',
    Sex: 'Female',
    ClassId: '5',
    SecId: 'A',
    TagId: i % 2 ? `7${i}` : '',
  });
  const value = Array.from({ length: 500 }, (_, i) => row(i));
  const send = (rows: object[], kind = 'new') =>
    ask('POST', `/student/upload/${kind}/excel`, { value: rows, PickUp: 'BUS-A', Drop: 'BUS-Z' });

  expect(await send([...value, { ...row(500), ClassId: '99' }])).toEqual({
    message: 'Row 502: There is no class 99 A',
  });
  expect(await students()).toHaveLength(before);
  expect(await send(value, 'old')).toEqual({ message: 'Addded Successfully' });
  expect(await students()).toHaveLength(before + 500);
  expect(await ask('GET', '/parentapp/dashboard?parentId=9000000777')).toHaveLength(500);
});
