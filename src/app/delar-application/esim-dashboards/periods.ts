import { addDays, parseDay, isoDate, monthRange } from '@app/services/dates';
import { today } from '@app/services/today';

type Period = (today: Date) => [from: Date, to: Date];

/** Periods that people choose by their names, beside a range of days of their own. */
function periods<Name extends string, Own extends string>(named: Record<Name, Period>, own: Own) {
  return {
    names: [...Object.keys(named), own] as (Name | Own)[],
    /** The first and the last day, which go on at midnight. A range of one's own has none yet. */
    daysOf(name: Name | Own, day?: Date) {
      if (name === own) return undefined;
      const [from, to] = named[name as Name](day ?? parseDay(today()));
      return { fromdate: isoDate(from), todate: isoDate(to) };
    },
  };
}

export const activationPeriods = periods(
  {
    Today: day => [day, day],
    Yesterday: day => [addDays(day, -1), addDays(day, -1)],
    // From Sunday to Saturday, also when that is yet to come.
    'This week': day => [addDays(day, -day.getDay()), addDays(day, 6 - day.getDay())],
    // Who asks on a Sunday means the week before the one that ended yesterday.
    'Last week': day => {
      const from = addDays(day, -(day.getDay() || 7) - 7);
      return [from, addDays(from, 6)];
    },
    'This month': day => [monthRange(day).from, day],
    'Last month': day => {
      const { from, to } = monthRange(addDays(monthRange(day).from, -1));
      return [from, to];
    },
  },
  'Custom',
);

export const endPeriods = periods(
  {
    'Expired This Month': day => [monthRange(day).from, day],
    'Ending This Month': day => [day, monthRange(day).to],
    'Ending Next Month': day => {
      const { from, to } = monthRange(addDays(monthRange(day).to, 1));
      return [from, to];
    },
  },
  'Custom Range',
);
