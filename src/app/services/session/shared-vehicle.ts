import type { Router } from '@angular/router';
import { normalizeInPlace } from '../live/live-fleet';
import { post, toPathSegments } from '../server/request';
import type { SharedVehicle } from './login-response';
import type { Session } from './session';
import type { StoredValues } from './stored';

/** The details that identify a shared trip without its link. */
export interface KnownTrip {
  tripid: string;
  plateno: string;
  tripstartdate: string;
}

export const buildKnownTripRequest = (trip: KnownTrip) => post('/tracknow/verify', trip);

/**
 * Opens the page of a shared vehicle. The trip goes into the navigation state, so that we can request the vehicle again
 * if a guest reloads the page.
 */
export function openKnownTrip(session: Session, router: Router, vehicle: SharedVehicle, knownTrip: KnownTrip) {
  // `appSettings` is just a placeholder, because guests don't have any.
  giveAccessToSharedVehicle(session, vehicle, { appSettings: '"SelectedVin"', inItPage: 'livetrackVerify' });
  const url = `/livetrack${toPathSegments(vehicle.plateNo || knownTrip.plateno)}`;
  return router.navigateByUrl(url, { replaceUrl: true, state: { knownTrip } });
}

/**
 * Gives the user access to a shared vehicle. Fleet users and parents who are logged in keep their session and their
 * selected vehicle. Everyone else gets a new guest session under the account that shares the vehicle, with
 * `guestValues` added.
 */
export function giveAccessToSharedVehicle(session: Session, vehicle: SharedVehicle, guestValues: StoredValues) {
  const isLoggedIn = session.getText('login') === 'true';
  if (isLoggedIn) return session.write('trip', vehicle);
  const { userName, staticIODatas: staticIOData } = vehicle;
  const selectedVin = normalizeInPlace({ ...vehicle });
  // Keep the guest's session in this tab, because storing it could overwrite the session of a dealer in another tab.
  session.begin({ ...guestValues, selectedVin, userName, corpId: userName, staticIOData }, 'tab');
}
