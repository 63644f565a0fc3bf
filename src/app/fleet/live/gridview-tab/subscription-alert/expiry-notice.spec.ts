import { expect, it } from 'vitest';
import { isNoticeDue } from './expiry-notice';

it.each([
  ['Expired', 24, 9, undefined, true],
  ['Expired', 24, 23, 9, false],
  ['Active', 6, 5, undefined, false],
  ['Active', '6 hours', 6, undefined, true],
  ['Expired', 3, 3, 0, true],
  ['Expired', undefined, 23, 0, false],
])(
  "%s, every %s hours, now %i o'clock, last notice at %s: due is %s",
  (message, interval, currentHour, lastNoticeHour, isDue) => {
    expect(isNoticeDue({ message, interval }, currentHour, lastNoticeHour)).toBe(isDue);
  },
);
