import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import type { Page } from '@playwright/test';
import {
  chooseOptions,
  chooseReport,
  clickButton,
  expect,
  logIn,
  logInDealer,
  logOut,
  openPage,
  test,
  waitOutDoubleClick,
} from './fixtures.ts';

test('a user can log in, reload and log out, which deletes the data of the session', async ({
  page,
  context,
  demo,
}) => {
  await page.goto('/');
  await expect(page.getByLabel('User id')).toBeFocused();
  // Phones capitalize the first letter unless the field opts out.
  for (const label of ['User id', 'Company id'])
    await expect(page.getByLabel(label)).toHaveAttribute('autocapitalize', 'none');
  await page.getByLabel('User id').fill(' u1 ');
  await page.getByLabel('Company id').fill('acme ');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.getByText('Remember me').click();
  await page.getByRole('button', { name: 'Log in' }).click();

  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  expect(await readStorage(page)).not.toContain('fleet-demo');

  // Simulate a phone that's registered for push notifications.
  await page.evaluate(() => localStorage.setItem('pushStatus', 'persisted'));
  await page.clock.install();
  const pendingSocket = page.waitForEvent('websocket');
  await page.reload();
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();

  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByText('Are you sure you want to logout from acme login')).toBeVisible();
  await page.getByRole('button', { name: 'Ok' }).click();

  await expect(page.getByLabel('User id')).toHaveValue('u1');
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('');
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused();
  expect(await page.evaluate(() => sessionStorage.getItem('login'))).toBe('false');
  expect(await page.evaluate(() => localStorage.getItem('corpId'))).toBeNull();
  const socket = await pendingSocket;
  await expect.poll(() => socket.isClosed()).toBe(true);
  const readDatabase = async () => JSON.stringify(await context.storageState({ indexedDB: true }));
  await expect.poll(readDatabase).toContain('"records":[]');
  const getPushRequests = () => demo.requests('/alert/pushnotification').map(({ body }) => body);
  await expect.poll(getPushRequests).toEqual([expect.objectContaining({ companyID: 'acme', pushStatus: 'false' })]);

  const requestCount = demo.requests('/Dashboarddata/dashboard').length;
  await page.clock.runFor(20_000);
  expect(demo.requests('/Dashboarddata/dashboard')).toHaveLength(requestCount);
});

test('a user who logs in to another company sees no data of the previous one', async ({ page, demo, world }) => {
  world.company('globex')!.users[0].id = 'u1';
  await logIn(page);
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  await logOut(page);

  demo.refuseSockets();
  demo.fail('/Dashboarddata/dashboard');
  await logIn(page, 'globex', 'u1');
  // The link doesn't show a number until this company's vehicles have loaded.
  await expect(page.getByRole('link', { name: 'Total', exact: true })).toBeVisible();
  demo.refuseSockets(false);
  demo.recover();
  await expect(page.getByRole('link', { name: '2 Total' })).toBeVisible();
});

test('a failed login shows the reason next to the form', async ({ page, demo }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect(page.getByText('Please fill this in').first()).toBeVisible();

  await page.getByLabel('User id').fill('u1');
  await page.getByLabel('Company id').fill('acme');
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  await page.keyboard.press('Enter');
  await expect(page.getByText('The user id, company id or password is incorrect.')).toBeVisible();

  demo.fail('/login/company/login', 503);
  await waitOutDoubleClick(page);
  await page.keyboard.press('Enter');
  await expect(page.getByText('The server did not answer. Please try again.')).toBeVisible();
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('wrong');

  demo.respondWith('/login/company/login', [{ staticIODatas: {} }, { applicationSettings: 'none' }]);
  await waitOutDoubleClick(page);
  await page.keyboard.press('Enter');
  await expect.poll(() => demo.requests('/login/company/login').length).toBe(3);
  await expect(page.getByText('The server did not answer. Please try again.')).toBeVisible();

  demo.recover();
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await waitOutDoubleClick(page);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  // Focusing the main area would put an outline around the page's content.
  await expect(page.getByRole('main')).not.toBeFocused();
});

test('users can log in and out if the browser blocks its database', async ({ page }) => {
  await page.addInitScript(() => {
    indexedDB.open = () => {
      throw new DOMException('Refused', 'SecurityError');
    };
  });
  await logIn(page);
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
  await logOut(page);
});

test("a login with a late response doesn't replace a newer one", async ({ page, demo }) => {
  demo.delay('/login/company/login', 3000);
  const lateResponse = page.waitForResponse('**/login/company/login');
  await page.goto('/');
  await page.getByLabel('User id').fill('u1');
  await page.getByLabel('Company id').fill('acme');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.keyboard.press('Enter');
  await expect.poll(() => demo.requests('/login/company/login').length).toBe(1);

  await logInDealer(page);
  await (await lateResponse).finished();
  await page.getByRole('button', { name: 'Companies', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Companies' })).toBeVisible();
});

test('a menu entry opens its page and is then marked as the current one', async ({ page }) => {
  await logIn(page);
  await page.getByRole('button', { name: 'Grid view' }).click();
  await expect(page.getByText('KA01TX7790').first()).toBeVisible();
  await expect(page.getByRole('button', { name: 'Grid view' })).toHaveAttribute('aria-current', 'page');
});

test('a fleet page leads to the login if the user is not logged in', async ({ page }) => {
  await page.goto('/#/tabs/gridview/All');
  await expect(page.getByLabel('User id')).toBeVisible();
});

test('a page that this version lacks shows a message', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/expenses/null');
  await expect(page.getByText('This version of the app does not have this page.')).toBeVisible();
  await page.getByRole('link', { name: 'Back to the start page' }).click();
  await expect(page.getByRole('link', { name: '40 Total' })).toBeVisible();
});

test("the console lists menu names that the app doesn't know, and their pages open by URL", async ({ page, demo }) => {
  const warnings: string[] = [];
  page.on('console', message => {
    if (message.type() === 'warning') warnings.push(message.text());
  });
  await logIn(page, 'haulage');
  await page.waitForTimeout(3000);
  expect(warnings).toEqual([]);
  await logOut(page);

  const settings = {
    applicationSettings: '{ "pollingDuration": 10, "liveTrackingDelay": 10 }',
    mainmenu: '["Dashboard", "Grid view", "Speed_Report", "Delete", "Trips", "Log out"]',
    mapAllowed: '["openlayer"]',
    mapview: 'OpenLayer',
    CommandsData: '{}',
  };
  demo.respondWith('/login/company/login', [{}, settings]);
  const warning = 'Unknown names in this user\'s menu: "Trips". See docs/servers.md.';
  await logIn(page, 'haulage');
  await expect.poll(() => warnings).toEqual([warning]);
  await page.reload();
  await expect.poll(() => warnings).toEqual([warning, warning]);
  await page.goto('/#/trip');
  await expect(page.getByRole('heading', { name: 'Trips' })).toBeVisible();
});

test('the console shows responses that look like a refusal or like missing data to users', async ({ page, demo }) => {
  const warnings: string[] = [];
  page.on('console', message => {
    if (message.type() === 'warning') warnings.push(message.text());
  });
  const expectWarning = (text: string) => expect.poll(() => warnings.splice(0).join()).toContain(text);
  const wrappedList = { status: 'success', data: [] };

  demo.respondWith('/login/company/login', wrappedList, 1);
  await page.goto('/#/tabs-login/members/login');
  await page.getByLabel('User id').fill('u1');
  await page.getByLabel('Company id').fill('acme');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await clickButton(page, 'Log in');
  await expect(page.getByText('password is incorrect')).toBeVisible();
  await expectWarning('login: an object with the keys status, data.');
  await clickButton(page, 'Log in');

  await openPage(page, 'Reports');
  await chooseReport(page, 'AC report');
  await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  await page.getByLabel('Range').selectOption('Last 7 days');
  demo.respondWith('/report/acReport', wrappedList);
  await clickButton(page, 'Show');
  await expect(page.getByText('No data available')).toBeVisible();
  await expectWarning('acReport: an object with the keys status, data. Expected the rows of the report.');

  demo.respondWith('/operator/operatorinfo', [{ operatorName: 'Asha', telNo: '9000000201' }]);
  await openPage(page, 'Operators');
  await expectWarning('operatorName, telNo. All records lack name');

  demo.respondWith('/global/checkAuthenticateDealer', wrappedList);
  await page.goto('/#/tabs-login/dealarlogin/login');
  await page.getByLabel('User id').fill('north');
  await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await clickButton(page, 'Log in');
  await expectWarning('checkAuthenticateDealer: an object with the keys status, data.');
});

test.describe('without the data saver', () => {
  test.use({ hasDataSaver: false });

  test('the pages of a fleet owner are preloaded, but no others', async ({ page, context }) => {
    let scripts = '';
    const lastScript = page.waitForResponse(async response => {
      if (!response.url().endsWith('.js')) return false;
      const script = await response.text();
      scripts += script;
      return script.includes('app-not-found');
    });
    await logIn(page);
    await lastScript;
    expect(scripts).not.toMatch(/app-dealer-assign|app-fms-dashboard/);
    await context.setOffline(true);
    await page.getByRole('button', { name: 'Vehicles' }).click();
    await expect(page.getByRole('heading', { name: 'Vehicles', exact: true })).toBeVisible();
  });
});

test('a page that fails to load offers a retry', async ({ page, context }) => {
  await logIn(page);
  await context.setOffline(true);
  await page.getByRole('button', { name: 'Maintenance' }).click();
  const message = page.getByRole('alertdialog', { name: 'This part of the app could not be loaded.' });
  await expect(message).toBeVisible();
  await context.setOffline(false);
  await clickButton(message, 'Try again');
  await expect(page.getByRole('heading', { name: 'Maintenance' })).toBeVisible();
});

test('a page that keeps failing to load opens after the app was reloaded', async ({ page, context }) => {
  await logIn(page);
  // Simulate a browser that never requests a script again after it has failed to load. Only a reload helps there.
  await page.route(/\.js$/, route => route.abort());
  await page.getByRole('button', { name: 'Maintenance' }).click();
  const message = page.getByRole('alertdialog', { name: 'This part of the app could not be loaded.' });
  await expect(message).toBeVisible();
  await clickButton(message, 'Try again');
  await expect(message).toContainText('Reload the app to fix this');
  await page.unroute(/\.js$/);
  await clickButton(message, 'Reload');
  await page.getByRole('button', { name: 'Maintenance' }).click();
  await expect(page.getByRole('heading', { name: 'Maintenance' })).toBeVisible();

  // Only the panel next to the vehicle list fails to load.
  await blockScripts(page, /selectors:\s*\[\[.app-side-panel/);
  await openPage(page, 'Grid view');
  await expect(page.getByRole('alert')).toHaveText('This part of the app could not be loaded.');
  await page.unroute(/\.js$/);
  await context.setOffline(true);
  const offlineMessage = page.getByText('as soon as you are back online');
  await clickButton(page, 'Reload');
  await expect(offlineMessage).toBeVisible();
  // Opening another page cancels a reload that's still waiting for the connection to come back.
  await openPage(page, 'Maintenance');
  await context.setOffline(false);
  await openPage(page, 'Grid view');
  await context.setOffline(true);
  await clickButton(page, 'Reload');
  await expect(offlineMessage).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible();
  await openPage(page, 'Grid view');
  await expect(page.locator('app-side-panel')).toContainText('Track History');
});

test('the dealer portal opens the dealer login, unless the user chooses the other one', async ({ page, demo }) => {
  demo.settings({ host: { dealerPortal: 'localhost' } });
  await page.clock.install();
  await page.goto('/#/tabs-login/members/login');
  await expect(page.getByLabel('Company id')).toBeVisible();
  await page.clock.runFor(1500);
  await expect(page).toHaveTitle(/Dealer login/);
  await page.getByRole('link', { name: 'User', exact: true }).click();
  await expect(page.getByLabel('Company id')).toBeVisible();
  await page.clock.runFor(1500);
  await expect(page).toHaveTitle(/Log in/);
});

test('logging out opens the login page, even if it fails to load at first', async ({ page }) => {
  await logIn(page);
  await page.reload();
  await expect(page.getByRole('button', { name: 'Log out' })).toBeVisible();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.route(/\.js$/, route => route.abort(), { times: 1 });
  const failedRequest = page.waitForEvent('requestfailed');
  await page.getByRole('button', { name: 'Ok' }).click();
  await failedRequest;
  await expect(page.getByLabel('User id')).toBeVisible();
});

test('opening the login page ends the session, but going back skips the login page', async ({ page }) => {
  await page.goto('/#/live-track');
  await logIn(page);
  await page.goBack();
  await expect(page).toHaveURL(/live-track/);

  await page.goto('/#/tabs-login/members/login');
  await expect(page.getByLabel('User id')).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('corpId'))).toBeNull();
});

test('logging out also logs out the other tabs, even if they have unsaved entries', async ({ page, context }) => {
  await logIn(page);
  await page.getByRole('button', { name: 'Grid view' }).click();
  await page.getByRole('button', { name: 'Add vehicle' }).click();
  await page.getByLabel('Plate number').fill('KA09NEW1');
  page.on('dialog', question => question.dismiss());
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.getByRole('button', { name: 'Log out' })).toBeVisible();
  await other.getByRole('button', { name: 'Log out' }).click();
  await other.getByRole('button', { name: 'Ok' }).click();
  await expect(page.getByLabel('User id')).toBeVisible();

  await page.getByRole('link', { name: 'Dealer login' }).click();
  await expect(page).toHaveURL(/dealarlogin/);
  await page.reload();
  await expect(page.getByLabel('User id')).toBeVisible();
  await expect(page).toHaveURL(/dealarlogin/);

  const neverLoggedIn = await context.newPage();
  await neverLoggedIn.goto('/');
  await expect(neverLoggedIn.getByLabel('User id')).toBeVisible();
  await logIn(other, 'globex');
  await expect(other.getByText('globex')).toBeVisible();

  // If the user continues in one of the logged-out tabs, it uses the new session, and is logged out with it.
  await page.goto('/#/tabs/gridview/All');
  await expect(page.getByRole('link', { name: '2 Total' })).toBeVisible();
  await neverLoggedIn.goto('/#/tabs/gridview/All');
  await expect(neverLoggedIn.getByRole('button', { name: 'Total 2' })).toBeVisible();
  await other.goto('/#/tabs-login/members/login');
  for (const tab of [page, neverLoggedIn]) await expect(tab.getByLabel('User id')).toBeVisible();
});

test("a login page in a new tab doesn't log out a dealer in another tab", async ({ page, context }) => {
  await logInDealer(page);
  const other = await context.newPage();
  await other.goto('/#/tabs-login/dealarlogin/login');
  await expect(other.getByLabel('User id')).toBeVisible();
  await other.goto('/');
  await expect(other.getByLabel('User id')).toBeVisible();
  await other.reload();
  await expect(other.getByLabel('User id')).toBeVisible();
  await other.goto('/?link=trip-1');
  await expect(other.getByRole('heading', { name: 'KA01' })).toBeVisible();
  await expect(page).toHaveURL(/new-dashboard/);

  // The trip link has started a session in this tab. Opening the login page ends it, and logs out the other tab too.
  await other.goto('/#/tabs-login/members/login');
  await expect(page.getByLabel('User id')).toBeVisible();
});

test('the settings of a large fleet are kept after a reload', async ({ page, world }) => {
  // This adds up to as much data as a fleet of more than 10,000 vehicles would have.
  for (const vehicle of world.vehicles)
    vehicle.ioDefinitions = Array.from({ length: 1300 }, () => vehicle.ioDefinitions[0]);
  await logIn(page);
  await page.reload();
  await page.getByRole('button', { name: 'Grid view' }).click();
  await page.getByText('KA01TX7790').first().click();
  await expect(page.getByRole('button', { name: 'Settings' })).toHaveCount(2);

  // If the record in the browser's database belongs to a different session, the user has to log in again.
  await page.evaluate(() => localStorage.setItem('sessionRecord', 'another'));
  await page.reload();
  await expect(page.getByLabel('User id')).toBeVisible();
});

test('the login page loads a newer version of the app', async ({ page, demo }) => {
  await logIn(page);
  demo.respondWith('/login/getPreferences', [2]);
  await page.getByRole('button', { name: 'Log out' }).click();
  const pageLoad = page.waitForEvent('load');
  await page.getByRole('button', { name: 'Ok' }).click();
  await pageLoad;
  await expect(page.getByLabel('User id')).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('TrackVersionYrw'))).toBe('2');
});

test('the demo link sends only the next login to the demo server', async ({ page, demo, baseURL }) => {
  demo.settings({ host: { demo: 'demo.example' }, credential: { live: 'bGl2ZQ==', demo: 'ZGVtbzpkZW1v' } });
  let credential: string | undefined;
  await page.route('http://demo.example:8081/**', route => {
    credential ??= route.request().headers()['authorization'];
    return route.fulfill({ json: [], headers: { 'access-control-allow-origin': '*' } });
  });
  await page.goto('/');
  await page.getByRole('button', { name: 'Click here for Demo!' }).click();
  await page.getByLabel('User id').fill('u1');
  await page.getByLabel('Company id').fill('acme');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.keyboard.press('Enter');
  await expect(page.getByText('The user id, company id or password is incorrect.')).toBeVisible();
  expect(credential).toBe('Basic ZGVtbzpkZW1v');

  await page.getByRole('button', { name: 'Go Back to Live!' }).click();
  await page.getByRole('button', { name: 'Click here for Demo!' }).click();
  await page.getByRole('link', { name: 'Dealer login' }).click();
  // Wait for the new page, because the previous one has the same fields.
  await expect(page.getByRole('heading', { name: 'Dealer login' })).toBeVisible();
  await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await page.getByLabel('User id').fill('north');
  const loginRequest = page.waitForRequest('**/checkAuthenticateDealer');
  await page.keyboard.press('Enter');
  expect((await loginRequest).url()).toContain(baseURL);
});

test('an outdated phone app offers the update', async ({ browser, baseURL }) => {
  const context = await browser.newContext({ baseURL, userAgent: 'Mozilla/5.0 (Linux; Android 15) Chrome/140' });
  const page = await context.newPage();
  await page.route('**/settings.json', async route => {
    const settings = await (await route.fetch()).json();
    await route.fulfill({ json: { ...settings, app: { ...settings.app, appVersion: 0 } } });
  });
  await logIn(page);
  await expect(page.getByText('A new update is now available.')).toBeVisible();
  await context.close();
});

test('an expired trip link shows the reason, with and without a login', async ({ page }) => {
  await page.goto('/?link=expired');
  await expect(page.getByText('Link Has Been Expired')).toBeVisible();

  await logIn(page);
  await page.goto('/?link=expired');
  await expect(page.getByText('Link Has Been Expired')).toBeVisible();
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible();
});

test('a trip link shows its vehicle without a login, even after a reload', async ({ page, demo }) => {
  await page.route(
    '**/tracknow/link*',
    async route => {
      const response = await route.fetch();
      await route.fulfill({ response, json: { ...(await response.json()), message: '' } });
    },
    { times: 1 },
  );
  await page.goto('/?link=trip-1');
  await expect(page.getByRole('heading', { name: 'KA01' })).toBeVisible();
  await page.reload();
  await expect(page.getByRole('heading', { name: 'KA01' })).toBeVisible();

  demo.fail('/tracknow/link');
  await page.reload();
  await expect(page.getByText('Please open the link again.')).toBeVisible();
  await expect(page.getByLabel('User id')).toBeVisible();
});

test("going back from a trip link doesn't open the login page", async ({ page, demo, baseURL }) => {
  for (const sharedLink of ['', baseURL]) {
    demo.settings({ host: { sharedLink } });
    await page.goto('/sms');
    await page.goto('/?link=trip-1');
    await expect(page.getByRole('heading', { name: 'KA01' })).toBeVisible();
    await page.goBack();
    await expect(page).toHaveURL(/sms$/);
  }
  // This site is only for trip links, so it doesn't show the login page even if the link is missing or the server
  // doesn't respond.
  await page.goto('/');
  await expect(page.getByText('If you know the trip details')).toBeVisible();
  demo.fail('/tracknow/link');
  await page.goto('/?link=trip-1');
  await expect(page.getByRole('heading', { name: 'Please open the link again.' })).toBeVisible();
});

test("a trip link doesn't change the session of a user who is logged in", async ({ page, demo }) => {
  await logIn(page, 'globex');
  await page.goto('/?link=trip-1');
  await expect(page.getByRole('heading', { name: 'KA01' })).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('corpId'))).toBe('globex');
  // The shared vehicle belongs to another company, and must not show up among the user's own vehicles.
  await expect.poll(() => demo.requests('/Dashboarddata/vehicle').at(-1)?.body).toMatchObject({ companyID: 'acme' });
  await page.goto('/#/settings/Vin');
  await expect(page.getByText('KA01TX7790')).toHaveCount(0);
});

test('the app opens even if the URL is damaged', async ({ page }) => {
  await page.goto('/#/livetrack/50%');
  await expect(page.getByText('Invalid Link')).toBeVisible();
  await page.goto('/?#/reports/50%');
  await expect(page.getByLabel('User id')).toBeVisible();
});

test("HTML in data can't run scripts", async ({ browser, baseURL, demo }) => {
  demo.fail('/nowhere');
  const page = await browser.newPage({ baseURL });
  await page.goto('/');
  await expect(page.getByLabel('User id')).toBeVisible();
  const violatedDirective = await page.evaluate(() => {
    const violation = new Promise(resolve =>
      addEventListener('securitypolicyviolation', ({ effectiveDirective }) => resolve(effectiveDirective)),
    );
    document.body.insertAdjacentHTML('beforeend', '<img alt="" src="data:," onerror="document.title = 1">');
    return violation;
  });
  expect(violatedDirective).toBe('script-src-attr');
  await page.close();
});

test('the login page loads less than 250 kB of code', async ({ page }) => {
  const files = new Set<string>();
  // Ignore files that are only preloaded while the browser is idle.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  page.on('request', request => files.add(new URL(request.url()).pathname));
  await page.goto('/');
  await expect(page.getByLabel('User id')).toBeVisible();

  const sizes = [...files]
    .filter(file => /\.(js|css)$/.test(file))
    .map(file => gzipSync(readFileSync(`dist${file}`)).length);
  expect(sizes.length).toBeGreaterThan(2);
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThan(250_000);
});

test('icons are shown even if their files fail to load at first', async ({ page }) => {
  const icon = page.locator('ion-icon svg');
  await page.route('**/svg/*', route => route.abort(), { times: 1 });
  await page.goto('/');
  await expect(icon).toBeVisible();

  const failedRequest = page.waitForEvent('requestfailed');
  await page.route('**/svg/*', route => icon.waitFor().then(() => route.abort()), { times: 1 });
  await page.reload();
  await failedRequest;
  await page.evaluate(() => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve, 100))));
  await expect(icon).toBeVisible();

  await page.route('**/svg/*', route => route.abort());
  await blockScripts(page, /albumsOutline/);
  const failedScript = page.waitForEvent('requestfailed', request => request.url().endsWith('.js'));
  await page.reload();
  await failedScript;
  await page.unroute(/\.js$/);
  await expect(icon).toBeVisible();
});

/** Blocks any of the app's scripts whose code matches the pattern. */
const blockScripts = (page: Page, content: RegExp) =>
  page.route(/\.js$/, async route => {
    const response = await route.fetch();
    return content.test(await response.text()) ? route.abort() : route.fulfill({ response });
  });

const readStorage = (page: Page) => page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));
