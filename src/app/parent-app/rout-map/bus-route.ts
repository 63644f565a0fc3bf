import { isEmptyResponse, isRecordList } from '@app/services/server/server';
import type { Child } from '../shared/child';

export interface BusRoute {
  routeName: string;
  routesDatas: RouteStop[];
}

/** A stop on a bus route. The server sends the distance and arrival time as display text. */
interface RouteStop {
  stop: string;
  adderss: string;
  distanceTravelled: string;
  approximateReachTime: string;
  /**
   * Whether the bus has passed the stop. Servers spell "yes" and "no" in different ways, and may also send other text.
   */
  crossedStatus: string | number | boolean | null;
}

/**
 * Returns "Passed" if the bus has passed the stop, or an empty string if it hasn't or if the status is missing. Any
 * other text from the server is returned unchanged.
 */
export function getStopProgress({ crossedStatus }: Pick<RouteStop, 'crossedStatus'>) {
  const status = String(crossedStatus ?? '');
  if (/^(yes|y|true|1)$/i.test(status)) return 'Passed';
  if (/^(no|n|false|0)$/i.test(status)) return '';
  return status;
}

/**
 * Whether the child gets on or off at this stop. The bus may also pass the pick-up stop on the way home, so a stop only
 * counts on the child's own route. If that route is missing from `routes`, the stop counts on every route.
 */
export function isStopOfChild(child: Child | undefined, routes: readonly BusRoute[], routeName: string, stop: string) {
  if (!stop || !child) return false;
  const isKnownRoute = (name?: string) => routes.some(route => route.routeName === name);
  const usesStop = (childStop?: string, childRoute?: string) =>
    childStop === stop && (childRoute === routeName || !isKnownRoute(childRoute));
  return usesStop(child.pickupStop, child.pickupRoute) || usesStop(child.dropStop, child.dropRoute);
}

/**
 * Parses a bus's routes. There may be none yet, or they may not have any stops. Returns `undefined` if the response is
 * invalid.
 */
export function parseRoutes(response: unknown) {
  if (isEmptyResponse(response)) return [];
  if (!isRecordList<BusRoute>(response)) return undefined;
  const routes = response.map(route => ({ ...route, routesDatas: route.routesDatas ?? [] }));
  return routes.every(({ routesDatas }) => isRecordList(routesDatas)) ? routes : undefined;
}
