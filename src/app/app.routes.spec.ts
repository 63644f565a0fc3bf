import { readdirSync, readFileSync } from 'node:fs';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Route, Router, Routes } from '@angular/router';
import { expect, it } from 'vitest';
import { routes } from './app.routes';
import { popupAsPage } from './blocks/popup/popup-as-page';
import { menu } from './menu';
import { Session } from './services/session/session';

/** Pages without a menu entry or a link in the code, each with the reason. */
const unlinkedPages: Record<string, string> = {
  '/advanced-expense-maintenance': 'placeholder for a planned page',
  '/excel-validation': 'checks a spreadsheet of students without sending it; only opened by its URL',
  '/fms-tripreport': 'one of the reports, without the list of reports',
  '/fmsreports/:plateNo/:route': 'opened by the page of the reports with a relative URL',
  '/generalform': 'frame for forms that have no page of their own',
  '/home': 'shows what a phone has saved; only opened by its URL',
  '/list': 'sample list; only opened by its URL',
  '/poc-geolocation': "shows the phone's position; only opened by its URL",
  '/tabs-login/card-end-dashboard/dashboardgrid': 'a part of its page, without the rest',
  '/tabs-login/members/ais-dashboard': 'second URL of the dashboard',
  '/tabs-login/members/dashboard': 'second URL of the dashboard',
  '/tabs-login/renewal': 'placeholder for a planned page',
  '/tabs-login/senorise-rsu/sensorise-renewal': 'the upload of its page, without the rest',
  '/tabs-login/subscription/SusbscriptionReportComponent': 'a part of its page, without the rest',
  '/tabs/members/login': 'second URL of the login',
};

/** Flattens a route tree into a list of pages with their full URLs, including lazy-loaded ones. */
async function listPages(routes: Routes, parentUrl = ''): Promise<(Route & { url: string })[]> {
  const pages = await Promise.all(
    routes.map(async route => {
      const url = route.path ? `${parentUrl}/${route.path}` : parentUrl;
      const childRoutes = route.children ?? ((await route.loadChildren?.()) as Routes | undefined);
      if (childRoutes) return listPages(childRoutes, url);
      const isPage = !!route.loadComponent && route.path !== '**';
      return isPage ? [{ ...route, url }] : [];
    }),
  );
  return pages.flat();
}

/** Returns the source code that might link to a page. This excludes the routes, the menu and the tests. */
function readLinkingCode() {
  const files = readdirSync('src/app', { recursive: true, encoding: 'utf8' });
  return files
    .filter(file => /\.(ts|html)$/.test(file) && !/\.(routes|spec)\.ts$|^menu\.ts$/.test(file))
    .map(file => readFileSync(`src/app/${file}`, 'utf8'))
    .join('\n');
}

it('leads to every page from the menu or from another page', async () => {
  const code = readLinkingCode();
  const isLinked = (url: string) => {
    const [fixedPart, parameter] = url.split('/:');
    const end = parameter ? '["\'`?/]' : '["\'`?]';
    return new RegExp(`["'\`]${fixedPart}${end}`).test(code);
  };
  const isInMenu = (url: string) => {
    const pattern = new RegExp(`^${url.replace(/:\w+/g, '[^/]+')}$`);
    return Object.values(menu).some(({ route }) => pattern.test(route));
  };
  const pages = await listPages(routes);
  const unlinkedUrls = pages
    // Popups that also have a URL of their own don't need a link, because another page opens them.
    .filter(({ providers }) => !providers?.includes(popupAsPage))
    .map(({ url }) => url)
    .filter(url => !isInMenu(url) && !isLinked(url));
  expect(unlinkedUrls.sort()).toEqual(Object.keys(unlinkedPages).sort());
});

/** Copies the routes with their URLs and guards, but without the page components. */
const withoutPages = (routes: Routes): Routes =>
  routes.map(({ loadComponent: _, loadChildren, children, ...route }) => {
    if (loadChildren) return { ...route, loadChildren: async () => withoutPages((await loadChildren()) as Routes) };
    return route.redirectTo ? route : { ...route, children: withoutPages(children ?? []) };
  });

it.each([
  ['parent', '/manage-fleet/vehicles', '/student-dashboard'],
  ['parent', '/tabs/gridview/All', '/student-dashboard'],
  ['parent', '/trip', '/student-dashboard'],
  ['parent', '/tabs/alerts/All', '/parent-tab/alerts'],
  ['parent', '/reports/KA01/idle', '/reports/KA01/idle'],
  ['parent', '/parent-tab/about', '/parent-tab/about'],
  ['parent', '/livetrack/trip-1', '/livetrack/trip-1'],
  ['fleet', '/parent-tab/about', '/tabs-login/members/login'],
  ['fleet', '/manage-fleet/vehicles', '/manage-fleet/vehicles'],
  // These pages aren't in this user's menu, but can still be opened by URL.
  ['fleet', '/trip', '/trip'],
  ['fleet', '/student-details', '/student-details'],
  ['logged out', '/manage-fleet/vehicles', '/tabs-login/members/login'],
] as const)('(%s) %s leads to %s', async (visitor, url, expectedUrl) => {
  TestBed.configureTestingModule({ providers: [provideRouter(withoutPages(routes))] });
  TestBed.inject(Session).begin({
    mainMenu: ['Reports', 'Alerts', 'Log out'],
    login: visitor === 'logged out' ? 'false' : 'true',
    AppName: visitor === 'parent' ? 'Parent App' : undefined,
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(url);
  expect(router.url).toBe(expectedUrl);
});
