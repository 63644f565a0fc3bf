import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Session } from '@app/services/session/session';
import { Home } from './home';

const haulier = ['FmsTrips', 'Dashboard', 'Grid view'];

it.each([
  ['dashboard', haulier, '/tabs/members/dashboard'],
  [undefined, haulier, '/tabs/members/dashboard'],
  ['gridView', haulier, '/tabs/gridview/All'],
  ['FmsTrips', haulier, '/trip'],
  ['FmsDashboard', haulier, '/tabs/members/dashboard'],
  ['dashboard', ['Alerts', 'Map view'], '/tabs/mapview/All'],
])('with %s as the start page and the main menu %o, the home page is %s', (page, mainMenu, route) => {
  const session = TestBed.inject(Session);
  session.write('mainMenu', mainMenu);
  if (page) session.write('inItPage', page);
  else session.remove('inItPage');
  expect(TestBed.inject(Home).route()).toBe(route);
});
