import { effect, signal, untracked } from '@angular/core';
import { parseDay, toIsoDate, toIsoDateUtc } from './dates';

const currentDay = signal('');
const currentUtcDay = signal('');
const isBeforeNoon = signal(false);

function readClock() {
  const now = new Date();
  currentDay.set(toIsoDate(now));
  currentUtcDay.set(toIsoDateUtc(now));
  isBeforeNoon.set(now.getHours() < 12);
}
readClock();

// Read the clock regularly, because a single timer for midnight would be late if the computer sleeps.
setInterval(() => {
  // Lists reload as soon as the date changes, so wait for the network: a computer that wakes up is offline at first.
  if (navigator.onLine) readClock();
}, 10_000);

/**
 * Today's date, "yyyy-MM-dd". The signal changes at midnight, so lists that read it reload. For values that must not
 * change while they are shown, such as the default of a form field, use `toIsoDate()`.
 */
export const today = currentDay.asReadonly();

/** Whether a date from a server is before today. `false` for texts that aren't a date. */
export const isPast = (text?: string | null) => parseDay(text) < parseDay(today());

/** Today's date in UTC, "yyyy-MM-dd". The servers use UTC dates for alerts. */
export const utcToday = currentUtcDay.asReadonly();

export const isMorning = isBeforeNoon.asReadonly();

/** Calls a function at the start of each new day, until the calling component is destroyed. */
export function onNewDay(callback: () => unknown) {
  const initialDay = today();
  effect(() => {
    // Effects also run once when they're created, even though no new day has started yet.
    if (today() !== initialDay) untracked(callback);
  });
}
