import { inject } from '@angular/core';
import { CanActivateFn, CanMatchFn, RedirectCommand, Router } from '@angular/router';
import { Rights } from './rights';
import { Session, Visitor } from './session';

/** Marks the way to a login page that nobody asked for. The browser keeps it over a reload. */
export const fallback = { state: { isFallback: true } };
export const hasFallenBack = () => !!(history.state as typeof fallback.state | null)?.isFallback;

/** Opens a page for some of the app's users, and the login for everybody else. */
const only =
  (visitors: Visitor[], login: string): CanActivateFn =>
  () =>
    visitors.includes(inject(Session).visitor()!) || new RedirectCommand(inject(Router).parseUrl(login), fallback);

/** The tracking screens; whoever came by a trip link has only the live track. */
export const fleetSession = only(['fleet', 'parent'], '/tabs-login/members/login');
export const dealerSession = only(['dealer'], '/tabs-login/dealarlogin/login');
export const anySession = only(['fleet', 'parent', 'dealer'], '/tabs-login/members/login');

/** An application beside the tracking, whose addresses are there only for logins that name an entry of its menu. */
export const hasMenu =
  (menu: object): CanMatchFn =>
  () => {
    const rights = inject(Rights);
    return Object.keys(menu).some(name => rights.may(name));
  };
