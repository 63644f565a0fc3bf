import { inject } from '@angular/core';
import { CanActivateFn, RedirectCommand, Router } from '@angular/router';
import { menu } from '@app/menu';
import { Rights } from './rights';
import { Session, Visitor } from './session';

/** Navigation state that marks a redirect to a login page by a guard. The browser keeps it on a reload. */
export const automaticRedirect = { state: { isFallback: true } };

/** Whether a guard has redirected the user to the current page, which is a login page then. */
export const wasRedirectedByGuard = () => !!(history.state as typeof automaticRedirect.state | null)?.isFallback;

const fleetLoginUrl = '/tabs-login/members/login';

/**
 * Creates a guard that opens a page for some kinds of sessions and redirects all others to the login. Guards must not
 * have side effects, because `fetch-ahead.ts` also calls them for pages that are only preloaded.
 */
const allowOnly =
  (allowedVisitors: Visitor[], loginUrl: string): CanActivateFn =>
  () => {
    const visitor = inject(Session).visitor();
    const isAllowed = !!visitor && allowedVisitors.includes(visitor);
    return isAllowed || new RedirectCommand(inject(Router).parseUrl(loginUrl), automaticRedirect);
  };

/**
 * Guards the tracking screens. Parents may open the pages in their menu, and are redirected to their own start page or
 * alerts otherwise.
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

/** Whether a URL belongs to the page of a menu entry. The end of the entry's route may contain initial filters. */
function isPageOfEntry(url: string, route: string) {
  if (!route) return false;
  const [path] = url.split('?');
  const routeWithoutFilters = route.replace(/(\/(All|null))+$/, '');
  return `${path}/`.startsWith(`${routeWithoutFilters}/`);
}
