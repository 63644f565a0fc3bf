import type { Page } from '@playwright/test';
import { expect, logIn, setSessionValues, test } from './fixtures.ts';

const card = (page: Page) => page.getByRole('status');

/**
 * Clicks the map until a vehicle is selected. A click selects the nearest vehicle, but if several are close together,
 * it zooms in instead.
 */
const selectVehicleOnMap = (page: Page) =>
  expect(async () => {
    await page.getByRole('application', { name: 'Map' }).click();
    await expect(card(page)).toContainText('km/h', { timeout: 2500 });
  }).toPass();

test('clicking a vehicle on the map shows its plate number and position', async ({ page, demo, world }) => {
  await logIn(page);
  await page.getByRole('button', { name: 'Map view' }).click();
  await selectVehicleOnMap(page);
  const plate = await page.getByRole('searchbox').inputValue();
  await expect(card(page)).toContainText(plate);
  const { record } = world.vehicles.find(({ record }) => record.plateNo === plate)!;
  demo.respondWith('/login/company/latlngtoaddress', {}, 1);
  await card(page).getByRole('button', { name: 'Show address' }).click();
  await expect(card(page)).toContainText(`${record.latitude},${record.longitude}`);
});

test("searching the map also finds vehicles that haven't reported yet", async ({ page, world }) => {
  const silentVehicle = world.fleet('acme').find(({ record }) => record.status === 'Yet_to_transmit')!.record;
  await logIn(page);
  await page.goto('/#/tabs/mapview/All');
  await page.getByRole('searchbox').fill('no such plate');
  await expect(card(page)).toHaveText('No vehicles to show');
  await page.getByRole('searchbox').fill(silentVehicle.plateNo.toLowerCase().replace(/^(..)/, '$1 '));
  await expect(card(page)).toContainText(silentVehicle.plateNo);
  await page.getByRole('button', { name: `Open ${silentVehicle.plateNo}` }).click();
  await expect(page.locator('app-side-panel strong')).toHaveText(silentVehicle.plateNo);
});

test("the map shows the vehicles of the last grid view, except those that haven't reported yet", async ({
  page,
  world,
}) => {
  const fleet = world.fleet('acme').map(({ record }) => record);
  const silentVehicle = fleet.find(({ status }) => status === 'Yet_to_transmit')!;
  await logIn(page);
  await setSessionValues(page, { gridData: JSON.stringify([silentVehicle, fleet[3]]) });
  await page.goto('/#/tabs/mapview/Vin');
  await selectVehicleOnMap(page);
  await expect(card(page)).toContainText(fleet[3].plateNo);
});
