import { inject } from '@angular/core';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../school';
import { BusStop } from './trip';

/**
 * Message if the server didn't respond to a change of a stop. Names the list to check, because the screen may show
 * another list.
 */
export const checkStopsHint = 'Please check the trip’s bus stops to see whether it was saved.';

/** Loads the stops of a trip in the order in which the bus reaches them. Loads nothing without a trip id. */
export function tripStopsResource(getTripId: () => string | undefined) {
  const schoolIds = getSchoolIds(inject(Session).user());
  return listResource<BusStop>(() => {
    const tripId = getTripId();
    return tripId ? get('/routetrip/getBusstop', { ...schoolIds, tripId }) : undefined;
  });
}
