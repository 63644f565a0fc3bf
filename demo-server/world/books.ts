/** Bookkeeping calculations for hauliers. Lists, charts and reports share them, so that their figures match. */
import type { Entry as ListedEntry } from '@app/components/books/entry';
import type { EntrySummary } from '@app/components/books/summary';
import type { Trip as ListedTrip } from '@app/components/books/trip';
import type { Entry, EntryGroup, Trip, TripEnd, World } from '../world.ts';

/**
 * Whether one of the company's vehicles has this plate number. If a record is being edited, its previous plate number
 * is valid too, since the vehicle may have a new one by now.
 */
export const isPlateOfCompany = (
  world: World,
  companyId: string,
  plateNo: string,
  editedRecord?: { plateNo: string },
) => editedRecord?.plateNo === plateNo || world.fleet(companyId).some(({ record }) => record.plateNo === plateNo);

/** Returns the date part of a timestamp like "2026-01-05 10:30:00". */
const getDate = (time: string) => time.slice(0, 10);

/** Returns a company's entries from `fromDate` to `toDate`, inclusive. */
export const listEntriesBetween = (world: World, companyId: string, fromDate: string, toDate: string) =>
  world.entries
    .filterBy('companyId', companyId)
    .filter(({ time }) => getDate(time) >= fromDate && getDate(time) <= toDate);

/** Returns a company's trips that overlap with the period, even if they started earlier or ended later. */
export const listTripsBetween = (world: World, companyId: string, fromDate: string, toDate: string) =>
  world.trips.filterBy('companyId', companyId).filter(({ start, end }) => {
    const isCompleted = end.time !== '';
    return getDate(start.time) <= toDate && (!isCompleted || getDate(end.time) >= fromDate);
  });

export const listTripEntries = (world: World, { companyId, name }: Pick<Trip, 'companyId' | 'name'>) =>
  world.entries.filterBy('tripName', name).filter(entry => entry.companyId === companyId);

const isIncome = ({ transaction }: EntryGroup) => transaction === 'Income';
export const selectIncomes = (entries: readonly Entry[]) => entries.filter(({ group }) => isIncome(group));
export const selectExpenses = (entries: readonly Entry[]) => entries.filter(({ group }) => !isIncome(group));

/** Returns income minus expenses. We add up whole cents to avoid floating-point rounding errors. */
export const calculateBalanceInCents = (entries: readonly Entry[]) =>
  entries.reduce((balance, { amount, group }) => {
    const cents = Math.round(Number(amount) * 100);
    return isIncome(group) ? balance + cents : balance - cents;
  }, 0);

/** Formats cents as an amount without a sign, e.g. "12.50". */
export const formatUnsignedAmount = (cents: number) => (Math.abs(cents) / 100).toFixed(2);

/** Formats cents as an amount with a sign, e.g. "+12.50" or "-12.50". Zero has no sign. */
export function formatSignedAmount(cents: number) {
  const sign = cents > 0 ? '+' : '-';
  return cents ? sign + formatUnsignedAmount(cents) : formatUnsignedAmount(cents);
}

export function summarizeEntries(entries: readonly Entry[]): EntrySummary {
  const [incomes, expenses] = [selectIncomes(entries), selectExpenses(entries)];
  const balance = calculateBalanceInCents(entries);
  return {
    TotalExpense: Number(formatUnsignedAmount(calculateBalanceInCents(expenses))),
    TotalExpenseCount: expenses.length,
    TotalIncome: Number(formatUnsignedAmount(calculateBalanceInCents(incomes))),
    TotalIncomeCount: incomes.length,
    List: balance < 0 ? 'Loss' : 'Profit',
    value: formatUnsignedAmount(balance),
  };
}

export const toListedEntry = ({ id, plateNo, tripName, group, amount, time, description }: Entry): ListedEntry => ({
  id,
  vin: plateNo,
  tripname: tripName,
  incomeandexpense: group.name,
  cost: amount,
  transactiondt: time,
  description,
});

export function toListedTrip(world: World, trip: Trip): ListedTrip {
  const { id, plateNo, name, start, end } = trip;
  const entries = listTripEntries(world, trip);
  const isCompleted = !!end.time;
  const hasDistance = !!start.odometer && !!end.odometer;
  return {
    id,
    vin: plateNo,
    tripname: name,
    startlocation: start.place,
    startdate: start.time,
    startodometer: start.odometer,
    endlocation: end.place,
    enddate: end.time,
    endodometer: end.odometer,
    distance: hasDistance ? String(Number(end.odometer) - Number(start.odometer)) : '',
    duration: isCompleted ? formatTripDuration(start, end) : '',
    cost: entries.length ? formatSignedAmount(calculateBalanceInCents(entries)) : '',
    status: isCompleted ? 'Completed' : 'Open',
  };
}

/** Returns a duration like "26 h 5 min". */
function formatTripDuration(start: TripEnd, end: TripEnd) {
  const minutes = Math.round((parseTripTime(end) - parseTripTime(start)) / 60_000);
  return `${Math.floor(minutes / 60)} h ${minutes % 60} min`;
}

/** Returns the timestamp in milliseconds. If only a date was entered, we assume midnight. */
function parseTripTime({ time }: TripEnd) {
  const isDateOnly = !time.includes(':');
  return Date.parse(isDateOnly ? `${time} 00:00` : time);
}
