import { expect, it } from 'vitest';
import { isStopOfChild, getStopProgress, parseRoutes } from './bus-route';

const child = { stin: '1', studentName1: 'Asha', pickupStop: 'Mill', dropStop: 'Well' };
const routes = ['To school', 'Home'].map(routeName => ({ routeName, routesDatas: [] }));

it.each([
  ['To school', 'Mill', true],
  ['To school', 'Well', false],
  ['Home', 'Mill', false],
  ['Home', 'Well', true],
  ['Home', 'Gate', false],
])('on the route "%s", the stop %s is one of the child: %s', (routeName, stop, isOwnStop) => {
  const childWithRoutes = { ...child, pickupRoute: 'To school', dropRoute: 'Home' };
  expect(isStopOfChild(childWithRoutes, routes, routeName, stop)).toBe(isOwnStop);
  // If we don't know the child's routes, both stops count on every route.
  expect(isStopOfChild(child, routes, routeName, stop)).toBe(stop !== 'Gate');
});

it.each([
  ['Yes', 'Passed'],
  ['yes', 'Passed'],
  ['Y', 'Passed'],
  [1, 'Passed'],
  [true, 'Passed'],
  ['No', ''],
  [false, ''],
  ['n', ''],
  ['0', ''],
  [null, ''],
  ['The bus is here', 'The bus is here'],
])('calls the progress %j "%s"', (crossedStatus, progress) => {
  expect(getStopProgress({ crossedStatus })).toBe(progress);
});

it.each([
  [null, []],
  ['', []],
  [{}, []],
  [[{ routeName: 'Home', routesDatas: null }], [{ routeName: 'Home', routesDatas: [] }]],
  ['Out of order', undefined],
  [{ message: 'Out of order' }, undefined],
])('parses %j as the routes %j', (response, parsedRoutes) => {
  expect(parseRoutes(response)).toEqual(parsedRoutes);
});
