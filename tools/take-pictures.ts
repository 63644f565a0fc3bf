// Takes the screenshots in docs/. To update them after a design change, run:
//
//   npm run build && npx node tools/take-pictures.ts
import { join } from 'node:path';
import { chromium, devices, type Browser, type Page } from '@playwright/test';
import { startServer } from '../demo-server/server.ts';
import { logIn, logInParent } from '../e2e/fixtures.ts';
import { findBrowser } from './browser.js';

const docsFolder = join(import.meta.dirname, '../docs');
const desktop = { viewport: { width: 1440, height: 900 } };
const phone = { ...devices['Pixel 7'], viewport: { width: 360, height: 720 }, deviceScaleFactor: 1 };

const server = await startServer();
const browser = await chromium.launch({ executablePath: findBrowser() });

type PageOptions = Parameters<Browser['newPage']>[0];

async function openPage(options: PageOptions, logInUser: (page: Page) => Promise<unknown>, route: string) {
  const page = await browser.newPage({ ...options, baseURL: server.address, reducedMotion: 'reduce' });
  await logInUser(page);
  await page.goto(`/#${route}`);
  // Charts and maps need a moment to render their data.
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(2000);
  return page;
}

async function savePicture(name: string, page: Page) {
  await page.screenshot({ path: join(docsFolder, `${name}.png`) });
  await page.close();
}

await savePicture('dashboard', await openPage(desktop, logIn, '/tabs/members/dashboard'));

const phonePictures: string[] = [];
async function addPhonePicture(logInUser: (page: Page) => Promise<unknown>, route: string) {
  const page = await openPage(phone, logInUser, route);
  phonePictures.push((await page.screenshot()).toString('base64'));
  await page.close();
}
await addPhonePicture(logIn, '/tabs/gridview/All');
await addPhonePicture(async page => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.getByText('KA01TX7790').click();
}, '/livetrack/vin');
server.demo.settings({ app: { appName: 'ParentApp' } });
await addPhonePicture(async page => {
  await logInParent(page, server.world(), '9000000001');
  await page.getByRole('button', { name: /Asha/ }).click();
  await page.getByText('Passed').first().waitFor();
}, '/parent-tab/routmap');

// Place the phone screenshots side by side in a single picture.
const combinedPage = await browser.newPage({ viewport: { width: 1160, height: 720 } });
const images = phonePictures.map(picture => `<img src="data:image/png;base64,${picture}">`);
await combinedPage.setContent(
  `<body style="display: flex; justify-content: space-between; margin: 0">${images.join('')}`,
);
await savePicture('phones', combinedPage);

await browser.close();
await server.close();
