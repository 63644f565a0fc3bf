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

async function request<T = unknown>(method: string, path: string, body?: object) {
  const headers = { authorization: 'Basic ZGVtbzpkZW1v' };
  const url = `${server.address}/fleettracking${path}`;
  const response = await fetch(url, { method, headers, body: JSON.stringify(body) });
  const text = await response.text();
  return (/^[[{]/.test(text) ? JSON.parse(text) : text) as T;
}
const schoolIds = 'schoolId=lotus&branchId=lotus&companyId=lotus&SchoolId=lotus';
const listStudents = () => request<StudentRow[]>('GET', `/student/getStudent?${schoolIds}`);
const listTrips = () => request<Trip[]>('GET', `/routetrip/getRoute?${schoolIds}`);

it('shows a new trip to parents, and deletes no trip or stop that students use', async () => {
  const [plateNo] = await request<string[]>('GET', '/routetrip/getVehiclename?trip=PickUp&plateno=&compId=lotus');
  const trip = { plateNo, name: 'PickUp', tripName: 'Early', tripStarttime: '06:30', tripEndtime: '07:00' };
  expect(await request('POST', '/routetrip/addroute', trip)).toEqual({ message: 'Added Successfully' });
  expect(await request('POST', '/routetrip/addroute', trip)).toEqual({
    message: `${plateNo} already has a PickUp trip`,
  });
  const { tripId, routeName } = (await listTrips()).at(-1)!;
  await request('POST', '/routetrip/updateroute', { ...trip, tripId, routeName: 'BUS-N', routetype: routeName });

  const latlng = '12.98,77.6|12.98,77.604491576420598';
  await request('POST', '/routetrip/addBusstop', { tripId, stopName: 'Well', arrivalTime: '06:40', latlng });
  const [stop] = await request<{ stopPointId: string }[]>('GET', `/routetrip/getBusstop?${schoolIds}&tripId=${tripId}`);
  expect(stop).toMatchObject({ latlng: '12.98,77.6', editlatlng: latlng });
  const ride = { stin: 'ST108', pickupId: stop.stopPointId, dropIp: '', geoloc: '' };
  expect(await request('POST', '/student/config/studentroute', ride)).toEqual({ message: 'success' });

  expect(await request('GET', '/parentapp/routeMap?parentId=9000000004&stin=ST108')).toMatchObject([
    { routeName: 'BUS-N, Early', routesDatas: [{ stop: 'Well', crossedStatus: 'No' }] },
  ]);
  expect(await request('DELETE', `/routetrip/deleteBusstop?stopPointId=${stop.stopPointId}`)).not.toBe('success');
  expect(await request('DELETE', `/routetrip/deleteRoute?tripid=${tripId}`)).toHaveProperty('message');
  await request('GET', `/student/delete/studenttrip?stin=ST108&tripid=${stop.stopPointId}&trip=PickUp`);
  expect(await request('DELETE', `/routetrip/deleteRoute?tripid=${tripId}`)).toBe('Deleted');
});

it('hides a bus while its device is disabled', async () => {
  const findBus = async () => {
    const [child] = await request<Child[]>('GET', '/parentapp/dashboard?parentId=9000000001');
    return child.SelectedVin ?? undefined;
  };
  const { vin, imeiNo: imei } = (await findBus())!;
  const loadLiveData = async () => {
    const { liveDatas } = await request<LiveMessage>('POST', '/Dashboarddata/vehicle', { companyID: 'lotus', vin });
    return liveDatas;
  };
  const changeDevice = (type: 'disable' | 'enable') =>
    request('POST', `/site/vehicleuserremoved?type=${type}&disabledby=north`, [{ imei }]);

  await changeDevice('disable');
  expect(await findBus()).toBeUndefined();
  expect(await loadLiveData()).toEqual({});
  expect(await request('GET', '/parentapp/routeMap?parentId=9000000001&stin=ST101')).toEqual([]);

  await changeDevice('enable');
  expect(await findBus()).toMatchObject({ vin });
  expect(await loadLiveData()).toMatchObject({ [vin]: { vin } });
});

it('adds all students of a spreadsheet or none', async () => {
  const countBefore = (await listStudents()).length;
  const createRow = (i: number) => ({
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
  const validRows = Array.from({ length: 500 }, (_, i) => createRow(i));
  const upload = (rows: object[], kind: 'new' | 'old') =>
    request('POST', `/student/upload/${kind}/excel`, { value: rows, PickUp: 'BUS-A', Drop: 'BUS-Z' });

  const invalidRow = { ...createRow(500), ClassId: '99' };
  expect(await upload([...validRows, invalidRow], 'new')).toEqual({ message: 'Row 502: There is no class 99 A' });
  expect(await listStudents()).toHaveLength(countBefore);

  expect(await upload(validRows, 'old')).toEqual({ message: 'Addded Successfully' });
  expect(await listStudents()).toHaveLength(countBefore + 500);
  expect(await request('GET', '/parentapp/dashboard?parentId=9000000777')).toHaveLength(500);
});
