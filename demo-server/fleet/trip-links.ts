import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { SharedVehicle } from '@app/services/session/login-response';
import type { Refusal } from '@app/shell/trip-links';
import type { WithMoreFields, Routes } from '../routes.ts';
import { formatDate } from '../dates.ts';
import type { World } from '../world.ts';

const messages: Record<string, string> = {
  expired: 'Link Has Been Expired',
  sold: 'No Vehicle is Available',
  closed: 'Link Not Available',
};

/** Links that show one vehicle's trip to people without a login. The key and id "trip-1" are good ones. */
export function tripLinks({ web }: Routes, world: World) {
  const shared = (): WithMoreFields<SharedVehicle> | undefined => {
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

  web.get(openPaths.tripLink, ({ query }): Refusal | WithMoreFields<SharedVehicle> =>
    query.key === 'trip-1'
      ? (shared() ?? { message: messages.sold })
      : { message: messages[query.key] ?? 'Invalid Link' },
  );

  web.post<'tripid' | 'plateno' | 'tripstartdate'>('/tracknow/verify', ({ body }) => {
    const trip = shared();
    const isKnown = !!trip && body.tripid === trip.tripid && body.plateno === trip.plateNo;
    return JSON.stringify(isKnown && body.tripstartdate === trip.tripstartdate ? trip : { message: messages.closed });
  });
}
