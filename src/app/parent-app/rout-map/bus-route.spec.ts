import { expect, it } from 'vitest';
import { isOwnStop, getStopProgress, parseRoutes } from './bus-route';

const child = { stin: '1', studentName1: 'Asha', pickupStop: 'Mill', dropStop: 'Well' };
const routes = ['To school', 'Home'].map(routeName => ({ routeName, routesDatas: [] }));

it.each([
  ['To school', 'Mill', true],
  ['To school', 'Well', false],
  ['Home', 'Mill', false],
  ['Home', 'Well', true],
  ['Home', 'Gate', false],
])('on the way "%s" the stop %s is her own: %s', (way, stop, isOwn) => {
  const routed = { ...child, pickupRoute: 'To school', dropRoute: 'Home' };
  expect(isOwnStop(routed, routes, way, stop)).toBe(isOwn);
  // If the child's routes are unknown, both stops count on every route.
  expect(isOwnStop(child, routes, way, stop)).toBe(stop !== 'Gate');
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
])('reads %j as the routes %j', (answer, routes) => {
  expect(parseRoutes(answer)).toEqual(routes);
});
