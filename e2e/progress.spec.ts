import type { Page } from '@playwright/test';
import {
  clickButton,
  downloadSpreadsheet,
  expect,
  field,
  holdRequest,
  loadingIndicators,
  logIn,
  logInDealer,
  logOut,
  makeListsStale,
  openPage,
  row,
  test,
  toast,
  waitOutDoubleClick,
} from './fixtures.ts';

const progressBar = (page: Page) =>
  page.getByRole('region', { name: 'Progress' }).getByRole('progressbar', { name: 'Loading' });
const loadingMessage = (page: Page) => page.getByText('Please Wait!');

test('the progress bar shows while a page or a download loads', async ({ page }) => {
  await logInDealer(page);
  await expect(loadingIndicators(page)).toHaveCount(0);
  await expect(progressBar(page)).toBeHidden();
  let release = () => {};
  const isReleased = new Promise<void>(resolve => (release = resolve));
  await page.route(/\.js$/, route => isReleased.then(() => route.continue()));
  await page.getByRole('navigation', { name: 'Main menu' }).getByRole('button', { name: 'Companies' }).click();
  await expect(progressBar(page)).toBeVisible();
  await expect(loadingMessage(page)).toBeHidden();
  release();
  await expect(row(page, 'Acme Haulage')).toBeVisible();
  await expect(progressBar(page)).toBeHidden();

  const releaseVehicles = await holdRequest(page, '/global/getlistofvehiclesinfo');
  const file = downloadSpreadsheet(page, row(page, 'Acme Haulage').getByRole('button', { name: 'Download' }));
  await expect(progressBar(page)).toBeVisible();
  releaseVehicles();
  expect((await file).table.length).toBeGreaterThan(1);
  await expect(progressBar(page)).toBeHidden();
});

test('the progress bar shows while an address loads or a ticket is created', async ({ page }) => {
  const expectProgressBar = async (path: string, sendRequest: () => Promise<unknown>) => {
    const release = await holdRequest(page, path);
    await sendRequest();
    await expect(progressBar(page)).toBeVisible();
    release();
    await expect(progressBar(page)).toBeHidden();
  };
  await logIn(page);
  await openPage(page, 'Grid view');
  await expectProgressBar('/latlngtoaddress/*', () => row(page, 'KA01TX7790').getByText('Show address').click());
  await openPage(page, 'Zones');
  await clickButton(page, 'New zone');
  const search = page.getByLabel('Search the map');
  await search.fill('Mill Road');
  await expectProgressBar('/search', () => search.press('Enter'));
  await clickButton(page, 'Cancel');
  await openPage(page, 'Tickets');
  await clickButton(page, 'New ticket');
  await field(page, 'Subject').fill('No signal');
  await field(page, 'Description').fill('Since Monday');
  await expectProgressBar('/api/v2/tickets', () => clickButton(page, 'Create'));
});

test.describe('with animations', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('popups, requests and their results never wait for an animation', async ({ page }) => {
    const browser = await page.context().newCDPSession(page);
    await browser.send('Animation.enable');
    // Slow animations down so much that each one takes minutes.
    await browser.send('Animation.setPlaybackRate', { playbackRate: 0.001 });
    await logIn(page, 'lotus');
    await openPage(page, 'Gates');
    await clickButton(page, 'Add');
    await expect(field(page, 'Name')).toBeFocused();
    await field(page, 'Name').fill('North gate');
    await field(page, 'Device IMEI').fill('860000000000123');
    await clickButton(page, 'Save');
    await expect(row(page, 'North gate')).toBeVisible();
  });
});

test('the page is locked while a zone loads, and an error shows if that fails', async ({ page, demo }) => {
  await logIn(page);
  await openPage(page, 'Zones');
  const depot = page.locator('app-vts-geofence li').filter({ hasText: 'Depot' }).getByRole('button').first();
  await expect(depot).toBeVisible();
  await makeListsStale(page);
  const release = await holdRequest(page, '/mobile/prefer');
  await depot.click();
  await page.getByText('New zone').click({ force: true });
  await expect(loadingMessage(page)).toBeVisible();
  release();
  await expect(page.getByRole('dialog', { name: 'Edit zone' })).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(1);
  const reloadAfterPopup = page.waitForResponse('**/mobile/prefer*');
  await clickButton(page, 'Cancel');

  await (await reloadAfterPopup).finished();
  await makeListsStale(page);
  demo.fail('/mobile/prefer');
  await depot.click();
  await expect(toast(page)).toContainText('The server did not answer');
});

test("a form doesn't move and isn't covered by a notice while the user types", async ({ page, demo }) => {
  await logInDealer(page);
  await page.getByRole('link', { name: 'Vehicle creation' }).click();
  const getPosition = () => field(page, 'IMEI').boundingBox();
  await expect(page.locator('datalist option')).not.toHaveCount(0);
  const releaseAddress = await holdRequest(page, '/global/getDealerAddressInfo');
  await page.getByLabel('Company name').fill('acme');
  await field(page, 'IMEI').focus();
  const positionBefore = await getPosition();
  releaseAddress();
  await expect(field(page, 'City')).not.toHaveValue('');
  expect(await getPosition()).toEqual(positionBefore);

  demo.respondWith('/device/expiry', { message: 'Expired', interval: 24, assets: [{ plateNo: 'KA01TX7790' }] });
  const notice = page.getByText('Subscriptions to renew');
  await logOut(page);
  await logIn(page);
  const releaseNotice = await holdRequest(page, '/device/expiry');
  await openPage(page, 'Grid view');
  await page.getByPlaceholder('Search').first().fill('KA01');
  const noticeResponse = page.waitForResponse('**/device/expiry*');
  releaseNotice();
  await (await noticeResponse).finished();
  await waitOutDoubleClick(page);
  await expect(notice).toBeHidden();
  await openPage(page, 'Dashboard');
  await clickButton(page, 'Grid view');
  await expect(notice).toBeVisible();
});
