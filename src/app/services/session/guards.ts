import { inject } from '@angular/core';
import { CanActivateFn, RedirectCommand, Router } from '@angular/router';
import { menu } from '@app/menu';
import { Rights } from './rights';
import { Session, Visitor } from './session';

/**
 * Navigation state that marks an automatic redirect, so that the login page doesn't log the user out. The browser keeps
 * it when the page is reloaded.
 */
export const automaticRedirect = { state: { isFallback: true } };

/** Whether the user was redirected to this login page automatically, either by a guard or by `StartPageNavigator`. */
export const wasRedirectedByGuard = () => !!(history.state as typeof automaticRedirect.state | null)?.isFallback;

const fleetLoginUrl = '/tabs-login/members/login';

/**
 * Creates a guard that lets in certain kinds of visitors and redirects all others to a login page. Guards must not have
 * side effects, because `fetch-ahead.ts` also calls them to find out which pages to preload.
 */
const allowOnly =
  (allowedVisitors: Visitor[], loginUrl: string): CanActivateFn =>
  () => {
    const visitor = inject(Session).visitor();
    const isAllowed = !!visitor && allowedVisitors.includes(visitor);
    return isAllowed || new RedirectCommand(inject(Router).parseUrl(loginUrl), automaticRedirect);
  };

/**
 * Guards the pages for fleet users, hauliers and school offices. Parents can open the ones in their menu, but have an
 * alerts page of their own. Any other page redirects them to their start page.
 */
export const fleetSession: CanActivateFn = (route, state) => {
  if (inject(Session).visitor() !== 'parent') return allowOnly(['fleet'], fleetLoginUrl)(route, state);
  const rights = inject(Rights);
  const router = inject(Router);
  if (state.url.startsWith('/tabs/alerts/')) return router.parseUrl('/parent-tab/alerts');
  const isPageInMenu = Object.entries(menu).some(
    ([name, { route }]) => rights.can(name) && isPageOfEntry(state.url, route),
  );
  return isPageInMenu || router.parseUrl('/student-dashboard');
};
export const parentSession = allowOnly(['parent'], fleetLoginUrl);
export const dealerSession = allowOnly(['dealer'], '/tabs-login/dealarlogin/login');
export const anySession = allowOnly(['fleet', 'parent', 'dealer'], fleetLoginUrl);

/**
 * Whether a URL belongs to a menu entry's page. The entry's route may end with default filters such as "/All", which
 * the URL doesn't have to contain.
 */
function isPageOfEntry(url: string, route: string) {
  if (!route) return false;
  const [path] = url.split('?');
  const routeWithoutFilters = route.replace(/(\/(All|null))+$/, '');
  return `${path}/`.startsWith(`${routeWithoutFilters}/`);
}
