import { addDays, parseDay, isoDate, monthRange } from '@app/services/dates';
import { today } from '@app/services/today';

type FindRange = (today: Date) => [from: Date, to: Date];

/**
 * Creates a set of named periods. `customName` is the name of an additional period, for which the user enters the first
 * and the last day.
 */
function createPeriods<Name extends string, CustomName extends string>(
  rangesByName: Record<Name, FindRange>,
  customName: CustomName,
) {
  return {
    names: [...Object.keys(rangesByName), customName] as (Name | CustomName)[],
    /**
     * Returns the first and the last day of a period; `undefined` if the user enters them. In a reactive context, the
     * result is updated at midnight unless `day` is given.
     */
    findRange(name: Name | CustomName, day?: Date) {
      if (name === customName) return undefined;
      const [from, to] = rangesByName[name as Name](day ?? parseDay(today()));
      return { fromdate: isoDate(from), todate: isoDate(to) };
    },
  };
}

export const activationPeriods = createPeriods(
  {
    Today: day => [day, day],
    Yesterday: day => [addDays(day, -1), addDays(day, -1)],
    // From Sunday to Saturday, even if Saturday is in the future.
    'This week': day => [addDays(day, -day.getDay()), addDays(day, 6 - day.getDay())],
    // From Sunday to Saturday. On a Sunday, this is the week before the one that ended yesterday.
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

export const cardEndPeriods = createPeriods(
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
