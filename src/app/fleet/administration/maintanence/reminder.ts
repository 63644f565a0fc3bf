import { inject, Injectable } from '@angular/core';
import { Answers, anyText } from '@app/blocks/answers';
import type { Question } from '@app/blocks/questions';
import { remove } from '@app/services/server/request';

/** Of a paper that runs out, or of a service that is due. */
export interface Reminder {
  eventId: number;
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

/** A missing first address is written as two dashes, and none at all as a lone comma. */
export const joinEmails = (first: string, second: string) => (second ? `${first || '--'},${second}` : first || ',');

/** Asked before a reminder is deleted. */
export const reminderDeletion: Question = { header: 'Delete', message: 'Are you sure you want to delete?' };

@Injectable({ providedIn: 'root' })
export class ReminderDeletion {
  private readonly answers = inject(Answers);

  /** Tells whether the reminder is gone. */
  delete({ eventId }: Reminder) {
    return this.answers.tell(remove('/device/deletemaintenance', { eventId }, eventId), {
      accepted: anyText('Deleted successfully'),
      silence: 'Try again',
      by: 'toast',
    });
  }
}
