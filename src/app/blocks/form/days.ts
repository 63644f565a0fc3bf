import { createMetadataKey, MAX, metadata, MIN, required, SchemaPath, validate } from '@angular/forms/signals';
import { addDays, parseDay, isoDate } from '@app/services/dates';
import { today } from '@app/services/today';

const first = createMetadataKey<string | undefined>();
const last = createMetadataKey<string | undefined>();

const thisDay = () => parseDay(today());

/**
 * A rule for a form: this day has come, or is over where it must be. The field offers no later one. A stored one that
 * nobody has touched may stay: who saved it may have another clock. A vehicle has its own present time.
 */
export function upToToday(day: SchemaPath<string>, mustBeOver = () => false, now = thisDay) {
  const latest = () => {
    // A vehicle's time is no signal, and the field goes on at midnight all the same.
    today();
    return isoDate(addDays(now(), mustBeOver() ? -1 : 0));
  };
  metadata(day, last, latest);
  metadata(day, MAX, () => last);
  validate(day, ({ value, state }) => {
    if (value() <= latest() || !state.dirty()) return undefined;
    return { kind: 'day', message: mustBeOver() ? 'This day is not over yet' : 'This date is in the future' };
  });
}

/** A rule for a form: this day is today or one of so many before it. The field offers no other. */
export function upToDaysAgo(day: SchemaPath<string>, days: number) {
  const earliest = () => isoDate(addDays(thisDay(), -days));
  upToToday(day);
  metadata(day, first, earliest);
  metadata(day, MIN, () => first);
  validate(day, ({ value }) =>
    value() && value() < earliest() ? { kind: 'day', message: `This date is more than ${days} days ago` } : undefined,
  );
}

/** For a form: the field offers days from today on. One that has passed since it was saved may stay. */
export function fromToday(day: SchemaPath<string>) {
  metadata(day, first, today);
  metadata(day, MIN, () => first);
}

/** A rule for a form: these are the first and the last day of a range. Neither may be missing. */
export function dateRange(from: SchemaPath<string>, to: SchemaPath<string>) {
  required(from);
  required(to);
  notBefore(from, to);
}

/** A rule for a form: the second day, where there is one, does not come before the first. */
export function notBefore(from: SchemaPath<string>, to: SchemaPath<string>) {
  metadata(to, first, ({ valueOf }) => valueOf(from) || undefined);
  metadata(to, MIN, () => first);
  validate(to, ({ value, valueOf }) =>
    value() && value() < valueOf(from) ? { kind: 'day', message: 'The end date is before the start date' } : undefined,
  );
}
