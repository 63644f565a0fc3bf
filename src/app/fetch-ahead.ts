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
import { defer, distinctUntilChanged, filter, map, retry, switchMap } from 'rxjs';
import { edition } from '@env/editions';
import { loadIcons } from './services/controls';
import { OverlayLibrary } from './services/overlay-controllers';
import { Rights } from './services/session/rights';
import { Session, Visitor } from './services/session/session';

const importChartLibrary = () => import('./blocks/chart/chart-engine');
const importGridLibrary = () => import('./blocks/data-grid/grid-engine');
const importMapLibrary = () => import('./services/maps/openlayer-map.service');

// Imports for the pages that users are most likely to open first.
const importTabsLayout = () => import('./shell/tabs/tabs.page');
const importLoginPage = () => [import('./shell/tabs-login/tabs-login.page'), import('./shell/login/login.page')];
const importDashboardPage = () => [importTabsLayout(), import('./fleet/live/dashboard/dashboard.page')];
const importGridPage = () => [
  importTabsLayout(),
  import('./fleet/live/gridview-tab/gridview-tab.page'),
  importGridLibrary(),
];
const importStudentList = () => [import('./parent-app/student-dashboard/student-dashboard.page')];
const importDealerPages = () => [
  // Dealers need this chunk too, because the router checks the fleet routes before it gets to the dealer routes.
  import('./fleet/fleet.routes'),
  import('./delar-application/dealer.routes'),
  import('./delar-application/console/new-dashboard/new-dashboard.page'),
  // Prefetching one list page also loads the components that list pages share.
  import('./delar-application/stock/stocks/stocks.page'),
  importGridLibrary(),
];

/** Imports components shared by many pages. Loading them in parallel with the first page saves a round trip. */
const importCommonComponents = () => [
  import('./blocks/page/page.component'),
  import('./blocks/resource-status/resource-status.component'),
  import('@ionic/angular/ion-button'),
];

/**
 * The chart library is large, so loading it on startup would delay the first page. While the user is busy logging in,
 * there's time for it.
 */
const importDashboardWithCharts = () => [...importDashboardPage(), importChartLibrary()];

/**
 * Ignores errors, because the chunks are imported again when the page opens. If that fails too, the error is reported
 * then.
 */
const prefetch = (importChunks: () => Promise<unknown>[]) => void Promise.allSettled(importChunks());

/** Prefetches the page that the app will most likely open first, while the app's settings are still loading. */
export function prefetchFirstPage() {
  const { login, inItPage: initialPage, AppName: appName } = localStorage;
  prefetch(importCommonComponents);
  if (login !== 'true') prefetch(importLoginPage);
  else if (appName === 'Parent App') prefetch(importStudentList);
  else if (initialPage === 'gridView') prefetch(importGridPage);
  else prefetch(importDashboardPage);
}

/** Loads pages, icons and libraries in the background, before the user needs them. */
export function prefetchPages() {
  prefetchOverlaysAndIcons();
  prefetchFirstPageDuringLogin();
  prefetchAllowedPages();
}

const observeNavigationEnds = (router: Router) => router.events.pipe(filter(event => event instanceof NavigationEnd));

function prefetchOverlaysAndIcons() {
  const overlays = inject(OverlayLibrary);
  const loadWhenIdle = defer(async () => {
    await waitUntilIdle();
    await Promise.all([overlays.load(), loadIcons()]);
  });
  // Keep retrying until everything has loaded. Control rooms may keep one page open for days, so we can't count on
  // another navigation to start a new attempt.
  const loadWithRetries = loadWhenIdle.pipe(retry({ delay: 5000 }));
  observeNavigationEnds(inject(Router))
    .pipe(switchMap(() => loadWithRetries))
    .subscribe();
}

/** Prefetches the page that will probably open after the login, as soon as the user starts typing. */
function prefetchFirstPageDuringLogin() {
  const router = inject(Router);
  const session = inject(Session);
  const prefetchStartPage = () => {
    const isLoggedIn = !!session.visitor();
    if (isLoggedIn) return;
    const isDealerLogin = router.url.includes('dealarlogin');
    if (isDealerLogin) return prefetch(importDealerPages);
    const importsByStartPage = {
      grid: importGridPage,
      children: importStudentList,
      chosenPage: importDashboardWithCharts,
    };
    prefetch(importsByStartPage[edition().startPage]);
  };
  addEventListener('input', prefetchStartPage, { once: true });
}

/** How long to wait before prefetching other pages, in milliseconds. Gives the first page of a session a head start. */
const prefetchDelay = 2000;

/**
 * Once the first page of a session is open, prefetches the other pages that the user may open. Routes with a
 * `preloadForMenu` are skipped if the user has none of that menu's entries.
 */
function prefetchAllowedPages() {
  const router = inject(Router);
  const session = inject(Session);
  const mustPreload = createPreloadCheck();

  const loadLibrariesAndPages = async (sessionNumber: number) => {
    const visitor = session.visitor();
    // Stop prefetching once this session is over, so that we don't slow down the first page of the next one.
    const isSessionOver = () => session.sessionNumber !== sessionNumber;
    const canOpenOtherPages = !!visitor && visitor !== 'tripLink';
    if (isSessionOver() || !canOpenOtherPages || isDataSaverOn()) return;
    await loadLibraries(visitor, router.url);
    await loadPages(router.config, mustPreload, isSessionOver);
  };

  const sessionChanges = observeNavigationEnds(router).pipe(
    map(() => session.sessionNumber),
    distinctUntilChanged(),
  );
  sessionChanges.subscribe(sessionNumber => {
    // If a chunk fails to load, give up without an error message. Some browsers never retry a failed import, so we
    // shouldn't risk any more of them.
    const loadIgnoringErrors = () => loadLibrariesAndPages(sessionNumber).catch(() => undefined);
    setTimeout(() => void loadIgnoringErrors(), prefetchDelay);
  });
}

/** Loads large libraries that many of the user's pages need. */
async function loadLibraries(visitor: Visitor, currentUrl: string) {
  const isDashboardOpen = visitor === 'fleet' && currentUrl.endsWith('dashboard');
  // Load the charts first, because the open dashboard may still be waiting for them.
  if (isDashboardOpen) await importChartLibrary();
  // The pages for parents have maps, but no grids.
  await (visitor === 'parent' ? importMapLibrary() : importGridLibrary());
}

/**
 * Returns a function that decides whether to preload a route. The route's guards must let the user in. If the route has
 * a `preloadForMenu`, the user also needs at least one entry of that menu.
 */
function createPreloadCheck() {
  const injector = inject(Injector);
  const rights = inject(Rights);
  const router = inject(Router);
  return (route: Route) => {
    const { canMatch = [], canActivateChild = [], data } = route;
    const menu = data?.['preloadForMenu'] as object | undefined;
    const lacksMenu = !!menu && !Object.keys(menu).some(name => rights.can(name));
    if (lacksMenu) return false;

    const { root } = router.routerState.snapshot;
    // Guards expect the URL of a page. We're checking the whole route rather than a single page, so we leave it empty.
    const anyPage = { url: '' } as RouterStateSnapshot;
    const runGuards = () => [
      ...canMatch.map(guard => (guard as CanMatchFn)(route, [], root)),
      ...canActivateChild.map(guard => (guard as CanActivateChildFn)(root, anyPage)),
    ];
    const guardResults = runInInjectionContext(injector, runGuards);
    // Any other result is a refusal or a redirect.
    return guardResults.every(result => result === true);
  };
}

/**
 * Loads pages one at a time. If the user opens another page in the meantime, it won't get stuck behind a long queue of
 * downloads.
 */
async function loadPages(routes: Routes, mustPreload: (route: Route) => boolean, isCancelled: () => boolean) {
  for (const route of routes) {
    if (isCancelled()) return;
    if (!mustPreload(route)) continue;
    await route.loadComponent?.();
    const childRoutes = route.children ?? ((await route.loadChildren?.()) as Routes | undefined);
    if (childRoutes) await loadPages(childRoutes, mustPreload, isCancelled);
  }
}

const isDataSaverOn = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData;

const waitUntilIdle = () =>
  new Promise<unknown>(resolve =>
    'requestIdleCallback' in globalThis ? requestIdleCallback(resolve) : setTimeout(resolve, 500),
  );
