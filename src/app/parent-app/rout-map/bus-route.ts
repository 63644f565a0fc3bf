export interface BusRoute {
  routeName: string;
  routesDatas: RouteStop[];
}

/** All in the server's words. */
export interface RouteStop {
  stop: string;
  adderss: string;
  distanceTravelled: string;
  approximateReachTime: string;
  /** "Yes" once the bus has passed. */
  crossedStatus: string;
}

/** Other words of the server are shown as they are. */
export const isPassed = ({ crossedStatus }: RouteStop) => crossedStatus === 'Yes';
