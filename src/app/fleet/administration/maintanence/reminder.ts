import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import type { Question } from '@app/blocks/questions';
import { post, remove } from '@app/services/server/request';
import { Session, User } from '@app/services/session/session';

/** A reminder of an expiring document or a due service. */
export interface Reminder {
  eventId: number;
  vin?: string;
  plateNo: string;
  type: string;
  /** Number of the document. */
  subject: string;
  /** Issuer of the document. */
  content: string;
  fromDate: string;
  toDate: string;
  description: string;
  /** One or two e-mail addresses, in the format of `joinEmails`. */
  emailId: string;
  /** "push", or "push#email" */
  notificationType: string;
  state: string;
}

const withProvider = [
  'Insurance',
  'Pollution',
  'RC',
  'Permit',
  'Fitness Certificate',
  'Green Tax/Road Tax',
  'Speed governor',
];
const renewals = [...withProvider, 'FC', 'Tax'];
const services = [
  'National Permit',
  'Tyre Change',
  'Odometer',
  'Brake Fluid',
  'Air Filter',
  'Fuel Filter',
  'General Service',
];

export const alertTypes = [...renewals, ...services];
export const isRenewal = (type: string) => renewals.includes(type);
export const hasProvider = (type: string) => !type || withProvider.includes(type);

/** Reminders are always sent as push notifications. E-mail is available too, unless the server's list omits it. */
export const haveEmail = (channels: string[]) => !channels.length || channels.some(name => /mail/i.test(name));

/** The server expects "--" for a missing first address, and "," if there is no address at all. */
export const joinEmails = (first: string, second: string) => (second ? `${first || '--'},${second}` : first || ',');

export function splitEmails(joined?: string | null) {
  const [email1 = '', email2 = ''] = (joined ?? '').split(',');
  return { email1: email1 === '--' ? '' : email1, email2 };
}

/** Confirmation question before a reminder is deleted. */
export const deletionQuestion: Question = { header: 'Delete', message: 'Are you sure you want to delete?' };

export const companyReminders = ({ companyId, userId: branchId }: User) =>
  post('/device/maintenancedata', { companyId, branchId, eventId: 'all' });

export function reminderDeletion(): Deletion<Reminder> {
  const session = inject(Session);
  return {
    request: ({ eventId }) => remove('/device/deletemaintenance', { eventId }, eventId),
    successMessage: 'Deleted successfully',
    verifyInList: { listRequest: () => companyReminders(session.user()), idField: 'eventId' },
  };
}
