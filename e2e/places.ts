/*
 * Builds the list of pages to visit, grouped by the setup they share. Three groups are written by
 * hand, and the rest are derived from the app's menus, so a new menu entry is included without a
 * change here. Run a group's `enter` before opening its routes.
 */
import type { Page } from '@playwright/test';
import { dealerMenu, fleetManagementMenu, fleetMenu, schoolMenu } from '../src/app/menu.ts';
import { logIn, logInDealer } from './fixtures.ts';

/** The pages of one heading in a menu, each with the name that people look for; or other pages of a login. */
interface Place {
  area: string;
  enter: (page: Page) => Promise<void>;
  /**
   * The name is left out in the groups written by hand. Pages from a menu have their label there.
   */
  pages: [route: string, name?: string][];
}

const menus: [enter: Place['enter'], menu: typeof fleetMenu][] = [
  [page => logIn(page), fleetMenu],
  [page => logIn(page, 'haulage'), fleetManagementMenu],
  [page => logIn(page, 'lotus', 'lotus'), schoolMenu],
  [page => logInDealer(page, 'qenta-sa'), dealerMenu],
];

export const places: Place[] = [
  {
    area: 'Logins',
    enter: async () => undefined,
    pages: [['/tabs-login/members/login'], ['/tabs-login/dealarlogin/login'], ['/live-track'], ['/fms-login']],
  },
  {
    area: 'A vehicle',
    // The routes below don't say which vehicle is meant, so one is opened from the grid first.
    enter: async page => {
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
    enter: async page => {
      await logIn(page);
      // These ask the servers for nothing; the dashboard, which would go on, is left.
      await page.goto('/#/list');
    },
    pages: [['/poc-geolocation'], ['/home'], ['/list']],
  },
  ...menus.flatMap(([enter, menu]) => {
    const entries = Object.entries(menu).map(([label, entry]) => ({ label, ...entry }));
    // A `Set` keeps the order of first appearance and drops repeats: entries under A, B, A give
    // two places, and A holds the first and third entry.
    return [...new Set(entries.map(({ area }) => area))].map((area): Place => {
      const pages = entries
        .filter(entry => entry.area === area)
        .map(({ route, label }): [string, string] => [route, label]);
      return { area, enter, pages };
    });
  }),
];
