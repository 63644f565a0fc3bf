import type { Locator, Page } from '@playwright/test';
import {
  chooseOptions,
  chooseReport,
  columnFilter,
  downloadPdf,
  downloadSpreadsheet,
  expect,
  holdRequest,
  logIn,
  makeListsStale,
  setSessionValues,
  test,
} from './fixtures.ts';

const clickButton = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function showReportForLastWeek(page: Page, title: string, openReport = chooseReport) {
  await openReport(page, title);
  await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await clickButton(page, 'Show');
}

/** Clicks a cell once it's the only match, which means that the previous report's rows are gone. */
async function clickOnlyMatch(cell: Locator) {
  await expect(cell).toHaveCount(1);
  await cell.click();
}

async function showMovementReport(page: Page) {
  await chooseReport(page, 'Movement report');
  await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  await page.getByLabel('Date').fill(new Date(Date.now() - 2 * 86_400_000).toLocaleDateString('sv'));
  await clickButton(page, 'Show');
}

const savePdf = (page: Page) => downloadPdf(page, page.getByRole('button', { name: 'PDF', exact: true }));

for (const name of ['Reports', 'Diagnosis']) {
  test(`the vehicles in “${name}” load even if web sockets are blocked`, async ({ page, demo }) => {
    demo.refuseSockets();
    const release = await holdRequest(page, '/Dashboarddata/dashboard');
    await logIn(page);
    await clickButton(page, name);
    await expect(page.getByPlaceholder('Loading …')).toBeVisible();
    release();
    await expect(page.getByPlaceholder('Loading …')).toBeHidden({ timeout: 15_000 });
    await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  });
}

test('a report can be saved as a PDF, and never shows the rows of another report', async ({ page, demo, world }) => {
  world.fleet('acme').forEach(({ record }, i) => (record.warrantyExpiry = i !== 1));
  await logIn(page);
  await clickButton(page, 'Reports');
  await expect(page.getByText('Left out: 1 vehicle whose warranty has ended')).toBeVisible();
  await clickButton(page, 'Show');
  await expect(page.getByText('Please fill this in').first()).toBeVisible();

  await showReportForLastWeek(page, 'AC report');
  await expect(page.getByRole('heading', { name: 'AC report' })).toBeVisible();
  // Once there's a result, a dropdown replaces the list of reports.
  await expect(page.getByRole('button', { name: 'AC report' })).toBeHidden();
  const rows = await page.evaluate(() => JSON.parse(localStorage.getItem('reportsData')!) as { from: string }[]);
  const { name, text } = await savePdf(page);
  expect(name).toBe('AC report.pdf');
  expect(rows.length).toBeGreaterThan(5);
  for (const { from } of rows) expect(text).toContain(from);

  await chooseReport(page, 'Movement report');
  await expect(page.getByLabel('For longer than')).toBeVisible();
  await expect(page.getByText('Please select the vehicle')).toBeHidden();
  demo.respondWith('/report/movementReport', [], 1);
  await showMovementReport(page);
  await expect(page.getByText('No data available')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'AC report' })).toBeHidden();
  demo.fail('/report/movementReport', 503, 1);
  await clickButton(page, 'Show');
  await expect(page.getByText('The server did not answer. Please try again.')).toBeVisible();
  demo.respondWith('/report/movementReport', null, 1);
  await clickButton(page, 'Show');
  await expect(page.getByText('No data available')).toBeVisible();
  demo.respondWith('/report/movementReport', [{ plateNo: 'KA01 कमल', status: 'Running' }]);
  await clickButton(page, 'Show');
  await expect(page.getByRole('heading', { name: 'Movement report' })).toBeVisible();
  await expect(page.getByRole('columnheader', { name: 'Speed (km/h)' })).toBeVisible();
  const pdfText = (await savePdf(page)).text;
  expect(pdfText).toContain('कमल');
  expect(pdfText).not.toContain('km/h');
  expect(await page.evaluate(() => JSON.parse(localStorage.getItem('reportsData')!) as unknown)).toEqual(rows);
});

test('a fleet report is exported and printed with its current filter', async ({ page, world }) => {
  // A vehicle without a plate number must not limit the report to itself.
  world.fleet('acme')[1].record.plateNo = '';
  await logIn(page);
  await clickButton(page, 'Reports');
  await chooseReport(page, 'Executive summary report');
  await page.getByLabel('Date').fill(new Date(Date.now() - 86_400_000).toLocaleDateString('sv'));
  await clickButton(page, 'Show');
  await page.getByRole('radio', { name: 'Table' }).click();
  const vehiclesWithReports = world.fleet('acme').filter(({ reports }) => reports.length);
  const files: string[] = [];
  page.on('download', file => files.push(file.suggestedFilename()));
  const excelButton = page.getByRole('button', { name: 'Excel' });
  await excelButton.dblclick();
  await expect.poll(() => files).toHaveLength(1);
  const { table } = await downloadSpreadsheet(page, excelButton);
  expect(files).toHaveLength(2);
  expect(table[0].slice(0, 3)).toEqual(['Plate No. | Operator | Group', 'Running Duration', 'Stop Duration']);
  expect(table.filter(([plate]) => plate)).toHaveLength(vehiclesWithReports.length + 1);
  expect(table.some(row => typeof row[table[0].indexOf('Odometer')] === 'number')).toBe(true);

  const heading = 'Plate No. | Operator | Group';
  await page.getByRole('columnheader', { name: heading }).click();
  await columnFilter(page, heading).fill('KA02');
  const filteredPlates = vehiclesWithReports
    .map(({ record }) => record.plateNo)
    .filter(plate => plate.startsWith('KA02'));
  await expect(page.getByRole('gridcell', { name: 'KA01' })).toHaveCount(0);
  expect((await downloadSpreadsheet(page, excelButton)).table).toHaveLength(filteredPlates.length + 1);
  const pendingWindow = page.waitForEvent('popup');
  await clickButton(page, 'Print');
  const printWindow = await pendingWindow;
  await expect(printWindow.locator('tbody tr')).toHaveCount(filteredPlates.length);
  const printedCells = await printWindow.locator('td:first-child').allTextContents();
  expect(printedCells.map(text => text.split(' | ')[0].trim())).toEqual(filteredPlates.sort());
  // Cells are printed as text, without their icons.
  await expect(printWindow.locator('img')).toHaveCount(0);
});

test('clicking a report row shows its position or trip on the map', async ({ page, demo, world }) => {
  await logIn(page);
  await clickButton(page, 'Reports');
  const hint = page.getByText('Choose a row to see it on the map');
  demo.respondWith('/report/statusSummary', [{ 'Plate No': 'KA01', 'Begin At': '0.0,0.0' }], 1);
  await showReportForLastWeek(page, 'Status summary report');
  await expect(page.getByRole('gridcell', { name: 'KA01' })).toBeVisible();
  await expect(hint).toBeHidden();
  await clickButton(page, 'Show');
  await expect(hint).toBeVisible();
  await page.getByRole('gridcell', { name: 'KA01TX7790' }).first().click();
  await expect(page.getByRole('application', { name: 'Map' })).toBeVisible();
  await clickButton(page, 'Close the map');
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();

  await showReportForLastWeek(page, 'Trip summary report');
  demo.fail('/device/trackhistory', 500, 1);
  await page.getByRole('gridcell', { name: 'KA01TX7790' }).first().click();
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  demo.respondWith('/device/trackhistory', { routeGeometry: [] }, 1);
  await clickButton(page, 'Try again');
  await expect(page.getByText('No data available')).toBeVisible();
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();
  await page.getByRole('gridcell', { name: 'KA01TX7790' }).nth(1).click();
  await clickButton(page, 'Track history');
  await expect(page.locator('app-popup').getByLabel('Time')).toHaveValue('other');
  await page.keyboard.press('Escape');
  await expect(page.locator('app-popup')).toHaveCount(0);

  // Some servers only send a trip's plate number and its start and end times.
  type Trip = Record<'plateNo' | 'startTime' | 'endTime', string>;
  const storedTrips = await page.evaluate(() => JSON.parse(localStorage.getItem('reportsData')!) as Trip[]);
  const { plateNo, startTime, endTime } = storedTrips[1];
  demo.respondWith('/report/tripSummary', [{ plateNo, startTime, endTime }], 1);
  await clickButton(page, 'Show');
  await clickOnlyMatch(page.getByRole('gridcell', { name: plateNo }));
  const { vin } = world.fleet('acme').find(({ record }) => record.plateNo === plateNo)!.record;
  const fromtime = startTime.slice(11);
  await expect
    .poll(() => demo.requests('/device/trackhistory').at(-1)!.query)
    .toMatchObject({ vehicleNo: vin, fromtime });

  const [{ startTime: start, endTime: end }] = storedTrips;
  const plateInOtherSpelling = plateNo.toLowerCase().replace('tx', '-tx ');
  const rows = [plateInOtherSpelling, 'KA99ZZ0001'].map(plateNo => ({ plateNo, start, end }));
  demo.respondWith('/report/overspeedDuration', rows, 1);
  await showReportForLastWeek(page, 'Overspeed duration report');
  await clickOnlyMatch(page.getByRole('gridcell', { name: plateInOtherSpelling }));
  await expect
    .poll(() => demo.requests('/device/trackhistory').at(-1)!.query)
    .toMatchObject({ vehicleNo: vin, fromtime: start.slice(11) });
  // Wait for the earlier message to close, because the next one has the same text.
  await expect(page.getByText('No data available')).toHaveCount(0);
  await clickOnlyMatch(page.getByRole('gridcell', { name: 'KA99ZZ0001' }));
  await expect(page.getByText('No data available')).toBeVisible();
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();
});

test('the reports of a vehicle cover only that vehicle, and show its distance by day', async ({
  page,
  demo,
  world,
}) => {
  const [record, selectedVehicle, ...otherVehicles] = world.fleet('acme').map(vehicle => vehicle.record);
  const vehiclesWithoutPlate = otherVehicles.slice(0, 2);
  for (const vehicle of vehiclesWithoutPlate) vehicle.plateNo = '';
  await logIn(page);
  await setSessionValues(page, { selectedVin: JSON.stringify(selectedVehicle) });
  await page.goto(`/#/reports/${record.plateNo}`);
  await chooseReport(page, 'Fuel consumption report');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await clickButton(page, 'Show');
  await expect(page.getByRole('gridcell', { name: record.plateNo }).first()).toBeVisible();
  expect(demo.requests('/report/fuelConsumption').at(-1)?.body).toMatchObject({ vin: record.vin });
  const week = ['07', '06', '05', '04', '03', '02', '01'].map(dayOfMonth => ({
    date: `2026-03-${dayOfMonth}`,
    odometer: '12.5',
  }));
  demo.respondWith('/device/new/odometerdetails', { odometer: week, isFuel: 'false' });
  await clickButton(page, 'Odometer by day');
  await expect(page.locator('app-popup').getByRole('row')).toHaveCount(7);
  expect(demo.requests('/device/new/odometerdetails').at(-1)?.query).toEqual({ vin: record.vin });
  await page.keyboard.press('Escape');
  demo.respondWith('/device/new/odometerdetails', null);
  await clickButton(page, 'Odometer by day');
  await expect(page.getByText('Nothing recorded')).toBeVisible();
  await page.keyboard.press('Escape');

  await chooseReport(page, 'Trip summary report');
  const yesterday = new Date(Date.now() - 86_400_000).toLocaleDateString('sv');
  await page.getByLabel('From', { exact: true }).fill(yesterday);
  await page.getByLabel('To', { exact: true }).fill(yesterday);
  demo.respondWith('/report/tripSummary', '"No Data"', 1);
  await clickButton(page, 'Show');
  await expect(page.getByText('No data available')).toBeVisible();
  expect(demo.requests('/report/tripSummary').at(-1)?.body).toMatchObject({ toDate: yesterday, toTime: '23:59:59' });
  // A report for today ends now, even if the form was filled in earlier.
  const today = new Date().toLocaleDateString('sv');
  await page.getByLabel('To', { exact: true }).fill(today);
  const previousTime = await page.getByLabel('To time').inputValue();
  await makeListsStale(page);
  await clickButton(page, 'Show');
  await expect(page.getByLabel('To time')).not.toHaveValue(previousTime);
  // The next report can start after the previous one ended.
  const fromTime = await page.evaluate(() => new Date(Date.now() + 60_000).toTimeString().slice(0, 'HH:mm'.length));
  await page.getByLabel('From time').fill(fromTime);
  await makeListsStale(page);
  await page.getByLabel('From', { exact: true }).fill(today);
  await clickButton(page, 'Show');
  const getLastRequest = () => demo.requests('/report/tripSummary').at(-1)?.body;
  await expect.poll(getLastRequest).toMatchObject({ fromTime: `${fromTime}:00` });

  await page.goto(`/#/reports/${record.plateNo}/latlongData`);
  await page
    .locator('app-lat-long-map-picker canvas')
    .first()
    .click({ position: { x: 200, y: 150 } });
  await clickButton(page, 'Use this place');
  await expect(page).toHaveURL(new RegExp(`reports/${record.plateNo}$`));

  // Two vehicles without a plate number must not share a result.
  const [firstRow, secondRow] = vehiclesWithoutPlate.map(({ vin }) => page.locator(`[row-id="${vin}"]`));
  await page.goto('/#/tabs/gridview/All');
  await firstRow.click();
  await page.locator('app-side-panel').getByRole('button', { name: 'Reports' }).click();
  await page.getByLabel('Report', { exact: true }).selectOption('AC report');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await clickButton(page, 'Show');
  await expect(page.getByRole('heading', { name: 'AC report' })).toBeVisible();
  await secondRow.click();
  await expect(page.getByRole('heading', { name: 'AC report' })).toBeHidden();
});

test('a school report preselects the usual route if the school has it or lists no routes', async ({ page, demo }) => {
  await logIn(page);
  await clickButton(page, 'Reports');
  demo.respondWith('/routetrip/getRoutename', ['North'], 1);
  await chooseReport(page, 'Attendance report');
  await page.getByLabel('Date').fill('2026-01-05');
  await clickButton(page, 'Show');
  await expect(page.getByText('Please fill this in')).toBeVisible();
  await chooseReport(page, 'Student Alert Report');
  await expect(page.getByLabel('Route')).toHaveValue('BUS-Z');
  demo.respondWith('/routetrip/getRoutename', []);
  await chooseReport(page, 'Attendance report');
  await expect(page.getByLabel('Route')).toHaveValue('BUS-Z');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('a report opens on its own page, and its PDF contains all rows', async ({ page, demo }) => {
    const row = (i: number) => ({ plateNo: `KA${100 + i}`, from: '', to: '', duration: '0:00:01:00' });
    demo.respondWith(
      '/report/acReport',
      Array.from({ length: 75 }, (_, i) => row(i)),
    );
    await logIn(page);
    await page.goto('/#/reports/null');
    await showReportForLastWeek(page, 'AC report', clickButton);
    await expect(page).toHaveURL(/reports\/null\/acreport$/);
    await expect(page.getByText('KA129')).toBeAttached();
    await expect(page.getByText('KA174')).toHaveCount(0);
    expect((await savePdf(page)).text).toContain('KA174');
    await clickButton(page, 'Back');
    await expect(page.getByRole('button', { name: 'AC report' })).toBeVisible();

    // Saved rows are only shown for the report and vehicle they belong to, even after a reload.
    await page.goto('/#/reports/KA1/acreport');
    await expect(page.getByText('AC report: please run this report again.')).toBeVisible();
    await page.reload();
    await expect(page).toHaveURL(/#\/tabs\//);
    await page.goto('/#/reports/null/doorOpenReport');
    await expect(page.getByText('Door open report: please run this report again.')).toBeVisible();
    await page.goto('/#/reports/null/acreport');
    await expect(page.getByText('KA129')).toBeAttached();
  });
});
