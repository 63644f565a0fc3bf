import { inject, Injector, runInInjectionContext } from '@angular/core';
import {
  CanActivateChildFn,
  CanMatchFn,
  NavigationEnd,
  Route,
  Router,
  RouterStateSnapshot,
  Routes,
} from '@angular/router';
import { defer, distinctUntilChanged, filter, map, retry, switchMap, take } from 'rxjs';
import { edition } from '@env/editions';
import { loadIcons } from './services/controls';
import { OverlayLibrary } from './services/overlay-controllers';
import { Session } from './services/session/session';

const chartLibrary = () => import('./blocks/chart/chart-engine');
const gridLibrary = () => import('./blocks/data-grid/grid-engine');

/** What the first pages are made of. */
const pages = {
  login: () => [import('./shell/tabs-login/tabs-login.page'), import('./shell/login/login.page')],
  dashboard: () => [import('./shell/tabs/tabs.page'), import('./fleet/live/dashboard/dashboard.page')],
  grid: () => [import('./shell/tabs/tabs.page'), import('./fleet/live/gridview-tab/gridview-tab.page'), gridLibrary()],
  children: () => [import('./parent-app/student-dashboard/student-dashboard.page')],
  child: () => [import('./parent-app/parent-tab/parent-tab.page'), import('./parent-app/rout-map/rout-map.page')],
  childTabs: () => [
    import('./parent-app/student-livetrack/student-livetrack.page'),
    import('./services/maps/openlayer-map.service'),
    import('./parent-app/student-overview/student-overview.page'),
    import('./fleet/live/alerts-tab/alerts-tab.page'),
    import('./parent-app/about/about.page'),
  ],
  dealer: () => [
    // The router looks for every page there first.
    import('./fleet/fleet.routes'),
    import('./delar-application/dealer.routes'),
    import('./delar-application/console/new-dashboard/new-dashboard.page'),
    // It brings what all lists are made of.
    import('./delar-application/stock/stocks/stocks.page'),
    gridLibrary(),
  ],
};

/** What all pages need. Fetched beside the first one, it comes a whole round trip earlier than when that asks for it. */
const foundations = () => [
  import('./blocks/page/page.component'),
  import('./blocks/resource-status/resource-status.component'),
  import('@ionic/angular/ion-button'),
];

/** The chart library is larger than all the rest. It would hold up a first page, but may come before a login. */
const dashboardWithCharts = () => [...pages.dashboard(), chartLibrary()];

/** Whoever needs a part that did not come asks again, and hears of the failure then. */
const fetch = (page: () => Promise<unknown>[]) => void Promise.allSettled(page());

/** Before the app knows its settings, it can fetch the page that they will most likely lead to. */
export function fetchFirstPage() {
  const { login, inItPage, AppName } = localStorage;
  fetch(foundations);
  if (login !== 'true') fetch(pages.login);
  else if (AppName === 'Parent App') fetch(pages.children);
  else fetch(inItPage === 'gridView' ? pages.grid : pages.dashboard);
}

/** Fetches what comes next while people look and type. */
export function fetchAhead() {
  const injector = inject(Injector);
  const overlays = inject(OverlayLibrary);
  const router = inject(Router);
  const session = inject(Session);

  const arrivals = router.events.pipe(filter(event => event instanceof NavigationEnd));
  const opened = (address: string) =>
    arrivals.pipe(
      filter(({ urlAfterRedirects }) => urlAfterRedirects.startsWith(address)),
      take(1),
    );
  // A control room stays on one page for days, so what did not come is asked for again without another.
  const extras = defer(() => idle().then(() => Promise.all([overlays.load(), loadIcons()])));
  arrivals.pipe(switchMap(() => extras.pipe(retry({ delay: 5000 })))).subscribe();
  opened('/student-dashboard').subscribe(() => void idle().then(() => fetch(pages.child)));
  opened('/parent-tab').subscribe(() => void idle().then(() => fetch(pages.childTabs)));

  const beforeLogin = () => {
    if (session.visitor()) return;
    if (router.url.includes('dealarlogin')) fetch(pages.dealer);
    else fetch({ grid: pages.grid, children: pages.children, chosenPage: dashboardWithCharts }[edition().startsWith]);
  };
  addEventListener('input', beforeLogin, { once: true });

  /** Without an address, the guards answer for all that stands beneath. */
  const isOpen = (route: Route) => {
    const { canMatch = [], canActivateChild = [] } = route;
    const { root } = router.routerState.snapshot;
    const nowhere = { url: '' } as RouterStateSnapshot;
    const answers = () => [
      ...canMatch.map(guard => (guard as CanMatchFn)(route, [], root)),
      ...canActivateChild.map(guard => (guard as CanActivateChildFn)(root, nowhere)),
    ];
    return runInInjectionContext(injector, answers).every(answer => answer === true);
  };

  /** One after another, so that whoever opens a page meanwhile hardly waits for the others. */
  const fetchPages = async (routes: Routes, endings: number) => {
    for (const route of routes) {
      if (session.sessionNumber !== endings) return;
      if (!isOpen(route)) continue;
      await route.loadComponent?.();
      const below = route.children ?? ((await route.loadChildren?.()) as Routes | undefined);
      if (below) await fetchPages(below, endings);
    }
  };

  const afterLogin = async (endings: number) => {
    const visitor = session.visitor();
    // Whoever has logged in since then has a first page to wait for again.
    if (session.sessionNumber !== endings || !visitor || visitor === 'tripLink' || savesData()) return;
    // The page that is open may still wait for its charts.
    if (visitor === 'fleet' && router.url.endsWith('dashboard')) await chartLibrary();
    if (visitor !== 'parent') await gridLibrary();
    await fetchPages(router.config, endings);
  };
  const beginnings = arrivals.pipe(
    map(() => session.sessionNumber),
    distinctUntilChanged(),
  );
  // Some browsers never ask again for what did not come once, so the first failure ends it.
  beginnings.subscribe(endings => setTimeout(() => void afterLogin(endings).catch(() => undefined), 2000));
}

const savesData = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData;

const idle = () =>
  new Promise<unknown>(come =>
    'requestIdleCallback' in globalThis ? requestIdleCallback(come) : setTimeout(come, 500),
  );
