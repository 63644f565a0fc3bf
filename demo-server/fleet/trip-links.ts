import { provisionalPaths } from '../../src/app/services/server/provisional-paths.ts';
import type { SharedVehicle } from '@app/services/session/login-response';
import type { Refusal } from '@app/shell/trip-links';
import type { WithMoreFields, Routes } from '../routes.ts';
import { formatDate } from '../dates.ts';
import type { World } from '../world.ts';

/** The messages for links that don't work, by the key of the link. */
const messages: Record<string, string> = {
  expired: 'Link Has Been Expired',
  sold: 'No Vehicle is Available',
  closed: 'Link Not Available',
};

/** Shows the trip of a vehicle to people who have a link to it, but no login. "trip-1" is the only valid key. */
export function addTripLinkRoutes({ web }: Routes, world: World) {
  const findSharedVehicle = (): WithMoreFields<SharedVehicle> | undefined => {
    const { companyId, record, ioDefinitions, blocked } = world.vehicles[0];
    if (blocked) return undefined;
    return {
      ...record,
      tripid: 'trip-1',
      tripstartdate: formatDate(new Date()),
      userName: companyId,
      staticIODatas: { [record.vin]: ioDefinitions },
    };
  };

  web.get(provisionalPaths.tripLink, ({ query }): Refusal | WithMoreFields<SharedVehicle> => {
    if (query.key !== 'trip-1') return { message: messages[query.key] ?? 'Invalid Link' };
    return findSharedVehicle() ?? { message: messages.sold };
  });

  web.post<'tripid' | 'plateno' | 'tripstartdate'>('/tracknow/verify', ({ body }) => {
    const vehicle = findSharedVehicle();
    const isSharedTrip =
      !!vehicle &&
      body.tripid === vehicle.tripid &&
      body.plateno === vehicle.plateNo &&
      body.tripstartdate === vehicle.tripstartdate;
    return JSON.stringify(isSharedTrip ? vehicle : { message: messages.closed });
  });
}
