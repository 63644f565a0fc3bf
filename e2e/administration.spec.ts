import type { Page } from '@playwright/test';
import { expect, logIn, test } from './fixtures';

const toast = (page: Page) => page.locator('ion-toast').last();
const alert = (page: Page) => page.locator('ion-alert').last();
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const row = (page: Page, name: string) => page.getByRole('row', { name });

async function open(page: Page, address: string, heading: string) {
  await logIn(page);
  await page.goto(`/#/${address}`);
  await expect(page.getByRole('heading', { name: heading, exact: true })).toBeVisible();
}

test('vehicles are edited and deleted in a grid, and one with an operator stays', async ({ page, demo, world }) => {
  const [parked, , , , , driven] = world.fleet('acme').map(({ record }) => record);
  parked.odometer = 0;
  await open(page, 'manage-fleet/vehicles', 'Vehicles');
  await expect(row(page, parked.plateNo)).toContainText('----No Data----');
  await press(page, 'Delete');
  await expect(toast(page)).toContainText('Please select a row to Delete');

  await row(page, parked.plateNo).getByText(parked.plateNo).click();
  await press(page, 'Edit');
  await expect(page.getByRole('textbox', { name: 'Odometer (km)' })).toHaveValue('0');
  await press(page, 'Close');

  for (const [{ plateNo }, answer] of [
    [driven, 'Associated operator cannot be deleted'],
    [parked, 'Deleted successfully'],
  ] as const) {
    await row(page, plateNo).getByText(plateNo).click();
    await press(page, 'Delete');
    await expect(alert(page)).toContainText('You want to delete!');
    await press(page, 'Ok');
    await expect(toast(page)).toContainText(answer);
  }
  await expect(row(page, parked.plateNo)).toBeHidden();
  expect(demo.requests('/site/delete/vehicle').at(-1)!.body).toMatchObject({ vin: parked.vin, effFrom: 'AM' });
  await press(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to edit');
});
