/*
 * Checks that pages left open follow the calendar when midnight, noon or the end of a month
 * passes. Each test installs a controllable clock before it logs in, opens a page, jumps ahead and
 * then looks at the fields, headings or the latest request. The clock only moves forward within a
 * test, so every jump shifts the dates expected in all later steps. Adding or removing one means
 * recounting what follows it.
 */
import { addDays, toIsoDate } from '../src/app/services/dates.ts';
import {
  chooseOptions,
  chooseReport,
  clickButton,
  expect,
  field,
  logIn,
  logInParent,
  openBackOfficePage,
  openPage,
  row,
  test,
} from './fixtures.ts';

test.use({ edition: 'FMS' });

test('an open page shows the new day after midnight, and a form keeps what the user has typed', async ({
  page,
  demo,
  world,
}) => {
  const [{ record }] = world.fleet('haulage');
  // The date comes from the test process, which `page.clock` doesn't affect. Day 0 therefore stays
  // the day the test started, and the argument is the number of skips so far, plus or minus what a
  // page adds.
  const daysFromToday = (count: number) => toIsoDate(addDays(new Date(), count));
  const skipDay = () => page.clock.fastForward('24:00:00');
  await page.clock.install();
  await logIn(page, 'haulage');

  await openPage(page, 'Grid view');
  const lastUpdate = row(page, record.plateNo).locator('[col-id=lastUpdDate]');
  demo.changeLiveRecord(record.plateNo, { lastUpdDate: `${daysFromToday(0)} 07:05:00` });
  await expect(lastUpdate).toHaveText('07:05');
  await skipDay();
  // The record hasn't changed, only the day: a time of today is shown as 07:05, and the same time
  // yesterday as a month and day.
  await expect(lastUpdate).toHaveText(/^\w{3} \d+$/);

  const heading = page.getByRole('heading', { level: 1 });
  demo.respondWith('/alert/mobileAlert', [{ plateNo: record.plateNo, alertTypes: 'SOS' }]);
  await openPage(page, 'Alerts');
  await expect(heading).toHaveText('Alerts today (1)');
  demo.recover();
  demo.respondWith('/alert/mobileAlert', []);
  await skipDay();
  await expect(heading).toHaveText('Alerts today');

  const getDashboardQuery = () => demo.requests('/dashboard/getOverAllIncomeAndExpense').at(-1)!.query;
  await openPage(page, 'Income and expense');
  // Two days have been skipped by now, so the page is at day 2 and its period starts the day
  // before, at day 1. The next skip moves both by one.
  await expect.poll(getDashboardQuery).toMatchObject({ fdate: daysFromToday(1) });
  await skipDay();
  await expect.poll(getDashboardQuery).toMatchObject({ fdate: daysFromToday(2) });

  const fromField = field(page, 'From');
  await openPage(page, 'Reports');
  await chooseReport(page, 'Trip summary report');
  await page.getByLabel('Range').selectOption('Yesterday');
  await expect(fromField).toHaveValue(daysFromToday(2));
  await skipDay();
  await expect(fromField).toHaveValue(daysFromToday(3));
  demo.respondWith('/report/tripSummary', [{ plateNo: record.plateNo }], 1);
  await chooseOptions(page, 'Vehicle', record.plateNo);
  await clickButton(page, 'Show');
  await expect(page.getByRole('heading', { name: 'Trip summary report' })).toBeVisible();
  await skipDay();
  // Showing the report fixes its period. At day 4 "Yesterday" was day 3; at day 5 it would be day
  // 4, so the range turns into a custom one and keeps day 3.
  await expect(page.getByLabel('Range')).toHaveValue('customRange');
  await expect(fromField).toHaveValue(daysFromToday(3));

  await openPage(page, 'Expenses');
  await clickButton(page, 'Add');
  await expect(field(page, 'Date')).toHaveValue(daysFromToday(5));
  await skipDay();
  await expect(field(page, 'Date')).toHaveValue(daysFromToday(6));
  await field(page, 'Cost').fill('500');
  await skipDay();
  // After typing, only the limit follows the new day: `max` moves to day 7, while the proposed
  // date stays at day 6 and the cost is kept. Before typing, the date itself moved.
  await expect(field(page, 'Date')).toHaveAttribute('max', daysFromToday(7));
  await expect(field(page, 'Date')).toHaveValue(daysFromToday(6));
  await expect(field(page, 'Cost')).toHaveValue('500');
});

test.describe('on a wide screen', () => {
  test.use({ viewport: { width: 2400, height: 900 } });

  test('an open form proposes the new date after midnight', async ({ page }) => {
    await page.clock.install();
    await openBackOfficePage(page, 'eSIM purchases');
    await page.getByRole('button', { name: 'Payment Amt' }).first().click();
    await expect(field(page, 'Paid date')).toBeFocused();
    await page.clock.fastForward('24:00:00');
    // The field has the focus, but nothing has been typed, so its date may still move.
    await expect(field(page, 'Paid date')).toHaveValue(toIsoDate(addDays(new Date(), 1)));
  });
});

test('monthly figures and search periods are updated when the month changes', async ({ page, demo }) => {
  const skipDay = () => page.clock.fastForward('24:00:00');
  // Months count from 0, so this is 30 January at 22:00 local time. Two skips lead to 1 February,
  // where "Ending This Month" has to change from 30–31 January to the whole of February.
  await page.clock.install({ time: new Date(2027, 0, 30, 22) });
  await openBackOfficePage(page, 'Card end dates');
  const getEndDateQuery = () => demo.requests('/esim/getDeviceEndCount').at(-1)?.query;
  await expect.poll(getEndDateQuery).toMatchObject({ fromdate: '2027-01-01', todate: '2027-01-30' });
  await field(page, 'Period').selectOption('Ending This Month');
  await clickButton(page, 'Submit');
  await expect.poll(getEndDateQuery).toMatchObject({ fromdate: '2027-01-30', todate: '2027-01-31' });
  await skipDay();
  await skipDay();
  await expect.poll(getEndDateQuery).toMatchObject({ fromdate: '2027-02-01', todate: '2027-02-28' });

  const countPurchaseRequests = () => demo.requests('/dealer/esim/getDevicePurchased').length;
  await openPage(page, 'eSIM dashboards');
  await expect.poll(countPurchaseRequests).toBe(1);
  await skipDay();
  await expect.poll(countPurchaseRequests).toBe(2);

  await openPage(page, 'Sales report');
  // The clock stands at 2 February, so 28 days lead to 2 March and the period starts on 1 March.
  // The next 31 days reach April, but the start stays because the user has filled in the end.
  await page.clock.fastForward(28 * 24 * 3_600_000);
  await expect(field(page, 'From')).toHaveValue('2027-03-01');
  await field(page, 'To').fill('2027-03-15');
  await page.clock.fastForward(31 * 24 * 3_600_000);
  await expect(field(page, 'From')).toHaveValue('2027-03-01');
});

test.describe('for parents', () => {
  test.use({ edition: 'ParentApp' });

  test('an open page is updated at noon and when the month changes', async ({ page, demo, world }) => {
    await page.clock.install({ time: new Date('2027-01-31T11:00') });
    await logInParent(page, world, '9000000001');
    await page.getByRole('button', { name: /Asha/ }).click();
    await page.getByRole('link', { name: 'Overview' }).click();
    await expect(page.getByRole('button', { name: 'Show where it went this morning' })).toBeVisible();
    // Two hours from 11:00 lead to 13:00, so the button offers the afternoon, whose track starts
    // at noon. Twelve more hours reach 01:00 on 1 February and thus the next month.
    await page.clock.fastForward('02:00:00');
    await clickButton(page, 'Show where it went this afternoon');
    const getTrackRequest = () => demo.requests('/device/trackhistory').at(-1)?.body;
    await expect.poll(getTrackRequest).toMatchObject({ fromDate: '2027-01-31 12:00:00 PM' });

    await page.getByRole('link', { name: 'Day by day' }).click();
    await expect(page.getByRole('heading', { name: 'January 2027' })).toBeVisible();
    await page.clock.fastForward('12:00:00');
    await expect(page.getByRole('heading', { name: 'February 2027' })).toBeVisible();
    await expect.poll(() => demo.requests('/parentapp/attendance').at(-1)!.query).toMatchObject({ period: '2027-02' });
  });
});
