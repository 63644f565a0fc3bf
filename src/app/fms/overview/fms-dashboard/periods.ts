import { addDays, isoDate } from '@app/services/dates';

export const periods = ['Yesterday', 'Last 7 Days', '1 Month'] as const;
export type Period = (typeof periods)[number];

/**
 * Returns the first and the last day of a period. If last month was too short to contain today's date, "1 Month" starts
 * in the first days of this month.
 */
export function getPeriodDates(period: Period, today: Date) {
  const yesterday = isoDate(addDays(today, -1));
  const monthAgo = new Date(today.getFullYear(), today.getMonth() - 1, today.getDate());
  return {
    Yesterday: { fdate: yesterday, tdate: yesterday },
    'Last 7 Days': { fdate: isoDate(addDays(today, -7)), tdate: isoDate(today) },
    '1 Month': { fdate: isoDate(monthAgo), tdate: isoDate(today) },
  }[period];
}
