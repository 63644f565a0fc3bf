import { amountText } from '../src/app/blocks/data-grid/column.ts';
import { addDays, dayText } from '../src/app/services/dates.ts';
import { reportPaths } from '../src/app/services/server/open-paths.ts';
import { entriesOf, summary } from '../demo-server/world/books.ts';
import { choose, expect, field, logIn, openPage, press, row, test, toast, written } from './fixtures.ts';

test.use({ edition: 'FMS' });

test('a haulier chooses the currency once, and enters nothing before', async ({ page, demo, world }) => {
  await logIn(page, 'ghatroad');
  await openPage(page, 'Expenses');
  await expect(page.getByText('No expenses')).toBeVisible();
  await press(page, 'Add');
  await press(page, 'Save');
  await expect(page.getByText('Please Enter the Currency Setting')).toBeVisible();
  expect(demo.requests('/incomeexpense/FmsSaveIncomeAndExpense')).toEqual([]);
  await press(page, 'Ok');
  await press(page, 'Close');

  await openPage(page, 'Currency');
  await expect(page.getByRole('button', { name: 'Submit' })).toBeDisabled();
  await choose(page, 'Currency', 'Malaysian Ringgit (MYR)');
  await press(page, 'Submit');
  await expect(toast(page)).toContainText('Currency Added Succesfully');
  await expect(page.getByRole('heading', { name: 'Malaysian Ringgit' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Submit' })).toBeHidden();
  expect(world.company('ghatroad')!.currency).toBe('MYR');
});

test('an expense is entered, moved to another vehicle and deleted', async ({ page, demo, world }) => {
  const { tripName, vehicle } = world.entries.find(({ group }) => group.name === 'Tolls')!;
  const other = world.trips.find(trip => trip.vehicle !== vehicle)!;
  const plate = vehicle.record.plateNo;
  await logIn(page, 'haulage');
  await openPage(page, 'Expenses');
  await press(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to edit');

  await press(page, 'Add');
  await choose(page, 'Vehicle', plate);
  await choose(page, 'Trip', tripName);
  await choose(page, 'Expense', 'Tolls');
  await field(page, 'Cost').fill('77.25');
  await field(page, 'Time').fill('09:05');
  await field(page, 'Description').fill('Two axles');
  await press(page, 'Save');
  await expect(toast(page)).toContainText('Expense Details Added Succesfully');

  await row(page, 'Two axles').getByText('Two axles').click();
  await press(page, 'Edit');
  await expect(field(page, 'Time')).toHaveValue('09:05');
  await choose(page, 'Vehicle', other.vehicle.record.plateNo);
  await expect(field(page, 'Trip')).toHaveValue('');
  await choose(page, 'Trip', other.name);
  await press(page, 'Save');
  await expect(toast(page)).toContainText('Expense Details Updated Succesfully');
  const [added, edited] = demo.requests('/incomeexpense/FmsSaveIncomeAndExpense').map(({ body }) => body as object);
  expect(added).toMatchObject({ id: '', branchid: 'haulage', userid: '', createdby: 'u1', updatedby: null });
  expect(edited).toMatchObject({
    tripname: other.name,
    transactiondt: expect.stringMatching(/ 09:05:00$/),
    createddate: null,
    updatedby: 'u1',
  });
  expect(edited).not.toHaveProperty('submit');

  const file = await written(page, page.getByRole('button', { name: 'Excel' }));
  expect(file.table[0]).toEqual(['Vehicle No', 'Trip Name', 'Cost', 'Expense', 'Date', 'Description']);
  await row(page, 'Two axles').getByText('Two axles').click();
  await press(page, 'Delete');
  await press(page, 'Ok');
  await expect(toast(page)).toContainText('Deleted successfully');
  await expect(row(page, 'Two axles')).toBeHidden();
  await press(page, 'Delete');
  await expect(toast(page)).toContainText('Please select a row to Delete');
});

test('the reports of a haulier end yesterday and agree on what a vehicle has earned', async ({ page, demo, world }) => {
  const { record } = world.fleet('haulage')[0];
  const month = dayText(addDays(new Date(), -31));
  const yesterday = dayText(addDays(new Date(), -1));
  const entries = entriesOf(world, 'haulage', month, yesterday).filter(({ vehicle }) => vehicle.record === record);
  const { TotalIncome, value } = summary(entries);
  await logIn(page, 'haulage');
  await openPage(page, 'Reports');
  for (const title of ['Income and Expense Report', 'Income and Expense Group Report']) {
    await press(page, title);
    await choose(page, 'Vehicle', record.plateNo);
    await field(page, 'From').fill(month);
    await field(page, 'To').fill(dayText());
    await press(page, 'Show');
    await expect(page.getByText('This day is not over yet')).toBeVisible();
    await field(page, 'To').fill(yesterday);
    await press(page, 'Show');
    const result = page.locator('app-report-result');
    await expect(result.getByText(amountText(TotalIncome), { exact: true })).toBeVisible();
    await expect(result.getByText(amountText(value), { exact: true })).toBeVisible();
  }

  await press(page, 'Income and Expense Report');
  await expect(page.getByText('Choose a vehicle to choose from its trips.')).toBeVisible();
  await choose(page, 'Vehicle', record.plateNo);
  const { tripName } = entries[0];
  await choose(page, 'Trip', tripName);
  await page.getByLabel('Range').selectOption('thisMonth');
  await press(page, 'Show');
  await expect
    .poll(() => demo.requests(reportPaths.entries).at(-1)?.body)
    .toMatchObject({
      vin: record.plateNo,
      tripname: tripName,
      toDate: yesterday,
    });
  await press(page, 'Door open report');
  await expect(field(page, 'To')).toHaveAttribute('max', dayText());
});
