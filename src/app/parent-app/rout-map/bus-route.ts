import { isRecordList } from '@app/services/server/server';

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
  /** "Yes" once the bus has passed. */
  crossedStatus: string;
}

/** Other words of the server are shown as they are. */
export const isPassed = ({ crossedStatus }: RouteStop) => crossedStatus === 'Yes';

/** A route may have no stops yet. */
export function readRoutes(answer: unknown) {
  if (!isRecordList<BusRoute>(answer)) return undefined;
  const routes = answer.map(route => ({ ...route, routesDatas: route.routesDatas ?? [] }));
  return routes.every(({ routesDatas }) => isRecordList(routesDatas)) ? routes : undefined;
}
