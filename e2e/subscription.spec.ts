import { toIsoDate } from '../src/app/services/dates.ts';
import { serverPaths } from '../src/app/services/server/server-paths.ts';
import { clickButton, downloadSpreadsheet, expect, field, logInDealer, test, toast } from './fixtures';

test('expiring subscriptions can be searched, and the last list stays if a search finds nothing', async ({
  page,
  demo,
  world,
}) => {
  await logInDealer(page);
  await page.getByRole('link', { name: 'Subscription' }).click();
  const ownVehicles = world.companies.filterBy('dealerId', 'north').flatMap(({ id }) => world.fleet(id));
  const daysField = field(page, 'Or starting today');
  await daysField.selectOption('15 days');
  expect(demo.requests('/global/getExpiryList')).toEqual([]);

  await field(page, 'From').fill('2001-01-01');
  await expect(daysField).toHaveValue('');
  await field(page, 'To').fill('2099-01-01');
  await clickButton(page, 'Show');
  const cards = page.locator('app-card');
  // Cards just below the visible area are rendered ahead of time.
  await expect(cards).toHaveCount(24);
  await page.locator('app-scroll-end').scrollIntoViewIfNeeded();
  await expect(cards).not.toHaveCount(24);
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect([name, table.length, table[0][13]]).toEqual([
    'Subscription.xlsx',
    ownVehicles.length + 1,
    'Warranty ExpiryDate',
  ]);

  // If a search fails or finds nothing, the page keeps showing the previous list. `localStorage` is updated after every
  // successful search, even if the result is empty.
  const countStoredDevices = () => page.evaluate(() => JSON.parse(localStorage.getItem('SubscriptionDatas')!).length);
  demo.fail('/global/getExpiryList', 500, 1);
  await daysField.selectOption('45 days');
  await expect(toast(page)).toContainText('The server did not answer');
  expect(await countStoredDevices()).toBe(ownVehicles.length);
  demo.respondWith('/global/getExpiryList', [], 1);
  await daysField.selectOption('30 days');
  await expect(toast(page)).toContainText('Nodata found!');
  await expect(page.getByRole('heading', { name: `${ownVehicles.length} devices` })).toBeVisible();
  await expect(page.getByText('Showing 2001-01-01 to 2099-01-01.')).toBeVisible();
  expect(await countStoredDevices()).toBe(0);

  await clickButton(cards.first(), 'Renew');
  await expect(field(page.locator('app-renewal'), 'IMEI No')).toHaveValue(ownVehicles[0].record.imeiNo);
  await expect(field(page.locator('app-renewal'), 'Renewal date')).toHaveValue(toIsoDate());
  demo.fail(serverPaths.subscriptionRenewal, 500, 1);
  await clickButton(page, 'Submit');
  await clickButton(page, 'Ok');
  await field(page, 'Renewal date').fill('2030-01-01');
  await clickButton(page, 'Submit');
  await expect(page.getByText('Send again?')).toBeVisible();
  expect(demo.requests(serverPaths.subscriptionRenewal)).toHaveLength(1);
});
