import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import type { Question } from '@app/blocks/questions';
import { post, remove } from '@app/services/server/request';
import { Session, User } from '@app/services/session/session';

/** A reminder about an expiring document or an upcoming service. */
export interface Reminder {
  eventId: number;
  vin?: string;
  plateNo: string;
  type: string;
  /** The document number, labelled "ID number" in the form. */
  subject: string;
  /** The issuer of the document, labelled "Provider" in the form. */
  content: string;
  fromDate: string;
  toDate: string;
  description: string;
  /** Up to two e-mail addresses, in the format that `joinEmails` returns. */
  emailId: string;
  /** "push", or "push#email" if the reminder is also sent by e-mail. */
  notificationType: string;
  state: string;
}

const typesWithProvider = [
  'Insurance',
  'Pollution',
  'RC',
  'Permit',
  'Fitness Certificate',
  'Green Tax/Road Tax',
  'Speed governor',
];
const renewalTypes = [...typesWithProvider, 'FC', 'Tax'];
const serviceTypes = [
  'National Permit',
  'Tyre Change',
  'Odometer',
  'Brake Fluid',
  'Air Filter',
  'Fuel Filter',
  'General Service',
];

export const alertTypes = [...renewalTypes, ...serviceTypes];
export const isRenewalType = (type: string) => renewalTypes.includes(type);
/**
 * Whether this type of reminder has a provider. Also `true` if no type has been selected yet, so that the form shows
 * the field at first.
 */
export const hasProvider = (type: string) => !type || typesWithProvider.includes(type);

/** Whether the company's notification channels include e-mail. An empty list allows all channels. */
export const includesEmail = (channels: string[]) => !channels.length || channels.some(name => /mail/i.test(name));

const missingFirstEmail = '--';
/** What the server stores for a reminder without e-mail addresses. */
export const emptyEmailList = ',';

/**
 * Joins a reminder's e-mail addresses with a comma, which is how the server stores them. If only the first one is
 * missing, "--" takes its place.
 */
export function joinEmails(email1: string, email2: string) {
  if (!email1 && !email2) return emptyEmailList;
  if (!email2) return email1;
  return `${email1 || missingFirstEmail},${email2}`;
}

export function splitEmails(joinedEmails?: string | null) {
  const [email1 = '', email2 = ''] = (joinedEmails ?? '').split(',');
  return { email1: email1 === missingFirstEmail ? '' : email1, email2 };
}

export const deletionQuestion: Question = { header: 'Delete', message: 'Are you sure you want to delete?' };

export const buildRemindersRequest = ({ companyId, userId: branchId }: User) =>
  post('/device/maintenancedata', { companyId, branchId, eventId: 'all' });

export function createReminderDeletion(): Deletion<Reminder> {
  const session = inject(Session);
  return {
    request: ({ eventId }) => remove('/device/deletemaintenance', { eventId }, { body: eventId }),
    successMessage: 'Deleted successfully',
    verifyInList: { listRequest: () => buildRemindersRequest(session.user()), idField: 'eventId' },
  };
}
