import type { Router } from '@angular/router';
import { normalizeInPlace } from '../live/live-fleet';
import { post, toPathSegments } from '../server/request';
import type { SharedVehicle } from './login-response';
import type { Session } from './session';
import type { StoredValues } from './stored';

/** Identifies a shared trip for users who don't have its link. */
export interface KnownTrip {
  tripid: string;
  plateno: string;
  tripstartdate: string;
}

export const buildKnownTripRequest = (trip: KnownTrip) => post('/tracknow/verify', trip);

/**
 * Opens the page of a shared vehicle. The trip is in the navigation state, so that a reload can request the vehicle
 * again.
 */
export function openKnownTrip(session: Session, router: Router, vehicle: SharedVehicle, knownTrip: KnownTrip) {
  // `appSettings` is just a placeholder, because guests don't have any.
  giveAccessToSharedVehicle(session, vehicle, { appSettings: '"SelectedVin"', inItPage: 'livetrackVerify' });
  const url = `/livetrack${toPathSegments(vehicle.plateNo || knownTrip.plateno)}`;
  return router.navigateByUrl(url, { replaceUrl: true, state: { knownTrip } });
}

/**
 * Gives access to a shared vehicle. The session of a user who is logged in continues, with the same selected vehicle. A
 * guest gets a session in the name of the account that shares the vehicle, with the additional `guestValues`.
 */
export function giveAccessToSharedVehicle(session: Session, vehicle: SharedVehicle, guestValues: StoredValues) {
  const isLoggedIn = session.getText('login') === 'true';
  if (isLoggedIn) return session.write('trip', vehicle);
  const { userName, staticIODatas: staticIOData } = vehicle;
  const selectedVin = normalizeInPlace({ ...vehicle });
  // Start the guest's session in this tab only, because the storage may contain that of a dealer in another tab.
  session.begin({ ...guestValues, selectedVin, userName, corpId: userName, staticIOData }, 'tab');
}
