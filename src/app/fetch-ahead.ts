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

// The pages that users open first.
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
  // Needed too, because the router searches these routes before the dealer's own.
  import('./fleet/fleet.routes'),
  import('./delar-application/dealer.routes'),
  import('./delar-application/console/new-dashboard/new-dashboard.page'),
  // Loads the components that all list pages share.
  import('./delar-application/stock/stocks/stocks.page'),
  importGridLibrary(),
];

/** Imports components that every page needs. Loading them in parallel with the first page saves a round trip. */
const importCommonComponents = () => [
  import('./blocks/page/page.component'),
  import('./blocks/resource-status/resource-status.component'),
  import('@ionic/angular/ion-button'),
];

/**
 * The chart library is the largest chunk and would delay the first page. During a login there is time to load it.
 */
const importDashboardWithCharts = () => [...importDashboardPage(), importChartLibrary()];

/** Ignores failures: the page itself imports the chunk again and reports the error then. */
const prefetch = (importChunks: () => Promise<unknown>[]) => void Promise.allSettled(importChunks());

/** Loads the page that the app will most likely open, while its settings are still loading. */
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
  // Retry until everything has loaded: a control room may keep one page open for days, without another navigation.
  const loadWithRetries = loadWhenIdle.pipe(retry({ delay: 5000 }));
  observeNavigationEnds(inject(Router))
    .pipe(switchMap(() => loadWithRetries))
    .subscribe();
}

/** Loads the page that opens after the login as soon as the user starts to type. */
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

/** Milliseconds to wait for the first page of a session to load, before prefetching others. */
const prefetchDelay = 2000;

/**
 * Loads the user's pages once the first page of the session is open, except those of applications whose menu the user
 * lacks.
 */
function prefetchAllowedPages() {
  const router = inject(Router);
  const session = inject(Session);
  const mustPreload = createPreloadCheck();

  const loadLibrariesAndPages = async (sessionNumber: number) => {
    const visitor = session.visitor();
    // The loading stops after another login, because the first page of the new session must load first.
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
    // Stop at the first failure and ignore it, because some browsers never retry a failed import.
    const loadIgnoringErrors = () => loadLibrariesAndPages(sessionNumber).catch(() => undefined);
    setTimeout(() => void loadIgnoringErrors(), prefetchDelay);
  });
}

/** Loads the large libraries that the user's pages share. */
async function loadLibraries(visitor: Visitor, currentUrl: string) {
  const isDashboardOpen = visitor === 'fleet' && currentUrl.endsWith('dashboard');
  // Load the charts first, because the open dashboard may still be waiting for them.
  if (isDashboardOpen) await importChartLibrary();
  // The pages for parents have maps, but no grids.
  await (visitor === 'parent' ? importMapLibrary() : importGridLibrary());
}

/**
 * Creates a function that checks whether to preload the pages of a route: the guards must let the user in, and if the
 * pages belong to a menu, the user must have one of its entries.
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
    // The empty URL stands for all pages below the route.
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

/** Loads one page after another, so that a page opened by the user in the meantime hardly has to wait. */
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
