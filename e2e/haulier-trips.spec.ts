import { addDays, toIsoDate } from '../src/app/services/dates.ts';
import {
  chooseOptions,
  clickButton,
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

test('a trip can be added when it starts, completed when it ends, and deleted', async ({ page, demo, world }) => {
  const { plateNo } = world.fleet('haulage')[5].record;
  const yesterday = toIsoDate(addDays(new Date(), -1));
  const existingTrip = world.trips.find(({ companyId }) => companyId === 'haulage')!;
  await logIn(page, 'haulage');
  await openPage(page, 'Trips');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Vehicle', plateNo);
  await field(page, 'Trip name').fill(existingTrip.name);
  await field(page, 'Start location').fill('Mill Lane yard');
  await field(page, 'Start date').fill(yesterday);
  await field(page, 'Start time').fill('06:15');
  await field(page, 'Start odometer').fill('4000');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Trip Name Already Exists');
  await field(page, 'Trip name').fill('Salt run');
  // Some servers send these placeholders if a trip hasn't ended yet.
  const openEnd = { enddate: ' ', endodometer: 0 };
  const start = { startlocation: 'Mill', startdate: `${yesterday} 06:15`, startodometer: '4000' };
  const id = String(world.trips.length + 1);
  const unmovedTrip = {
    ...start,
    tripname: 'Stood still',
    startodometer: 0,
    enddate: `${yesterday} 07:00`,
    endodometer: 0,
  };
  const trips = [{ id, vin: plateNo, tripname: 'Salt run', ...start, ...openEnd }, unmovedTrip];
  demo.respondWith('/trip/getFmsTripAll', trips, 1);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Trip Saved Successfully');
  // Entries don't say whether they are income or an expense, so the app infers it from their group. Here, both kinds
  // have a group called "Rent", so the app can't tell and leaves the type empty.
  for (const transaction of ['Expense', 'Income'] as const)
    world.entryGroups.add({ companyId: 'haulage', name: 'Rent', transaction });
  demo.respondWith('/incomeexpense/getIncomeAndExpense', [{ incomeandexpense: 'Rent', cost: '50' }], 1);
  await row(page, 'Stood still').getByText('Stood still').click();
  await clickButton(page, 'Edit');
  await expect(row(page, 'Rent')).toHaveText(/^Rent\W*50.00\W*$/);
  await expect(field(page, 'End odometer')).toHaveValue('0');
  await clickButton(page, 'Cancel');
  await row(page, 'Salt run').getByText('Salt run').click();
  await clickButton(page, 'Edit');
  await field(page, 'Start location').fill('Mill Lane yard');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Trip Updated Successfully');
  await expect(row(page, 'Salt run')).toContainText('---');

  await row(page, 'Salt run').getByText('Salt run').click();
  await clickButton(page, 'Edit');
  await expect(page.getByText('No income or expenses are recorded for this trip yet.')).toBeVisible();
  await expect(field(page, 'Trip name')).toHaveAttribute('readonly');
  await field(page, 'End location').fill('Harbour');
  await field(page, 'End date').fill(yesterday);
  await field(page, 'End time').fill('05:00');
  await field(page, 'End odometer').fill('424');
  await expect(page.getByText('The end time is before the start time')).toBeVisible();
  await field(page, 'End time').fill('18:00');
  await expect(page.getByText('This is less than the start odometer')).toBeVisible();
  await field(page, 'End odometer').fill('4,240');
  await clickButton(page, 'Save');
  // The message about the previous change may still be visible, so check the request instead.
  await expect
    .poll(() => demo.requests('/trip/fmsSaveTrip').at(-1)!.body)
    .toMatchObject({
      companyid: 'haulage',
      vin: plateNo,
      tripname: 'Salt run',
      startdate: `${yesterday} 06:15`,
      enddate: `${yesterday} 18:00`,
      endodometer: '4240',
      createddate: null,
      updatedby: 'haulage',
    });

  const { table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(table[0].slice(0, 5)).toEqual(['Vehicle No', 'Start Time', 'Start Location', 'Trip Name', 'End Time']);
  await row(page, 'Salt run').getByText('Salt run').click();
  await clickButton(page, 'Delete');
  // Some servers respond to a deletion with null.
  await page.route('**/trip/deleteFmsTrip*', route =>
    route.fetch().then(response => route.fulfill({ response, body: 'null' })),
  );
  await clickButton(page, 'Ok');
  await expect(toast(page)).toContainText('Deleted successfully');
  await expect(row(page, 'Salt run')).toBeHidden();
  await clickButton(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to edit');
});

test('all figures of the haulier dashboard cover the same period', async ({ page, demo }) => {
  const yesterday = toIsoDate(addDays(new Date(), -1));
  const today = toIsoDate();
  const getRequestedPeriods = () =>
    demo
      .requests('/dashboard/')
      .filter(({ path }) => /getFms|getTripChart|getOverAll/.test(path))
      .map(({ query }) => {
        const { fdate, tdate } = query as { fdate: string; tdate: string };
        return `${fdate} ${tdate}`;
      });
  await logIn(page, 'haulage');
  await expect(page.getByText('Total Income')).toBeVisible();
  await expect.poll(getRequestedPeriods).toEqual(Array(9).fill(`${yesterday} ${yesterday}`));
  await page.getByRole('radio', { name: 'Last 7 Days' }).click();
  await expect
    .poll(() => getRequestedPeriods().slice(9))
    .toEqual(Array(9).fill(`${toIsoDate(addDays(new Date(), -7))} ${today}`));
  await expect(page.locator('#Overalltrip')).toContainText(/\d+ open, \d+ closed/);
});

test('the haulier dashboard shows if there is no data, and offers a retry if the server fails', async ({
  page,
  demo,
}) => {
  await logIn(page, 'ghatroad');
  await openPage(page, 'Income and expense');
  await expect(page.getByText('Loss', { exact: true })).toBeVisible();
  await expect(page.locator('#Overalltrip')).toContainText('0 open, 0 closed');
  demo.respondWith('/dashboard/', []);
  await page.getByRole('radio', { name: 'Last 7 Days' }).click();
  await expect(page.getByText('No data')).toHaveCount(8);
  await expect(page.locator('#Overalltrip')).toContainText('0 open, 0 closed');
  demo.fail('/dashboard/');
  await page.getByRole('radio', { name: '1 Month' }).click();
  await expect(page.getByRole('button', { name: 'Try again' })).toHaveCount(9);
  await expect(page.getByText('Loss', { exact: true })).toBeHidden();
});
