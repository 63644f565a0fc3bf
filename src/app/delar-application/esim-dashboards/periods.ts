import { addDays, parseDay, toIsoDate, getMonthRange } from '@app/services/dates';
import { today } from '@app/services/today';

type FindRange = (today: Date) => [from: Date, to: Date];

/** Creates a set of named periods. `customName` is an extra option that lets the user enter the first and last day. */
function createPeriods<Name extends string, CustomName extends string>(
  rangesByName: Record<Name, FindRange>,
  customName: CustomName,
) {
  return {
    names: [...Object.keys(rangesByName), customName] as (Name | CustomName)[],
    /**
     * Returns the first and last day of a period, or `undefined` if the user enters them. Without `day`, this reads the
     * `today` signal, so computed ranges update at midnight.
     */
    findRange(name: Name | CustomName, day?: Date) {
      if (name === customName) return undefined;
      const [from, to] = rangesByName[name as Name](day ?? parseDay(today()));
      return { fromdate: toIsoDate(from), todate: toIsoDate(to) };
    },
  };
}

const findPreviousMonth: FindRange = day => {
  const lastDayOfPreviousMonth = addDays(getMonthRange(day).from, -1);
  const { from, to } = getMonthRange(lastDayOfPreviousMonth);
  return [from, to];
};

const findNextMonth: FindRange = day => {
  const firstDayOfNextMonth = addDays(getMonthRange(day).to, 1);
  const { from, to } = getMonthRange(firstDayOfNextMonth);
  return [from, to];
};

/** Returns the current week, from Sunday to Saturday, even if part of it is in the future. */
const findThisWeek: FindRange = day => {
  const sunday = addDays(day, -day.getDay());
  return [sunday, addDays(sunday, 6)];
};

/** Returns last week, from Sunday to Saturday. On a Sunday, that's the week before the one that ended yesterday. */
const findLastWeek: FindRange = day => {
  const isSunday = day.getDay() === 0;
  const latestSunday = addDays(day, isSunday ? -7 : -day.getDay());
  return [addDays(latestSunday, -7), addDays(latestSunday, -1)];
};

export const activationPeriods = createPeriods(
  {
    Today: day => [day, day],
    Yesterday: day => [addDays(day, -1), addDays(day, -1)],
    'This week': findThisWeek,
    'Last week': findLastWeek,
    'This month': day => [getMonthRange(day).from, day],
    'Last month': findPreviousMonth,
  },
  'Custom',
);

export const cardEndPeriods = createPeriods(
  {
    'Expired This Month': day => [getMonthRange(day).from, day],
    'Ending This Month': day => [day, getMonthRange(day).to],
    'Ending Next Month': findNextMonth,
  },
  'Custom Range',
);
