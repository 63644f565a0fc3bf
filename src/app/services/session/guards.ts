import { inject } from '@angular/core';
import { CanActivateFn, CanMatchFn, RedirectCommand, Router } from '@angular/router';
import { menu } from '@app/menu';
import { Rights } from './rights';
import { Session, Visitor } from './session';

/** Marks the way to a login page that nobody asked for. The browser keeps it over a reload. */
export const fallback = { state: { isFallback: true } };
export const hasFallenBack = () => !!(history.state as typeof fallback.state | null)?.isFallback;

const fleetLogin = '/tabs-login/members/login';

/**
 * Opens a page for some of the app's users, and the login for everybody else. Like all guards it only answers: it is
 * asked about pages too that nobody opens (`fetch-ahead.ts`).
 */
const only =
  (visitors: Visitor[], login: string): CanActivateFn =>
  () =>
    visitors.includes(inject(Session).visitor()!) || new RedirectCommand(inject(Router).parseUrl(login), fallback);

/**
 * The tracking screens; whoever came by a trip link has only the live track. Parents have what their menu names, and
 * are led to their own pages from everywhere else.
 */
export const fleetSession: CanActivateFn = (route, state) => {
  if (inject(Session).visitor() !== 'parent') return only(['fleet'], fleetLogin)(route, state);
  const [rights, router] = [inject(Rights), inject(Router)];
  if (state.url.startsWith('/tabs/alerts/')) return router.parseUrl('/parent-tab/alerts');
  const isNamed = Object.entries(menu).some(([name, { route }]) => rights.can(name) && isWithin(state.url, route));
  return isNamed || router.parseUrl('/student-dashboard');
};
export const parentSession = only(['parent'], fleetLogin);
export const dealerSession = only(['dealer'], '/tabs-login/dealarlogin/login');
export const anySession = only(['fleet', 'parent', 'dealer'], fleetLogin);

/** An application beside the tracking, whose addresses are there only for logins that name an entry of its menu. */
export const hasMenu =
  (menu: object): CanMatchFn =>
  () => {
    const rights = inject(Rights);
    return Object.keys(menu).some(name => rights.can(name));
  };

/** Whether an address belongs to the page of a menu entry, whose own address ends with what it shows at first. */
const isWithin = (url: string, route: string) =>
  !!route && `${url.split('?')[0]}/`.startsWith(`${route.replace(/(\/(All|null))+$/, '')}/`);
