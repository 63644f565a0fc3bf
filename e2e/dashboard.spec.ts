/*
 * Drives the dashboards in a browser after a login: live vehicle counts, chart panels, the
 * introduction and the AIS dashboard. A test shapes what the server sends, through `demo` or by
 * editing a record in `world`, and then waits for the page to follow. Charts are drawn on a
 * canvas, so their values are checked through table rows, while their columns are pressed as
 * buttons. Answers and failures meant for a chart are set before the login, because the dashboard
 * requests its data once it opens.
 */
import type { Page } from '@playwright/test';
import { expect, logIn, test } from './fixtures.ts';

/**
 * The exact match keeps a panel apart from one whose heading merely contains the title. The
 * locator is resolved anew at each use, so it can be created before the panel exists.
 */
const panel = (page: Page, title: string) =>
  page.locator('app-chart-panel').filter({ has: page.getByRole('heading', { name: title, exact: true }) });

/** Reads a chart's data from its visually hidden table. */
const readChartData = async (page: Page, title: string) => {
  // This reads the rows present right now without waiting, so callers poll first. The header row
  // is dropped, and a row with 0-40 and 0 in its cells becomes ['0-40', '0']; without a table the
  // result is [].
  const rows = await panel(page, title).getByRole('row').allInnerTexts();
  return rows.slice(1).map(row => row.trim().split(/\s*\t\s*/));
};

test('the vehicle counts are updated live, and each one opens the vehicles with its status', async ({ page, demo }) => {
  await logIn(page);
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  const runningCount = Number(
    (await page.getByRole('link', { name: /Running/ }).getAttribute('aria-label'))!.split(' ')[0],
  );

  demo.changeLiveRecord('KA01TX7790', { status: 'Towed' });
  await expect(page.getByRole('link', { name: `${runningCount - 1} Running` })).toBeVisible();
  // The update for X1 is sent between the two changes of the other vehicle. With 20 running at the
  // start, the link must go to 19 and back to exactly 20, so a page that also counted X1 would
  // show 21 and fail.
  demo.pushMessage({ liveDatas: { X1: { vin: 'X1', status: 'Running' } as never }, statusCount: null });
  demo.changeLiveRecord('KA01TX7790', { status: 'Running' });
  await expect(page.getByRole('link', { name: `${runningCount} Running` })).toBeVisible();

  await page.getByRole('link', { name: /Towed/ }).click();
  await expect(page).toHaveURL(/#\/tabs\/gridview\/Towed$/);
});

test('the vehicle counts are updated by requests if there is no live connection', async ({ page, demo, world }) => {
  await logIn(page);
  await expect(page.getByText('Live', { exact: false })).toBeVisible();
  demo.refuseSockets();
  await expect(page.getByText('Not live')).toBeVisible();

  world.vehicles.find(({ record }) => record.plateNo === 'KA01TX7790')!.record.status = 'Towed';
  await expect(page.getByRole('link', { name: '4 Towed' })).toBeVisible();

  demo.refuseSockets(false);
  await expect(page.getByText('Not live')).toBeHidden();
});

test('a chart shows the chosen period, and its columns open their vehicles', async ({ page, demo }) => {
  // The ranges come out of order and with counts as text or number. The chart must still list 0-40
  // first and show 0 for a range without an entry, such as 80-120.
  demo.respondWith('/report/ChartSummaryData', {
    '40-80': { count: '2', vehicle: 'V1,V2' },
    '0-40': { count: 0, vehicle: '' },
  });
  await logIn(page);
  await expect.poll(() => readChartData(page, 'Odometer Summary')).toHaveLength(8);
  expect((await readChartData(page, 'Odometer Summary')).slice(0, 3)).toEqual([
    ['0-40', '0'],
    ['40-80', '2'],
    ['80-120', '0'],
  ]);

  await page.getByLabel('Period for Top 5 Unused Assets').selectOption('Last 7 Days');
  await expect.poll(async () => (await readChartData(page, 'Top 5 Unused Assets'))[0]?.[1]).toMatch(/ days$/);

  const odometerPanel = panel(page, 'Odometer Summary');
  await odometerPanel.getByRole('button', { name: '0-40', exact: true }).press('Enter');
  // An empty `vehicle` text has to mean no vehicles; simply splitting it at commas would give a
  // list with one empty entry.
  await expect(page.getByText("You don't have any vehicles.")).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(odometerPanel.getByRole('button', { name: '40-80' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/#\/tabs\/gridview\/Vin$/);
  expect(await page.evaluate(() => JSON.parse(localStorage.getItem('vinGridViewData')!))).toEqual({
    type: 'Vin',
    count: 2,
    data: ['V1', 'V2'],
  });
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test("charts load when they scroll into view, and the page doesn't scroll sideways", async ({ page }) => {
    await logIn(page);
    const lastPanel = panel(page, 'Top 5 Door Open');
    await expect(panel(page, 'Unused Vehicles Summary').locator('canvas')).toBeVisible();
    await expect(lastPanel).toHaveCount(0);

    // Scrolling can bring in further panels, which changes which one is last, so the scroll itself
    // is repeated. The short timeout ends a failed attempt early enough to scroll again.
    await expect(async () => {
      await page.locator('app-chart-panel').last().scrollIntoViewIfNeeded();
      await expect(lastPanel.locator('canvas')).toBeVisible({ timeout: 500 });
    }).toPass();
    expect(await page.locator('main').evaluate(main => main.scrollWidth - main.clientWidth)).toBe(0);
  });
});

test('a chart whose request fails offers another try', async ({ page, demo }) => {
  demo.fail('/alert/alertcounts', 500, 1);
  await logIn(page);
  const alertPanel = panel(page, 'Alert Count Summery');
  await alertPanel.getByRole('button', { name: 'Try again' }).click();
  // The rows are visually hidden, so the check is that the row is attached.
  await expect(alertPanel.getByRole('row', { name: /OVERSPEED/ })).toBeAttached();
});

test('the introduction is offered until the user has read it', async ({ page }) => {
  await logIn(page);
  await page.getByRole('button', { name: 'Introduction' }).click();
  await page.getByRole('button', { name: 'Got it' }).click();
  await expect(page.getByRole('button', { name: 'Introduction' })).toBeHidden();
  await page.reload();
  // Waiting for the counts proves that the reloaded page has been drawn; otherwise the next check
  // could pass on an empty page.
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Introduction' })).toBeHidden();
});

test('the AIS dashboard lists the vehicles behind a column, and asks before the app closes', async ({
  page,
  world,
}) => {
  await logIn(page);
  await page.getByRole('button', { name: 'AIS dashboard' }).click();
  await expect(page.getByRole('link', { name: /[1-9]\d* alerts today/ })).toBeVisible();

  // The poll yields no rows itself, so they are read again once there are some. The first row
  // gives both the column to press and its count.
  const [name, count] = (
    await expect
      .poll(() => readChartData(page, 'Speedometer Summary'))
      .not.toEqual([])
      .then(() => readChartData(page, 'Speedometer Summary'))
  )[0];
  await panel(page, 'Speedometer Summary').getByRole('button', { name, exact: true }).press('Enter');
  await expect(page.locator('app-table').getByRole('gridcell', { name: /^KA0/ }).first()).toBeVisible();
  expect(Number(count)).toBeLessThan(world.vehicles.length);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('app-table')).toHaveCount(0);

  // Cordova fires this event on the document for Android's back button; a desktop browser has no
  // such button, so the test dispatches it.
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect(page.getByText('Are you sure? You want to exit!')).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByRole('heading', { name: 'AIS dashboard' })).toBeVisible();
});
