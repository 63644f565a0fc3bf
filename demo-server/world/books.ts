/** What hauliers have earned and spent. All lists, charts and reports count here, so that they agree. */
import type { Entry as ListedEntry } from '@app/components/books/entry';
import type { Summary } from '@app/components/books/summary';
import type { Trip as ListedTrip } from '@app/components/books/trip';
import type { Entry, Trip, TripEnd, World } from '../world.ts';

/** People know the vehicles of a company by their plates. What is edited may have a former one. */
export const isPlateOfCompany = (world: World, companyId: string, plateNo: string, edited?: { plateNo: string }) =>
  edited?.plateNo === plateNo || world.fleet(companyId).some(({ record }) => record.plateNo === plateNo);

/** Days are "yyyy-MM-dd", both included. */
export const entriesBetween = (world: World, companyId: string, from: string, to: string) =>
  world.entries.filterBy('companyId', companyId).filter(({ time }) => time.slice(0, 10) >= from && time.slice(0, 10) <= to);

/** Also those that began before or go on. */
export const tripsBetween = (world: World, companyId: string, from: string, to: string) =>
  world.trips
    .filterBy('companyId', companyId)
    .filter(({ start, end }) => start.time.slice(0, 10) <= to && (!end.time || end.time.slice(0, 10) >= from));

export const entriesOfTrip = (world: World, { companyId, name }: Pick<Trip, 'companyId' | 'name'>) =>
  world.entries.filterBy('tripName', name).filter(entry => entry.companyId === companyId);

/** Incomes less expenses, in the smallest coin: decimals of a currency do not add up exactly. */
export const balanceInCents = (entries: readonly Entry[]) =>
  entries.reduce((sum, { cost, group }) => sum + Math.round(Number(cost) * 100) * (isIncome(group) ? 1 : -1), 0);

const isIncome = ({ transaction }: Entry['group']) => transaction === 'Income';
export const onlyIncomes = (entries: readonly Entry[]) => entries.filter(({ group }) => isIncome(group));
export const onlyExpenses = (entries: readonly Entry[]) => entries.filter(({ group }) => !isIncome(group));

export const formatAmount = (coins: number) => (Math.abs(coins) / 100).toFixed(2);
export const formatSignedAmount = (coins: number) => (coins > 0 ? '+' : coins < 0 ? '-' : '') + formatAmount(coins);

export function summarize(entries: readonly Entry[]): Summary {
  const [income, expense, profit] = [onlyIncomes(entries), onlyExpenses(entries), balanceInCents(entries)];
  return {
    TotalExpense: Number(formatAmount(balanceInCents(expense))),
    TotalExpenseCount: expense.length,
    TotalIncome: Number(formatAmount(balanceInCents(income))),
    TotalIncomeCount: income.length,
    List: profit < 0 ? 'Loss' : 'Profit',
    value: formatAmount(profit),
  };
}

export const toListedEntry = ({ id, plateNo, tripName, group, cost, time, description }: Entry): ListedEntry => ({
  id,
  vin: plateNo,
  tripname: tripName,
  incomeandexpense: group.name,
  cost,
  transactiondt: time,
  description,
});

export function toListedTrip(world: World, trip: Trip): ListedTrip {
  const { id, plateNo, name, start, end } = trip;
  const entries = entriesOfTrip(world, trip);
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
    distance: start.odometer && end.odometer && String(Number(end.odometer) - Number(start.odometer)),
    duration: end.time && timeBetween(start, end),
    cost: entries.length ? formatSignedAmount(balanceInCents(entries)) : '',
    status: end.time ? 'Completed' : 'Open',
  };
}

function timeBetween(start: TripEnd, end: TripEnd) {
  const [left, arrived] = [start, end].map(({ time }) => Date.parse(time.length > 10 ? time : `${time} 00:00`));
  const minutes = Math.round((arrived - left) / 60_000);
  return `${Math.floor(minutes / 60)} h ${minutes % 60} min`;
}
