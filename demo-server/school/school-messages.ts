import type { Routes } from '../routes.ts';
import { sendSms } from '../third-party/sms.ts';
import { formatDateTime } from '../dates.ts';
import type { World } from '../world.ts';

/** Text messages from the school to the parents of all who ride on a route, or on any. */
export function schoolMessages({ web }: Routes, world: World) {
  const { school } = world;

  web.get('/report/getbrodcastSms', ({ query }) => (query.companyId === school.companyId ? school.messages : []));

  web.post<'companyId' | 'routeName' | 'message' | 'tripType' | 'toMobile'>('/report/broadcastsms', ({ body }) => {
    if (body.companyId !== school.companyId || !body.message || !/^\d{10}$/.test(body.toMobile)) return 'Failed';
    const kinds = (['PickUp', 'Drop'] as const).filter(
      kind => !['PickUp', 'Drop'].includes(body.tripType) || kind === body.tripType,
    );
    const riders = school.students.filter(pupil =>
      kinds.some(kind => {
        const routeName = school.findRide(pupil, kind)?.trip.routeName;
        return body.routeName ? routeName === body.routeName : routeName;
      }),
    );
    const numbers = new Set(riders.flatMap(({ parentId }) => school.parents.findBy('id', parentId)?.contactNo ?? []));
    if (!numbers.size) return 'Nobody rides there';
    const time = formatDateTime(new Date());
    for (const toMobile of numbers) {
      sendSms(world, toMobile, body.message);
      school.messages.unshift({
        category: 'Broadcast',
        fromMobile: body.toMobile,
        toMobile,
        msg: body.message,
        eventTimeStamp: time,
        serverTimeStamp: time,
      });
    }
    return 'Success';
  });
}
