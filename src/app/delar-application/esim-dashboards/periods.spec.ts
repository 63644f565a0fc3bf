/*
 * Checks the named periods against fixed days, so the results don't depend on when the tests run.
 * A row holds the period's name, the day that counts as today, and the expected first and last
 * day.
 */
import { expect, it } from 'vitest';
import { activationPeriods, cardEndPeriods } from './periods';

type Case<Name> = [name: Name, today: string, fromdate: string, todate: string];
/**
 * Without an offset, this is parsed as local time. Late in the evening, a detour through UTC would
 * give the next day in time zones behind UTC.
 */
const lateOn = (day: string) => new Date(`${day}T23:30`);

// 1 March 2026 is a Sunday and 7 March a Saturday, so the rows for 'This week' cover the middle
// and both ends of one week.
it.each<Case<(typeof activationPeriods.names)[number]>>([
  ['Today', '2026-03-05', '2026-03-05', '2026-03-05'],
  ['Yesterday', '2026-03-01', '2026-02-28', '2026-02-28'],
  ['This week', '2026-03-05', '2026-03-01', '2026-03-07'],
  ['This week', '2026-03-01', '2026-03-01', '2026-03-07'],
  ['This week', '2026-03-07', '2026-03-01', '2026-03-07'],
  ['Last week', '2026-03-05', '2026-02-22', '2026-02-28'],
  ['Last week', '2026-03-01', '2026-02-15', '2026-02-21'],
  ['This month', '2026-03-01', '2026-03-01', '2026-03-01'],
  ['Last month', '2026-01-31', '2025-12-01', '2025-12-31'],
])('the activation period “%s” on %s goes from %s to %s', (name, today, fromdate, todate) => {
  expect(activationPeriods.findRange(name, lateOn(today))).toEqual({ fromdate, todate });
});

// Starting from 31 January guards against month arithmetic that overflows a short February, and
// December checks the step into the next year.
it.each<Case<(typeof cardEndPeriods.names)[number]>>([
  ['Expired This Month', '2026-01-31', '2026-01-01', '2026-01-31'],
  ['Ending This Month', '2026-02-10', '2026-02-10', '2026-02-28'],
  ['Ending Next Month', '2026-01-31', '2026-02-01', '2026-02-28'],
  ['Ending Next Month', '2026-12-05', '2027-01-01', '2027-01-31'],
])('the card end period “%s” on %s goes from %s to %s', (name, today, fromdate, todate) => {
  expect(cardEndPeriods.findRange(name, lateOn(today))).toEqual({ fromdate, todate });
});
