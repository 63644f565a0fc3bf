import type { Currency } from '@app/fms/money/currency';
import type { Entry, EntryGroup, Transaction } from '@app/components/books/entry';
import type { Routes } from '../routes.ts';
import { entriesOfTrip, onlyExpenses, onlyIncomes, isPlateOfCompany, toListedEntry } from '../world/books.ts';
import type { World } from '../world.ts';

const currencies: Currency[] = [
  { currency: 'Indian Rupee', currencycode: 'INR' },
  { currency: 'Malaysian Ringgit', currencycode: 'MYR' },
  { currency: 'Singapore Dollar', currencycode: 'SGD' },
  { currency: 'Saudi Riyal', currencycode: 'SAR' },
  { currency: 'Egyptian Pound', currencycode: 'EGP' },
  { currency: 'US Dollar', currencycode: 'USD' },
];

const invalid = { message: 'Invalid Data' };

type SavedEntry = Entry & { companyid: string };

/** What hauliers have earned and spent, trip by trip, in their one currency. */
export function books({ web, fms }: Routes, world: World) {
  fms.get('/currency/getFmsAllCurrency', () => currencies);
  fms.get('/currency/getFmsCurrencySettings', ({ query }) => {
    const code = world.company(query.companyid)?.currency;
    return currencies.find(({ currencycode }) => currencycode === code) ?? invalid;
  });
  fms.post<'companyid' | 'code'>('/currency/fmsSaveCurrencySettings', ({ body: { companyid, code } }) => {
    const company = world.company(companyid);
    // Amounts that stand in the books would change with it.
    if (!company || company.currency || !currencies.some(({ currencycode }) => currencycode === code)) return invalid;
    company.currency = code;
    return { message: 'Currency Saved Successfully' };
  });

  const groups = (transaction: Transaction) => (companyId: string) =>
    world.entryGroups
      .filterBy('companyId', companyId)
      .filter(group => group.transaction === transaction)
      .map(({ name }): EntryGroup => ({ description: name, transaction }));
  const [expenseGroups, incomeGroups] = [groups('Expense'), groups('Income')];
  fms.get('/incomeexpensegroup/getFmsExpenseGroup', ({ query }) => expenseGroups(query.companyid));
  fms.get('/incomeexpensegroup/getFmsIncomeGroup', ({ query }) => incomeGroups(query.companyid));

  const groupCalled = (companyId: string, name: string) =>
    world.entryGroups.filterBy('name', name).find(group => group.companyId === companyId);
  fms.post<EntryGroup & { companyid: string }>(
    '/incomeexpensegroup/fmsSaveIncomeAndExpenseGroup',
    ({ body: { companyid: companyId, description: name, transaction } }) => {
      if (!name.trim()) return invalid;
      if (groupCalled(companyId, name)) return { message: 'Income & Expense Description Already Exists' };
      world.entryGroups.add({ companyId, name, transaction });
      return { message: 'Income & Expense Group Saved Successfully' };
    },
  );

  /** The newest first. */
  const list = (path: string, kind: typeof onlyExpenses) =>
    fms.get(path, ({ query }) =>
      kind(world.entries.filterBy('companyId', query.companyid))
        .map(toListedEntry)
        .sort((a, b) => b.transactiondt.localeCompare(a.transactiondt)),
    );
  list('/incomeexpense/getFmsExpenseAll', onlyExpenses);
  list('/incomeexpense/getFmsIncomeAll', onlyIncomes);
  fms.get('/incomeexpense/getIncomeAndExpense', ({ query }) =>
    entriesOfTrip(world, { companyId: query.companyid, name: query.tripname }).map(toListedEntry),
  );

  let last = world.entries.length;
  fms.post<SavedEntry>('/incomeexpense/FmsSaveIncomeAndExpense', ({ body }) => {
    const { id, companyid: companyId, tripname: tripName, cost, transactiondt: time, description } = body;
    const former = world.entries.filterBy('id', id).find(known => known.companyId === companyId);
    const group = groupCalled(companyId, body.incomeandexpense);
    const isTrip = world.trips.filterBy('companyId', companyId).some(trip => trip.name === tripName);
    const isAmount = cost.trim() !== '' && Number.isFinite(Number(cost));
    const isVehicle = isPlateOfCompany(world, companyId, body.vin, former);
    if (!world.company(companyId)?.currency || !isVehicle || !group || !isAmount) return invalid;
    const entry = { plateNo: body.vin, tripName, group, cost, time, description };
    if (!id) {
      if (!isTrip) return invalid;
      world.entries.add({ id: String(++last), companyId, ...entry });
      return { message: 'Income & Expense Saved Successfully' };
    }
    if (!former || (!isTrip && tripName !== former.tripName)) return invalid;
    world.entries.update(former, entry);
    return { message: 'Income & Expense Update Successfully' };
  });

  const remove = (path: string, kind: typeof onlyExpenses) =>
    web.delete(path, ({ query }) => {
      const [entry] = kind(world.entries.filterBy('id', query.id)).filter(({ companyId }) => companyId === query.companyid);
      if (!entry) return invalid;
      world.entries.remove(entry);
      return 'deleted';
    });
  remove('/incomeexpense/deleteExpense', onlyExpenses);
  remove('/incomeexpense/deleteIncome', onlyIncomes);
}
