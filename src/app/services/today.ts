import { effect, signal, untracked } from '@angular/core';
import { parseDay, isoDate, isoDateUtc } from './dates';

const day = signal(isoDate());
const utcDay = signal(isoDateUtc(new Date()));
const isBeforeNoon = () => new Date().getHours() < 12;
const morning = signal(isBeforeNoon());

// A timer for midnight itself would be late by as long as the computer has slept.
setInterval(() => {
  // Lists ask for the new day at once, and a computer that wakes up has no network for some seconds.
  if (!navigator.onLine) return;
  day.set(isoDate());
  utcDay.set(isoDateUtc(new Date()));
  morning.set(isBeforeNoon());
}, 10_000);

/**
 * Today's date, for what may still be on the screen tomorrow: whoever reads it follows it, and lists load again. What
 * somebody has asked for or typed stays as it is; that takes `dayText()`.
 */
export const today = day.asReadonly();

/** Whether a day that a server has written is over. What is no date is not. */
export const isPast = (text?: string | null) => parseDay(text) < parseDay(today());

/** The same for alerts, which go by the UTC date. */
export const utcToday = utcDay.asReadonly();

/** Whether today's noon is still to come. */
export const isMorning = morning.asReadonly();

/** Acts when a new day has begun, for as long as the component is there. */
export function onNewDay(act: () => unknown) {
  const first = today();
  effect(() => {
    if (today() !== first) untracked(act);
  });
}
