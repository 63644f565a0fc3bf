import { readFileSync } from 'node:fs';
import { startServer } from '../demo-server/server.ts';
import { clickButton, expect, logIn, row, test, toast } from './fixtures.ts';

test('the app works if the servers have a different URL', async ({ page, baseURL }) => {
  const servers = await startServer();
  const settings = readFileSync('docs/settings.json', 'utf8')
    .replaceAll('https://servers.fleet.example', servers.address)
    .replaceAll('wss://servers.fleet.example', servers.address.replace('http', 'ws'));
  await page.route(`${baseURL}/settings.json`, route => route.fulfill({ body: settings }));
  const tile = page.waitForResponse(`${servers.address}/tiles/**`);

  await logIn(page);
  await page.goto('/#/tabs/mapview/All');
  expect((await tile).ok()).toBe(true);
  await page.goto('/#/tabs/gridview/All');
  await expect(page.locator('app-live-state')).toContainText('Live');

  await page.goto('/#/maintanence');
  await row(page, 'Insurance').getByText('Insurance').click();
  await clickButton(page, 'Delete');
  await clickButton(page, 'Ok');
  await expect(toast(page)).toContainText('Deleted successfully');
  await servers.close();
});

test('the app explains what is wrong if settings.json is missing or invalid', async ({ page }) => {
  for (const [settingsResponse, explanation] of [
    [{ status: 404 }, 'Its settings.json is missing.'],
    [{ status: 403 }, "Its settings.json can't be read."],
    [{ status: 500 }, "Its settings.json can't be read."],
    [{ body: '<!doctype html>' }, "Its settings.json can't be read."],
    [{ body: '{ "app": null }' }, "Its settings.json can't be read."],
    [{ body: '{ "serverUrl": { "websocket": "/" } }' }, 'Its settings.json lacks serverUrl.web.'],
    [
      { body: '{ "serverUrl": { "web": "/", "websocket": "localhost:4408" } }' },
      'In its settings.json, serverUrl.websocket does not begin with ws:, wss: or /.',
    ],
    [undefined, 'Please reload the page.'],
  ] as const) {
    await page.route('**/settings.json', route => (settingsResponse ? route.fulfill(settingsResponse) : route.abort()));
    await page.goto('/');
    await expect(page.locator('body')).toHaveText(`The app could not be started. ${explanation}`);
  }
});

test('the app explains that site data must be allowed if the browser blocks it', async ({ browser, baseURL }) => {
  const page = await browser.newPage({ baseURL });
  await page.addInitScript(() => {
    const throwSecurityError = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    Object.defineProperty(window, 'localStorage', { get: throwSecurityError });
  });
  await page.goto('/');
  await expect(page.getByText('Please allow cookies and site data')).toBeVisible();
  await page.close();
});

test('the login page is preloaded, but not for users who are logged in', async ({ page }) => {
  const files: string[] = [];
  const preloadLinks = page.locator('link[rel=modulepreload]');
  page.on('request', request => files.push(request.url()));
  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();
  expect(await preloadLinks.count()).toBeGreaterThan(5);
  expect(files.filter((file, index) => files.indexOf(file) < index)).toEqual([]);

  await logIn(page);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible();
  await expect(preloadLinks).toHaveCount(0);
});
