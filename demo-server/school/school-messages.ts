import type { TripKind } from '@app/skt/route/trip';
import type { Routes } from '../routes.ts';
import { sendSms } from '../outside/sms.ts';
import { stamp } from '../stamp.ts';
import type { Pupil } from '../world/school.ts';
import type { World } from '../world.ts';

/** Sends text messages from the school to parents. */
export function schoolMessages({ web }: Routes, world: World) {
  const { school } = world;

  web.get('/report/getbrodcastSms', ({ query }) => (query.companyId === school.companyId ? school.messages : []));

  /** Writes to the parents of all students on a route, or on all routes if the request names none. */
  web.post<'companyId' | 'routeName' | 'message' | 'tripType' | 'toMobile'>('/report/broadcastsms', ({ body }) => {
    const { companyId, routeName, message, tripType, toMobile: sender } = body;
    if (companyId !== school.companyId || !message || !/^\d{10}$/.test(sender)) return 'Failed';

    const isOneWay = tripType === 'PickUp' || tripType === 'Drop';
    const tripKinds: TripKind[] = isOneWay ? [tripType] : ['PickUp', 'Drop'];
    const ridesOnRoute = (student: Pupil) =>
      tripKinds.some(kind => {
        const trip = school.ride(student, kind)?.trip;
        return trip && (!routeName || trip.routeName === routeName);
      });
    const phoneNumbers = new Set(
      school.pupils
        .filter(ridesOnRoute)
        .flatMap(({ parentId }) => school.parents.first('id', parentId)?.contactNo ?? []),
    );
    if (!phoneNumbers.size) return 'Nobody rides there';

    const time = stamp(new Date());
    for (const phoneNumber of phoneNumbers) {
      sendSms(world, phoneNumber, message);
      school.messages.unshift({
        category: 'Broadcast',
        fromMobile: sender,
        toMobile: phoneNumber,
        msg: message,
        eventTimeStamp: time,
        serverTimeStamp: time,
      });
    }
    return 'Success';
  });
}
