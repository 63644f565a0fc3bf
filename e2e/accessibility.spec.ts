import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { AxeResults } from 'axe-core';
import { dealerMenu, fleetManagementMenu, fleetMenu, schoolMenu } from '../src/app/menu.ts';
import { expect, logIn, logInDealer, openPage, press, row, test } from './fixtures.ts';

const judge = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');

/** What these judge is meant so: buttons in rows need no heading, and a name may say more than the sign it stands for. */
const rules = { 'empty-table-header': { enabled: false }, 'label-content-name-mismatch': { enabled: false } };

/** What keeps people from using the page with their ears or the keyboard, each fault with its first place. */
async function faults(page: Page) {
  await page.evaluate(judge);
  const options = JSON.stringify({ rules, resultTypes: ['violations'] });
  // Messages are pale while they fade in.
  const { violations } = (await page.evaluate(
    `axe.run({ exclude: ['ion-toast', 'ion-alert'] }, ${options})`,
  )) as AxeResults;
  return violations.map(({ id, nodes }) => `${id}: ${nodes[0].html.slice(0, 160)} (${nodes.length})`);
}

const routes = (menu: typeof fleetMenu) => Object.values(menu).map(({ route }) => route);
const places: { who: string; enter: (page: Page) => Promise<void>; routes: string[] }[] = [
  {
    who: 'guests',
    enter: async () => undefined,
    routes: ['/tabs-login/members/login', '/tabs-login/dealarlogin/login', '/live-track'],
  },
  {
    who: 'fleet owners',
    enter: page => logIn(page),
    routes: [
      ...routes(fleetMenu),
      '/detail-view',
      '/asset-info',
      '/livetrack/vin',
      '/trackhistory',
      '/nearby',
      '/stations/Fuel',
      '/geofence/vin/null',
      '/trip-summary',
      '/odometer-history',
    ],
  },
  { who: 'hauliers', enter: page => logIn(page, 'haulage'), routes: routes(fleetManagementMenu) },
  { who: 'school offices', enter: page => logIn(page, 'lotus', 'lotus'), routes: routes(schoolMenu) },
  { who: 'dealers', enter: page => logInDealer(page, 'qenta-sa'), routes: routes(dealerMenu) },
];

for (const { who, enter, routes } of places)
  test(`${who} can use every page by ear and keyboard`, async ({ page }) => {
    test.slow();
    await enter(page);
    const titles: Record<string, string> = {};
    for (const route of routes)
      await test.step(route, async () => {
        await page.goto(`/#${route}`);
        await expect(page.getByRole('main')).toBeVisible();
        await page.waitForLoadState('networkidle');
        expect.soft(await faults(page), route).toEqual([]);
        const title = await page.title();
        if (title.startsWith('Not available')) return;
        expect.soft(titles[title], `the title of ${route}`).toBeUndefined();
        titles[title] = route;
      });
  });

test('popups with a form and with a list can be used by ear and keyboard', async ({ page }) => {
  await logInDealer(page, 'qenta-sa');
  await openPage(page, 'eSIM deliveries');
  await press(page, 'Add delivery');
  await expect(page.getByRole('dialog', { name: 'New delivery' })).toBeVisible();
  expect(await faults(page)).toEqual([]);
  await press(page, 'Cancel');
  await press(row(page, 'QI-2002'), 'View Detail');
  await expect(page.locator('app-popup').getByRole('grid')).toBeVisible();
  expect(await faults(page)).toEqual([]);
});
