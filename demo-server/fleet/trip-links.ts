import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { SharedVehicle } from '@app/services/session/login-response';
import type { Refusal } from '@app/shell/trip-links';
import { jsonAsPlainText, type WithMoreFields, type Routes } from '../routes.ts';
import { formatDate } from '../dates.ts';
import type { World } from '../world.ts';

const noVehicleMessage = { message: 'No Vehicle is Available' };
const noLinkMessage = { message: 'Link Not Available' };

/** Links with these keys are always refused, so that we can test each reason. */
const refusalsByKey: Record<string, Refusal> = {
  expired: { message: 'Link Has Been Expired' },
  sold: noVehicleMessage,
  closed: noLinkMessage,
};

const validKey = 'trip-1';

/** Lets people view a shared trip without logging in, either through its link or by entering the trip's details. */
export function addTripLinkRoutes({ web }: Routes, world: World) {
  /** Returns the vehicle of the shared trip, or `undefined` while its device is blocked. */
  const buildSharedVehicle = (): WithMoreFields<SharedVehicle> | undefined => {
    const { companyId, record, ioDefinitions, blocked } = world.vehicles[0];
    if (blocked) return undefined;
    return {
      ...record,
      tripid: validKey,
      tripstartdate: formatDate(new Date()),
      userName: companyId,
      staticIODatas: { [record.vin]: ioDefinitions },
    };
  };

  web.get(serverPaths.tripLink, ({ query }): Refusal | WithMoreFields<SharedVehicle> => {
    if (query.key !== validKey) return refusalsByKey[query.key] ?? { message: 'Invalid Link' };
    return buildSharedVehicle() ?? noVehicleMessage;
  });

  web.post<'tripid' | 'plateno' | 'tripstartdate'>('/tracknow/verify', ({ body }) => {
    const vehicle = buildSharedVehicle();
    const isTripShared =
      !!vehicle &&
      body.tripid === vehicle.tripid &&
      body.plateno === vehicle.plateNo &&
      body.tripstartdate === vehicle.tripstartdate;
    return jsonAsPlainText(isTripShared ? vehicle : noLinkMessage);
  });
}
