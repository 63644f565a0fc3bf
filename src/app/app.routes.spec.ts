import { readdirSync, readFileSync } from 'node:fs';
import { Route, Routes } from '@angular/router';
import { expect, it } from 'vitest';
import { routes } from './app.routes';
import { popupAsPage } from './blocks/popup/popup-as-page';
import { menu } from './menu';

/** Pages to which neither a menu nor a written link leads, each with the reason. */
const exceptions: Record<string, string> = {
  '/advanced-expense-maintenance': 'holds the place of a screen to come',
  '/excel-validation': 'tries a spreadsheet of students, and sends nothing',
  '/fms-tripreport': 'one of the reports, alone',
  '/fmsreports/:plateNo/:route': 'the page of the reports opens it, relative to itself',
  '/generalform': 'a frame for forms that have no page of their own',
  '/tabs-login/card-end-dashboard/dashboardgrid': 'a part of its page, alone',
  '/tabs-login/members/ais-dashboard': 'the dashboard, at an older address',
  '/tabs-login/members/dashboard': 'the dashboard, at an older address',
  '/tabs-login/renewal': 'holds the place of a screen to come',
  '/tabs-login/senorise-rsu/sensorise-renewal': 'the upload of its page, alone',
  '/tabs-login/subscription/SusbscriptionReportComponent': 'a part of its page, alone',
  '/tabs/members/login': 'the login, at an older address',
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
