import type { TripKind } from '@app/skt/route/trip';
import type { Routes } from '../routes.ts';
import { sendSms } from '../third-party/sms.ts';
import { formatDateTime } from '../dates.ts';
import type { School, StoredStudent } from '../world/school.ts';
import type { World } from '../world.ts';

/** Endpoints for the text messages that a school sends to parents. */
export function addSchoolMessageRoutes({ web }: Routes, world: World) {
  const { school } = world;

  web.get('/report/getbrodcastSms', ({ query }) => (query.companyId === school.companyId ? school.messages : []));

  /**
   * Sends a message to the parents of all students on a route, or on any route if `routeName` is empty. `tripType` can
   * limit this to one direction.
   */
  web.post<'companyId' | 'routeName' | 'message' | 'tripType' | 'toMobile'>('/report/broadcastsms', ({ body }) => {
    const { companyId, routeName, message, tripType, toMobile: sender } = body;
    if (companyId !== school.companyId || !message || !/^\d{10}$/.test(sender)) return 'Failed';

    const isOneDirection = tripType === 'PickUp' || tripType === 'Drop';
    const tripKinds: TripKind[] = isOneDirection ? [tripType] : ['PickUp', 'Drop'];
    const phoneNumbers = findParentPhoneNumbers(school, routeName, tripKinds);
    if (!phoneNumbers.size) return 'No students on this route';

    const time = formatDateTime(new Date());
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

/** Returns the phone numbers of parents whose children ride on a route, or on any route if `routeName` is empty. */
function findParentPhoneNumbers(school: School, routeName: string, tripKinds: TripKind[]) {
  const isOnRoute = (student: StoredStudent) =>
    tripKinds.some(kind => {
      const trip = school.findRide(student, kind)?.trip;
      return trip && (!routeName || trip.routeName === routeName);
    });
  const parentIds = school.students.filter(isOnRoute).map(({ parentId }) => parentId);
  return new Set(parentIds.flatMap(parentId => school.parents.findBy('id', parentId)?.contactNo ?? []));
}
