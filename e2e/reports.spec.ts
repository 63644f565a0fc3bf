import type { Locator, Page } from '@playwright/test';
import {
  chooseOptions,
  chooseReport,
  expect,
  columnFilter,
  holdRequest,
  logIn,
  test,
  setSessionValues,
  downloadSpreadsheet,
  downloadPdf,
} from './fixtures.ts';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function askForLastWeek(page: Page, title: string, open = chooseReport) {
  await open(page, title);
  await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await press(page, 'Show');
}

/** Clicks a cell as soon as it is the only match, which means that the rows of the previous report are gone. */
async function clickOnly(cell: Locator) {
  await expect(cell).toHaveCount(1);
  await cell.click();
}

async function askForMovement(page: Page) {
  await chooseReport(page, 'Movement report');
  await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  await page.getByLabel('Date').fill(new Date(Date.now() - 2 * 86_400_000).toLocaleDateString('sv'));
  await press(page, 'Show');
}

const savePdf = (page: Page) => downloadPdf(page, page.getByRole('button', { name: 'PDF', exact: true }));

for (const name of ['Reports', 'Diagnosis']) {
  test(`the vehicles in “${name}” load even if web sockets are blocked`, async ({ page, demo }) => {
    demo.refuseSockets();
    const letGo = await holdRequest(page, '/Dashboarddata/dashboard');
    await logIn(page);
    await press(page, name);
    await expect(page.getByPlaceholder('Loading …')).toBeVisible();
    letGo();
    await expect(page.getByPlaceholder('Loading …')).toBeHidden({ timeout: 15_000 });
    await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  });
}

test('a report can be saved as a PDF, and never shows the rows of another report', async ({ page, demo, world }) => {
  world.fleet('acme').forEach(({ record }, i) => (record.warrantyExpiry = i !== 1));
  await logIn(page);
  await press(page, 'Reports');
  await expect(page.getByText('Left out: 1 vehicle whose warranty has ended')).toBeVisible();
  await press(page, 'Show');
  await expect(page.getByText('Please fill this in').first()).toBeVisible();

  await askForLastWeek(page, 'AC report');
  await expect(page.getByRole('heading', { name: 'AC report' })).toBeVisible();
  // The result replaces the list of reports.
  await expect(page.getByRole('button', { name: 'AC report' })).toBeHidden();
  const rows = await page.evaluate(() => JSON.parse(localStorage.getItem('reportsData')!) as { from: string }[]);
  const { name, text } = await savePdf(page);
  expect(name).toBe('AC report.pdf');
  expect(rows.length).toBeGreaterThan(5);
  for (const { from } of rows) expect(text).toContain(from);

  await chooseReport(page, 'Movement report');
  await expect(page.getByLabel('For longer than')).toBeVisible();
  await expect(page.getByText('Please select the vehicle')).toBeHidden();
  demo.answer('/report/movementReport', [], 1);
  await askForMovement(page);
  await expect(page.getByText('No data available')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'AC report' })).toBeHidden();
  demo.fail('/report/movementReport', 503, 1);
  await press(page, 'Show');
  await expect(page.getByText('The server did not answer. Please try again.')).toBeVisible();
  demo.answer('/report/movementReport', null, 1);
  await press(page, 'Show');
  await expect(page.getByText('No data available')).toBeVisible();
  demo.answer('/report/movementReport', [{ plateNo: 'KA01 कमल', status: 'Running' }]);
  await press(page, 'Show');
  await expect(page.getByRole('heading', { name: 'Movement report' })).toBeVisible();
  await expect(page.getByRole('columnheader', { name: 'Speed (km/h)' })).toBeVisible();
  const movements = (await savePdf(page)).text;
  expect(movements).toContain('कमल');
  expect(movements).not.toContain('km/h');
  expect(await page.evaluate(() => JSON.parse(localStorage.getItem('reportsData')!) as unknown)).toEqual(rows);
});

test('a fleet report is exported and printed with its current filter', async ({ page, world }) => {
  await logIn(page);
  await press(page, 'Reports');
  await press(page, 'Executive summary report');
  await page.getByLabel('Date').fill(new Date(Date.now() - 86_400_000).toLocaleDateString('sv'));
  await press(page, 'Show');
  await page.getByRole('radio', { name: 'Table' }).click();
  const driven = world.fleet('acme').filter(({ reports }) => reports.length);
  const files: string[] = [];
  page.on('download', file => files.push(file.suggestedFilename()));
  const excel = page.getByRole('button', { name: 'Excel' });
  await excel.dblclick();
  await expect.poll(() => files).toHaveLength(1);
  const { table } = await downloadSpreadsheet(page, excel);
  expect(files).toHaveLength(2);
  expect(table[0].slice(0, 3)).toEqual(['Plate No. | Operator | Group', 'Running Duration', 'Stop Duration']);
  expect(table.filter(([plate]) => plate)).toHaveLength(driven.length + 1);
  expect(table.some(row => typeof row[table[0].indexOf('Odometer')] === 'number')).toBe(true);

  const heading = 'Plate No. | Operator | Group';
  await page.getByRole('columnheader', { name: heading }).click();
  await columnFilter(page, heading).fill('KA02');
  const found = driven.map(({ record }) => record.plateNo).filter(plate => plate.startsWith('KA02'));
  await expect(page.getByRole('gridcell', { name: 'KA01' })).toHaveCount(0);
  expect((await downloadSpreadsheet(page, excel)).table).toHaveLength(found.length + 1);
  const opened = page.waitForEvent('popup');
  await press(page, 'Print');
  const paper = await opened;
  await expect(paper.locator('tbody tr')).toHaveCount(found.length);
  const printed = await paper.locator('td:first-child').allTextContents();
  expect(printed.map(text => text.split(' | ')[0].trim())).toEqual(found.sort());
  // Some vehicles have names that contain HTML, which has to be printed as text.
  await expect(paper.locator('img')).toHaveCount(0);
});

test('clicking a report row shows its position or trip on the map', async ({ page, demo, world }) => {
  await logIn(page);
  await press(page, 'Reports');
  const hint = page.getByText('Choose a row to see it on the map');
  demo.answer('/report/statusSummary', [{ 'Plate No': 'KA01', 'Begin At': '0.0,0.0' }], 1);
  await askForLastWeek(page, 'Status summary report');
  await expect(page.getByRole('gridcell', { name: 'KA01' })).toBeVisible();
  await expect(hint).toBeHidden();
  await press(page, 'Show');
  await expect(hint).toBeVisible();
  await page.getByRole('gridcell', { name: 'KA01TX7790' }).first().click();
  await expect(page.getByRole('application', { name: 'Map' })).toBeVisible();
  await press(page, 'Close the map');
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();

  await askForLastWeek(page, 'Trip summary report');
  demo.fail('/device/trackhistory', 500, 1);
  await page.getByRole('gridcell', { name: 'KA01TX7790' }).first().click();
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  demo.answer('/device/trackhistory', { routeGeometry: [] }, 1);
  await press(page, 'Try again');
  await expect(page.getByText('No data available')).toBeVisible();
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();
  await page.getByRole('gridcell', { name: 'KA01TX7790' }).nth(1).click();
  await press(page, 'Track history');
  await expect(page.locator('app-popup').getByLabel('Time')).toHaveValue('other');
  await page.keyboard.press('Escape');
  await expect(page.locator('app-popup')).toHaveCount(0);

  // Some servers send only the plate number and the times.
  type Trip = Record<'plateNo' | 'startTime' | 'endTime', string>;
  const stored = await page.evaluate(() => JSON.parse(localStorage.getItem('reportsData')!) as Trip[]);
  const { plateNo, startTime, endTime } = stored[1];
  demo.answer('/report/tripSummary', [{ plateNo, startTime, endTime }], 1);
  await press(page, 'Show');
  await clickOnly(page.getByRole('gridcell', { name: plateNo }));
  const { vin } = world.fleet('acme').find(({ record }) => record.plateNo === plateNo)!.record;
  const fromtime = startTime.slice(11);
  await expect
    .poll(() => demo.requests('/device/trackhistory').at(-1)!.query)
    .toMatchObject({ vehicleNo: vin, fromtime });

  const [{ startTime: start, endTime: end }] = stored;
  const otherwise = plateNo.toLowerCase().replace('tx', '-tx ');
  const rows = [otherwise, 'KA99ZZ0001'].map(plateNo => ({ plateNo, start, end }));
  demo.answer('/report/overspeedDuration', rows, 1);
  await askForLastWeek(page, 'Overspeed duration report');
  await clickOnly(page.getByRole('gridcell', { name: otherwise }));
  await expect
    .poll(() => demo.requests('/device/trackhistory').at(-1)!.query)
    .toMatchObject({ vehicleNo: vin, fromtime: start.slice(11) });
  await clickOnly(page.getByRole('gridcell', { name: 'KA99ZZ0001' }));
  await expect(page.getByText('No data available')).toBeVisible();
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();
});

test('the reports of a vehicle cover only that vehicle, and show its distance by day', async ({
  page,
  demo,
  world,
}) => {
  const [{ record }, { record: chosen }] = world.fleet('acme');
  await logIn(page);
  await setSessionValues(page, { selectedVin: JSON.stringify(chosen) });
  await page.goto(`/#/reports/${record.plateNo}`);
  await chooseReport(page, 'Fuel consumption report');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await press(page, 'Show');
  await expect(page.getByRole('gridcell', { name: record.plateNo }).first()).toBeVisible();
  expect(demo.requests('/report/fuelConsumption').at(-1)?.body).toMatchObject({ vin: record.vin });
  const week = ['07', '06', '05', '04', '03', '02', '01'].map(day => ({ date: `2026-03-${day}`, odometer: '12.5' }));
  demo.answer('/device/new/odometerdetails', { odometer: week, isFuel: 'false' });
  await press(page, 'Odometer by day');
  await expect(page.locator('app-popup').getByRole('row')).toHaveCount(7);
  expect(demo.requests('/device/new/odometerdetails').at(-1)?.query).toEqual({ vin: record.vin });
  await page.keyboard.press('Escape');
  demo.answer('/device/new/odometerdetails', null);
  await press(page, 'Odometer by day');
  await expect(page.getByText('Nothing recorded')).toBeVisible();
  await page.keyboard.press('Escape');

  await chooseReport(page, 'Trip summary report');
  const yesterday = new Date(Date.now() - 86_400_000).toLocaleDateString('sv');
  await page.getByLabel('From', { exact: true }).fill(yesterday);
  await page.getByLabel('To', { exact: true }).fill(yesterday);
  demo.answer('/report/tripSummary', '"No Data"', 1);
  await press(page, 'Show');
  await expect(page.getByText('No data available')).toBeVisible();
  expect(demo.requests('/report/tripSummary').at(-1)?.body).toMatchObject({ toDate: yesterday, toTime: '23:59:59' });

  await page.goto(`/#/reports/${record.plateNo}/latlongData`);
  await page
    .locator('app-lat-long-map-picker canvas')
    .first()
    .click({ position: { x: 200, y: 150 } });
  await press(page, 'Use this place');
  await expect(page).toHaveURL(new RegExp(`reports/${record.plateNo}$`));
});

test('a school report preselects the usual route if the school has it or lists no routes', async ({ page, demo }) => {
  await logIn(page);
  await press(page, 'Reports');
  demo.answer('/routetrip/getRoutename', ['North'], 1);
  await chooseReport(page, 'Attendance report');
  await page.getByLabel('Date').fill('2026-01-05');
  await press(page, 'Show');
  await expect(page.getByText('Please fill this in')).toBeVisible();
  await chooseReport(page, 'Student Alert Report');
  await expect(page.getByLabel('Route')).toHaveValue('BUS-Z');
  demo.answer('/routetrip/getRoutename', []);
  await chooseReport(page, 'Attendance report');
  await expect(page.getByLabel('Route')).toHaveValue('BUS-Z');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('a report opens on its own page, and its PDF contains all rows', async ({ page, demo }) => {
    const row = (i: number) => ({ plateNo: `KA${100 + i}`, from: '', to: '', duration: '0:00:01:00' });
    demo.answer(
      '/report/acReport',
      Array.from({ length: 75 }, (_, i) => row(i)),
    );
    await logIn(page);
    await page.goto('/#/reports/null');
    await askForLastWeek(page, 'AC report', press);
    await expect(page).toHaveURL(/reports\/null\/acreport$/);
    await expect(page.getByText('KA129')).toBeAttached();
    await expect(page.getByText('KA174')).toHaveCount(0);
    expect((await savePdf(page)).text).toContain('KA174');
    await press(page, 'Back');
    await expect(page.getByRole('button', { name: 'AC report' })).toBeVisible();

    // The rows aren't shown for another report or vehicle, even if they come from the storage after a reload.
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
