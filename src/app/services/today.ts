import { effect, signal, untracked } from '@angular/core';
import { parseDay, isoDate, isoDateUtc } from './dates';

const day = signal(isoDate());
const utcDay = signal(isoDateUtc(new Date()));
const isBeforeNoon = () => new Date().getHours() < 12;
const morning = signal(isBeforeNoon());

// Check regularly, because a single timer for midnight would be late if the computer sleeps.
setInterval(() => {
  // Wait for the network, because lists reload as soon as the date changes, and a computer that wakes up is offline at
  // first.
  if (!navigator.onLine) return;
  day.set(isoDate());
  utcDay.set(isoDateUtc(new Date()));
  morning.set(isBeforeNoon());
}, 10_000);

/**
 * Today's date, "yyyy-MM-dd". The signal changes at midnight, so lists that read it reload. For values that must not
 * change while they are shown, such as the default of a form field, use `isoDate()`.
 */
export const today = day.asReadonly();

/** Whether a date from a server is before today. `false` for texts that aren't a date. */
export const isPast = (text?: string | null) => parseDay(text) < parseDay(today());

/** Today's date in UTC, for alerts. */
export const utcToday = utcDay.asReadonly();

/** Whether it is before noon. */
export const isMorning = morning.asReadonly();

/** Calls a function at the start of each new day, until the calling component is destroyed. */
export function onNewDay(callback: () => unknown) {
  const initialDay = today();
  effect(() => {
    if (today() !== initialDay) untracked(callback);
  });
}
