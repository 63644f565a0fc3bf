import { addDays, isoDate, monthRange } from '@app/services/dates';

const presets = [
  ['customRange', 'Custom'],
  ['yesterday', 'Yesterday'],
  ['last7days', 'Last 7 days'],
  ['thisMonth', 'This month'],
];

/** Returns the ranges to choose from. On the first day of a month, "This month" has no past days to offer. */
export const getPresets = (today: Date, pastDaysOnly = false) =>
  presets.filter(([preset]) => preset !== 'thisMonth' || !pastDaysOnly || today.getDate() > 1);

/**
 * Returns the first and the last day of a range, with the times for whole days. The days of the custom range are empty,
 * because the user enters them. With `pastDaysOnly`, the range ends yesterday.
 */
export function getPresetRange(preset: string, today: Date, pastDaysOnly = false) {
  const toRange = (from: Date, to: Date) => ({
    fromDate: isoDate(from),
    fromTime: '00:00:00',
    toDate: isoDate(to),
    toTime: '23:59:59',
  });
  const yesterday = addDays(today, -1);
  if (preset === 'yesterday') return toRange(yesterday, yesterday);
  if (preset === 'last7days') return toRange(addDays(today, -7), yesterday);
  if (preset === 'thisMonth') {
    const { from, to } = monthRange(today);
    return toRange(from, pastDaysOnly ? yesterday : to);
  }
  return { fromDate: '', toDate: '' };
}
