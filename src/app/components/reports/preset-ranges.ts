import { addDays, toIsoDate, getMonthRange } from '@app/services/dates';

const presets = [
  { name: 'customRange', label: 'Custom' },
  { name: 'yesterday', label: 'Yesterday' },
  { name: 'last7days', label: 'Last 7 days' },
  { name: 'thisMonth', label: 'This month' },
];

interface PresetOptions {
  /** Whether to leave out today, so that ranges end yesterday at the latest. */
  pastDaysOnly?: boolean;
}

export function getPresets(today: Date, { pastDaysOnly }: PresetOptions = {}) {
  // Without today, "This month" would be empty on the first day of the month.
  const isMonthEmpty = pastDaysOnly && today.getDate() === 1;
  return presets.filter(({ name }) => name !== 'thisMonth' || !isMonthEmpty);
}

/** Returns the first and last day of a range, with times that cover both days completely. */
export function getPresetRange(presetName: string, today: Date, { pastDaysOnly }: PresetOptions = {}) {
  const buildRange = (from: Date, to: Date) => ({
    fromDate: toIsoDate(from),
    fromTime: '00:00:00',
    toDate: toIsoDate(to),
    toTime: '23:59:59',
  });
  const yesterday = addDays(today, -1);
  if (presetName === 'yesterday') return buildRange(yesterday, yesterday);
  if (presetName === 'last7days') return buildRange(addDays(today, -7), yesterday);
  if (presetName === 'thisMonth') {
    const { from, to } = getMonthRange(today);
    return buildRange(from, pastDaysOnly ? yesterday : to);
  }
  // For a custom range, the user enters the dates. Leave out the times, so the form keeps its current ones.
  return { fromDate: '', toDate: '' };
}
