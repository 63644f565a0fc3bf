import type { Router } from '@angular/router';
import { normalizeRecord } from '../live/live-fleet';
import { post, pathSegments } from '../server/request';
import type { SharedVehicle } from './login-response';
import type { Session } from './session';
import type { StoredValues } from './stored';

/** What people know of a shared trip whose link they don't have. */
export interface KnownTrip {
  tripid: string;
  plateno: string;
  tripstartdate: string;
}

export const knownTripRequest = (trip: KnownTrip) => post('/tracknow/verify', trip);

/** Opens the vehicle's page. The browser keeps the trip with it, to ask for the vehicle again after a reload. */
export function openKnownTrip(session: Session, router: Router, vehicle: SharedVehicle, knownTrip: KnownTrip) {
  // A guest has no settings. This word only holds their place.
  followShared(session, vehicle, { appSettings: '"SelectedVin"', inItPage: 'livetrackVerify' });
  const address = `/livetrack${pathSegments(vehicle.plateNo || knownTrip.plateno)}`;
  return router.navigateByUrl(address, { replaceUrl: true, state: { knownTrip } });
}

/**
 * Lets somebody follow a shared vehicle. Whoever is logged in goes on as before, with the vehicle that he had chosen, and
 * a guest becomes the one who shares it. The guest's keys are `more`.
 */
export function followShared(session: Session, vehicle: SharedVehicle, more: StoredValues) {
  if (session.text('login') === 'true') return session.write('trip', vehicle);
  const { userName, staticIODatas: staticIOData } = vehicle;
  const selectedVin = normalizeRecord({ ...vehicle });
  // In another tab a dealer may be at work, whose session the storage holds.
  session.begin({ ...more, selectedVin, userName, corpId: userName, staticIOData }, 'tab');
}
