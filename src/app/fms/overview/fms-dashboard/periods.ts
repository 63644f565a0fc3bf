import { addDays, isoDate } from '@app/services/dates';

export const periods = ['Yesterday', 'Last 7 Days', '1 Month'] as const;
export type Period = (typeof periods)[number];

/**
 * Returns the first and the last day of a period. If last month was too short to contain today's date, "1 Month" starts
 * in the first days of this month.
 */
export function getPeriodDates(period: Period, today: Date) {
  switch (period) {
    case 'Yesterday': {
      const yesterday = isoDate(addDays(today, -1));
      return { fdate: yesterday, tdate: yesterday };
    }
    case 'Last 7 Days':
      return { fdate: isoDate(addDays(today, -7)), tdate: isoDate(today) };
    case '1 Month': {
      const monthAgo = new Date(today.getFullYear(), today.getMonth() - 1, today.getDate());
      return { fdate: isoDate(monthAgo), tdate: isoDate(today) };
    }
  }
}
