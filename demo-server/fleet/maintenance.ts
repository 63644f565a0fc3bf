import type { Reminder } from '@app/fleet/administration/maintanence/reminder';
import type { Routes } from '../routes.ts';
import { formatDate, daysFromNow, today } from '../dates.ts';
import type { World } from '../world.ts';

interface SentReminder {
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

/** Endpoints for reminders about expiring documents and vehicle maintenance. */
export function addReminderRoutes({ web }: Routes, world: World) {
  let reminders = createInitialReminders(world);
  let lastId = reminders.length;

  const listReminders = (companyId: string) =>
    reminders
      .filter(({ companyID }) => companyID === companyId)
      .map((reminder): Reminder => ({
        eventId: Number(reminder.eventId),
        vin: reminder.vin,
        plateNo: world.vehicle(reminder.vin)?.record.plateNo ?? '',
        type: reminder.type,
        subject: reminder.subject,
        content: reminder.content,
        fromDate: reminder.fromDate,
        toDate: reminder.toDate,
        description: reminder.description,
        emailId: reminder.emailId,
        notificationType: reminder.noficationBy,
        state: isExpired(reminder) ? 'Expired' : 'Active',
      }));

  web.get('/api/vts/company/branch/assets/maintenance/:owner', ({ params }) =>
    listReminders(JSON.parse(params.owner).companyID),
  );

  web.post<'companyId'>('/device/maintenancedata', ({ body }) => listReminders(body.companyId));

  web.post<SentReminder>('/device/maintenance', ({ body }) => {
    const isEdited = body.methodOf === 'edit';
    if (isEdited) {
      reminders = reminders.map(reminder => (reminder.eventId === body.eventId ? body : reminder));
      return 'updated';
    }
    reminders.push({ ...body, eventId: String(++lastId) });
    return 'success';
  });

  web.delete('/device/deletemaintenance', ({ query }) => {
    reminders = reminders.filter(({ eventId }) => eventId !== query.eventId);
    return 'deleted';
  });
}

const isExpired = ({ toDate }: SentReminder) => toDate !== '' && toDate < today();

function createInitialReminders(world: World) {
  // The app joins two e-mail addresses with a comma. If only the first is missing, "--" takes its place. If both are
  // missing, just the comma is left.
  const noEmailAddresses = ',';
  const reminders = [
    { type: 'Insurance', daysLeft: 40, emailId: 'fleet@acme.example' },
    { type: 'Permit', daysLeft: -3, emailId: '--,desk@acme.example' },
    { type: 'Tyre Change', daysLeft: 12, emailId: 'fleet@acme.example,desk@acme.example' },
    { type: 'General Service', daysLeft: 90, emailId: 'fleet@acme.example' },
    { type: 'RC', daysLeft: 200, emailId: noEmailAddresses },
  ];
  return reminders.map(({ type, daysLeft, emailId }, i): SentReminder => ({
    eventId: String(i + 1),
    methodOf: 'new',
    companyID: 'acme',
    branchID: 'u1',
    vin: world.fleet('acme').at(i)?.record.vin,
    type,
    subject: `${type.slice(0, 2).toUpperCase()}-${4101 + i}`,
    content: type === 'Insurance' ? 'Harbour Mutual' : '',
    fromDate: formatDate(daysFromNow(daysLeft - 365)),
    toDate: formatDate(daysFromNow(daysLeft)),
    description: '',
    alertBy: '7',
    emailId,
    noficationBy: emailId === noEmailAddresses ? 'push' : 'push#email',
  }));
}
