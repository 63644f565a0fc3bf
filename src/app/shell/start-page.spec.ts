/*
 * Runs `findStartPage` through a table of situations and compares the resulting path. Rows list
 * only what differs from a logged-out visitor, and some combine several fields to pin down which
 * rule wins when more than one could apply.
 */
import { expect, it } from 'vitest';
import { findStartPage, StartSituation } from './start-page';

const fleetEdition: StartSituation['edition'] = { startPage: 'chosenPage', login: 'password' };
const codeEdition: StartSituation['edition'] = { startPage: 'chosenPage', login: 'phoneCode' };
const parentEdition: StartSituation['edition'] = { startPage: 'children', login: 'password' };

/**
 * The two login fields are missing, so neither counts as `'true'`, and "/" isn't a public path.
 * Unchanged, this falls through to the fleet login.
 */
const loggedOut: StartSituation = {
  isAuthenticated: false,
  edition: fleetEdition,
  currentPath: '/',
  isSharedLinkSite: false,
  isDevelopmentHost: false,
  wasDealerSession: false,
  hasSignUpNumber: false,
  homePath: '/tabs/alerts/All',
};
const justLoggedIn = { isAuthenticated: true, loginOfThisTab: 'true', loginOfThisBrowser: 'true' };
/**
 * `isAuthenticated` stays false here, as right after a start. The browser's login alone leads to
 * `findPageAfterReload`, where a missing `initialPage` counts as "dashboard" and opens `homePath`.
 */
const restarted = { loginOfThisTab: undefined, loginOfThisBrowser: 'true' };

const fleetLogin = '/tabs-login/members/login';
const dealerLogin = '/tabs-login/dealarlogin/login';
const companyCreation = '/tabs-login/dashboard/add-company';
/**
 * Both fields matter: the same path with `fleetEdition` leads to the fleet login.
 */
const onSignUpPage = { currentPath: companyCreation, edition: codeEdition };

// `undefined` as the last value means that the user stays on the current page.
it.each<[string, Partial<StartSituation>, string | undefined]>([
  ['logged out', {}, fleetLogin],
  ['after logging out', { loginOfThisTab: 'false', loginOfThisBrowser: 'false' }, fleetLogin],
  ['logged out, on the development host', { isDevelopmentHost: true }, dealerLogin],
  ['a dealer who reloads', { wasDealerSession: true }, dealerLogin],
  ['logged out, on the site of shared links', { isSharedLinkSite: true }, '/live-track'],
  ['a dealer who logs out while adding a company', { currentPath: companyCreation }, fleetLogin],
  ['signing up', onSignUpPage, undefined],
  ['signing up next to a dealer', { ...onSignUpPage, wasDealerSession: true, hasSignUpNumber: true }, undefined],
  ['a dealer who reloads the sign-up page', { ...onSignUpPage, wasDealerSession: true }, dealerLogin],
  ['logged out, on the dealer login', { currentPath: dealerLogin }, undefined],
  ['a login', justLoggedIn, '/tabs/alerts/All'],
  ['a restart', restarted, '/tabs/alerts/All'],
  ['a restart with the grid as start page', { ...restarted, initialPage: 'gridView' }, '/tabs/alerts/All'],
  ['a restart with another start page stays', { ...restarted, initialPage: 'Alerts' }, undefined],
  ['a parent', { edition: parentEdition, loginOfThisBrowser: 'true' }, '/student-dashboard'],
  ['a parent who has to log in', { edition: parentEdition }, fleetLogin],
])('%s', (_, situation, path) => {
  // The `?.` covers rows that expect no new page. `replaceUrl` isn't compared.
  expect(findStartPage({ ...loggedOut, ...situation })?.path).toBe(path);
});
