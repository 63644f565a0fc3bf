import { addDays, isoDate, monthRange } from '@app/services/dates';

const presets = [
  ['customRange', 'Custom'],
  ['yesterday', 'Yesterday'],
  ['last7days', 'Last 7 days'],
  ['thisMonth', 'This month'],
];

/** On its first day, a month has none that is over. */
export const getPresets = (today: Date, isOfPast = false) =>
  presets.filter(([preset]) => preset !== 'thisMonth' || !isOfPast || today.getDate() > 1);

/**
 * The days that a range stands for, from the first minute to the last; both are empty where the user names them. With
 * `isOfPast` all of them are over.
 */
export function getPresetRange(preset: string, today: Date, isOfPast = false) {
  const range = (from: Date, to: Date) => ({
    fromDate: isoDate(from),
    fromTime: '00:00:00',
    toDate: isoDate(to),
    toTime: '23:59:59',
  });
  const yesterday = addDays(today, -1);
  if (preset === 'yesterday') return range(yesterday, yesterday);
  if (preset === 'last7days') return range(addDays(today, -7), yesterday);
  if (preset === 'thisMonth') return range(monthRange(today).from, isOfPast ? yesterday : monthRange(today).to);
  return { fromDate: '', toDate: '' };
}
