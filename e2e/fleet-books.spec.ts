import { formatAmount } from '../src/app/blocks/data-grid/column.ts';
import { addDays, toIsoDate } from '../src/app/services/dates.ts';
import { reportPaths } from '../src/app/services/server/server-paths.ts';
import { listEntriesBetween, summarizeEntries } from '../demo-server/world/books.ts';
import {
  chooseOptions,
  chooseReport,
  clickButton,
  closeMessage,
  columnFilter,
  confirmRetry,
  downloadSpreadsheet,
  expect,
  field,
  logIn,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

test.use({ edition: 'FMS' });

test('the income and expenses of a trip are the same on all pages and reports', async ({ page, demo, world }) => {
  const { plateNo } = world.fleet('ghatroad')[0].record;
  const yesterday = toIsoDate(addDays(new Date(), -1));
  await logIn(page, 'ghatroad');
  await openPage(page, 'Expenses');
  await expect(page.getByText('No expenses')).toBeVisible();
  await clickButton(page, 'Add');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Please Enter the Currency Setting');
  expect(demo.requests('/incomeexpense/FmsSaveIncomeAndExpense')).toEqual([]);
  await clickButton(page, 'Close');

  await openPage(page, 'Currency');
  await clickButton(page, 'Submit');
  await expect(page.getByText('Please fill this in')).toBeVisible();
  await chooseOptions(page, 'Currency', 'Malaysian Ringgit (MYR)');
  await clickButton(page, 'Back');
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  demo.fail('/currency');
  await clickButton(page, 'Submit');
  await expect(page.getByRole('button', { name: 'Submit' })).toBeDisabled();
  demo.recover();
  await clickButton(page, 'Try again');
  await clickButton(page, 'Submit');
  await expect(toast(page)).toContainText('Currency Added Succesfully');
  await expect(page.getByRole('heading', { name: 'Malaysian Ringgit' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Submit' })).toBeHidden();

  await openPage(page, 'Trips');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Vehicle', plateNo);
  for (const [label, text] of Object.entries({
    'Trip name': 'Harbour run',
    'Start location': 'Ghat Road',
    'Start odometer': '100',
    'Start date': yesterday,
    'Start time': '06:00',
    'End location': 'Harbour',
    'End odometer': '340',
    'End date': yesterday,
    'End time': '18:00',
  }))
    await field(page, label).fill(text);
  await clickButton(page, 'Save');
  await expect(row(page, 'Harbour run')).toBeVisible();

  for (const [kind, group, cost] of [
    ['Expense', 'Diesel', '1200.10'],
    ['Income', 'Freight', '2000.35'],
  ] as const) {
    await openPage(page, `${kind}s`);
    await clickButton(page, 'Add');
    await chooseOptions(page, 'Vehicle', plateNo);
    await chooseOptions(page, 'Trip', 'Harbour run');
    await clickButton(page, 'New group');
    const dialog = page.locator('ion-modal').last();
    await field(dialog, 'Description').fill(group);
    await clickButton(dialog, 'Save');
    await expect(toast(page)).toContainText(`${kind} Group Saved Successfully`);
    await expect(field(page, kind)).toHaveValue(group);
    await field(page, 'Cost').fill(cost);
    await field(page, 'Date').fill(yesterday);
    await field(page, 'Description').fill('Cash');
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText(`${kind} Details Added Succesfully`);
    await expect(row(page, 'Cash')).toBeVisible();
  }

  const sums = ['2,000.35', '1,200.10', '800.25'];
  await openPage(page, 'Income and expense');
  for (const sum of sums) await expect(page.locator('app-figures').getByText(sum, { exact: true })).toBeVisible();
  await openPage(page, 'Trips');
  await expect(row(page, 'Harbour run')).toContainText('800.25');
  await row(page, 'Harbour run').getByText('Harbour run').click();
  await clickButton(page, 'Edit');
  await expect(row(page, 'Diesel')).toContainText('Expense');
  await expect(row(page, 'Freight')).toContainText('Income');
  await clickButton(page, 'Cancel');
  await openPage(page, 'Reports');
  for (const title of ['Fms Trip Report', 'Income and Expense Report', 'Income and Expense Group Report']) {
    await chooseReport(page, title);
    await page.getByLabel('Range').selectOption('yesterday');
    await clickButton(page, 'Show');
    for (const sum of sums)
      await expect(page.locator('app-report-result').getByText(sum, { exact: true }).first()).toBeVisible();
  }
});

test('an expense can be added with a new group, moved to another vehicle and deleted', async ({
  page,
  demo,
  world,
}) => {
  const { tripName, plateNo } = world.entries.find(({ group }) => group.name === 'Tolls')!;
  const other = world.trips.find(trip => trip.plateNo !== plateNo)!;
  await logIn(page, 'haulage');
  await openPage(page, 'Expenses');
  await clickButton(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to edit');

  await clickButton(page, 'Add');
  await chooseOptions(page, 'Vehicle', plateNo);
  await chooseOptions(page, 'Trip', tripName);
  await clickButton(page, 'New group');
  const dialog = page.locator('ion-modal').last();
  await field(dialog, 'Description').fill('Freight');
  await clickButton(dialog, 'Save');
  await expect(toast(page)).toContainText('Expense Description Already Exists');
  await field(dialog, 'Description').fill('Weighbridge');
  await clickButton(dialog, 'Save');
  await expect(toast(page)).toContainText('Expense Group Saved Successfully');
  await expect(field(page, 'Expense')).toHaveValue('Weighbridge');
  await field(page, 'Cost').fill('1,077.25');
  await field(page, 'Time').fill('09:04');
  await field(page, 'Description').fill('Two axles');
  demo.fail('/incomeexpense/FmsSaveIncomeAndExpense', 503, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'The server did not answer');
  await field(page, 'Time').fill('09:05');
  await clickButton(page, 'Save');
  await confirmRetry(page);
  await expect(toast(page)).toContainText('Expense Details Added Succesfully');

  await row(page, 'Two axles').getByText('Two axles').click();
  await clickButton(page, 'Edit');
  await expect(field(page, 'Time')).toHaveValue('09:05');
  await chooseOptions(page, 'Vehicle', other.plateNo);
  await expect(field(page, 'Trip')).toHaveValue('');
  await chooseOptions(page, 'Trip', other.name);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Expense Details Updated Succesfully');
  const [, addedEntry, editedEntry] = demo
    .requests('/incomeexpense/FmsSaveIncomeAndExpense')
    .map(({ body }) => body as object);
  expect(addedEntry).toMatchObject({
    id: '',
    cost: '1077.25',
    branchid: 'haulage',
    userid: '',
    createdby: 'haulage',
    updatedby: null,
  });
  expect(editedEntry).toMatchObject({
    tripname: other.name,
    transactiondt: expect.stringMatching(/ 09:05:00$/),
    createddate: null,
    updatedby: 'haulage',
  });
  expect(editedEntry).not.toHaveProperty('submit');

  for (const cost of ['1077.25', '1,077.25']) {
    await columnFilter(page, 'Cost').fill(cost);
    await expect(page.getByRole('gridcell', { name: /^[\d,]+\.\d\d$/ })).toHaveText(['1,077.25']);
  }
  await columnFilter(page, 'Cost').fill('');
  const file = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(file.table[0]).toEqual(['Vehicle No', 'Trip Name', 'Cost', 'Expense', 'Date', 'Description']);
  expect(file.table.find(row => row.includes('Two axles'))).toContain(1077.25);
  await row(page, 'Two axles').getByText('Two axles').click();
  await clickButton(page, 'Delete');
  await clickButton(page, 'Ok');
  await expect(toast(page)).toContainText('Deleted successfully');
  await expect(row(page, 'Two axles')).toBeHidden();
  await clickButton(page, 'Delete');
  await expect(toast(page)).toContainText('Please select a row to Delete');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('expenses can be searched by anything that their cards show', async ({ page, world }) => {
    const repairs = world.entries.filter(({ companyId, group }) => companyId === 'haulage' && group.name === 'Repairs');
    const { amount } = repairs.find(({ amount }) => Number(amount) >= 1000)!;
    await logIn(page, 'haulage');
    await clickButton(page, 'Menu');
    await openPage(page, 'Expenses');
    await clickButton(page, 'Search');
    await page.getByRole('searchbox', { name: 'Search' }).fill('repairs');
    await expect(page.locator('app-card')).toHaveCount(repairs.length);
    await page.getByRole('searchbox', { name: 'Search' }).fill(amount);
    await expect(page.locator('app-card').filter({ hasNotText: formatAmount(amount) })).toHaveCount(0);
    await expect(page.locator('app-card').first()).toBeVisible();
  });
});

test('haulier reports end yesterday, and agree on the income of a vehicle', async ({ page, demo, world }) => {
  const { record } = world.fleet('haulage')[0];
  const monthAgo = toIsoDate(addDays(new Date(), -31));
  const yesterday = toIsoDate(addDays(new Date(), -1));
  const entries = listEntriesBetween(world, 'haulage', monthAgo, yesterday).filter(
    ({ plateNo }) => plateNo === record.plateNo,
  );
  const { TotalIncome, value } = summarizeEntries(entries);
  await logIn(page, 'haulage');
  await openPage(page, 'Reports');
  for (const title of ['Income and Expense Report', 'Income and Expense Group Report']) {
    await chooseReport(page, title);
    await chooseOptions(page, 'Vehicle', record.plateNo);
    await field(page, 'From').fill(monthAgo);
    await field(page, 'To').fill(toIsoDate());
    await clickButton(page, 'Show');
    await expect(page.getByText('This day is not over yet')).toBeVisible();
    await field(page, 'To').fill(yesterday);
    await clickButton(page, 'Show');
    const result = page.locator('app-report-result');
    await expect(result.getByText(formatAmount(TotalIncome), { exact: true })).toBeVisible();
    await expect(result.getByText(formatAmount(value), { exact: true })).toBeVisible();
  }

  await chooseReport(page, 'Income and Expense Report');
  await expect(page.getByText('Choose a single vehicle to see its trips.')).toBeVisible();
  await chooseOptions(page, 'Vehicle', record.plateNo);
  const { tripName } = entries[0];
  await chooseOptions(page, 'Trip', tripName);
  await page.getByLabel('Range').selectOption('last7days');
  // Some servers send no totals.
  demo.respondWith(reportPaths.entries, [{ id: 31, vin: record.plateNo, tripname: tripName, cost: '77.50' }], 1);
  await clickButton(page, 'Show');
  await expect(row(page, tripName)).toContainText('77.50');
  await expect(page.getByText('Total Income')).toHaveCount(0);
  expect(demo.requests(reportPaths.entries).at(-1)!.body).toMatchObject({
    vin: record.plateNo,
    tripname: tripName,
    toDate: yesterday,
  });
  await chooseReport(page, 'Door open report');
  await expect(field(page, 'To')).toHaveAttribute('max', toIsoDate());

  // The reports page for a single vehicle offers the haulier's reports too.
  await page.goto(`/#/reports/${record.plateNo}`);
  await expect(page.getByRole('heading', { name: `Reports: ${record.plateNo}` })).toBeVisible();
  await chooseReport(page, 'Income and Expense Group Report');
  await field(page, 'From').fill(monthAgo);
  await field(page, 'To').fill(yesterday);
  await clickButton(page, 'Show');
  await expect(page.locator('app-report-result').getByText(formatAmount(value), { exact: true })).toBeVisible();
  expect(demo.requests(reportPaths.entryGroups).at(-1)!.body).toMatchObject({ vin: record.vin });
  await chooseReport(page, 'Income and Expense Report');
  await chooseOptions(page, 'Trip', tripName);
});
