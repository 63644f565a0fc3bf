import { inject } from '@angular/core';
import { CanActivateFn, RedirectFunction, Router } from '@angular/router';
import { edition, EditionTraits } from '@env/editions';
import { Session } from './session';

/** The tracking screens need a logged-in fleet user; whoever came by a trip link has only the live track. */
export const fleetSession: CanActivateFn = () =>
  inject(Session).text('login') === 'true' || inject(Router).parseUrl('/tabs-login/members/login');

/** The dealer's session lives in memory, so a reload ends it. */
const isDealer = () => !!inject(Session).adminLocalStorage.dealerLoginData;

export const anySession: CanActivateFn = (route, state) => isDealer() || fleetSession(route, state);

export const dealerSession: CanActivateFn = () =>
  isDealer() || inject(Router).parseUrl('/tabs-login/dealarlogin/login');

const homes: Record<EditionTraits['startsWith'], string> = {
  chosenPage: '/tabs/members/dashboard',
  grid: '/tabs/gridview/All',
  children: '/student-dashboard',
};

/** Many screens lead to "/dashboard" when they are done, whoever uses them. */
export const ownHome: RedirectFunction = () => (isDealer() ? '/tabs-login/new-dashboard' : homes[edition().startsWith]);
