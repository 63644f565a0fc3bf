import { isEmptyResponse, isRecordList } from '@app/services/server/server';
import type { Child } from '../shared/child';

export interface BusRoute {
  routeName: string;
  routesDatas: RouteStop[];
}

/** A stop on the bus route. The server sends distance and time as texts to show. */
interface RouteStop {
  /** Name of the stop. */
  stop: string;
  adderss: string;
  distanceTravelled: string;
  approximateReachTime: string;
  /** Whether the bus has passed the stop. Servers write "yes" and "no" in several ways. */
  crossedStatus: string | number | boolean | null;
}

/**
 * Returns "Passed", an empty string if the bus hasn't reached the stop yet, or any other text of the server unchanged.
 */
export function getStopProgress({ crossedStatus }: Pick<RouteStop, 'crossedStatus'>) {
  const status = String(crossedStatus ?? '');
  if (/^(yes|y|true|1)$/i.test(status)) return 'Passed';
  if (/^(no|n|false|0)$/i.test(status)) return '';
  return status;
}

/**
 * Whether the child gets on or off at a stop. The bus may also pass the pick-up stop on the way home, so a stop counts
 * only on the child's route. If that route is unknown, the stop counts on all routes.
 */
export function isStopOfChild(child: Child | undefined, routes: readonly BusRoute[], routeName: string, stop: string) {
  if (!stop || !child) return false;
  const isKnownRoute = (name?: string) => routes.some(route => route.routeName === name);
  const usesStop = (childStop?: string, childRoute?: string) =>
    childStop === stop && (childRoute === routeName || !isKnownRoute(childRoute));
  return usesStop(child.pickupStop, child.pickupRoute) || usesStop(child.dropStop, child.dropRoute);
}

/** Parses the routes of a bus, which may be empty or have no stops yet. Returns `undefined` for an invalid response. */
export function parseRoutes(response: unknown) {
  if (isEmptyResponse(response)) return [];
  if (!isRecordList<BusRoute>(response)) return undefined;
  const routes = response.map(route => ({ ...route, routesDatas: route.routesDatas ?? [] }));
  return routes.every(({ routesDatas }) => isRecordList(routesDatas)) ? routes : undefined;
}
