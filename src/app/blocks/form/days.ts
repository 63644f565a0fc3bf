import { createMetadataKey, MAX, metadata, MIN, required, SchemaPath, validate } from '@angular/forms/signals';
import { addDays, parseDay, toIsoDate } from '@app/services/dates';
import { today } from '@app/services/today';

/** The first and last day that a date field offers. */
const minDayKey = createMetadataKey<string | undefined>();
const maxDayKey = createMetadataKey<string | undefined>();

const getBrowserDay = () => parseDay(today());

/** Call this in a form rule to rerun the rule at midnight, even if it reads no other signal. */
const rerunAtMidnight = () => void today();

interface UpToTodayOptions {
  excludesToday?: () => boolean;
  /** Returns the current day. Defaults to the browser's day, which may differ from a vehicle's. */
  getToday?: () => Date;
}

/**
 * Form rule: the day can't be in the future. A saved day is only checked once the user changes it, because the clock of
 * the user who saved it may have been different.
 */
export function upToToday(
  day: SchemaPath<string>,
  { excludesToday = () => false, getToday = getBrowserDay }: UpToTodayOptions = {},
) {
  const findLatestDay = () => {
    rerunAtMidnight();
    const latestDay = excludesToday() ? addDays(getToday(), -1) : getToday();
    return toIsoDate(latestDay);
  };
  metadata(day, maxDayKey, findLatestDay);
  metadata(day, MAX, () => maxDayKey);
  validate(day, ({ value, state }) => {
    const isInRange = value() <= findLatestDay();
    const hasUserChanged = state.dirty();
    if (isInRange || !hasUserChanged) return undefined;
    return { kind: 'day', message: excludesToday() ? 'This day is not over yet' : 'This date is in the future' };
  });
}

/** Form rule: the day can't be in the future or more than `days` days ago. */
export function upToDaysAgo(day: SchemaPath<string>, days: number) {
  const findEarliestDay = () => toIsoDate(addDays(getBrowserDay(), -days));
  upToToday(day);
  metadata(day, minDayKey, findEarliestDay);
  metadata(day, MIN, () => minDayKey);
  validate(day, ({ value }) =>
    value() && value() < findEarliestDay()
      ? { kind: 'day', message: `This date is more than ${days} days ago` }
      : undefined,
  );
}

/**
 * Limits a date field's picker to today and later. Earlier dates aren't rejected, so a saved date in the past stays
 * valid.
 */
export function fromToday(day: SchemaPath<string>) {
  metadata(day, minDayKey, today);
  metadata(day, MIN, () => minDayKey);
}

/** Form rule: both ends of a date range are required, and `to` can't be earlier than `from`. */
export function requireDateRange(from: SchemaPath<string>, to: SchemaPath<string>) {
  required(from);
  required(to);
  notBefore(from, to);
}

/** Form rule: `to` can't be earlier than `from`. An empty `to` passes, so add `required` if it's mandatory. */
export function notBefore(from: SchemaPath<string>, to: SchemaPath<string>) {
  metadata(to, minDayKey, ({ valueOf }) => valueOf(from) || undefined);
  metadata(to, MIN, () => minDayKey);
  validate(to, ({ value, valueOf }) =>
    value() && value() < valueOf(from) ? { kind: 'day', message: 'The end date is before the start date' } : undefined,
  );
}
