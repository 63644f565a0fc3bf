import { inject } from '@angular/core';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../school';
import { BusStop } from './trip';

/**
 * Tells the user where to check whether a stop was saved if the server gave no clear response. Names the list, because
 * a different one may be on screen.
 */
export const checkStopsHint = 'Please check the trip’s bus stops to see whether it was saved.';

/** Loads a trip's stops, or nothing if there's no trip ID. */
export function tripStopsResource(getTripId: () => string | undefined) {
  const schoolIds = getSchoolIds(inject(Session).user());
  return listResource<BusStop>(() => {
    const tripId = getTripId();
    return tripId ? get('/routetrip/getBusstop', { ...schoolIds, tripId }) : undefined;
  });
}
