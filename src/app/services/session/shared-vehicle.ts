import { convert } from '../live/live-fleet';
import type { LiveRecord } from '../live/live-record';
import type { IoDefinition } from './login-response';
import type { Session, StoredValues } from './session';

/** What the server tells of the vehicle of a shared trip. */
export type SharedVehicle = LiveRecord & { userName: string; staticIODatas: Record<string, IoDefinition[]> };

/**
 * Lets somebody follow a shared vehicle: whoever is logged in as the user of the own company, and a guest as the one who
 * shares it. The guest's keys are `more`.
 */
export function followShared(session: Session, vehicle: SharedVehicle, more: StoredValues) {
  const selectedVin = convert({ ...vehicle });
  if (session.text('login') === 'true') return session.write('selectedVin', selectedVin);
  const { userName, staticIODatas: staticIOData } = vehicle;
  // In another tab a dealer may be at work, whose session the storage holds.
  session.begin({ ...more, selectedVin, userName, corpId: userName, staticIOData }, 'tab');
}
