// @vitest-environment node
import { afterAll, beforeAll, expect, it } from 'vitest';
import { reportPaths } from '../../src/app/services/server/server-paths.ts';
import { startServer } from '../server.ts';
import { dateDaysAgo } from '../dates.ts';

let server: Awaited<ReturnType<typeof startServer>>;
beforeAll(async () => {
  server = await startServer({ log: () => undefined });
});
afterAll(() => server.close());

/** Sends a request and returns the response body. By default, requests with a body use POST and all others use GET. */
async function request(path: string, body?: object, method = body ? 'POST' : 'GET') {
  const headers = { authorization: 'Basic ZGVtbzpkZW1v', 'content-type': 'application/json' };
  const response = await fetch(server.address + path, { method, headers, body: JSON.stringify(body) });
  const text = await response.text();
  return /^[[{"]/.test(text) ? JSON.parse(text) : text;
}
const requestMessage = async (path: string, body: object) => (await request(path, body)).message;

/** Adds up the amounts in cents to avoid floating-point rounding errors. */
const sumAmounts = (amounts: (string | number)[]) =>
  amounts.reduce<number>((total, amount) => total + Math.round(Number(amount) * 100), 0) / 100;
const sumCosts = (records: { cost: string }[]) => sumAmounts(records.map(({ cost }) => cost));

it('shows the same totals on the dashboard, in the lists and in the reports', async () => {
  const companyid = 'haulage';
  const [from, to] = [dateDaysAgo(40), dateDaysAgo(0)];
  const period = `companyid=${companyid}&fdate=${from}&tdate=${to}`;
  const expenses = await request(`/fms/incomeexpense/getFmsExpenseAll?companyid=${companyid}`);
  const incomes = await request(`/fms/incomeexpense/getFmsIncomeAll?companyid=${companyid}`);
  const trips = await request(`/fms/trip/getFmsTripAll?companyid=${companyid}`);
  const totalExpense = sumCosts(expenses);
  const totalIncome = sumCosts(incomes);
  const profit = Number((totalIncome - totalExpense).toFixed(2));
  expect(sumCosts(trips)).toBe(profit);

  const [summary] = await request(`/fms/dashboard/getOverAllIncomeAndExpense?${period}`);
  expect(summary).toEqual({
    TotalExpense: totalExpense,
    TotalExpenseCount: expenses.length,
    TotalIncome: totalIncome,
    TotalIncomeCount: incomes.length,
    List: 'Profit',
    value: profit.toFixed(2),
  });
  const sumChart = async (name: string) => {
    const { type: slices } = await request(`/fms/dashboard/${name}?${period}`);
    return sumAmounts(slices.map(([, amount]: [string, number]) => amount));
  };
  expect(await sumChart('getFmsOverAllExpense')).toBe(totalExpense);
  expect(await sumChart('getFmsVehicleExpense')).toBe(totalExpense);
  expect(await sumChart('getFmsOverAllIncome')).toBe(totalIncome);
  expect(await sumChart('getFmsVehicleIncome')).toBe(totalIncome);

  const reportRequest = { vin: 'All', companyId: companyid, fromDate: from, toDate: to };
  expect(sumCosts(await request(`/fms${reportPaths.haulierTrips}`, reportRequest))).toBe(profit);
  expect((await request(`/fms${reportPaths.entries}`, reportRequest)).summary).toEqual(summary);
  const [, groupTotals, companyTotals] = await request(`/fms${reportPaths.entryGroups}`, reportRequest);
  expect(sumAmounts(Object.values(groupTotals))).toBe(profit);
  expect(companyTotals).toMatchObject({ Profit: summary.value });
});

it('accepts entries once there is a currency, and only for known trips and groups', async () => {
  const owner = { companyid: 'ghatroad', branchid: 'ghatroad', userid: '', id: '' };
  const [{ vin }] = await request('/fms/dashboard/getVehicleList?companyid=ghatroad');
  const saveEntry = (changes: object) =>
    requestMessage('/fms/incomeexpense/FmsSaveIncomeAndExpense', {
      ...owner,
      vin,
      tripname: 'First',
      incomeandexpense: 'Fuel',
      cost: '200.10',
      transactiondt: `${dateDaysAgo(1)} 09:05:00`,
      description: '',
      ...changes,
    });
  const saveTrip = () =>
    requestMessage('/fms/trip/fmsSaveTrip', {
      ...owner,
      vin,
      tripname: 'First',
      startlocation: 'Yard',
      startdate: `${dateDaysAgo(1)} 08:00`,
      startodometer: '100',
      endlocation: '',
      enddate: '',
      endodometer: '',
    });
  const saveCurrency = () => requestMessage('/fms/currency/fmsSaveCurrencySettings', { ...owner, code: 'INR' });
  const group = { ...owner, description: 'Fuel', transaction: 'Expense' };
  const saveGroup = () => requestMessage('/fms/incomeexpensegroup/fmsSaveIncomeAndExpenseGroup', group);

  expect(await saveTrip()).toBe('Trip Saved Successfully');
  expect(await saveTrip()).toBe('Trip Name Already Exists');
  expect(await saveGroup()).toBe('Income & Expense Group Saved Successfully');
  expect(await saveGroup()).toBe('Income & Expense Description Already Exists');
  expect(await saveEntry({})).toBe('Invalid Data');
  expect(await saveCurrency()).toBe('Currency Saved Successfully');
  expect(await saveCurrency()).toBe('Invalid Data');
  expect(await saveEntry({ cost: 'much' })).toBe('Invalid Data');
  expect(await saveEntry({ tripname: 'Second' })).toBe('Invalid Data');
  expect(await saveEntry({})).toBe('Income & Expense Saved Successfully');

  const listExpenses = () => request('/fms/incomeexpense/getFmsExpenseAll?companyid=ghatroad');
  const [{ id }] = await listExpenses();
  expect(await saveEntry({ id, cost: '300' })).toBe('Income & Expense Update Successfully');
  const [trip] = await request('/fms/trip/getFmsTripAll?companyid=ghatroad');
  expect(trip).toMatchObject({ cost: '-300.00', status: 'Open', distance: '' });

  const deleteEntry = (path: string) =>
    request(`/fleettracking/incomeexpense/${path}?companyid=ghatroad&id=${id}&deletedby=ghatroad`, undefined, 'DELETE');
  expect(await deleteEntry('deleteIncome')).toEqual({ message: 'Invalid Data' });
  expect(await deleteEntry('deleteExpense')).toBe('deleted');
  expect(await listExpenses()).toEqual([]);
});
