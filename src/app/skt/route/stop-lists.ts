import { inject } from '@angular/core';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { schoolOf } from '../school';
import { BusStop } from './trip';

/** Said after a lost answer: the list in sight may be one of trips, or of what the driver has noted. */
export const unsureOfStop = 'Please check the trip’s bus stops to see whether it was saved.';

/** The stops of a trip, in the order in which the bus comes; none while no trip is known. */
export function stopsOf(tripId: () => string | undefined) {
  const school = schoolOf(inject(Session).user());
  return listResource<BusStop>(() => {
    const id = tripId();
    return id ? get('/routetrip/getBusstop', { ...school, tripId: id }) : undefined;
  });
}
