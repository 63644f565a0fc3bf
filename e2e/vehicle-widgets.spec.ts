import type { Page } from '@playwright/test';
import { listAlerts } from '../demo-server/world/incidents.ts';
import type { Vehicle } from '../demo-server/world.ts';
import { closeMessage, expect, logIn, setSessionValues, test } from './fixtures.ts';

/** Returns the alerts from the last three days. Early in the morning, there may be too few from today alone. */
const getAlertsOfThreeDays = (vehicles: Vehicle[]) =>
  vehicles.flatMap(vehicle => listAlerts(vehicle, Date.now() - 3 * 86_400_000, Date.now()));

const card = (page: Page, plateNo: string) => page.locator('app-grid-card-website').filter({ hasText: plateNo });

test('a vehicle card is updated live, and hides its address when the vehicle has moved', async ({ page, demo }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  const vehicle = card(page, 'KA01TX7790');
  demo.changeLiveRecord('KA01TX7790', { status: 'Idle', speed: 0, timeDifference: '00:07' });
  await expect(vehicle).toContainText('Idle');
  await expect(vehicle).toContainText('for 00:07 h');

  demo.respondWith('/login/company/latlngtoaddress', 'Salem', 1);
  await vehicle.getByRole('button', { name: 'Show address' }).click();
  await expect(vehicle).toContainText('Salem');
  demo.changeLiveRecord('KA01TX7790', { speed: 3 });
  await expect(vehicle).toContainText('3 km/h');
  await expect(vehicle).toContainText('Salem');

  demo.changeLiveRecord('KA01TX7790', { latitude: 12.5 });
  await expect(vehicle.getByRole('button', { name: 'Show address' })).toBeVisible();
  demo.respondWith('/login/company/latlngtoaddress', '', 1);
  await vehicle.getByRole('button', { name: 'Show address' }).click();
  await expect(vehicle).toContainText(/12\.5,\d/);
});

test("today's alerts load in steps, can be searched, and open their vehicle", async ({ page, demo, world }) => {
  const expectedAlerts = getAlertsOfThreeDays(world.fleet('acme'));
  demo.respondWith('/alert/mobileAlert', expectedAlerts);
  demo.fail('/alert/mobileAlert', 500, 1);
  await logIn(page);
  await page.goto('/#/tabs/alerts/All');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: `Alerts today (${expectedAlerts.length})` })).toBeVisible();

  const alertCards = page.locator('app-alert-card');
  await expect(alertCards).toHaveCount(30);
  await alertCards.last().scrollIntoViewIfNeeded();
  await expect(alertCards).toHaveCount(60);

  const search = page.getByRole('searchbox');
  await search.fill('Engine Of');
  await expect(alertCards.filter({ hasNotText: /off/i })).toHaveCount(0);
  await expect(alertCards.first()).toBeVisible();
  await search.fill('power cut');
  await expect(alertCards.filter({ hasNotText: 'Power cut' })).toHaveCount(0);
  await search.fill('nowhere');
  await expect(page.getByText('No alert matches')).toBeVisible();

  const { plateNo } = expectedAlerts.at(-1)!;
  await search.fill(plateNo);
  await alertCards.first().click();
  await expect(page.locator('app-side-panel strong').first()).toHaveText(plateNo);
});

test('ending or deleting a trip requires a confirmation', async ({ page, demo }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await card(page, 'KA01TX7790').click();
  // Trips from `tripStart` are active and trips from `tripEnd` have ended, whatever their `status` says.
  const trip = { id: 901, vin: 'V', tripStartTime: '2026-3-5 9:5:3' };
  demo.respondWith('/report/get/tripEnd', [{ ...trip, tripEndTime: '5/3/2026 15:34:40', status: 'active' }], 1);
  const plannedTrip = { ...trip, tripEndTime: `${new Date().getFullYear() + 1}-3-6 18:0:0` };
  demo.respondWith('/report/get/tripStart', [plannedTrip], 1);
  await page.getByRole('button', { name: 'Trip', exact: true }).click();
  for (const time of ['2026-03-05 09:05:03', '2026-03-05 15:34:40']) await expect(page.getByText(time)).toBeVisible();
  await expect(page.getByRole('button', { name: 'End trip' })).toBeHidden();
  await page.getByRole('radio', { name: 'Active' }).click();

  const answerQuestion = (button: string) => closeMessage(page, '', button);
  await page.getByRole('button', { name: 'End trip' }).click();
  await answerQuestion('Cancel');
  demo.fail('/report/update/tripsummary', 500, 1);
  await page.getByRole('button', { name: 'End trip' }).click();
  await answerQuestion('Ok');
  await closeMessage(page, 'Please check the list');
  await page.getByRole('button', { name: 'End trip' }).click();
  await answerQuestion('Ok');
  await expect(page.getByText('Trip Inactived successfully..!')).toBeVisible();
  await expect(page.locator('app-trip-card')).toHaveCount(0);
  const sentTrips = demo
    .requests('/report/update/tripsummary')
    .map(({ body }) => body as Record<'tripEndtime', string>);
  const now = new Date();
  const today = `${now.getDate()}/${now.getMonth() + 1}/${now.getFullYear()} `;
  expect(sentTrips.map(({ tripEndtime }) => tripEndtime.startsWith(today))).toEqual([true, true]);

  await page.getByRole('radio', { name: 'Ended' }).click();
  await expect(page.locator('app-trip-card')).toHaveCount(2);
  await page.getByRole('button', { name: 'Delete' }).first().click();
  await answerQuestion('Ok');
  await expect(page.locator('app-trip-card')).toHaveCount(1);
});

test('an expired trip link shows the reason', async ({ page }) => {
  await page.goto('/?link=expired');
  await expect(page.getByRole('heading', { name: 'Link Has Been Expired' })).toBeVisible();
});

test.describe('for parents', () => {
  test.use({ edition: 'ParentApp' });

  test("a parent sees the alerts of the selected child's bus", async ({ page, demo, world }) => {
    const [child] = world.school.students;
    const [vehicle] = world.fleet('lotus');
    const bus = vehicle.record;
    demo.respondWith('/parentapp/mobileAlert', getAlertsOfThreeDays([vehicle]));
    await page.goto('/');
    // Wait for the login page. It may clear the session when it opens, which would remove the values that we set next.
    await expect(page.getByLabel('Mobile number')).toBeVisible();
    await setSessionValues(page, {
      login: 'true',
      userName: '9000000001',
      AppName: 'Parent App',
      stin: child.stin,
      selectedVin: JSON.stringify(bus),
    });
    await page.goto('/#/tabs/alerts/null');
    await expect(page.locator('app-alert-card').first()).toContainText(bus.plateNo);
    expect(demo.requests('/parentapp/mobileAlert')[0].body).toMatchObject({ vin: bus.vin, stin: child.stin });
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page).toHaveURL(/student-dashboard/);
  });
});
