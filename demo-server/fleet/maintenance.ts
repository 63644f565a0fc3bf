import type { Reminder } from '@app/fleet/administration/maintanence/reminder';
import type { Routes } from '../routes.ts';
import { formatDate, daysFromNow } from '../dates.ts';
import type { World } from '../world.ts';

interface Entry {
  eventId: string;
  methodOf: string;
  companyID: string;
  branchID: string;
  vin?: string;
  type: string;
  subject: string;
  content: string;
  fromDate: string;
  toDate: string;
  description: string;
  alertBy: string;
  emailId: string;
  noficationBy: string;
}

/** What companies want to be reminded of: papers that run out and services that are due. */
export function maintenance({ web }: Routes, world: World) {
  const begin = [
    ['Insurance', 40, 'fleet@acme.example'],
    ['Permit', -3, '--,desk@acme.example'],
    ['Tyre Change', 12, 'fleet@acme.example,desk@acme.example'],
    ['General Service', 90, 'fleet@acme.example'],
    ['RC', 200, ','],
  ] as const;
  let all = begin.map(([type, days, emailId], i): Entry => ({
    eventId: String(i + 1),
    methodOf: 'new',
    companyID: 'acme',
    branchID: 'u1',
    vin: world.fleet('acme').at(i)?.record.vin,
    type,
    subject: `${type.slice(0, 2).toUpperCase()}-${4101 + i}`,
    content: type === 'Insurance' ? 'Harbour Mutual' : '',
    fromDate: formatDate(daysFromNow(days - 365)),
    toDate: formatDate(daysFromNow(days)),
    description: '',
    alertBy: '7',
    emailId,
    noficationBy: emailId === ',' ? 'push' : 'push#email',
  }));
  let last = all.length;

  const list = (company: string) =>
    all
      .filter(({ companyID }) => companyID === company)
      .map(
        ({ eventId, vin, type, subject, content, fromDate, toDate, description, emailId, noficationBy }): Reminder => ({
          eventId: Number(eventId),
          vin,
          plateNo: world.vehicle(vin)?.record.plateNo ?? '',
          type,
          subject,
          content,
          fromDate,
          toDate,
          description,
          emailId,
          notificationType: noficationBy,
          state: toDate && toDate < formatDate(new Date()) ? 'Expired' : 'Active',
        }),
      );

  web.get('/api/vts/company/branch/assets/maintenance/:owner', ({ params }) =>
    list(JSON.parse(params.owner).companyID),
  );

  web.post<'companyId'>('/device/maintenancedata', ({ body }) => list(body.companyId));

  web.post<Entry>('/device/maintenance', ({ body }) => {
    if (body.methodOf !== 'edit') {
      all.push({ ...body, eventId: String(++last) });
      return 'success';
    }
    all = all.map(reminder => (reminder.eventId === body.eventId ? body : reminder));
    return 'updated';
  });

  web.delete('/device/deletemaintenance', ({ query }) => {
    all = all.filter(({ eventId }) => eventId !== query.eventId);
    return 'deleted';
  });
}
