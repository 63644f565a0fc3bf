import { readSheet } from 'read-excel-file/node';
import {
  chooseOptions,
  closeMessage,
  confirmRetry,
  downloadPdf,
  expect,
  holdRequest,
  logInBackOffice,
  logInDealer,
  openBackOfficePage,
  openPage,
  test,
  toast,
} from './fixtures.ts';

test('a dealer creates another dealer, who can log in and appears in the hierarchy', async ({ page, demo }) => {
  await logInDealer(page);
  // The country codes fail to load at first, but the dealer must not be saved without one.
  await page.route(/key=countrycode/, route => route.fulfill({ status: 503 }), { times: 1 });
  await page.getByRole('link', { name: 'Dealer creation' }).click();
  const createButton = page.getByRole('button', { name: 'Create dealer' });
  await createButton.click();
  await expect(page.getByLabel('Dealer name')).toBeFocused();
  await expect(page.getByText('Please choose the country first')).toBeVisible();

  for (const [label, text] of [
    ['Dealer name', 'West <b>Fitments</b> & Co'],
    ['User id', 'east'],
    ['Password', 'west-demo'],
    ['WhatsApp number', '9000000301'],
    ['Taluk', 'Anekal'],
    ['PIN code', '0560001'],
    ['DTC zone', 'South'],
    ['Aadhaar number', '12345678901'],
  ]) {
    await page.getByLabel(label, { exact: true }).fill(text);
  }
  await page.getByRole('textbox', { name: 'Address', exact: true }).fill('4 Mill Lane');

  await chooseOptions(page, 'Country', 'Singapore');
  await createButton.click();
  await expect(page.getByText('No states are known for Singapore')).toBeVisible();
  await chooseOptions(page, 'Country', 'India');
  const releaseAreas = await holdRequest(page, '/global/getrtozones');
  await chooseOptions(page, 'State', 'Kerala');
  await createButton.click();
  await expect(page.getByText('No states are known')).toBeHidden();
  await expect(page.getByText('No RTO areas are known')).toBeHidden();
  releaseAreas();
  await chooseOptions(page, 'RTO area', 'KL07 Ernakulam');
  demo.respondWith('/global/getrtozones', { Kerala: [], Karnataka: [{ id: 2, rtoname: 'KA02 Rajajinagar' }] }, 1);
  demo.fail('/global/getrtozones', 503, 1);
  await chooseOptions(page, 'State', 'Karnataka');
  await expect(page.getByRole('combobox', { name: 'RTO area' })).toHaveValue('');
  await page.getByRole('group', { name: 'Area' }).getByRole('button', { name: 'Try again' }).click();
  await chooseOptions(page, 'RTO area', 'KA02 Rajajinagar');

  await createButton.click();
  await expect(page.getByText('Please enter at most 15 characters')).toBeVisible();
  await expect(page.getByText('12 digits')).toBeVisible();
  expect(demo.requests('/global/dealerCreation')).toEqual([]);
  await page.getByLabel('Dealer name').fill('West <b>Co</b>');
  await page.getByLabel('Aadhaar number').fill('123456789012');
  await createButton.click();
  await expect(page.getByText('User id already exists')).toBeVisible();
  await page.getByRole('button', { name: 'Ok' }).click();
  await page.getByLabel('User id').fill('west');
  await createButton.click();
  await expect(page).toHaveURL(/new-dashboard/);
  expect(demo.requests('/global/dealerCreation').at(-1)?.body).toMatchObject({
    userId: 'north',
    companyID: 'north',
    country: 'India',
    countryCode: 'IN',
    timeZone: 'Asia/Kolkata',
    state: 'Karnataka',
    rtoArea: 'KA02 Rajajinagar',
    city: '',
  });

  await openPage(page, 'Dealer hierarchy');
  await expect(page.getByRole('row', { name: 'West <b>Co</b> west' })).toHaveAttribute('aria-level', '2');

  await page.goto('/#/tabs-login/dealarlogin/login');
  await page.getByLabel('User id').fill('west');
  await page.getByLabel('Password', { exact: true }).fill('west-demo');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await expect(page).toHaveURL(/new-dashboard/);
});

test('the dealer hierarchy can be navigated with the arrow keys', async ({ page, demo }) => {
  await logInBackOffice(page);
  demo.fail('/global/getDealerHierarchy', 500, 1);
  await openPage(page, 'Dealer hierarchy');
  await page.getByRole('button', { name: 'Try again' }).click();

  const rows = page.getByRole('treegrid').locator('tbody tr');
  await expect(rows).toHaveCount(7);
  await rows.first().focus();
  await page.keyboard.press('ArrowRight');
  await expect(page.getByRole('row', { name: 'North Telematics' })).toBeFocused();
  await page.keyboard.press('ArrowLeft');
  await expect(rows).toHaveCount(3);
  await page.keyboard.press('ArrowLeft');
  await expect(rows.first()).toBeFocused();
  await page.keyboard.press('End');
  await expect(page.getByRole('row', { name: 'Brenk' })).toBeFocused();

  // Long hierarchies only render more rows as the user moves down.
  const dealers = Array.from({ length: 200 }, (_, i) => ({ dealerId: `d${i}`, dealerName: `Dealer ${i}` }));
  demo.respondWith('/global/getDealerHierarchy', dealers);
  await openPage(page, 'Home');
  await openPage(page, 'Dealer hierarchy');
  await expect(rows).toHaveCount(60);
  await rows.first().focus();
  await page.keyboard.press('End');
  await expect(page.getByRole('row', { name: 'Dealer 199' })).toBeFocused();
});

test('the exported sales report contains all rows, including those not shown yet', async ({ page, demo, world }) => {
  await logInDealer(page);
  await page.getByRole('link', { name: 'Sales report' }).click();
  const showButton = page.getByRole('button', { name: 'Show' });
  await page.getByLabel('From').fill('2001-01-01');
  await page.getByLabel('To').fill('2001-02-01');
  await showButton.click();
  await expect(page.locator('ion-toast').last()).toContainText('Nodata found!');

  await page.getByLabel('To').fill('2099-01-01');
  await showButton.click();
  const cards = page.locator('app-card');
  await expect(cards.first()).toBeVisible();
  const ownCompanyIds = world.companies.filter(({ dealerId }) => dealerId === 'north').map(({ id }) => id);
  const soldVehicles = world.vehicles.filter(({ companyId }) => ownCompanyIds.includes(companyId));
  expect(await cards.count()).toBeLessThan(soldVehicles.length);
  expect(demo.requests('/device/installationreport').at(-1)?.body).toEqual({
    fromDate: '2001-01-01',
    toDate: '2099-01-01',
    suffix: '12',
  });

  const excelDownload = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Excel' }).click();
  expect((await excelDownload).suggestedFilename()).toBe('Subscription.xlsx');
  const sheet = await readSheet(await (await excelDownload).path());
  const firstRowIndex = sheet.findIndex(([title]) => title === 'SNo') + 1;
  const exportedRows = sheet
    .slice(firstRowIndex, firstRowIndex + soldVehicles.length)
    .map(row => [row[0], row[5], row[6]]);
  expect(exportedRows).toEqual(soldVehicles.map(({ record }, i) => [i + 1, record.vin, record.plateNo]));

  const { name, text } = await downloadPdf(page, page.getByRole('button', { name: 'PDF' }));
  expect(name).toBe('Sales Report.pdf');
  expect(text).toContain('Subscription List');
  for (const { record } of soldVehicles) expect(text).toContain(record.vin);
});

test('a subscription can be renewed from the sales report', async ({ page, demo, world }) => {
  await logInDealer(page);
  await page.getByRole('link', { name: 'Sales report' }).click();
  await page.getByLabel('From').fill('2001-01-01');
  await page.getByRole('button', { name: 'Show' }).click();
  await page.getByRole('button', { name: 'Renew', exact: true }).first().click();
  const popup = page.locator('app-renewal');
  await expect(popup.getByLabel('IMEI No')).toHaveValue(world.devices[0].imeiNo);
  await popup.getByLabel('Renewal date').fill('2040-03-01');
  demo.fail('/device/subscriptionRenewal', 500, 1);
  await popup.getByRole('button', { name: 'Submit' }).click();
  await closeMessage(page, 'Please show the list again to see whether it was renewed.');
  // The app can't tell whether this response means success, so it asks before resending the request.
  demo.respondWith('/device/subscriptionRenewal', { message: 'Renewed until 2041-03-01' }, 1);
  await popup.getByRole('button', { name: 'Submit' }).click();
  await confirmRetry(page);
  await expect(toast(page)).toContainText('Renewed until 2041-03-01');
  await popup.getByRole('button', { name: 'Submit' }).click();
  await confirmRetry(page);
  await expect(popup).toBeHidden();
  await expect(page.getByRole('button', { name: 'Renewed' })).toBeDisabled();

  await page.getByRole('button', { name: 'Show' }).click();
  await expect(page.locator('app-card').first()).toContainText('2041-03-01');
});

test('the eSIM charts load the data of the chosen dealer, provider and period', async ({ page, demo }) => {
  const getQueries = (path: string) => demo.requests(`/dealer/esim/${path}`).map(({ query }) => query);
  const currentMonth = { days: 'currentmonth', fromdate: '', todate: '' };

  demo.delay('/global/getesimdealerlist', 500, 1);
  await openBackOfficePage(page, 'eSIM dashboards');
  await expect(page.locator('app-chart')).toHaveCount(5);
  await expect(page.getByLabel('Filter Device Sales')).toBeVisible();
  await expect(page.getByText('in total')).toHaveCount(3);
  expect(getQueries('getDealerDeviceSales')).toEqual([{ dealerid: '', ...currentMonth }]);
  expect(getQueries('getDeviceRenewal')).toEqual([{ dealerid: '', ...currentMonth }]);
  expect(getQueries('getDevicePurchased')).toEqual([{ dealerid: 'qenta-sa', ...currentMonth }]);
  expect(getQueries('getSimPurchasedCount')).toEqual([{ serviceprovider: 'Airlink', ...currentMonth }]);

  const mappingFilter = page.getByLabel('Filter Device Mapped Details');
  await chooseOptions(page, 'Filter Device Mapped Details', 'Orbit');
  await expect(page.locator('app-chart-panel').filter({ has: mappingFilter }).getByText('No data')).toBeVisible();

  await page.getByLabel('Period for Device Sales').selectOption('customrange');
  await chooseOptions(page, 'Filter Device Sales', 'north');
  await page.getByLabel('From').fill('2020-02-01');
  await page.getByRole('button', { name: 'Apply' }).click();
  await page.getByLabel('To', { exact: true }).fill('2020-01-31');
  await page.getByRole('button', { name: 'Apply' }).click();
  // Another dealer needs no "Apply". Otherwise, the chart would show the previous dealer's numbers under the new name.
  await chooseOptions(page, 'Filter Device Sales', 'brenk-sa');
  await expect
    .poll(() => getQueries('getDealerDeviceSales').slice(1))
    .toEqual([
      { dealerid: 'north', days: 'customrange', fromdate: '2020-02-01', todate: '' },
      { dealerid: 'north', days: 'customrange', fromdate: '2020-02-01', todate: '2020-01-31' },
      { dealerid: 'brenk-sa', days: 'customrange', fromdate: '2020-02-01', todate: '2020-01-31' },
    ]);

  await logInDealer(page);
  await openPage(page, 'eSIM dashboards');
  await expect.poll(() => getQueries('getDealerDeviceRenewal')).toEqual([{ dealerid: 'north', ...currentMonth }]);
});

test('the eSIM home page lists pending requests with their comments, and invoices by month', async ({ page }) => {
  await openBackOfficePage(page, 'eSIM home');
  await page.getByRole('button', { name: 'Comments' }).nth(3).click();
  const comments = page.locator('app-popup .ag-row').getByRole('gridcell');
  await expect(comments).toHaveText([
    'Papers received',
    'Customer asked again',
    'Wrong box <img src=x onerror=alert(1)>',
  ]);
  await page.goBack();
  await expect(page.locator('app-popup')).toBeHidden();
  await page.goForward();

  const listField = page.getByLabel('List');
  const headers = page.getByRole('columnheader');
  for (const [name, header] of [
    ['Pending renewals', 'Stage'],
    ['Pending one-year extensions', 'Requested Date'],
    ['Pending top-ups', 'Topup Requested Date'],
    ['Invoice summary', 'BSNL Certificate'],
  ]) {
    await listField.selectOption(name);
    await expect(headers.filter({ hasText: header }).first()).toBeVisible();
    await expect(page.locator('.ag-row').first()).toBeVisible();
  }
  await listField.selectOption('BSNL certificates by month');
  await expect(headers.filter({ hasText: 'Invoice' })).toHaveCount(3);
  await expect(headers.filter({ hasText: /\d{4}-\d\d/ })).toHaveCount(3);
});
