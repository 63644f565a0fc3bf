// Takes the pictures under docs. Run it after the look of the app has changed: npm run build && npx node tools/take-pictures.ts
import { join } from 'node:path';
import { chromium, devices, type Browser, type Page } from '@playwright/test';
import { startServer } from '../demo-server/server.ts';
import { logIn, logInParent } from '../e2e/fixtures.ts';
import { findBrowser } from './browser.js';

const docs = join(import.meta.dirname, '../docs');
const desktop = { viewport: { width: 1440, height: 900 } };
const phone = { ...devices['Pixel 7'], viewport: { width: 360, height: 720 }, deviceScaleFactor: 1 };

const server = await startServer();
const browser = await chromium.launch({ executablePath: findBrowser() });

async function open(look: Parameters<Browser['newPage']>[0], enter: (page: Page) => Promise<unknown>, route: string) {
  const page = await browser.newPage({ ...look, baseURL: server.address, reducedMotion: 'reduce' });
  await enter(page);
  await page.goto(`/#${route}`);
  // Charts and maps draw after their data has come.
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(2000);
  return page;
}

async function take(name: string, page: Page) {
  await page.screenshot({ path: join(docs, `${name}.png`) });
  await page.close();
}

await take('dashboard', await open(desktop, logIn, '/tabs/members/dashboard'));

const phones: string[] = [];
async function add(enter: (page: Page) => Promise<unknown>, route: string) {
  const page = await open(phone, enter, route);
  phones.push((await page.screenshot()).toString('base64'));
  await page.close();
}
await add(logIn, '/tabs/gridview/All');
await add(async page => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.getByText('KA01TX7790').click();
}, '/livetrack/vin');
server.demo.settings({ app: { appName: 'ParentApp' } });
await add(async page => {
  await logInParent(page, server.world(), '9000000001');
  await page.getByRole('button', { name: /Asha/ }).click();
  await page.getByText('Passed').first().waitFor();
}, '/parent-tab/routmap');
const sheet = await browser.newPage({ viewport: { width: 1160, height: 720 } });
const pictures = phones.map(picture => `<img src="data:image/png;base64,${picture}">`);
await sheet.setContent(`<body style="display: flex; justify-content: space-between; margin: 0">${pictures.join('')}`);
await take('phones', sheet);

await browser.close();
await server.close();
