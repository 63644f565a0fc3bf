import type { Locator, Page } from '@playwright/test';
import { clickButton, closeMessage, expect, holdRequest, logIn, test } from './fixtures.ts';

const zone = (page: Page, name: string) => page.locator('app-vts-geofence li').filter({ hasText: name });
const pressLong = (entry: Locator) => entry.getByRole('button').first().click({ delay: 600 });

/** Clicks a button in the open confirmation prompt, regardless of the prompt's text. */
const answerQuestion = (page: Page, button: string) => closeMessage(page, '', button);

test('a vehicle is added only to the selected zones', async ({ page, demo, world }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.locator('app-vtsgrid').getByRole('row', { name: 'KA01TX7790' }).click();
  await page.getByRole('button', { name: 'GeoFence' }).click();
  await zone(page, 'Quarry').getByRole('button').first().click();
  await expect(page.getByText('press + icon to associate geo-fence to vehicle')).toBeVisible();

  const getSentChanges = () => demo.requests('/zone/geozone/vehicle/associate').map(({ body }) => body);
  const ids = Object.fromEntries(world.zones.slice(0, 5).map(({ name, id }) => [name, id]));
  const { vin } = world.fleet('acme')[0].record;
  await pressLong(zone(page, 'Quarry'));
  await zone(page, 'Depot').getByRole('button').first().click();
  await expect(page.getByText('2 selected')).toBeVisible();
  const release = await holdRequest(page, '/zone/geozone/vehicle/associate');
  await page.getByRole('button', { name: 'Associate', exact: true }).click();
  await zone(page, 'Cold store').getByRole('button').first().click();
  release();
  await expect(zone(page, 'Quarry')).toContainText('associated');
  await expect(page.getByText('1 selected')).toBeVisible();
  await zone(page, 'Cold store').getByRole('button').first().click();
  await expect(page.getByText('1 selected')).toBeHidden();
  expect(getSentChanges()).toEqual([{ vin, geoIds: [ids['Quarry'], ids['Depot']], operation: 'association' }]);

  await zone(page, 'Cold store').getByRole('button', { name: 'Disassociate' }).click();
  await expect(zone(page, 'Cold store')).not.toContainText('associated');
  expect(getSentChanges()[1]).toEqual({ vin, geoIds: [ids['Cold store']], operation: 'disassociation' });

  // Switch to a vehicle outside the "Quarry" zone. The list must update, and actions must apply to this vehicle.
  await pressLong(zone(page, 'Depot'));
  const other = world.fleet('acme')[5].record;
  await page.getByRole('row', { name: other.plateNo }).click();
  await expect(zone(page, 'Quarry')).not.toContainText('associated');
  await expect(page.getByText('2 selected')).toBeHidden();
  demo.fail('/zone/geozone/vehicle/associate', 500, 1);
  await zone(page, 'Quarry').getByRole('button', { name: 'Associate' }).click();
  await closeMessage(page, 'Please check the list');
  expect(getSentChanges()[2]).toMatchObject({ vin: other.vin });
});

test('zones can be added, edited and deleted', async ({ page, demo, world }) => {
  const [depot, market] = ['Depot', 'Old market'].map(name => world.zones.find(zone => zone.name === name)!);
  const corners = { latLng: '12.9,77.5|12.9,77.6|13,77.6', shape: 'Polygon' };
  Object.assign(market, corners);
  await logIn(page);
  demo.respondWith('/mobile/prefer', { message: 'Not now' }, 1);
  await page.getByRole('button', { name: 'Zones' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  const before = depot.latLng;
  await zone(page, 'Depot').getByRole('button').first().click();
  await expect(page.getByLabel('Radius in metres')).toHaveValue('500');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Your, Zone updated successfully')).toBeVisible();
  expect(depot.latLng).toBe(before);

  await page.getByRole('button', { name: 'New zone' }).click();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await closeMessage(page, 'Enter your zone name', 'OK');
  await page.getByLabel('Name').fill('Harbour');
  await page.getByLabel('Type', { exact: true }).selectOption('Restricted');
  await page.getByLabel('Radius in metres').fill('1,000');
  const searchResponse = page.waitForResponse(/places\/search/);
  await page.getByLabel('Search the map').fill('Suvarnapur');
  await page.keyboard.press('Enter');
  await (await searchResponse).finished();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await closeMessage(page, 'Searching moved the map, but not the zone', 'Cancel');
  await page.getByLabel('Search the map').fill('12.97° N, 77.59° E');
  await page.keyboard.press('Enter');
  demo.respondWith('/zone/setshape', { message: 'No more than 50 zones' }, 1);
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await closeMessage(page, 'No more than 50 zones', 'OK');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Your, Zone added successfully')).toBeVisible();
  expect(demo.requests('/zone/setshape')[0].body).toMatchObject({
    type: 'Restricted',
    shape: 'Circle',
    name: 'Harbour',
  });
  await page.getByRole('radio', { name: 'Restricted' }).click();
  await expect(zone(page, 'Harbour')).toContainText('1000 m');
  const { latLng } = world.zones.find(({ name }) => name === 'Harbour')!;
  expect(latLng).toMatch(/^12.97,77.59\|12.97,77.59\d+$/);

  await zone(page, 'Old market').getByRole('button').first().click();
  await clickButton(page, 'Save');
  await expect.poll(() => demo.requests('/zone/updateshapezone').length).toBe(2);
  expect(market).toMatchObject(corners);
  // With another radius, the polygon becomes a circle.
  await zone(page, 'Old market').getByRole('button').first().click();
  await page.getByLabel('Radius in metres').fill('900');
  await clickButton(page, 'Save');
  await expect(zone(page, 'Old market')).toContainText('900 m');
  expect(market.shape).toBe('Circle');
  await zone(page, 'Old market').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Please disassociate vehicles to delete zone')).toBeVisible();
  await zone(page, 'Old market').getByRole('button', { name: 'Vehicles' }).click();
  await page.getByRole('button', { name: 'Remove' }).click();
  await expect(page.locator('ion-modal')).toContainText('No vehicles associated');
  await page.getByRole('button', { name: 'Close' }).click();

  for (const [button, remainingRows] of [
    ['Cancel', 1],
    ['Ok', 1],
    ['Ok', 0],
  ] as const) {
    const isLost = remainingRows && button === 'Ok';
    if (isLost) demo.fail('/zone/deletezone', 500, 1);
    await zone(page, 'Old market').getByRole('button', { name: 'Delete' }).click();
    await answerQuestion(page, button);
    if (isLost) await closeMessage(page, 'Please check the list to see whether it is still there');
    await expect(zone(page, 'Old market')).toHaveCount(remainingRows);
  }
  expect(demo.requests('/zone/deletezone')).toHaveLength(2);

  await page.getByRole('button', { name: 'Associate all vehicles', exact: true }).click();
  await answerQuestion(page, 'Yes');
  await expect(page.getByText('Successfully associated all vehicles')).toBeVisible();
});
