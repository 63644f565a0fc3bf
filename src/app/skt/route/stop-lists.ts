import { inject } from '@angular/core';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { schoolOf } from '../school';
import { BusStop } from './trip';

/** The stops of a trip, in the order in which the bus comes; none while no trip is known. */
export function stopsOf(tripId: () => string | undefined) {
  const server = inject(Server);
  const school = schoolOf(inject(Session).user());
  return latest(() => {
    const id = tripId();
    return id ? server.list<BusStop>(get('/routetrip/getBusstop', { ...school, tripId: id })) : undefined;
  }, []);
}
