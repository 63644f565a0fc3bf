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

const invalidData = { message: 'Invalid Data' };

type SavedEntry = Entry & { companyid: string };

/** Records what hauliers earn and spend on their trips. */
export function books(routes: Routes, world: World) {
  addCurrencyRoutes(routes, world);
  addGroupRoutes(routes, world);
  addEntryRoutes(routes, world);
}

/** Each company has one currency for all its entries. */
function addCurrencyRoutes({ fms }: Routes, world: World) {
  fms.get('/currency/getFmsAllCurrency', () => currencies);

  fms.get('/currency/getFmsCurrencySettings', ({ query }) => {
    const code = world.company(query.companyid)?.currency;
    return currencies.find(({ currencycode }) => currencycode === code) ?? invalidData;
  });

  fms.post<'companyid' | 'code'>('/currency/fmsSaveCurrencySettings', ({ body: { companyid, code } }) => {
    const company = world.company(companyid);
    const isKnownCurrency = currencies.some(({ currencycode }) => currencycode === code);
    // The currency can't be changed, because the existing entries would get a different value.
    if (!company || company.currency || !isKnownCurrency) return invalidData;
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
      if (!name.trim()) return invalidData;
      if (findGroup(world, companyId, name)) return { message: 'Income & Expense Description Already Exists' };
      world.entryGroups.add({ companyId, name, transaction });
      return { message: 'Income & Expense Group Saved Successfully' };
    },
  );
}

function addEntryRoutes({ web, fms }: Routes, world: World) {
  /** Newest entries first. */
  const listEntries = (companyId: string, selectKind: typeof selectExpenses) =>
    selectKind(world.entries.filterBy('companyId', companyId))
      .map(toListedEntry)
      .sort((a, b) => b.transactiondt.localeCompare(a.transactiondt));

  fms.get('/incomeexpense/getFmsExpenseAll', ({ query }) => listEntries(query.companyid, selectExpenses));
  fms.get('/incomeexpense/getFmsIncomeAll', ({ query }) => listEntries(query.companyid, selectIncomes));
  fms.get('/incomeexpense/getIncomeAndExpense', ({ query }) =>
    listTripEntries(world, { companyId: query.companyid, name: query.tripname }).map(toListedEntry),
  );

  let lastId = world.entries.length;
  fms.post<SavedEntry>('/incomeexpense/FmsSaveIncomeAndExpense', ({ body }) => {
    const { id, companyid: companyId, tripname: tripName, cost, transactiondt: time, description } = body;
    const storedEntry = world.entries.filterBy('id', id).find(entry => entry.companyId === companyId);
    const group = findGroup(world, companyId, body.incomeandexpense);
    const hasCurrency = !!world.company(companyId)?.currency;
    const isVehicle = isPlateOfCompany(world, companyId, body.vin, storedEntry);
    const isAmount = cost.trim() !== '' && Number.isFinite(Number(cost));
    if (!hasCurrency || !isVehicle || !group || !isAmount) return invalidData;

    const values = { plateNo: body.vin, tripName, group, amount: cost, time, description };
    const isTrip = world.trips.filterBy('companyId', companyId).some(trip => trip.name === tripName);
    if (!id) {
      if (!isTrip) return invalidData;
      world.entries.add({ id: String(++lastId), companyId, ...values });
      return { message: 'Income & Expense Saved Successfully' };
    }
    // An entry may keep the name of a trip that was deleted.
    if (!storedEntry || (!isTrip && tripName !== storedEntry.tripName)) return invalidData;
    world.entries.update(storedEntry, values);
    return { message: 'Income & Expense Update Successfully' };
  });

  const deleteEntry = (id: string, companyId: string, selectKind: typeof selectExpenses) => {
    const entry = selectKind(world.entries.filterBy('id', id)).find(entry => entry.companyId === companyId);
    if (!entry) return invalidData;
    world.entries.remove(entry);
    return 'deleted';
  };
  web.delete('/incomeexpense/deleteExpense', ({ query }) => deleteEntry(query.id, query.companyid, selectExpenses));
  web.delete('/incomeexpense/deleteIncome', ({ query }) => deleteEntry(query.id, query.companyid, selectIncomes));
}

const findGroup = (world: World, companyId: string, name: string) =>
  world.entryGroups.filterBy('name', name).find(group => group.companyId === companyId);
