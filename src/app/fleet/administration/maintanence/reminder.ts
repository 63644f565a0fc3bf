import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import type { Question } from '@app/blocks/questions';
import { post, remove } from '@app/services/server/request';
import { Session, User } from '@app/services/session/session';

/** Of a paper that runs out, or of a service that is due. */
export interface Reminder {
  eventId: number;
  vin?: string;
  plateNo: string;
  type: string;
  /** The number of the paper. */
  subject: string;
  /** Who issued it. */
  content: string;
  fromDate: string;
  toDate: string;
  description: string;
  /** One or two addresses, joined as `joinEmails` does. */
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

/** Reminders are always pushed. They can come by e-mail too, unless the server lists its channels without it. */
export const haveEmail = (channels: string[]) => !channels.length || channels.some(name => /mail/i.test(name));

/** A missing first address is written as two dashes, and none at all as a lone comma. */
export const joinEmails = (first: string, second: string) => (second ? `${first || '--'},${second}` : first || ',');

export function splitEmails(joined?: string | null) {
  const [email1 = '', email2 = ''] = (joined ?? '').split(',');
  return { email1: email1 === '--' ? '' : email1, email2 };
}

/** Asked before a reminder is deleted. */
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
