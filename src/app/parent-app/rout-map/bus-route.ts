import { isEmptyResponse, isRecordList } from '@app/services/server/server';
import type { Child } from '../shared/child';

export interface BusRoute {
  routeName: string;
  routesDatas: RouteStop[];
}

/** All in the server's words. */
interface RouteStop {
  stop: string;
  adderss: string;
  distanceTravelled: string;
  approximateReachTime: string;
  /** Yes once the bus has passed, in one way or another. */
  crossedStatus: string | number | boolean | null;
}

/** Other words of the server are shown as they are. */
export function progressAt({ crossedStatus }: Pick<RouteStop, 'crossedStatus'>) {
  const word = String(crossedStatus ?? '');
  if (/^(yes|y|true|1)$/i.test(word)) return 'Passed';
  return /^(no|n|false|0)$/i.test(word) ? '' : word;
}

/**
 * Whether the child gets on or off there. A bus may pass both stops on both ways, so each counts on its own route alone,
 * where the map has that.
 */
export function isOwnStop(child: Child | undefined, routes: readonly BusRoute[], routeName: string, stop: string) {
  const ways = [
    { stop: child?.pickupStop, route: child?.pickupRoute },
    { stop: child?.dropStop, route: child?.dropRoute },
  ];
  const isOnMap = (name?: string) => routes.some(({ routeName }) => routeName === name);
  return !!stop && ways.some(own => own.stop === stop && (own.route === routeName || !isOnMap(own.route)));
}

/** A bus may have no route yet, and a route no stops. */
export function readRoutes(answer: unknown) {
  if (isEmptyResponse(answer)) return [];
  if (!isRecordList<BusRoute>(answer)) return undefined;
  const routes = answer.map(route => ({ ...route, routesDatas: route.routesDatas ?? [] }));
  return routes.every(({ routesDatas }) => isRecordList(routesDatas)) ? routes : undefined;
}
