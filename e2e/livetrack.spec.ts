import type { Page } from '@playwright/test';
import type { LiveRecord } from '../src/app/services/live/live-record.ts';
import { expect, holdRequest, logIn, setSessionValues, test } from './fixtures.ts';

const openLiveTrack = async (page: Page) => {
  await logIn(page);
  await setSessionValues(page, { map: 'GoogleMap' });
  await page.goto('/#/tabs/gridview/All');
  await page.getByRole('button', { name: 'Live Track' }).click();
};
/** The vehicle's marker. Tests can only find it on the commercial map, which renders markers as DOM elements. */
const marker = (page: Page) => page.getByTitle('livetrack');
const livePanel = (page: Page) => page.locator('app-vtslivetrack');

test('the live map follows the selected vehicle along the streets', async ({ page, demo, world }) => {
  const [firstVehicle, secondVehicle] = world.fleet('acme').filter(({ record }) => record.status === 'Running');
  await openLiveTrack(page);
  await page.getByRole('gridcell', { name: firstVehicle.record.plateNo }).click();
  await expect(livePanel(page)).toContainText('Waiting for the next report');
  expect((await livePanel(page).boundingBox())!.height).toBeGreaterThan(600);
  const positionBefore = (await marker(page).boundingBox())!;

  demo.passTime(4);
  await expect(livePanel(page)).not.toContainText('Waiting');
  const getMovedDistance = async () => {
    const { x, y } = (await marker(page).boundingBox())!;
    return Math.hypot(x - positionBefore.x, y - positionBefore.y);
  };
  await expect.poll(getMovedDistance).toBeGreaterThan(0.5);
  await expect(livePanel(page)).toContainText(`${(firstVehicle.record.odometer / 1000).toFixed(3)} km`);
  expect(demo.requests('/routing').length).toBeGreaterThan(0);

  await expect(livePanel(page)).not.toContainText('not yet known');
  const releaseAddress = await holdRequest(page, '/latlngtoaddress/*');
  await page.getByRole('gridcell', { name: secondVehicle.record.plateNo }).click();
  await expect(livePanel(page)).toContainText('not yet known');
  releaseAddress();
  // Only the tracked vehicle reports every second.
  await expect(livePanel(page)).toContainText(`${(secondVehicle.record.odometer / 1000).toFixed(3)} km`);
  const { length } = secondVehicle.reports;
  demo.passTime(5);
  expect(secondVehicle.reports.length).toBeGreaterThanOrEqual(length + 5);
  await expect(livePanel(page)).toContainText(`${(secondVehicle.record.odometer / 1000).toFixed(3)} km`);

  const [, , { record: vehicleWithoutStatus }] = world.fleet('acme');
  demo.pushMessage({ liveDatas: { [vehicleWithoutStatus.vin]: { ...vehicleWithoutStatus, status: null as never } } });
  await page.getByRole('gridcell', { name: vehicleWithoutStatus.plateNo }).click();
  await expect(livePanel(page)).toContainText(`${(vehicleWithoutStatus.odometer / 1000).toFixed(3)} km`);

  // For some vehicles, servers send little more than the position.
  const { vin, plateNo, latitude, longitude } = world.fleet('acme')[3].record;
  demo.pushMessage({ liveDatas: { [vin]: { vin, plateNo, latitude, longitude } as LiveRecord } });
  await page.getByRole('gridcell', { name: plateNo }).click();
  await expect(livePanel(page)).toContainText('Waiting for the next report');
  await expect(page.getByRole('button', { name: 'Replay last minute' })).toBeHidden();
  await expect(page.getByTitle('undefined')).toHaveCount(0);

  const plateWithoutPosition = vehicleWithoutStatus.plateNo;
  demo.changeLiveRecord(plateWithoutPosition, { latitude: 0, longitude: 0 });
  await page.getByRole('gridcell', { name: plateWithoutPosition }).click();
  await expect(livePanel(page)).toContainText('has not reported its position yet');
  await expect(marker(page)).toHaveCount(0);
});

test('a guest can follow a vehicle with a link, and sees if there is no update', async ({ page, demo, world }) => {
  const [{ record }] = world.vehicles;
  await page.clock.install();
  await page.goto('/?link=trip-1');
  await expect(page.getByRole('heading', { name: record.plateNo })).toBeVisible();
  await expect(page.getByText('Shared trip')).toBeVisible();
  await expect.poll(() => demo.requests('/Dashboarddata/vehicle').length).toBe(1);
  const [{ body }] = demo.requests('/Dashboarddata/vehicle');
  expect(Object.keys(body as object).join()).toBe(
    'dashboardVin,make,model,ImeiNo,entryPoint,Check,emailId,branchID,companyID,mode,vin',
  );

  demo.fail('/Dashboarddata/vehicle', 503, 1);
  await page.clock.runFor(10_100);
  await expect(page.getByText('No update for this vehicle')).toBeVisible();
  record.speed = 71;
  await page.clock.runFor(10_100);
  await expect(page.getByText('71 km/h', { exact: true })).toBeVisible();
  await expect(page.getByText('No update for this vehicle')).toBeHidden();
  expect(demo.requests('/Dashboarddata/vehicle')).toHaveLength(3);
});

test('a guest with an expired link can find the vehicle by its trip id', async ({ page, demo, world }) => {
  const [{ record }] = world.vehicles;
  await page.goto('/?link=expired');
  await page.getByLabel('Trip id').fill('trip-1');
  await page.getByLabel('Plate number').fill('KA00');
  await page.getByRole('button', { name: 'Find the vehicle' }).click();
  await expect(page.getByText('No vehicle found')).toBeVisible();
  await page.getByLabel('Plate number').fill(record.plateNo);
  await page.getByRole('button', { name: 'Find the vehicle' }).click();
  await expect(page).toHaveURL(/#\/livetrack\/KA01TX7790$/);
  await expect(page.getByText(`${(record.odometer / 1000).toFixed(3)} km`)).toBeVisible();
  expect(demo.requests('/tracknow/verify')[1].body).toMatchObject({ tripid: 'trip-1', plateno: record.plateNo });
  await page.reload();
  await expect(page.getByRole('heading', { name: record.plateNo })).toBeVisible();
  // Guests can't open the company's other pages.
  await page.goto('/#/tabs/gridview/All');
  await expect(page.getByLabel('User id')).toBeVisible();
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('the live page shows the current speed, and keeps a vehicle that leaves the fleet', async ({
    page,
    demo,
    world,
  }) => {
    const [{ record }] = world.fleet('acme');
    await logIn(page);
    await page.getByRole('link', { name: 'Grid view' }).click();
    await page.locator('app-gridview-card').first().click();
    await page.getByRole('button', { name: 'Live Track' }).click();
    await expect(page.getByRole('heading', { name: record.plateNo })).toBeVisible();
    demo.changeLiveRecord(record.plateNo, { speed: 64, latitude: 13.02, longitude: 77.61 });
    await expect(page.getByText('64 km/h', { exact: true })).toBeVisible();
    // In landscape mode, the page has to scroll to show everything.
    await page.setViewportSize({ width: 640, height: 360 });
    await page.getByText('64 km/h', { exact: true }).hover();
    await page.mouse.wheel(0, 400);
    await expect(page.getByText('Power', { exact: true })).toBeInViewport();

    const otherVehicles = world.fleet('acme').slice(1);
    demo.respondWith('/Dashboarddata/vehicle', { liveDatas: {}, statusCount: {} });
    demo.pushMessage({
      liveDatas: Object.fromEntries(otherVehicles.map(({ record }) => [record.vin, record])),
      statusCount: { Total: otherVehicles.length },
    });
    await expect(page.getByText('No update for this vehicle')).toBeVisible();
    await expect(page.getByText('64 km/h', { exact: true })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page).toHaveURL(/gridview/);
  });
});

test.describe('for parents', () => {
  test.use({ edition: 'ParentApp' });

  test('the bus of a child is tracked on a separate socket, which closes with the page', async ({ page, world }) => {
    const [bus] = world.fleet('lotus');
    await page.goto('/');
    await expect(page.getByLabel('Mobile number')).toBeVisible();
    await setSessionValues(page, {
      login: 'true',
      userName: '9000000001',
      corpId: bus.companyId,
      AppName: 'Parent App',
      appSettings: '"SelectedVin"',
      selectedVin: JSON.stringify(bus.record),
    });
    const pendingSocket = page.waitForEvent('websocket');
    await page.goto('/#/livetrack/bus');
    const socket = await pendingSocket;
    const firstMessage = await socket.waitForEvent('framesent');
    expect(JSON.parse(String(firstMessage.payload))).toMatchObject({
      dashboardVin: bus.record.vin,
      ImeiNo: '',
      emailId: bus.companyId,
      mode: 'dashboardData',
    });
    await expect(page.getByText(`${(bus.record.odometer / 1000).toFixed(3)} km`)).toBeVisible();
    const socketClosure = socket.waitForEvent('close');
    await page.goto('/#/student-dashboard');
    await socketClosure;
  });
});
