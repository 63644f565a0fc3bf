import { addDays, toIsoDate } from '@app/services/dates';

export const periods = ['Yesterday', 'Last 7 Days', '1 Month'] as const;
export type Period = (typeof periods)[number];

/** Returns the first and last day of a period, as query parameters for the server. */
export function getPeriodDates(period: Period, today: Date) {
  const lastDay = period === 'Yesterday' ? addDays(today, -1) : today;
  return { fdate: toIsoDate(findFirstDay(period, today)), tdate: toIsoDate(lastDay) };
}

function findFirstDay(period: Period, today: Date) {
  switch (period) {
    case 'Yesterday':
      return addDays(today, -1);
    case 'Last 7 Days':
      return addDays(today, -7);
    case '1 Month':
      // If last month is too short to have this day, `Date` rolls over into this month. On 31 May, for example, the
      // period starts on 1 May.
      return new Date(today.getFullYear(), today.getMonth() - 1, today.getDate());
  }
}
