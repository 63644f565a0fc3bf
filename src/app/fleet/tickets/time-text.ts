import { momentText } from '@app/services/dates';

/** The helpdesk writes its times in UTC. */
export function timeText(time?: string | null) {
  const date = new Date(time ?? '');
  return isNaN(date.getTime()) ? (time ?? '') : momentText(date);
}
