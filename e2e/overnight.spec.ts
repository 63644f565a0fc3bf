/*
 * Checks that pages left open follow the calendar by themselves when midnight, noon or the end of
 * a month passes. Each test installs a fake browser clock before it enters the app, jumps ahead,
 * and looks at the same page again without reloading it. The jumps add up within a test, so the
 * order of its steps decides which date each later step expects.
 */
import { addDays, dayText } from '../src/app/services/dates.ts';
import { expect, field, logIn, logInParent, openOffice, openPage, press, row, test } from './fixtures.ts';

test.use({ edition: 'FMS' });

test('a page that stays open goes on with the new day, and a form keeps what was typed', async ({
  page,
  demo,
  world,
}) => {
  const [{ record }] = world.fleet('haulage');
  // Runs in the test process, where time stays real, so `day(0)` is the real today. The page gets
  // one day ahead with each `sleep`: after two, its today is `day(2)` and its yesterday `day(1)`.
  const day = (count: number) => dayText(addDays(new Date(), count));
  const sleep = () => page.clock.fastForward('24:00:00');
  await page.clock.install();
  await logIn(page, 'haulage');

  await openPage(page, 'Grid view');
  const seen = row(page, record.plateNo).locator('[col-id=lastUpdDate]');
  demo.report(record.plateNo, { lastUpdDate: `${day(0)} 07:05:00` });
  await expect(seen).toHaveText('07:05');
  await sleep();
  // The report is now from the day before, so a time alone would mislead. The cell shows a date
  // such as "Jan 31" instead.
  await expect(seen).toHaveText(/^\w{3} \d+$/);

  const heading = page.getByRole('heading', { level: 1 });
  demo.answer('/alert/mobileAlert', [{ plateNo: record.plateNo, alertTypes: 'SOS' }]);
  await openPage(page, 'Alerts');
  await expect(heading).toHaveText('Alerts today (1)');
  demo.recover();
  demo.answer('/alert/mobileAlert', []);
  await sleep();
  await expect(heading).toHaveText('Alerts today');

  // A function, so that each poll reads the newest request instead of the one from before the
  // jump.
  const yesterday = () => demo.requests('/dashboard/getOverAllIncomeAndExpense').at(-1)!.query;
  await openPage(page, 'Income and expense');
  await expect.poll(yesterday).toMatchObject({ fdate: day(1) });
  await sleep();
  await expect.poll(yesterday).toMatchObject({ fdate: day(2) });

  await openPage(page, 'Expenses');
  await press(page, 'Add');
  await expect(field(page, 'Date')).toHaveValue(day(3));
  await sleep();
  await expect(field(page, 'Date')).toHaveValue(day(4));
  await field(page, 'Cost').fill('500');
  await sleep();
  // This is the fifth night. The latest allowed date moves on to `day(5)`, but the date itself
  // stays at `day(4)` because a cost has been typed. In the untouched form, it moved from `day(3)`
  // to `day(4)`.
  await expect(field(page, 'Date')).toHaveAttribute('max', day(5));
  await expect(field(page, 'Date')).toHaveValue(day(4));
  await expect(field(page, 'Cost')).toHaveValue('500');
});

test.describe('on a wide screen', () => {
  test.use({ viewport: { width: 2400, height: 900 } });

  test('a form that begins with the date goes on with the new day too', async ({ page }) => {
    await page.clock.install();
    await openOffice(page, 'eSIM purchases');
    await page.getByRole('button', { name: 'Payment Amt' }).first().click();
    await expect(field(page, 'Paid date')).toBeFocused();
    // The date has the focus here but nothing was typed, so it must still move on.
    await page.clock.fastForward('24:00:00');
    await expect(field(page, 'Paid date')).toHaveValue(dayText(addDays(new Date(), 1)));
  });
});

test.describe('for parents', () => {
  test.use({ edition: 'ParentApp' });

  test('an open page goes on with the afternoon and the new month', async ({ page, demo, world }) => {
    // Starts shortly before both changes: 11:00 plus 2 hours is 13:00, past noon, and another 12
    // hours lead to 01:00 on 1 February.
    await page.clock.install({ time: new Date('2027-01-31T11:00') });
    await logInParent(page, world, '9000000001');
    await page.getByRole('button', { name: /Asha/ }).click();
    await page.getByRole('link', { name: 'Overview' }).click();
    await expect(page.getByRole('button', { name: 'Show its way this morning' })).toBeVisible();
    await page.clock.fastForward('02:00:00');
    await press(page, 'Show its way this afternoon');
    const asked = () => demo.requests('/device/trackhistory').at(-1)?.body;
    await expect.poll(asked).toMatchObject({ fromDate: '2027-01-31 12:00:00 PM' });

    await page.getByRole('link', { name: 'Day by day' }).click();
    await expect(page.getByRole('heading', { name: 'January 2027' })).toBeVisible();
    await page.clock.fastForward('12:00:00');
    await expect(page.getByRole('heading', { name: 'February 2027' })).toBeVisible();
    await expect.poll(() => demo.requests('/parentapp/attendance').at(-1)!.query).toMatchObject({ period: '2027-02' });
  });
});
