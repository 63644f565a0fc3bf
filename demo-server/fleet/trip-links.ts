import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Refusal, SharedVehicle } from '@app/shell/trip-links';
import type { AndMore, Routes } from '../routes.ts';
import { dateStamp } from '../stamp.ts';
import type { World } from '../world.ts';

const messages: Record<string, string> = {
  expired: 'Link Has Been Expired',
  sold: 'No Vehicle is Available',
  closed: 'Link Not Available',
};

/** Links that show one vehicle's trip to people without a login. The key "trip-1" is a good one. */
export function tripLinks({ web }: Routes, world: World) {
  web.get(openPaths.tripLink, ({ query }): Refusal | AndMore<SharedVehicle> => {
    if (query.key !== 'trip-1') return { message: messages[query.key] ?? 'Invalid Link' };
    const { companyId, record, ios } = world.vehicles[0];
    return {
      ...record,
      tripid: 'trip-1',
      tripstartdate: dateStamp(new Date()),
      userName: companyId,
      staticIODatas: { [record.vin]: ios },
    };
  });
}
