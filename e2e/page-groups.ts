import type { Page } from '@playwright/test';
import { dealerMenu, fleetManagementMenu, fleetMenu, schoolMenu } from '../src/app/menu.ts';
import { logIn, logInBackOffice } from './fixtures.ts';

/** Pages that need the same setup and are tested together, such as all pages under one menu heading. */
interface PageGroup {
  area: string;
  /** Logs in if necessary, and sets up anything else the pages need. */
  startSession: (page: Page) => Promise<void>;
  /** `name` is the page's label in the menu. It must appear in the page title. */
  pages: [route: string, name?: string][];
}

const menus: [startSession: PageGroup['startSession'], menu: typeof fleetMenu][] = [
  [page => logIn(page), fleetMenu],
  [page => logIn(page, 'haulage'), fleetManagementMenu],
  [page => logIn(page, 'lotus', 'lotus'), schoolMenu],
  [page => logInBackOffice(page), dealerMenu],
];

export const pageGroups: PageGroup[] = [
  {
    area: 'Logins',
    startSession: async () => undefined,
    pages: [['/tabs-login/members/login'], ['/tabs-login/dealarlogin/login'], ['/live-track'], ['/fms-login']],
  },
  {
    area: 'A vehicle',
    startSession: async page => {
      await logIn(page);
      await page.goto('/#/tabs/gridview/All');
      await page.getByText('KA01TX7790', { exact: true }).first().click();
    },
    pages: [
      ['/detail-view'],
      ['/asset-info'],
      ['/livetrack/vin'],
      ['/trackhistory'],
      ['/nearby'],
      ['/stations/Fuel'],
      ['/geofence/vin/null'],
      ['/trip-summary'],
      ['/odometer-history'],
    ],
  },
  {
    area: 'This device',
    startSession: async page => {
      await logIn(page);
      // Leave the dashboard, which would keep sending requests. The pages in this group don't send any.
      await page.goto('/#/list');
    },
    pages: [['/poc-geolocation'], ['/home'], ['/list']],
  },
  ...menus.flatMap(([startSession, menu]) => {
    const entries = Object.entries(menu).map(([label, entry]) => ({ label, ...entry }));
    const areas = new Set(entries.map(({ area }) => area));
    return [...areas].map((area): PageGroup => {
      const pages = entries
        .filter(entry => entry.area === area)
        .map(({ route, label }): [string, string] => [route, label]);
      return { area, startSession, pages };
    });
  }),
];
