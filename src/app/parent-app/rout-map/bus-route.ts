import { isEmptyResponse, isRecordList } from '@app/services/server/server';
import type { Child } from '../shared/child';

export interface BusRoute {
  routeName: string;
  routesDatas: RouteStop[];
}

/** A stop on the bus route, with the server's own texts. */
interface RouteStop {
  stop: string;
  adderss: string;
  distanceTravelled: string;
  approximateReachTime: string;
  /** Yes once the bus has passed, in one way or another. */
  crossedStatus: string | number | boolean | null;
}

/** Labels for the server's texts. Texts that are missing here are shown unchanged. */
export function progressAt({ crossedStatus }: Pick<RouteStop, 'crossedStatus'>) {
  const word = String(crossedStatus ?? '');
  if (/^(yes|y|true|1)$/i.test(word)) return 'Passed';
  return /^(no|n|false|0)$/i.test(word) ? '' : word;
}

/**
 * Whether the child gets on or off at a stop. A bus may pass both stops in both directions, so each one counts only on
 * its own route, if the server has sent the route.
 */
export function isOwnStop(child: Child | undefined, routes: readonly BusRoute[], routeName: string, stop: string) {
  const ways = [
    { stop: child?.pickupStop, route: child?.pickupRoute },
    { stop: child?.dropStop, route: child?.dropRoute },
  ];
  const isOnMap = (name?: string) => routes.some(({ routeName }) => routeName === name);
  return !!stop && ways.some(own => own.stop === stop && (own.route === routeName || !isOnMap(own.route)));
}

/** Returns no stops if the bus has no route yet, or the route has no stops. */
export function readRoutes(answer: unknown) {
  if (isEmptyResponse(answer)) return [];
  if (!isRecordList<BusRoute>(answer)) return undefined;
  const routes = answer.map(route => ({ ...route, routesDatas: route.routesDatas ?? [] }));
  return routes.every(({ routesDatas }) => isRecordList(routesDatas)) ? routes : undefined;
}
