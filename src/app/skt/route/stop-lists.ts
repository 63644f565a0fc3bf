import { inject } from '@angular/core';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { schoolOf } from '../school';
import { BusStop } from './trip';

/** Message after no response. Names the list to check, because the visible list may be a different one. */
export const unsureOfStop = 'Please check the trip’s bus stops to see whether it was saved.';

/** Loads the stops of a trip in the order in which the bus reaches them. Loads nothing without a trip id. */
export function stopsOf(tripId: () => string | undefined) {
  const school = schoolOf(inject(Session).user());
  return listResource<BusStop>(() => {
    const id = tripId();
    return id ? get('/routetrip/getBusstop', { ...school, tripId: id }) : undefined;
  });
}
