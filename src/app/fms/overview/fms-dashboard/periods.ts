import { addDays, isoDate } from '@app/services/dates';

export const periods = ['Yesterday', 'Last 7 Days', '1 Month'] as const;
export type Period = (typeof periods)[number];

/** The first and the last day of a period. A month ago that had no such day runs on into the next one. */
export function daysOf(period: Period, today: Date) {
  const yesterday = isoDate(addDays(today, -1));
  const monthAgo = new Date(today.getFullYear(), today.getMonth() - 1, today.getDate());
  return {
    Yesterday: { fdate: yesterday, tdate: yesterday },
    'Last 7 Days': { fdate: isoDate(addDays(today, -7)), tdate: isoDate(today) },
    '1 Month': { fdate: isoDate(monthAgo), tdate: isoDate(today) },
  }[period];
}
