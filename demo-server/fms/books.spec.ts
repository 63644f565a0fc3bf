// @vitest-environment node
import { afterAll, beforeAll, expect, it } from 'vitest';
import { reportPaths } from '../../src/app/services/server/open-paths.ts';
import { startServer } from '../server.ts';
import { dateDaysAgo } from '../dates.ts';

let server: Awaited<ReturnType<typeof startServer>>;
beforeAll(async () => {
  server = await startServer({ log: () => undefined });
});
afterAll(() => server.close());

const companyid = 'haulage';
const ask = async (path: string, body?: object, method = body ? 'POST' : 'GET') => {
  const headers = { authorization: 'Basic ZGVtbzpkZW1v', 'content-type': 'application/json' };
  const answer = await fetch(server.address + path, { method, headers, body: JSON.stringify(body) });
  const text = await answer.text();
  return /^[[{"]/.test(text) ? JSON.parse(text) : text;
};
const message = async (path: string, body: object) => (await ask(path, body)).message;

interface Costs {
  cost: string;
}
const sum = (list: Costs[]) => list.reduce((total, { cost }) => total + Math.round(Number(cost) * 100), 0) / 100;

it('tells the same sums on the dashboard, in the lists and in the reports', async () => {
  const [from, to] = [dateDaysAgo(40), dateDaysAgo(0)];
  const period = `companyid=${companyid}&fdate=${from}&tdate=${to}`;
  const [expenses, incomes, trips] = await Promise.all(
    ['/incomeexpense/getFmsExpenseAll', '/incomeexpense/getFmsIncomeAll', '/trip/getFmsTripAll'].map(
      (path): Promise<Costs[]> => ask(`/fms${path}?companyid=${companyid}`),
    ),
  );
  const [spent, earned] = [sum(expenses), sum(incomes)];
  const profit = Number((earned - spent).toFixed(2));
  expect(sum(trips)).toBe(profit);

  const [summary] = await ask(`/fms/dashboard/getOverAllIncomeAndExpense?${period}`);
  expect(summary).toEqual({
    TotalExpense: spent,
    TotalExpenseCount: expenses.length,
    TotalIncome: earned,
    TotalIncomeCount: incomes.length,
    List: 'Profit',
    value: profit.toFixed(2),
  });
  for (const [charts, total] of [
    [['getFmsOverAllExpense', 'getFmsVehicleExpense'], spent],
    [['getFmsOverAllIncome', 'getFmsVehicleIncome'], earned],
  ] as const) {
    for (const chart of charts) {
      const { type } = await ask(`/fms/dashboard/${chart}?${period}`);
      expect(sum(type.map(([, cost]: [string, number]) => ({ cost: String(cost) })))).toBe(total);
    }
  }

  const asked = { vin: 'All', companyId: companyid, fromDate: from, toDate: to };
  expect(sum(await ask(`/fms${reportPaths.haulierTrips}`, asked))).toBe(profit);
  expect((await ask(`/fms${reportPaths.entries}`, asked)).summary).toEqual(summary);
  const [, totals, left] = await ask(`/fms${reportPaths.entryGroups}`, asked);
  expect(sum(Object.values<string>(totals).map(cost => ({ cost })))).toBe(profit);
  expect(left).toMatchObject({ Profit: summary.value });
});

it('books what a trip costs once there is a currency, and refuses what the books do not know', async () => {
  const owner = { companyid: 'ghatroad', branchid: 'ghatroad', userid: '', id: '' };
  const [{ vin }] = await ask('/fms/dashboard/getVehicleList?companyid=ghatroad');
  const saveEntry = (entry: object) =>
    message('/fms/incomeexpense/FmsSaveIncomeAndExpense', {
      ...owner,
      vin,
      tripname: 'First',
      incomeandexpense: 'Fuel',
      cost: '200.10',
      transactiondt: `${dateDaysAgo(1)} 09:05:00`,
      description: '',
      ...entry,
    });
  const trip = { ...owner, vin, tripname: 'First', startdate: `${dateDaysAgo(1)} 08:00`, startodometer: '100' };
  const open = { startlocation: 'Yard', endlocation: '', enddate: '', endodometer: '' };
  const saveTrip = () => message('/fms/trip/fmsSaveTrip', { ...trip, ...open });
  const saveCurrency = () => message('/fms/currency/fmsSaveCurrencySettings', { ...owner, code: 'INR' });
  const group = { ...owner, description: 'Fuel', transaction: 'Expense' };
  const saveGroup = () => message('/fms/incomeexpensegroup/fmsSaveIncomeAndExpenseGroup', group);

  expect([await saveTrip(), await saveTrip()]).toEqual(['Trip Saved Successfully', 'Trip Name Already Exists']);
  expect([await saveGroup(), await saveGroup()]).toEqual([
    'Income & Expense Group Saved Successfully',
    'Income & Expense Description Already Exists',
  ]);
  expect(await saveEntry({})).toBe('Invalid Data');
  expect([await saveCurrency(), await saveCurrency()]).toEqual(['Currency Saved Successfully', 'Invalid Data']);
  expect(await saveEntry({ cost: 'much' })).toBe('Invalid Data');
  expect(await saveEntry({ tripname: 'Second' })).toBe('Invalid Data');
  expect(await saveEntry({})).toBe('Income & Expense Saved Successfully');

  const list = () => ask('/fms/incomeexpense/getFmsExpenseAll?companyid=ghatroad');
  const [{ id }] = await list();
  expect(await saveEntry({ id, cost: '300' })).toBe('Income & Expense Update Successfully');
  const [listed] = await ask('/fms/trip/getFmsTripAll?companyid=ghatroad');
  expect(listed).toMatchObject({ cost: '-300.00', status: 'Open', distance: '' });

  const remove = (path: string) =>
    ask(`/fleettracking/incomeexpense/${path}?companyid=ghatroad&id=${id}&deletedby=ghatroad`, undefined, 'DELETE');
  expect(await remove('deleteIncome')).toEqual({ message: 'Invalid Data' });
  expect(await remove('deleteExpense')).toBe('deleted');
  expect(await list()).toEqual([]);
});
