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

// Poll the clock, because a timer set for midnight would fire late if the computer has been asleep.
setInterval(() => {
  // Some pages reload their data as soon as the date changes. A computer that has just woken up may still be offline,
  // so wait for the network.
  if (navigator.onLine) readClock();
}, 10_000);

/**
 * Today's date as "yyyy-MM-dd". The signal changes after midnight, so any resource that reads it reloads. For values
 * that mustn't change while they're on the screen, such as a form field's default, use `toIsoDate()` instead.
 */
export const today = currentDay.asReadonly();

/** Whether a date from a server is before today. `false` if it's missing or isn't a valid date. */
export const isPast = (text?: string | null) => parseDay(text) < parseDay(today());

/** Today's date in UTC as "yyyy-MM-dd". Use it instead of the local date to request today's alerts. */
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
