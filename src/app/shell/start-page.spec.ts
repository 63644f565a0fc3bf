import { expect, it } from 'vitest';
import { startPage, StartSituation } from './start-page';

const loggedOut: StartSituation = {
  state: false,
  startsWith: 'chosenPage',
  login: 'password',
  address: '/',
  onSharedLinkSite: false,
  onLocalDevelopmentHost: false,
  isDealer: false,
  home: '/tabs/alerts/All',
};
const justLoggedIn = { state: true, sessionLogin: 'true', localLogin: 'true' };
const restarted = { sessionLogin: undefined, localLogin: 'true' };

const login = '/tabs-login/members/login';
const dealerLogin = '/tabs-login/dealarlogin/login';

it.each<[string, Partial<StartSituation>, string | undefined]>([
  ['logged out', {}, login],
  ['after logging out', { sessionLogin: 'false', localLogin: 'false' }, login],
  ['logged out, on the development host', { onLocalDevelopmentHost: true }, dealerLogin],
  ['a dealer who reloads', { isDealer: true }, dealerLogin],
  ['logged out, on the site of shared links', { onSharedLinkSite: true }, '/live-track'],
  ['a dealer who logs out while adding a company', { address: '/tabs-login/dashboard/add-company' }, login],
  ['signing up', { address: '/tabs-login/dashboard/add-company', login: 'phoneCode' }, undefined],
  ['logged out, on the dealer login', { address: dealerLogin }, undefined],
  ['a login', justLoggedIn, '/tabs/alerts/All'],
  ['a restart', restarted, '/tabs/alerts/All'],
  ['a restart with the grid as start page', { ...restarted, inItPage: 'gridView' }, '/tabs/alerts/All'],
  ['a restart with another start page stays', { ...restarted, inItPage: 'Alerts' }, undefined],
  ['a parent', { startsWith: 'children', localLogin: 'true' }, '/student-dashboard'],
  ['a parent who has to log in', { startsWith: 'children' }, login],
])('%s', (_, situation, route) => {
  expect(startPage({ ...loggedOut, ...situation })?.route).toBe(route);
});
