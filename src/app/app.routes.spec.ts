import { readdirSync, readFileSync } from 'node:fs';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Route, Router, Routes } from '@angular/router';
import { expect, it } from 'vitest';
import { routes } from './app.routes';
import { popupAsPage } from './blocks/popup/popup-as-page';
import { menu } from './menu';
import { Session } from './services/session/session';

/** Pages to which neither a menu nor a written link leads, each with the reason. */
const exceptions: Record<string, string> = {
  '/advanced-expense-maintenance': 'holds the place of a screen to come',
  '/excel-validation': 'tries a spreadsheet of students, and sends nothing',
  '/fms-tripreport': 'one of the reports, alone',
  '/fmsreports/:plateNo/:route': 'the page of the reports opens it, relative to itself',
  '/generalform': 'a frame for forms that have no page of their own',
  '/home': 'what a phone has saved, by its address alone',
  '/list': 'a list to try, by its address alone',
  '/poc-geolocation': "the phone's position, by its address alone",
  '/tabs-login/card-end-dashboard/dashboardgrid': 'a part of its page, alone',
  '/tabs-login/members/ais-dashboard': 'the dashboard, at a second address',
  '/tabs-login/members/dashboard': 'the dashboard, at a second address',
  '/tabs-login/renewal': 'holds the place of a screen to come',
  '/tabs-login/senorise-rsu/sensorise-renewal': 'the upload of its page, alone',
  '/tabs-login/subscription/SusbscriptionReportComponent': 'a part of its page, alone',
  '/tabs/members/login': 'the login, at a second address',
};

/** The pages with their whole addresses. */
async function pagesOf(list: Routes, above = ''): Promise<(Route & { address: string })[]> {
  const pages = list.map(async route => {
    const address = route.path ? `${above}/${route.path}` : above;
    const below = route.children ?? ((await route.loadChildren?.()) as Routes | undefined);
    if (below) return pagesOf(below, address);
    return route.loadComponent && route.path !== '**' ? { ...route, address } : [];
  });
  return (await Promise.all(pages)).flat();
}

it('leads to every page from the menu or from another page', async () => {
  const files = readdirSync('src/app', { recursive: true, encoding: 'utf8' });
  const sources = files.filter(file => /\.(ts|html)$/.test(file) && !/\.(routes|spec)\.ts$|^menu\.ts$/.test(file));
  const code = sources.map(file => readFileSync(`src/app/${file}`, 'utf8')).join('\n');
  const isLinked = (address: string) => {
    const [fixed, variable] = address.split('/:');
    return new RegExp(`["'\`]${fixed}["'\`?${variable ? '/' : ''}]`).test(code);
  };
  const isInMenu = (address: string) => {
    const pattern = new RegExp(`^${address.replace(/:\w+/g, '[^/]+')}$`);
    return Object.values(menu).some(({ route }) => pattern.test(route));
  };
  // The page of the same name opens them as popups.
  const pages = (await pagesOf(routes)).filter(({ providers }) => !providers?.includes(popupAsPage));
  const lonely = pages.map(({ address }) => address).filter(address => !isInMenu(address) && !isLinked(address));
  expect(lonely.sort()).toEqual(Object.keys(exceptions).sort());
});

/** The same addresses and guards, without what the pages do. */
const emptied = (list: Routes): Routes =>
  list.map(({ loadComponent: _, loadChildren, children, ...route }) => {
    if (loadChildren) return { ...route, loadChildren: async () => emptied((await loadChildren()) as Routes) };
    return route.redirectTo ? route : { ...route, children: emptied(children ?? []) };
  });

it.each([
  ['parent', '/manage-fleet/vehicles', '/student-dashboard'],
  ['parent', '/tabs/gridview/All', '/student-dashboard'],
  ['parent', '/tabs/alerts/All', '/parent-tab/alerts'],
  ['parent', '/reports/KA01/idle', '/reports/KA01/idle'],
  ['parent', '/parent-tab/about', '/parent-tab/about'],
  ['parent', '/livetrack/trip-1', '/livetrack/trip-1'],
  ['fleet', '/parent-tab/about', '/tabs-login/members/login'],
  ['fleet', '/manage-fleet/vehicles', '/manage-fleet/vehicles'],
  ['logged out', '/manage-fleet/vehicles', '/tabs-login/members/login'],
] as const)('(%s) %s leads to %s', async (visitor, address, end) => {
  TestBed.configureTestingModule({ providers: [provideRouter(emptied(routes))] });
  TestBed.inject(Session).begin({
    mainMenu: ['Reports', 'Alerts', 'Log out'],
    login: visitor === 'logged out' ? 'false' : 'true',
    AppName: visitor === 'parent' ? 'Parent App' : undefined,
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  expect(router.url).toBe(end);
});
