import type { Currency } from '@app/fms/money/currency';
import type { Entry, EntryGroup, Transaction } from '@app/components/books/entry';
import type { Routes } from '../routes.ts';
import { listTripEntries, selectExpenses, selectIncomes, isPlateOfCompany, toListedEntry } from '../world/books.ts';
import type { World } from '../world.ts';

const currencies: Currency[] = [
  { currency: 'Indian Rupee', currencycode: 'INR' },
  { currency: 'Malaysian Ringgit', currencycode: 'MYR' },
  { currency: 'Singapore Dollar', currencycode: 'SGD' },
  { currency: 'Saudi Riyal', currencycode: 'SAR' },
  { currency: 'Egyptian Pound', currencycode: 'EGP' },
  { currency: 'US Dollar', currencycode: 'USD' },
];

const invalidDataMessage = { message: 'Invalid Data' };

type SavedEntry = Entry & { companyid: string };

/** Endpoints for recording what hauliers earn and spend on their trips. */
export function addBookkeepingRoutes(routes: Routes, world: World) {
  addCurrencyRoutes(routes, world);
  addGroupRoutes(routes, world);
  addEntryRoutes(routes, world);
}

/** Endpoints for a company's currency. Each company uses a single currency for all its entries. */
function addCurrencyRoutes({ fms }: Routes, world: World) {
  fms.get('/currency/getFmsAllCurrency', () => currencies);

  fms.get('/currency/getFmsCurrencySettings', ({ query }) => {
    const code = world.company(query.companyid)?.currency;
    return currencies.find(({ currencycode }) => currencycode === code) ?? invalidDataMessage;
  });

  fms.post<'companyid' | 'code'>('/currency/fmsSaveCurrencySettings', ({ body: { companyid, code } }) => {
    const company = world.company(companyid);
    const isKnownCurrency = currencies.some(({ currencycode }) => currencycode === code);
    if (!company || !isKnownCurrency) return invalidDataMessage;
    // Companies can't switch currencies, since the amounts of their existing entries wouldn't be converted.
    const hasCurrency = !!company.currency;
    if (hasCurrency) return invalidDataMessage;
    company.currency = code;
    return { message: 'Currency Saved Successfully' };
  });
}

function addGroupRoutes({ fms }: Routes, world: World) {
  const listGroups = (companyId: string, transaction: Transaction) =>
    world.entryGroups
      .filterBy('companyId', companyId)
      .filter(group => group.transaction === transaction)
      .map(({ name }): EntryGroup => ({ description: name, transaction }));

  fms.get('/incomeexpensegroup/getFmsExpenseGroup', ({ query }) => listGroups(query.companyid, 'Expense'));
  fms.get('/incomeexpensegroup/getFmsIncomeGroup', ({ query }) => listGroups(query.companyid, 'Income'));

  fms.post<EntryGroup & { companyid: string }>(
    '/incomeexpensegroup/fmsSaveIncomeAndExpenseGroup',
    ({ body: { companyid: companyId, description: name, transaction } }) => {
      if (!name.trim()) return invalidDataMessage;
      if (findGroup(world, companyId, name)) return { message: 'Income & Expense Description Already Exists' };
      world.entryGroups.add({ companyId, name, transaction });
      return { message: 'Income & Expense Group Saved Successfully' };
    },
  );
}

function addEntryRoutes({ web, fms }: Routes, world: World) {
  /** Returns a company's expenses or income, newest first. */
  const listEntries = (companyId: string, selectEntries: typeof selectExpenses | typeof selectIncomes) =>
    selectEntries(world.entries.filterBy('companyId', companyId))
      .map(toListedEntry)
      .sort((a, b) => b.transactiondt.localeCompare(a.transactiondt));

  fms.get('/incomeexpense/getFmsExpenseAll', ({ query }) => listEntries(query.companyid, selectExpenses));
  fms.get('/incomeexpense/getFmsIncomeAll', ({ query }) => listEntries(query.companyid, selectIncomes));
  fms.get('/incomeexpense/getIncomeAndExpense', ({ query }) =>
    listTripEntries(world, { companyId: query.companyid, name: query.tripname }).map(toListedEntry),
  );

  let lastId = world.entries.length;
  fms.post<SavedEntry>('/incomeexpense/FmsSaveIncomeAndExpense', ({ body }) => {
    const { id, companyid: companyId, vin: plateNo, tripname: tripName, cost: amount } = body;
    const storedEntry = world.entries.filterBy('id', id).find(entry => entry.companyId === companyId);
    const group = findGroup(world, companyId, body.incomeandexpense);
    const hasCurrency = !!world.company(companyId)?.currency;
    const isKnownPlate = isPlateOfCompany(world, companyId, plateNo, storedEntry);
    const isAmountValid = amount.trim() !== '' && Number.isFinite(Number(amount));
    if (!hasCurrency || !isKnownPlate || !group || !isAmountValid) return invalidDataMessage;

    const { transactiondt: time, description } = body;
    const values = { plateNo, tripName, group, amount, time, description };
    const isKnownTrip = world.trips.filterBy('companyId', companyId).some(trip => trip.name === tripName);
    const isNewEntry = !id;
    if (isNewEntry) {
      if (!isKnownTrip) return invalidDataMessage;
      world.entries.add({ id: String(++lastId), companyId, ...values });
      return { message: 'Income & Expense Saved Successfully' };
    }
    if (!storedEntry) return invalidDataMessage;
    // An existing entry can keep its trip name even if the trip has been deleted since.
    if (!isKnownTrip && tripName !== storedEntry.tripName) return invalidDataMessage;
    world.entries.update(storedEntry, values);
    return { message: 'Income & Expense Update Successfully' };
  });

  const deleteEntry = (id: string, companyId: string, selectEntries: typeof selectExpenses | typeof selectIncomes) => {
    const entry = selectEntries(world.entries.filterBy('id', id)).find(entry => entry.companyId === companyId);
    if (!entry) return invalidDataMessage;
    world.entries.remove(entry);
    return 'deleted';
  };
  web.delete('/incomeexpense/deleteExpense', ({ query }) => deleteEntry(query.id, query.companyid, selectExpenses));
  web.delete('/incomeexpense/deleteIncome', ({ query }) => deleteEntry(query.id, query.companyid, selectIncomes));
}

const findGroup = (world: World, companyId: string, name: string) =>
  world.entryGroups.filterBy('name', name).find(group => group.companyId === companyId);
