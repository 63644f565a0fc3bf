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

const ask = async (path: string, authorization = 'Basic ZGVtbzpkZW1v') => {
  const answer = await fetch(`${server.address}/fleettracking${path}`, { headers: { authorization } });
  return [answer.status, await answer.text()];
};

it('refuses unknown paths and wrong credentials', async () => {
  expect(await ask('/login/test')).toEqual([200, '["Hi Web....!"]']);
  expect(await ask('/login/test', 'Basic eDp5')).toEqual([401, '']);
  expect(await ask('/login/tets')).toEqual([404, '']);
});

it('fails a path as often as it was told, and forgets it at a reset', async () => {
  server.demo.fail('/login/checkcompany', 503, 1);
  expect(await ask('/login/checkcompany/9000000012')).toEqual([503, '']);
  expect(await ask('/login/checkcompany/9000000012')).toEqual([200, '9000000013']);

  server.demo.answer('/login/test', { message: 'else' });
  expect(await ask('/login/test')).toEqual([200, '{"message":"else"}']);
  server.demo.reset();
  expect(await ask('/login/test')).toEqual([200, '["Hi Web....!"]']);
  expect(server.demo.requests('/login/test')).toHaveLength(1);
});

it('tells followers of a company what its vehicles report, and nobody else', async () => {
  const messages: { liveDatas: Record<string, unknown>; statusCount: object | null }[] = [];
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/livetrack`);
  socket.on('message', data => messages.push(JSON.parse(String(data))));
  const tell = (mode: string, dashboardVin = '') =>
    socket.send(JSON.stringify({ mode, companyID: 'globex', dashboardVin }));
  socket.on('open', () => tell('dashboardData'));
  await expect.poll(() => messages.length).toBe(1);
  expect(Object.keys(messages[0].liveDatas)).toHaveLength(2);

  const [acme, globex] = ['acme', 'globex'].map(id => server.world().fleet(id)[0].record);
  server.demo.changeLiveRecord(acme.plateNo, { status: 'Towed' });
  server.demo.changeLiveRecord(globex.plateNo, { status: 'Towed' });
  await expect.poll(() => messages.length).toBe(2);
  expect(messages[1]).toMatchObject({ liveDatas: { [globex.vin]: { status: 'Towed' } }, statusCount: null });

  // Who is on a live track reports every second, also when somebody asks for the fleet again.
  tell('liveTrackConnect', globex.vin);
  tell('dashboardData');
  await expect.poll(() => messages.length).toBe(3);
  server.demo.passTime(5);
  await expect.poll(() => messages.filter(({ liveDatas }) => globex.vin in liveDatas).length).toBe(3 + 5);
  socket.close();
});

it('names a device, its box and its vehicle as the other lists do', async () => {
  const { request, imeiNo } = server.world().deviceServices.find(({ request }) => request.kind === 'ca')!;
  const [{ companyId, record }] = server.world().vehicles;
  const records: Record<string, object> = {
    [`/sensorise/getDealerCAReport?carequestid=${request.id}&imeino=${imeiNo}`]: { imei: imeiNo },
    [`/esim/getDeviceActivationHistory?imeino=${imeiNo}`]: { imei: imeiNo },
    [`/esim/getImeiNoDetails?imeino=${imeiNo}`]: { serialno: server.world().device(imeiNo)!.boxNo },
    '/login/getUnassignedVehicles?userid=north': { companyId, plateNo: record.plateNo },
  };
  for (const [path, fields] of Object.entries(records)) {
    const [, text] = await ask(path);
    expect(JSON.parse(String(text)), path).toContainEqual(expect.objectContaining(fields));
  }
});
