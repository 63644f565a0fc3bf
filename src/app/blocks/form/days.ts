import { createMetadataKey, MAX, metadata, MIN, required, SchemaPath, validate } from '@angular/forms/signals';
import { addDays, parseDay, toIsoDate } from '@app/services/dates';
import { today } from '@app/services/today';

/** Metadata of a date field: the first and the last day that it offers. */
const minDayKey = createMetadataKey<string | undefined>();
const maxDayKey = createMetadataKey<string | undefined>();

const getBrowserDay = () => parseDay(today());

/** Rules that call this run again at midnight, even if they read no other signal. */
const rerunAtMidnight = () => void today();

interface UpToTodayOptions {
  /** Whether the latest allowed day is yesterday. */
  excludesToday?: () => boolean;
  /** Returns the current day, which for a vehicle may differ from the browser's. */
  getToday?: () => Date;
}

/**
 * Form rule: the day must not be in the future. A stored day is only checked after the user has changed it, because the
 * clock of the user who saved it may have been different.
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

/** Form rule: the day must be today or at most `days` days ago. */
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

/** Makes a date field offer only days from today on. A stored day that has passed is still valid. */
export function fromToday(day: SchemaPath<string>) {
  metadata(day, minDayKey, today);
  metadata(day, MIN, () => minDayKey);
}

/** Form rule: the first and the last day of a range are both required, and in order. */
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
