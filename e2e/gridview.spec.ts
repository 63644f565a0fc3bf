import type { Page, Route } from '@playwright/test';
import { formatDate, startOfDay } from '../demo-server/dates.ts';
import { sumActivitiesOfDay } from '../demo-server/world/driving.ts';
import { clickButton, closeMessage, confirm, expect, holdRequest, logIn, test } from './fixtures.ts';

const rows = (page: Page) => page.getByRole('grid').getByRole('row');
/** The first data row. Rows can be in any order in the DOM, so find it by its index. */
const firstRow = (page: Page) => page.locator('[role=row][aria-rowindex="2"]');
const row = (page: Page, plate: string) => rows(page).filter({ hasText: plate });
const panel = (page: Page) => page.locator('app-side-panel');
const filterButton = (page: Page, text: string) => page.getByRole('button', { name: text, exact: true });

async function openGrid(page: Page, type = 'All') {
  await logIn(page);
  await page.goto(`/#/tabs/gridview/${type}`);
}

test('the vehicle table is updated live, and keeps its filter, order and selected vehicle', async ({
  page,
  demo,
  world,
}) => {
  const [firstPlate, secondPlate] = world.vehicles.map(({ record }) => record.plateNo);
  await openGrid(page);
  await row(page, secondPlate).click();
  await expect(panel(page)).toContainText(secondPlate);
  await page.getByRole('columnheader', { name: 'km/h' }).click();
  await page.getByRole('columnheader', { name: 'km/h' }).click();

  demo.changeLiveRecord(firstPlate, { status: 'Overspeed', speed: 131 });
  await expect(firstRow(page)).toContainText(/KA01TX7790.*Overspeed.*131/);
  await expect(panel(page)).toContainText(secondPlate);

  await filterButton(page, 'Overspeed 3').click();
  await expect(page.getByRole('gridcell', { name: 'Overspeed' })).toHaveCount(3);
  demo.changeLiveRecord(firstPlate, { status: 'Stop', speed: 0 });
  await expect(page.getByRole('gridcell', { name: 'Overspeed' })).toHaveCount(2);

  await filterButton(page, 'Total 40').click();
  await expect(row(page, secondPlate)).toHaveClass(/current-row/);
  await page.getByRole('columnheader', { name: 'km/h' }).click();
  await expect(row(page, firstPlate)).toContainText('Stop');

  // Change the columns at the very moment the list picks up new reports. Dispatching `visibilitychange` makes the list
  // update immediately.
  await page.getByRole('button', { name: 'Temperatures' }).evaluate((button: HTMLElement) => {
    document.dispatchEvent(new Event('visibilitychange'));
    button.click();
  });
  await expect(page.getByRole('columnheader', { name: 'Temperature' })).toBeVisible();
  await expect(row(page, firstPlate)).toContainText('Stop');
  // Only the second sensor reports a temperature.
  demo.changeLiveRecord(firstPlate, { isTempSensor: true, temprature1Val: '', temprature2Val: -18 });
  await expect(row(page, firstPlate)).toContainText('-18 °C');

  // While a refresh is in flight, the first vehicle reports again. Its report is newer than the response.
  world.vehicles[1].record.status = 'Towed';
  const respondAfterReport = async (route: Route) => {
    const response = await route.fetch();
    demo.changeLiveRecord(firstPlate, { status: 'Idle' });
    await expect(row(page, firstPlate)).toContainText('Idle');
    await route.fulfill({ response });
  };
  await page.route('**/Dashboarddata/dashboard', respondAfterReport, { times: 1 });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(row(page, secondPlate)).toContainText('Towed');
  await expect(row(page, firstPlate)).toContainText('Idle');
});

test("a status without vehicles shows a message and doesn't change the list", async ({ page, demo, world }) => {
  for (const { record } of world.vehicles) if (record.status === 'Towed') record.status = 'Stop';
  await logIn(page);
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  const requestCount = demo.requests('/Dashboarddata/dashboard').length;
  await page.getByRole('button', { name: 'Grid view' }).click();
  await filterButton(page, 'Towed 0').click();
  await expect(page.getByText("You didn't have any vehicle to show")).toBeVisible();
  await expect(filterButton(page, 'Total 40')).toHaveAttribute('aria-pressed', 'true');
  expect(demo.requests('/Dashboarddata/dashboard')).toHaveLength(requestCount);
});

test('the selected vehicle stays selected after a refresh, a reload and a visit to another page', async ({
  page,
  demo,
  world,
}) => {
  await openGrid(page);
  await expect(panel(page)).toContainText('KA01TX7790');
  await row(page, 'KA05MX1042').click();
  // The server returns only one vehicle, and it isn't the selected one.
  const [{ record }] = world.vehicles;
  demo.respondWith('/Dashboarddata/dashboard', { liveDatas: { [record.vin]: record }, statusCount: { Total: 1 } }, 1);
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(filterButton(page, 'Total 1')).toBeVisible();
  await expect(row(page, 'KA05MX1042')).toBeVisible();
  await expect(panel(page)).toContainText('KA05MX1042');

  await page.reload();
  for (const screen of ['Grid view', 'Dashboard', 'Grid view']) {
    await page.getByRole('button', { name: screen, exact: true }).click();
  }
  await expect(panel(page)).toContainText('KA05MX1042');
});

test('vehicles can be searched, sorted and filtered', async ({ page, demo, world }) => {
  demo.refuseSockets();
  const releaseFleet = await holdRequest(page, '/Dashboarddata/dashboard');
  await openGrid(page);
  await expect(page.getByLabel('Sort')).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Filter', exact: true })).toBeDisabled();
  demo.refuseSockets(false);
  releaseFleet();
  await page.getByRole('searchbox').fill('ka 01tx77');
  await expect(page.getByRole('gridcell', { name: 'KA01TX7790' })).toBeVisible();
  await expect(rows(page)).toHaveCount(2);
  const { plateNo } = world.fleet('acme')[4].record;
  const endOfPlateNo = plateNo.slice(4);
  await page.getByRole('searchbox').fill(endOfPlateNo);
  await expect(panel(page).locator('strong').first()).toHaveText(plateNo);
  await page.getByRole('searchbox').fill('nothing');
  await page.getByRole('button', { name: 'Show all vehicles' }).click();

  await page.getByRole('columnheader', { name: 'Vehicle' }).click();
  await page.getByLabel('Sort').selectOption('Longest without a report');
  const fleet = world.vehicles.filter(({ companyId }) => companyId === 'acme').map(({ record }) => record);
  const silentVehicle = fleet.reduce((a, b) => (b.timeStamp < a.timeStamp ? b : a));
  await expect(firstRow(page)).toContainText(silentVehicle.plateNo);
  await page.getByLabel('Sort').selectOption('Power cut');
  await expect(page.getByRole('columnheader', { name: 'Main power' })).toBeVisible();
  await expect(firstRow(page)).toContainText('Unknown');

  await page.getByRole('button', { name: 'Filter', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Show vehicles', exact: true })).toBeEnabled();
  await page.getByRole('button', { name: 'Idle', exact: true }).click();
  await page.getByRole('button', { name: /^Show \d+ vehicles$/ }).click();
  const idleCount = fleet.filter(({ status }) => status === 'Idle').length;
  await expect(rows(page)).toHaveCount(1 + idleCount);
  await page.getByRole('button', { name: `${idleCount} selected` }).click();
  await expect(filterButton(page, 'Total 40')).toHaveAttribute('aria-pressed', 'true');
});

test('the vehicle list keeps its scroll position, order and filter until it is opened from the menu', async ({
  page,
  world,
}) => {
  // Some servers write dates with the year last. Sorting must handle both formats.
  const oldestRecord = world.fleet('acme')[20].record;
  oldestRecord.lastUpdDate = '31/12/2025 09:00:00';
  const heading = page.getByRole('columnheader', { name: 'Updated' });
  const scrollArea = page.locator('.ag-grid-viewport');
  const status = page.getByRole('button', { name: /^Running \d/ });
  const searchBox = page.getByRole('searchbox', { name: 'Search by plate' });
  const visitOtherPage = async () => {
    await page.evaluate(() => (location.hash = '#/odometer-history'));
    await clickButton(page, 'Back');
  };
  await openGrid(page);
  await heading.click();
  await expect(firstRow(page)).toContainText(oldestRecord.plateNo);
  await scrollArea.evaluate(element => (element.scrollTop = 360));
  await expect(firstRow(page)).not.toBeInViewport();
  await visitOtherPage();
  await expect(heading).toHaveAttribute('aria-sort', 'ascending');
  await expect.poll(() => scrollArea.evaluate(element => element.scrollTop)).toBe(360);

  await status.click();
  await searchBox.fill('KA0');
  await visitOtherPage();
  await expect(status).toHaveAttribute('aria-pressed', 'true');
  await expect(searchBox).toHaveValue('KA0');

  await clickButton(page, 'Grid view');
  await expect(filterButton(page, 'Total 40')).toHaveAttribute('aria-pressed', 'true');
  await expect(searchBox).toHaveValue('');
});

test('the side panel shows the alerts and data of the selected vehicle, or that there are none', async ({
  page,
  demo,
}) => {
  demo.respondWith('/report/overallSummary', [], 1);
  demo.delay('/alert/mobileAlert', 600, 1);
  const slowRequest = page.waitForRequest('**/alert/mobileAlert');
  await openGrid(page);
  await expect(panel(page).getByText('No data available')).toBeVisible();
  demo.fail('/report/overallSummary', 500, 1);

  // The slow response belongs to the previous vehicle, and must not be shown for this one.
  demo.respondWith('/alert/mobileAlert', [], 1);
  await row(page, 'KA05MX1042').click();
  await expect(panel(page).getByText('None')).toBeVisible();
  await panel(page).getByRole('button', { name: 'Try again' }).click();
  await expect(panel(page).getByText('Top speed')).toBeVisible();
  await expect(panel(page).getByRole('row', { name: /^Stop \d+ [dh]/ })).toBeVisible();
  await expect(panel(page).getByText('Insured until')).toBeVisible();
  await (await slowRequest).response();
  await page.evaluate(() => new Promise(requestAnimationFrame));
  await expect(panel(page).getByText('None')).toBeVisible();

  demo.respondWith('/site/mobilealerts', { message: 'No Record Found' }, 1);
  await page.goto('/#/asset-info');
  await expect(page.getByText('Nothing is recorded about this device.')).toBeVisible();
});

test('the vehicle list keeps working if the side panel fails to load, and the panel offers a retry', async ({
  page,
  demo,
}) => {
  await openGrid(page);
  await expect(panel(page).getByText('Alerts today')).toBeVisible();
  await page.route('**/*.js', route => route.abort());
  await panel(page).getByRole('button', { name: 'Trip' }).click();
  await expect(panel(page).getByText('Could not be loaded.')).toBeVisible();
  demo.changeLiveRecord('KA01TX7790', { status: 'Towed' });
  await expect(row(page, 'KA01TX7790')).toContainText('Towed');
  await panel(page).getByRole('button', { name: 'Try again' }).click();
  await closeMessage(page, 'Reload the app to fix this', 'Cancel');

  await page.unroute('**/*.js');
  await panel(page).getByRole('button', { name: 'Try again' }).click();
  await expect(panel(page).getByRole('radio', { name: 'Active' })).toBeVisible();
});

test("vehicle details can be opened even if the vehicle's menu lacks them", async ({ page }) => {
  await openGrid(page);
  await page.evaluate(() => {
    const loginData = JSON.parse(localStorage.getItem('loginData')!) as { cardmenu?: string }[];
    loginData[1].cardmenu = JSON.stringify({ ASSETS: ['Trip'] });
    localStorage.setItem('loginData', JSON.stringify(loginData));
  });
  await page.reload();
  await page.getByRole('button', { name: 'Grid view', exact: true }).click();
  await panel(page).getByRole('button', { name: 'Trip' }).click();
  await expect(panel(page).getByRole('radio', { name: 'Active' })).toBeVisible();
  await panel(page).getByRole('button', { name: 'Detail View' }).click();
  await expect(panel(page).getByText('Alerts today')).toBeVisible();
});

test('the vehicle list shows that the connection is lost, and is then updated by requests', async ({ page, demo }) => {
  await openGrid(page);
  const liveState = page.locator('app-live-state');
  await expect(liveState).toContainText(/^ Live/);
  demo.refuseSockets();
  await expect(liveState).toContainText('Not live');
  demo.changeLiveRecord('KA01TX7790', { status: 'Towed' });
  await expect(row(page, 'KA01TX7790')).toContainText('Towed');

  demo.refuseSockets(false);
  await expect(liveState).toContainText(/^ Live/);
});

test('a refresh reports server maintenance after four requests without a response', async ({ page, demo }) => {
  await openGrid(page);
  await expect(row(page, 'KA01TX7790')).toBeVisible();
  demo.fail('/Dashboarddata/dashboard');
  demo.fail('/login/test');
  await page.clock.install();
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(async () => {
    await page.clock.runFor(10_000);
    await expect(page.getByText('Server maintanance error')).toBeVisible({ timeout: 500 });
  }).toPass();
  expect(demo.requests('/login/test')).toHaveLength(4);
  await expect(row(page, 'KA01TX7790')).toBeVisible();
});

test('the notice about expired subscriptions appears only once', async ({ page, demo }) => {
  demo.respondWith('/device/expiry', { message: 'Expired', interval: 24, assets: [{ plateNo: 'KA01TX7790' }] });
  await openGrid(page);
  await expect(page.getByText('Subscriptions to renew')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Dashboard', exact: true }).click();
  await page.getByRole('button', { name: 'Grid view' }).click();
  await expect.poll(() => demo.requests('/device/expiry').length).toBe(2);
  await expect(page.getByText('Subscriptions to renew')).toBeHidden();
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });

  test('tapping a vehicle card opens the actions for the vehicle', async ({ page }) => {
    await openGrid(page);
    await expect(page.locator('app-gridview-card')).toHaveCount(20);
    await page.locator('app-gridview-card').last().scrollIntoViewIfNeeded();
    await expect(page.locator('app-gridview-card')).toHaveCount(30);

    const card = page.getByRole('button', { name: /^KA01TX7790, Running, \d+ km\/h, \d\d:\d\d$/ });
    await card.focus();
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog', { name: 'KA01TX7790' }).locator('*:focus')).toHaveCount(1);
    await page.keyboard.press('Escape');
    await expect(card).toBeFocused();

    const vehicleCard = page.locator('app-gridview-card').filter({ hasText: 'KA01TX7790' });
    await vehicleCard.tap();
    await expect(page.getByRole('dialog')).toBeVisible();
    await page.goBack();
    await expect(page.getByRole('dialog')).toBeHidden();
    await vehicleCard.tap();
    await page.getByRole('button', { name: 'Alerts', exact: true }).tap();
    await expect(page.getByRole('heading', { name: /KA01TX7790.*alerts? today/ })).toBeVisible();
    await page.getByRole('button', { name: 'Close' }).tap();

    await vehicleCard.tap();
    await page.getByRole('button', { name: 'Detail View' }).tap();
    await expect(page.getByText('Next maintenance')).toBeVisible();
    await page.getByRole('link', { name: 'Device' }).tap();
    await expect(page.getByText('Sim no')).toBeVisible();
  });

  test('Back closes the actions of a vehicle and keeps the search, but the tab resets the list', async ({ page }) => {
    await openGrid(page);
    const cards = page.locator('app-gridview-card');
    const actions = page.getByRole('dialog', { name: 'KA01TX7790' });
    const closeActionsWithBack = async () => {
      await cards.tap();
      await expect(actions).toBeVisible();
      await page.evaluate(() => history.back());
      await expect(actions).toBeHidden();
      // Once Back has closed the actions, the router returns to the page's own history entry, which must not reset the
      // list. Wait a moment, because a reset wouldn't happen immediately.
      await page.waitForTimeout(500);
      await expect(cards).toHaveCount(1);
      await expect(page).toHaveURL(/gridview\/All/);
    };
    await filterButton(page, 'Running 12').tap();
    await clickButton(page, 'Search by plate');
    await page.getByRole('searchbox').fill('7790');
    await closeActionsWithBack();
    await expect(filterButton(page, 'Running 12')).toHaveAttribute('aria-pressed', 'true');
    await page.getByRole('link', { name: 'Grid view' }).tap();
    await expect(cards).toHaveCount(20);

    // Opening a bookmark of the current page also resets the list.
    await page.getByRole('searchbox').fill('7790');
    await page.goto('/#/tabs/gridview/All');
    await expect(cards).toHaveCount(20);
  });

  test('the card of a silent vehicle shows when the vehicle last reported', async ({ page, world }) => {
    // "No report since" only appears after 20 minutes without a report, so shorten that timeout.
    await page.addInitScript(() => {
      const { setTimeout } = window;
      const shortTimeout = (handler: () => void, delay?: number) =>
        setTimeout(handler, delay === 1_200_000 ? 2000 : delay);
      Object.assign(window, { setTimeout: shortTimeout });
    });
    await openGrid(page, 'No Transmission');
    const { plateNo } = world.fleet('acme').find(({ record }) => record.status === 'No Transmission')!.record;
    const card = page.locator('app-gridview-card').filter({ hasText: plateNo });
    // While the whole fleet is silent, the server keeps sending the same vehicles again.
    const timer = setInterval(() => world.events.emit('fleetChanged', 'acme'), 500);
    await expect(card).toContainText(/No report since [A-Z][a-z]{2} \d/);
    clearInterval(timer);
  });

  test('temperatures outside their limits are red, and only visible cards load the limits', async ({
    page,
    demo,
    world,
  }) => {
    const fleet = world.fleet('acme').map(({ record }) => record);
    for (const record of fleet) Object.assign(record, { isTempSensor: true, temprature1Val: -5, temprature2Val: 0 });
    // The vehicles have no second sensor, but their company has set limits for one.
    const setup = '0|TEMPERATURESENSOR1|-25|-18|0|1|Freezer|S1|,0|TEMPERATURESENSOR2|-20|40|0|1|Zone2||0_0,';
    demo.respondWith('/device/vehicletemp', setup);
    await openGrid(page);
    await clickButton(page, 'Temperatures');
    const [firstVehicle] = fleet;
    const card = page.locator('app-gridview-card').filter({ hasText: firstVehicle.plateNo });
    await expect(card.getByText('-5 °C')).toHaveCSS('color', 'rgb(255, 0, 0)');
    demo.changeLiveRecord(firstVehicle.plateNo, { temprature1Val: -21.5 });
    await expect(card.getByText('-21.5 °C')).toHaveCSS('color', 'rgb(0, 128, 0)');
    await expect(card.getByText('°C')).toHaveCount(1);

    await expect(page.locator('app-gridview-card')).toHaveCount(20);
    const requestedVins = demo.requests('/device/vehicletemp').map(({ query }) => (query as { vin: string }).vin);
    expect(requestedVins.length).toBeLessThan(12);
    expect(new Set(requestedVins).size).toBe(requestedVins.length);
  });
});

test('the vehicle list adapts when a phone is turned', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 });
  await openGrid(page);
  await expect(row(page, 'KA01TX7790')).toBeVisible();
  await page.setViewportSize({ width: 390, height: 844 });
  await page.locator('app-gridview-card', { hasText: 'KA01TX7790' }).click();
  await clickButton(page.getByRole('dialog'), 'Live Track');
  await expect(page).toHaveURL(/livetrack/);
  await page.setViewportSize({ width: 844, height: 390 });
  await page.goBack();
  // The table isn't paginated, so it must contain all 40 vehicles plus the header row.
  await expect(page.getByRole('grid')).toHaveAttribute('aria-rowcount', '41');
});

test.describe('in the edition with actions on the cards', () => {
  test.use({ edition: 'Tesqal' });

  test('the actions on a card apply to its own vehicle', async ({ page, demo, world }) => {
    await page.goto('/#/tabs-login/members/login');
    await page.getByLabel('Phone number').fill('9000000012');
    await page.getByRole('button', { name: 'Send code' }).click();
    await expect(page.getByLabel('Code')).toBeFocused();
    await page.getByLabel('Code').fill(world.sms[0].text.match(/\d{4}$/)![0]);
    await page.getByRole('button', { name: 'Log in' }).click();
    const secondCard = page.locator('.card > button').nth(1);
    const [plate] = (await secondCard.getAttribute('aria-label'))!.split(',');
    await page.locator('.cards').getByRole('button', { name: 'Alerts' }).nth(1).click();
    await expect(page.getByRole('heading', { name: `${plate}` })).toBeVisible();
    await page.getByRole('button', { name: 'Close' }).click();

    const vehicle = world.vehicles.find(({ record }) => record.plateNo === plate)!;
    const yesterday = startOfDay(Date.now(), -1);
    await page.locator('.cards').getByRole('button', { name: 'Odometer' }).nth(1).click();
    const dayEntry = page.locator('app-odometer-history div').filter({ hasText: formatDate(new Date(yesterday)) });
    await expect(dayEntry).toContainText(`${Math.round(sumActivitiesOfDay(vehicle, yesterday).metres / 100) / 10} km`);

    const toggleImmobilizer = async () => {
      await page.getByRole('dialog', { name: plate }).getByRole('button', { name: 'Immobilize' }).click();
      await page.getByRole('switch', { name: 'Engine immobilized' }).click();
    };
    await page.goBack();
    await page.locator('app-grid-card-website').nth(1).click();
    await expect(page.getByRole('dialog')).toBeHidden();
    await page.getByRole('button', { name: 'More' }).nth(1).click();
    await toggleImmobilizer();
    await confirm(page, `Immobilize ${plate}?`, 'Immobilize');
    await expect(page.getByText('Vehicle immobilized sucessfully')).toBeVisible();

    await page.setViewportSize({ width: 390, height: 844 });
    await page.reload();
    await page.locator('app-gridview-card').nth(1).click();
    await toggleImmobilizer();
    await confirm(page, `Release ${plate}?`, 'Release');
    await expect(page.getByText('Vehicle immobilize off')).toBeVisible();
    expect(demo.requests('/api/device/command').map(({ body }) => body)).toMatchObject([
      { command: 'SET RELAY:1', pass: '9000000013' },
      { command: 'SET RELAY:0', pass: '9000000013' },
    ]);
  });
});
