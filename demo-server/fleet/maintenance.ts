import type { Reminder } from '@app/fleet/administration/maintanence/reminder';
import type { AndMore, Routes } from '../routes.ts';
import { dateStamp, daysFromNow } from '../stamp.ts';
import type { World } from '../world.ts';

type Entry =
  | 'eventId'
  | 'methodOf'
  | 'companyID'
  | 'vin'
  | 'type'
  | 'subject'
  | 'content'
  | 'fromDate'
  | 'toDate'
  | 'description'
  | 'emailId'
  | 'noficationBy';

/** What companies want to be reminded of: papers that run out and services that are due. */
export function maintenance({ web }: Routes, world: World) {
  const reminder = (eventId: number, vin: string | undefined, type: string, days: number, emailId: string) => ({
    eventId,
    companyId: 'acme',
    vin,
    type,
    subject: `${type.slice(0, 2).toUpperCase()}-${4100 + eventId}`,
    content: type === 'Insurance' ? 'Harbour Mutual' : '',
    fromDate: dateStamp(daysFromNow(days - 365)),
    toDate: dateStamp(daysFromNow(days)),
    description: '',
    emailId,
    notificationType: emailId === ',' ? 'push' : 'push#email',
  });
  const begin = [
    ['Insurance', 40, 'fleet@acme.example'],
    ['Permit', -3, '--,desk@acme.example'],
    ['Tyre Change', 12, 'fleet@acme.example,desk@acme.example'],
    ['General Service', 90, 'fleet@acme.example'],
    ['RC', 200, ','],
  ] as const;
  let all = begin.map(([type, days, emailId], i) =>
    reminder(i + 1, world.fleet('acme').at(i)?.record.vin, type, days, emailId),
  );
  let last = all.length;

  const list = (company: string): AndMore<Reminder>[] =>
    all
      .filter(({ companyId }) => companyId === company)
      .map(reminder => ({
        ...reminder,
        plateNo: world.vehicle(reminder.vin)?.record.plateNo ?? '',
        state: reminder.toDate < dateStamp(daysFromNow(0)) ? 'Expired' : 'Active',
      }));

  web.get('/api/vts/company/branch/assets/maintenance/:owner', ({ params }) =>
    list(JSON.parse(params.owner).companyID),
  );

  web.post<'companyId'>('/device/maintenancedata', ({ body }) => list(body.companyId));

  web.post<Entry>('/device/maintenance', ({ body }) => {
    const { eventId, methodOf, companyID: companyId, noficationBy: notificationType, ...entered } = body;
    const isEdit = methodOf === 'edit';
    const saved = { ...entered, companyId, notificationType, eventId: isEdit ? Number(eventId) : ++last };
    all = isEdit ? all.map(reminder => (reminder.eventId === saved.eventId ? saved : reminder)) : [...all, saved];
    return isEdit ? 'updated' : 'success';
  });

  web.delete('/device/deletemaintenance', ({ query }) => {
    all = all.filter(({ eventId }) => String(eventId) !== query.eventId);
    return 'deleted';
  });
}
