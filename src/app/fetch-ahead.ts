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

/** The chunks of the pages that users open first. */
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
    // The router searches these routes before the dealer's own.
    import('./fleet/fleet.routes'),
    import('./delar-application/dealer.routes'),
    import('./delar-application/console/new-dashboard/new-dashboard.page'),
    // Loads the components that all list pages share.
    import('./delar-application/stock/stocks/stocks.page'),
    gridLibrary(),
  ],
};

/** Components that every page needs. Loading them in parallel with the first page saves a round trip. */
const foundations = () => [
  import('./blocks/page/page.component'),
  import('./blocks/resource-status/resource-status.component'),
  import('@ionic/angular/ion-button'),
];

/**
 * The chart library is the largest chunk and would delay the first page. During a login there is time to load it.
 */
const dashboardWithCharts = () => [...pages.dashboard(), chartLibrary()];

/** Ignores failures: the page itself imports the chunk again and reports the error then. */
const prefetch = (importChunks: () => Promise<unknown>[]) => void Promise.allSettled(importChunks());

/** Loads the page that the app will most likely open, while its settings are still loading. */
export function fetchFirstPage() {
  const { login, inItPage, AppName } = localStorage;
  prefetch(foundations);
  if (login !== 'true') prefetch(pages.login);
  else if (AppName === 'Parent App') prefetch(pages.children);
  else prefetch(inItPage === 'gridView' ? pages.grid : pages.dashboard);
}

/** Loads pages, icons and libraries in the background, before the user needs them. */
export function fetchAhead() {
  const injector = inject(Injector);
  const overlays = inject(OverlayLibrary);
  const router = inject(Router);
  const session = inject(Session);

  const navigationEnds = router.events.pipe(filter(event => event instanceof NavigationEnd));
  const firstVisitTo = (path: string) =>
    navigationEnds.pipe(
      filter(({ urlAfterRedirects }) => urlAfterRedirects.startsWith(path)),
      take(1),
    );
  // Retry until everything has loaded: a control room may keep one page open for days, without another navigation.
  const loadOverlaysAndIcons = defer(() => waitUntilIdle().then(() => Promise.all([overlays.load(), loadIcons()])));
  navigationEnds.pipe(switchMap(() => loadOverlaysAndIcons.pipe(retry({ delay: 5000 })))).subscribe();
  firstVisitTo('/student-dashboard').subscribe(() => void waitUntilIdle().then(() => prefetch(pages.child)));
  firstVisitTo('/parent-tab').subscribe(() => void waitUntilIdle().then(() => prefetch(pages.childTabs)));

  const prefetchFirstPageAfterLogin = () => {
    if (session.visitor()) return;
    if (router.url.includes('dealarlogin')) prefetch(pages.dealer);
    else
      prefetch({ grid: pages.grid, children: pages.children, chosenPage: dashboardWithCharts }[edition().startsWith]);
  };
  addEventListener('input', prefetchFirstPageAfterLogin, { once: true });

  /** Whether the guards of a route let this user in. The empty URL stands for all pages below the route. */
  const isAllowed = (route: Route) => {
    const { canMatch = [], canActivateChild = [] } = route;
    const { root } = router.routerState.snapshot;
    const emptyUrl = { url: '' } as RouterStateSnapshot;
    const runGuards = () => [
      ...canMatch.map(guard => (guard as CanMatchFn)(route, [], root)),
      ...canActivateChild.map(guard => (guard as CanActivateChildFn)(root, emptyUrl)),
    ];
    return runInInjectionContext(injector, runGuards).every(result => result === true);
  };

  /** Loads one page after another, so that a page opened by the user in the meantime hardly has to wait. */
  const fetchPages = async (routes: Routes, sessionNumber: number) => {
    for (const route of routes) {
      if (session.sessionNumber !== sessionNumber) return;
      if (!isAllowed(route)) continue;
      await route.loadComponent?.();
      const childRoutes = route.children ?? ((await route.loadChildren?.()) as Routes | undefined);
      if (childRoutes) await fetchPages(childRoutes, sessionNumber);
    }
  };

  const prefetchAllowedPages = async (sessionNumber: number) => {
    const visitor = session.visitor();
    // After another login, the first page of the new session loads first.
    if (session.sessionNumber !== sessionNumber || !visitor || visitor === 'tripLink' || isDataSaverOn()) return;
    // The open dashboard may still be waiting for its charts.
    if (visitor === 'fleet' && router.url.endsWith('dashboard')) await chartLibrary();
    if (visitor !== 'parent') await gridLibrary();
    await fetchPages(router.config, sessionNumber);
  };
  const sessionChanges = navigationEnds.pipe(
    map(() => session.sessionNumber),
    distinctUntilChanged(),
  );
  // Stop at the first failure, because some browsers never retry a failed import.
  sessionChanges.subscribe(sessionNumber =>
    setTimeout(() => void prefetchAllowedPages(sessionNumber).catch(() => undefined), 2000),
  );
}

const isDataSaverOn = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData;

const waitUntilIdle = () =>
  new Promise<unknown>(resolve =>
    'requestIdleCallback' in globalThis ? requestIdleCallback(resolve) : setTimeout(resolve, 500),
  );
