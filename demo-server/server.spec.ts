// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { startServer } from './server.ts';

let server: Awaited<ReturnType<typeof startServer>>;
beforeAll(async () => {
  server = await startServer({ log: () => undefined });
});
beforeEach(() => server.demo.reset());
afterAll(() => server.close());

const authorization = 'Basic ZGVtbzpkZW1v';
const fetchStatusAndText = async (path: string, headers = { authorization }) => {
  const response = await fetch(`${server.address}/fleettracking${path}`, { headers });
  return [response.status, await response.text()];
};

it('refuses unknown paths and wrong credentials', async () => {
  expect(await fetchStatusAndText('/login/test')).toEqual([200, '["Hi Web....!"]']);
  expect(await fetchStatusAndText('/login/test', { authorization: 'Basic eDp5' })).toEqual([401, '']);
  expect(await fetchStatusAndText('/login/tets')).toEqual([404, '']);
});

it('overrides a response as often as requested, until the next reset', async () => {
  server.demo.fail('/login/checkcompany', 503, 1);
  expect(await fetchStatusAndText('/login/checkcompany/9000000012')).toEqual([503, '']);
  expect(await fetchStatusAndText('/login/checkcompany/9000000012')).toEqual([200, '9000000013']);

  server.demo.respondWith('/login/test', { message: 'else' });
  expect(await fetchStatusAndText('/login/test')).toEqual([200, '{"message":"else"}']);
  server.demo.reset();
  expect(await fetchStatusAndText('/login/test')).toEqual([200, '["Hi Web....!"]']);
  expect(server.demo.requests('/login/test')).toHaveLength(1);
});

it('sends the reports of vehicles only to the followers of their company', async () => {
  const messages: { liveDatas: Record<string, unknown>; statusCount: object | null }[] = [];
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/livetrack`);
  socket.on('message', data => messages.push(JSON.parse(String(data))));
  const send = (mode: string, dashboardVin = '') =>
    socket.send(JSON.stringify({ mode, companyID: 'globex', dashboardVin }));
  socket.on('open', () => send('dashboardData'));
  await expect.poll(() => messages.length).toBe(1);
  expect(Object.keys(messages[0].liveDatas)).toHaveLength(2);

  const [acmeVehicle, globexVehicle] = ['acme', 'globex'].map(id => server.world().fleet(id)[0].record);
  server.demo.changeLiveRecord(acmeVehicle.plateNo, { status: 'Towed' });
  server.demo.changeLiveRecord(globexVehicle.plateNo, { status: 'Towed' });
  await expect.poll(() => messages.length).toBe(2);
  expect(messages[1]).toMatchObject({ liveDatas: { [globexVehicle.vin]: { status: 'Towed' } }, statusCount: null });

  // A vehicle on the live track page keeps reporting every second, even after the client requests the whole fleet
  // again.
  send('liveTrackConnect', globexVehicle.vin);
  send('dashboardData');
  await expect.poll(() => messages.length).toBe(3);
  server.demo.passTime(5);
  await expect.poll(() => messages.filter(({ liveDatas }) => globexVehicle.vin in liveDatas).length).toBe(3 + 5);
  socket.close();
});

it('shows fleet managers their own vehicles, or all if none is assigned to them', async () => {
  const countLiveVehicles = async (emailId: string) => {
    const response = await fetch(`${server.address}/fleettracking/Dashboarddata/dashboard`, {
      method: 'POST',
      headers: { authorization },
      body: JSON.stringify({ companyID: 'acme', emailId }),
    });
    return Object.keys((await response.json()).liveDatas).length;
  };
  const fleet = server.world().visibleFleet('acme');
  const vehiclesOfRavi = fleet.filter(({ managerIds }) => managerIds.includes('ravi'));
  expect(await countLiveVehicles('u1')).toBe(fleet.length);
  expect(await countLiveVehicles('ravi')).toBe(vehiclesOfRavi.length);
  for (const vehicle of server.world().fleet('acme')) vehicle.managerIds = ['asha'];
  expect(await countLiveVehicles('ravi')).toBe(fleet.length);
});

it('returns the same data of a device, its box and its vehicle in different lists', async () => {
  const { request, imeiNo } = server.world().deviceServices.find(({ request }) => request.kind === 'activation')!;
  const [{ companyId, record }] = server.world().vehicles;
  const expectedFields: Record<string, object> = {
    [`/sensorise/getDealerCAReport?carequestid=${request.id}&imeino=${imeiNo}`]: { imei: imeiNo },
    [`/esim/getDeviceActivationHistory?imeino=${imeiNo}`]: { imei: imeiNo },
    [`/esim/getImeiNoDetails?imeino=${imeiNo}`]: { serialno: server.world().device(imeiNo)!.boxNo },
    '/login/getUnassignedVehicles?userid=north': { companyId, plateNo: record.plateNo },
  };
  for (const [path, fields] of Object.entries(expectedFields)) {
    const [, text] = await fetchStatusAndText(path);
    expect(JSON.parse(String(text)), path).toContainEqual(expect.objectContaining(fields));
  }
});
