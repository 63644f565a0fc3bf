import type { Page } from '@playwright/test';
import {
  expect,
  field,
  holdRequest,
  loadingIndicators,
  logIn,
  logInDealer,
  logOut,
  waitOutDoubleClick,
  openPage,
  clickButton,
  row,
  test,
  toast,
  makeListsStale,
  downloadSpreadsheet,
} from './fixtures.ts';

/** The progress bar at the edge of the page, which is a landmark of its own. */
const bar = (page: Page) =>
  page.getByRole('region', { name: 'Progress' }).getByRole('progressbar', { name: 'Loading' });
const loader = (page: Page) => page.getByText('Please Wait!');

test('the progress bar shows while a page or a download loads', async ({ page }) => {
  await logInDealer(page);
  await expect(loadingIndicators(page)).toHaveCount(0);
  await expect(bar(page)).toBeHidden();
  let letGo = () => {};
  const isOver = new Promise<void>(resolve => (letGo = resolve));
  await page.route(/\.js$/, route => isOver.then(() => route.continue()));
  await page.getByRole('navigation', { name: 'Main menu' }).getByRole('button', { name: 'Companies' }).click();
  await expect(bar(page)).toBeVisible();
  await expect(loader(page)).toBeHidden();
  letGo();
  await expect(row(page, 'Acme Haulage')).toBeVisible();
  await expect(bar(page)).toBeHidden();

  const letVehiclesCome = await holdRequest(page, '/global/getlistofvehiclesinfo');
  const file = downloadSpreadsheet(page, row(page, 'Acme Haulage').getByRole('button', { name: 'Download' }));
  await expect(bar(page)).toBeVisible();
  letVehiclesCome();
  expect((await file).table.length).toBeGreaterThan(1);
  await expect(bar(page)).toBeHidden();
});

test('the progress bar shows while an address loads or a ticket is created', async ({ page }) => {
  const isSeenToCome = async (path: string, ask: () => Promise<unknown>) => {
    const letGo = await holdRequest(page, path);
    await ask();
    await expect(bar(page)).toBeVisible();
    letGo();
    await expect(bar(page)).toBeHidden();
  };
  await logIn(page);
  await openPage(page, 'Grid view');
  await isSeenToCome('/latlngtoaddress/*', () => row(page, 'KA01TX7790').getByText('Show address').click());
  await openPage(page, 'Zones');
  await clickButton(page, 'New zone');
  const search = page.getByLabel('Search the map');
  await search.fill('Mill Road');
  await isSeenToCome('/search', () => search.press('Enter'));
  await clickButton(page, 'Cancel');
  await openPage(page, 'Tickets');
  await clickButton(page, 'New ticket');
  await field(page, 'Subject').fill('No signal');
  await field(page, 'Description').fill('Since Monday');
  await isSeenToCome('/api/v2/tickets', () => clickButton(page, 'Create'));
});

test('the page is locked while a zone loads, and an error shows if that fails', async ({ page, demo }) => {
  await logIn(page);
  await openPage(page, 'Zones');
  const depot = page.locator('app-vts-geofence li').filter({ hasText: 'Depot' }).getByRole('button').first();
  await expect(depot).toBeVisible();
  await makeListsStale(page);
  const letGo = await holdRequest(page, '/mobile/prefer');
  await depot.click();
  await page.getByText('New zone').click({ force: true });
  await expect(loader(page)).toBeVisible();
  letGo();
  await expect(page.getByRole('dialog', { name: 'Edit zone' })).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await clickButton(page, 'Cancel');

  await expect(depot).toBeVisible();
  await makeListsStale(page);
  demo.fail('/mobile/prefer');
  await depot.click();
  await expect(toast(page)).toContainText('The server did not answer');
});

test("a form doesn't move and isn't covered by a notice while the user types", async ({ page, demo }) => {
  await logInDealer(page);
  await page.getByRole('link', { name: 'Vehicle creation' }).click();
  const place = () => field(page, 'IMEI').boundingBox();
  await expect(page.locator('datalist option')).not.toHaveCount(0);
  const letAddressCome = await holdRequest(page, '/global/getDealerAddressInfo');
  await page.getByLabel('Company name').fill('acme');
  await field(page, 'IMEI').focus();
  const before = await place();
  letAddressCome();
  await expect(field(page, 'City')).not.toHaveValue('');
  expect(await place()).toEqual(before);

  demo.answer('/device/expiry', { message: 'Expired', interval: 24, assets: [{ plateNo: 'KA01TX7790' }] });
  const notice = page.getByText('Subscriptions to renew');
  await logOut(page);
  await logIn(page);
  const letNoticeCome = await holdRequest(page, '/device/expiry');
  await openPage(page, 'Grid view');
  await page.getByPlaceholder('Search').first().fill('KA01');
  const answer = page.waitForResponse('**/device/expiry*');
  letNoticeCome();
  await (await answer).finished();
  await waitOutDoubleClick(page);
  await expect(notice).toBeHidden();
  await openPage(page, 'Dashboard');
  await clickButton(page, 'Grid view');
  await expect(notice).toBeVisible();
});
