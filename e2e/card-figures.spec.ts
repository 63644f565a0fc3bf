import { toIsoDate } from '../src/app/services/dates';
import {
  chooseOptions,
  clickButton,
  closeMessage,
  downloadSpreadsheet,
  expect,
  field,
  logInBackOffice,
  logInDealer,
  openBackOfficePage,
  openPage,
  row,
  test,
} from './fixtures';

test('a renewed card moves from the card end dates to the card activations', async ({ page, world }) => {
  const pendingRenewal = world.deviceServices.find(
    ({ request, activationDate }) => request.kind === 'renewal' && !activationDate,
  )!;
  const [previousStage, nextStage] = [pendingRenewal.stage - 1, pendingRenewal.stage].map(stage =>
    stage ? `Renewal ${stage}` : 'Activation',
  );
  const device = world.device(pendingRenewal.imeiNo)!;
  const endDate = world.sim(device.iccidNo)!.validUntil;
  await logInBackOffice(page);

  const openActivations = async () => {
    await openPage(page, 'Card activations');
    await chooseOptions(page, 'Dealer', device.dealerId);
    await page.getByRole('button', { name: nextStage }).click();
  };
  const openEndDates = async () => {
    await openPage(page, 'Card end dates');
    await field(page, 'Period').selectOption('Custom Range');
    await field(page, 'From').fill(endDate);
    await field(page, 'To').fill(endDate);
    await clickButton(page, 'Submit');
    await page.getByRole('button', { name: previousStage }).click();
  };

  await openActivations();
  await expect(page.getByRole('button', { name: nextStage })).toHaveText(/^\s*0/);
  await openEndDates();
  await expect(row(page, device.imeiNo)).toBeVisible();

  await openPage(page, 'Card status');
  await page.getByRole('radio', { name: nextStage }).click();
  await field(page, 'IMEI').fill(device.imeiNo);
  await clickButton(page, 'Search');
  await clickButton(page, 'Update status');
  await field(page, 'Comment').fill('Renewed');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim Renewal Status Saved Successfully');

  await openActivations();
  await expect(page.getByRole('button', { name: nextStage })).toHaveText(/^\s*1/);
  await expect(row(page, device.imeiNo)).toBeVisible();
  await openEndDates();
  await expect(page.getByRole('columnheader', { name: 'Card End Date' })).toBeVisible();
  await expect(row(page, device.imeiNo)).toHaveCount(0);
});

test('dealers see the activations of their own cards, in the period that they applied', async ({ page, demo }) => {
  const today = toIsoDate();
  await logInDealer(page, 'brenk-sa');
  demo.respondWith('/esim/getDeviceActivationCount', {}, 1);
  await openPage(page, 'Card activations');
  await expect(page.getByRole('button', { name: 'Total' })).toHaveText(/^\s*0/);
  const expectedQuery = { dealer: 'brenk', fromdate: today, todate: today };
  await expect(page.getByRole('grid')).toBeVisible();
  expect(demo.requests('/esim/getDeviceActivationCount').map(({ query }) => query)).toEqual([expectedQuery]);
  expect(demo.requests('/esim/getDeviceActivation').map(({ query }) => query)).toEqual([
    { ...expectedQuery, status: 'CA' },
  ]);
  expect(demo.requests('/global/getesimdealerlist')).toEqual([]);
  await page.getByRole('radio', { name: 'Today' }).click();
  await expect.poll(() => demo.requests('/esim/getDeviceActivationCount').length).toBe(2);

  await page.getByRole('radio', { name: 'Custom' }).click();
  await field(page, 'From').fill('2020-01-01');
  await field(page, 'To').fill('2999-01-01');
  await expect(page.getByRole('button', { name: 'Apply' })).toBeDisabled();
  await field(page, 'To').fill(today);
  await clickButton(page, 'Apply');
  await page.getByRole('button', { name: 'Total' }).click();
  await expect(page.getByRole('grid')).toBeVisible();
  await field(page, 'From').fill('2021-01-01');
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect([name, table[0].slice(0, 3)]).toEqual([
    'Card Activation Details.xlsx',
    ['serviceprovider', 'imei', 'iccidno1'],
  ]);
  expect(demo.requests('/esim/getDeviceActivation').at(-1)!.query).toEqual({
    dealer: 'brenk',
    status: 'Total',
    fromdate: '2020-01-01',
    todate: today,
  });
});

test('choosing a dealer loads the card activations for the dates in the fields', async ({ page, demo }) => {
  const getQueries = () => demo.requests('/esim/getDeviceActivationCount').map(({ query }) => query);
  const todate = toIsoDate();
  await openBackOfficePage(page, 'Card activations');
  await page.getByRole('radio', { name: 'Custom' }).click();
  await field(page, 'From').fill('2020-01-01');
  await field(page, 'To').fill(todate);
  await chooseOptions(page, 'Dealer', 'north');
  await expect(page.getByRole('grid')).toBeVisible();
  await field(page, 'To').fill('2019-01-01');
  await chooseOptions(page, 'Dealer', 'pier');
  await expect(page.getByText('Choose a dealer and a period')).toBeVisible();
  await field(page, 'To').fill(todate);
  await chooseOptions(page, 'Dealer', 'All');
  await expect(page.getByRole('grid')).toBeVisible();
  expect(getQueries()).toEqual(['north', 'All'].map(dealer => ({ dealer, fromdate: '2020-01-01', todate })));
});

test('card end dates are shown and exported by year and provider', async ({ page, demo }) => {
  await openBackOfficePage(page, 'Card end dates');
  await field(page, 'Period').selectOption('Custom Range');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Please Select Date Range');
  await field(page, 'From').fill('2999-12-31');
  await field(page, 'To').fill('2000-01-01');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Please ensure that the from date is earlier than the to date.');
  expect(demo.requests('/esim/getDeviceEndCount')).toHaveLength(1);

  demo.respondWith('/esim/getCurrentMonthRenewalCount', {
    serviceprovider: ['Airtel M2M', 'Orbit'],
    data: [{ year: 2031, airtelm2mrenewal: 4, airtelm2mactive: 0, orbitrenewal: 5, orbitactive: 6 }],
  });
  await field(page, 'From').fill('2000-01-01');
  await field(page, 'To').fill('2999-12-31');
  await clickButton(page, 'Submit');
  const renewalGrid = page.locator('app-card-end-grid');
  await expect(row(renewalGrid, '2031')).toContainText('4--56');
  const { name, table } = await downloadSpreadsheet(page, renewalGrid.getByRole('button', { name: 'Export' }));
  expect([name, ...table]).toEqual([
    'Renewal_Analysis_Overall_Dashboard.xlsx',
    ['YEAR', 'AIRTELM2M', null, 'ORBIT'],
    [null, 'Renewal', 'Active', 'Renewal', 'Active'],
    [2031, 4, null, 5, 6],
  ]);
});
