import type { Page } from '@playwright/test';
import type { SheetData } from 'write-excel-file/node';
import { assumedPaths } from '../src/app/services/server/assumed-paths.ts';
import {
  alert,
  expect,
  logInDealer,
  loseResponse,
  openPage,
  clickButton,
  closeMessage,
  row,
  confirmRetry,
  createSpreadsheet,
  test,
  toast,
  downloadSpreadsheet,
} from './fixtures';

async function open(page: Page, name: string) {
  await logInDealer(page);
  await openPage(page, name);
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();
}

const choose = async (page: Page, name: string, rows: SheetData = []) =>
  page.locator('input[type=file]').setInputFiles(await createSpreadsheet(name, rows));

const tick = async (page: Page, ...texts: string[]) => {
  for (const text of texts) await row(page, text).getByRole('checkbox').click();
};

const stockHeader = ['IMEI_NO', 'SIM_NO', 'SIM_NO2', 'PROVIDER', 'MANUFACTURE', 'MODEL'];

test('new devices are added to the stock, and refused ones are listed', async ({ page, demo, world }) => {
  await open(page, 'Stock upload');
  const known = world.devices[0].imeiNo;
  await choose(page, 'devices.xlsx', [
    stockHeader,
    [358899051234567, '5754100012345', null, 'Airlink', 'Teka', 3],
    [known, '5754100012346', '559', 'Airlink', 'Teka', 'TK003'],
  ]);
  // The message must not say that the file is wrong, because the user would look for a mistake that isn't there.
  demo.answer('/global/comp/inventory', '', 1);
  await clickButton(page, 'Upload');
  await expect(alert(page)).toContainText('Please check Device inventory');
  await clickButton(page, 'Ok');
  await clickButton(page, 'Upload');
  await confirmRetry(page);
  await expect(alert(page)).toContainText('uploaded');
  await clickButton(page, 'Ok');
  await expect(row(page, known)).toContainText('IMEI Already Exists');
  await expect(row(page, '358899051234567')).toBeHidden();
  expect(demo.requests('/global/comp/inventory')[0].body).toEqual([
    {
      IMEI_NO: '358899051234567',
      SIM_NO: '5754100012345',
      SIM_NO2: 'undefined',
      PROVIDER: 'Airlink',
      PROVIDER2: 'undefined',
      MANUFACTURE: 'Teka',
      DEALER_ID: 'undefined',
      MODEL: 3,
    },
    expect.objectContaining({ IMEI_NO: known, MODEL: 'TK003' }),
  ]);

  await choose(page, 'more.xlsx', [stockHeader, ['358899051234568', '1', '2', null, 'Teka', 'TK003']]);
  await expect(row(page, known)).toBeHidden();
  await clickButton(page, 'Upload');
  await closeMessage(page, "Check your excell file,don't enter blank spaces");
  expect(demo.requests('/global/comp/inventory')).toHaveLength(2);

  await choose(page, 'known.xlsx', [stockHeader, [known, '5754100012346', '559', 'Airlink', 'Teka', 'TK003']]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'No devices were saved');
  await expect(row(page, known)).toContainText('IMEI Already Exists');
});

test('a spreadsheet of 20,000 devices can be uploaded without blocking the page', async ({ page, demo }) => {
  test.slow();
  await open(page, 'Stock upload');
  const rows = Array.from({ length: 20_000 }, (_, i) => [
    `${86e13 + i}`,
    `${575e10 + i}`,
    null,
    'Airlink',
    'Teka',
    'TK003',
  ]);
  const file = await createSpreadsheet('devices.xlsx', [stockHeader, ...rows]);
  // Compare the CPU time of the main thread with that of the whole process, so that a busy machine doesn't matter.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const spent = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return ['ThreadTime', 'ProcessTime'].map(name => metrics.find(metric => metric.name === name)!.value);
  };
  const before = await spent();
  await page.locator('input[type=file]').setInputFiles(file);
  await expect(page.getByText('20,000 rows')).toBeVisible({ timeout: 30_000 });
  const [byPage, together] = (await spent()).map((time, i) => time - before[i]);
  expect(byPage / together).toBeLessThan(0.5);

  await clickButton(page, 'Upload');
  await expect(alert(page)).toContainText('uploaded', { timeout: 30_000 });
  expect(demo.requests('/global/comp/inventory')[0].body).toHaveLength(20_000);
});

test('devices can be assigned to a sub-dealer and taken back', async ({ page, demo, world }) => {
  await open(page, 'Stocks');
  const [first, second, third] = world.devices.filter(({ dealerId, vin }) => dealerId === 'north' && !vin);
  await expect(page.getByRole('button', { name: 'Assign selected' })).toBeDisabled();
  await tick(page, first.imeiNo, second.imeiNo, third.imeiNo);
  await tick(page, first.imeiNo);
  await clickButton(page, 'Assign selected');
  await page.getByLabel('Search dealers').fill('quay <');
  await clickButton(page, 'Quay <img src=x onerror=alert(1)>');
  await expect(alert(page)).toContainText('to this company Quay <img src=x onerror=alert(1)>');
  await clickButton(page, 'Confirm');
  await expect(toast(page)).toContainText('Updated Successfully');
  await expect(row(page, second.imeiNo)).toBeHidden();
  await expect(row(page, first.imeiNo)).toBeVisible();

  // Some servers send numbers where they expect strings.
  const held = { dealer: 'Quay <img src=x onerror=alert(1)>', currentAgency: 123, previousAgency: 12 };
  const listed = [second, third].map(({ imeiNo }) => ({ imei: Number(imeiNo), ...held }));
  demo.answer('/global/getImeiNoDetail', listed, 2);
  await page.getByRole('radio', { name: 'Revoke' }).click();
  await expect(row(page, second.imeiNo)).toContainText(held.dealer);
  await tick(page, second.imeiNo, third.imeiNo);
  await clickButton(page, 'Revoke selected');
  demo.answer('/simcard/update/asset/manager', 'Error', 2);
  await clickButton(page, 'Confirm');
  for (const { imeiNo } of [second, third]) await expect(toast(page)).toContainText(`Reassign error: ${imeiNo}`);
  await clickButton(page, 'Revoke selected');
  await clickButton(page, 'Confirm');
  await expect(row(page, second.imeiNo)).toBeHidden();
  expect(demo.requests('/simcard/update/asset/manager').map(({ body }) => body)).toEqual([
    { fromDelar: '12', toDelar: '123', imeiNo: [second.imeiNo, third.imeiNo] },
    ...[second, third].map(({ imeiNo }) => ({ fromDelar: '123', toDelar: '12', imeiNo: [imeiNo] })),
    { fromDelar: '123', toDelar: '12', imeiNo: [second.imeiNo] },
    { fromDelar: '123', toDelar: '12', imeiNo: [third.imeiNo] },
  ]);
});

test('devices can be taken back with a spreadsheet, unless it is invalid or empty', async ({ page, demo }) => {
  await open(page, 'Stocks');
  await page.getByRole('radio', { name: 'Revoke' }).click();
  const held = page.getByRole('row').filter({ hasText: 'East Fitments' });
  const imei = (await held.first().getByRole('gridcell').nth(1).textContent())!;
  const send = page.locator('app-sheet-chooser').getByRole('button', { name: 'Revoke' });

  await choose(page, 'devices.xlsx', [['imeino'], [imei]]);
  await expect(send).toBeVisible();
  await choose(page, 'devices.XLSX');
  await expect(alert(page)).toContainText('Please insert only excel file (.xlsx)');
  await clickButton(page, 'Ok');
  await expect(send).toBeHidden();

  await choose(page, 'devices.xlsx', [['imeino']]);
  await send.click();
  await expect(alert(page)).toContainText("Check your excell file,don't enter blank spaces");
  await clickButton(page, 'Ok');

  await choose(page, 'devices.xlsx', [['imeino'], [imei]]);
  demo.answer('/simcard/update/asset/manager', { message: 'Stock is being counted' }, 1);
  await send.click();
  await clickButton(page, 'Confirm');
  await expect(alert(page)).toContainText('Stock is being counted');
  await clickButton(page, 'Ok');
  await send.click();
  await clickButton(page, 'Confirm');
  await expect(toast(page)).toContainText('Updated Successfully');
  await expect(row(page, imei)).toBeHidden();
  expect(demo.requests('/simcard/update/asset/manager').at(-1)!.body).toEqual({
    fromDelar: '---',
    toDelar: '12',
    imeiNo: [imei],
  });
});

test('an export contains the same devices as the list', async ({ page, world }) => {
  await open(page, 'Stocks');
  const own = world.devices.filter(({ dealerId, vin }) => dealerId === 'north' && !vin);
  await expect(row(page, own[0].imeiNo)).toBeVisible();
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect(name).toBe('Assign.xlsx');
  expect(table[0]).toEqual(['imei', 'simno', 'vltdsno', 'serialno', 'slotno']);
  const devices = table.slice(1).map(([imei, , vltd, box]) => [imei, vltd ?? '', box ?? '']);
  expect(devices).toEqual(own.map(({ imeiNo, vltdNo, boxNo }) => [imeiNo, vltdNo, boxNo]));
});

test('the dealer stock offers a retry if it fails to load, and shows the details of a dealer', async ({
  page,
  demo,
}) => {
  demo.fail('/global/getDealerStockList', 503, 1);
  await open(page, 'Dealer stock');
  await clickButton(page, 'Try again');
  await row(page, 'Quay').getByRole('gridcell').last().focus();
  await page.keyboard.press('Enter');
  const popup = page.locator('app-details');
  await expect(row(popup, 'Pier Auto Electric')).toBeVisible();
  await expect(row(popup, 'Quay')).toBeVisible();
  expect(await downloadSpreadsheet(page, popup.getByRole('button', { name: 'Export' }))).toEqual({
    name: 'Dealer Stock List.xlsx',
    table: [
      ['DealerName', 'TotalDevices', 'Stocks', 'Online', 'Offline', 'Expiry'],
      ['Pier Auto Electric', 6, 6, 0, 0, 0],
    ],
  });
});

test('dealers with the same name are told apart by their suffixes', async ({ page, demo }) => {
  const dealers = [
    { id: 71, suffix: '121', name: 'East Fitments' },
    { id: 72, suffix: '122', name: 'Motors' },
    { id: 73, suffix: '123', name: 'Motors' },
  ];
  const counts = { TotalDevices: 8, Stocks: 5, Online: 2, Offline: 1, Expiry: '', show: 'Yes' };
  demo.answer('/global/getdealerlist', dealers);
  demo.answer(
    '/global/getDealerStockList',
    dealers.map(({ name: DealerName }) => ({ DealerName, ...counts })),
    1,
  );
  await open(page, 'Dealer stock');
  await expect(row(page, 'East Fitments').getByRole('gridcell')).toHaveText([
    'East Fitments',
    '8',
    '5',
    '2',
    '1',
    '0',
    'Details',
  ]);
  await expect(row(page, 'Motors').first().getByRole('gridcell')).toContainText(['Motors', '–', '–', '–', '–', '–']);
  await clickButton(page, 'Details');
  await expect(row(page.locator('app-details'), 'Pier Auto Electric')).toBeVisible();
  expect(demo.requests('/global/getDealerStockList').map(({ query }) => query)).toEqual([
    { company: 'north', suffix: '12' },
    { company: 'north', suffix: '123' },
  ]);
  await clickButton(page, 'Close');

  await openPage(page, 'Stocks');
  await page.getByRole('row').getByRole('checkbox').last().click();
  await clickButton(page, 'Assign selected');
  await clickButton(page, 'East Fitments');
  await clickButton(page, 'Confirm');
  await expect(toast(page)).toContainText('Updated Successfully');
  expect(demo.requests('/simcard/update/asset/manager').at(-1)!.body).toMatchObject({ toDelar: '121' });
});

test('Track Now links can be added to devices and opened', async ({ page, context, demo, world }) => {
  const [first, second] = world.devices;
  await page.route('**/getIccidDetails*', async route => {
    const response = await route.fetch();
    const devices: { imeino: string; linkApi: string }[] = await response.json();
    devices.find(({ imeino }) => imeino === second.imeiNo)!.linkApi = 'javascript:alert(1)';
    await route.fulfill({ response, json: devices });
  });
  await open(page, 'Device inventory');
  for (const { imeiNo } of [second, first]) {
    await clickButton(row(page, imeiNo), 'Track Now');
    await expect(toast(page)).toContainText('This device has no Track Now link');
  }
  const add = async (...imeis: string[]) => {
    await tick(page, ...imeis);
    await clickButton(page, 'Add Track Now');
    await clickButton(alert(page), 'Ok');
  };
  await add(first.imeiNo);
  await expect(alert(page)).toContainText('Successfully Add Track Now.');
  await clickButton(page, 'Ok');
  await expect(page.getByRole('button', { name: 'Add Track Now' })).toBeDisabled();
  const opened = context.waitForEvent('page');
  await clickButton(row(page, first.imeiNo), 'Track Now');
  const trackNow = await opened;
  await expect(trackNow.getByText(`Device ${first.imeiNo}`)).toBeVisible();
  expect(await trackNow.evaluate(() => opener)).toBeNull();
  expect(context.pages()).toEqual([page, trackNow]);

  demo.answer('/tracknow/generateBulkTrackNow', { message: 'Success' }, 1);
  await add(second.imeiNo);
  await closeMessage(page, 'Successfully Add Track Now.');
  await add(second.imeiNo, first.imeiNo);
  await expect(alert(page)).toContainText('Already Assined this IMEI');
  expect(demo.requests('/tracknow/generateBulkTrackNow').at(-1)!.body).toEqual(
    [second, first].map(({ imeiNo }) => ({ imeiNo, companyId: 'north', userId: 'north' })),
  );
});

test('a device in the inventory can be edited and removed', async ({ page, world }) => {
  await open(page, 'Device inventory');
  const [{ imeiNo }] = world.devices;
  await clickButton(page, 'Slot');
  await expect(toast(page)).toContainText('Please select a row');

  await row(page, imeiNo).getByText(imeiNo).click();
  for (const comment of ['Sent for repair', '<b>Back</b>']) {
    await clickButton(page, 'Comments');
    await page.getByLabel('Comments').fill(comment);
    await clickButton(page, 'Save');
    await expect(page.locator('app-inventory-popup')).toBeHidden();
  }
  await clickButton(page, 'Comments');
  await clickButton(page, 'Save');
  await expect(page.locator('app-inventory-popup')).toBeHidden();
  await page.route('**/updateIccidDetail', loseResponse, { times: 1 });
  await clickButton(page, 'Comments');
  await page.getByLabel('Comments').fill('Back on the shelf');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please open “Comments” again to see whether it was saved.');
  await clickButton(page, 'Save');
  await closeMessage(page, 'may already have been done', 'Cancel');
  await clickButton(page, 'Cancel');
  await clickButton(page, 'View comments');
  const comments = page.locator('app-view-comments').getByRole('gridcell', { name: /repair|Back/ });
  await expect(comments).toHaveText(['Back on the shelf', '<b>Back</b>', 'Sent for repair']);
  await clickButton(page, 'Close');

  await openPage(page, 'Inventory by dealer');
  const { name, table } = await downloadSpreadsheet(page, row(page, imeiNo).getByRole('button', { name: 'Download' }));
  expect(name).toBe(`${imeiNo}.xlsx`);
  expect(table[1][0]).toBe(imeiNo);
  await clickButton(row(page, imeiNo), 'Remove');
  await clickButton(alert(page), 'Remove');
  await expect(row(page, imeiNo)).toBeHidden();

  // The app doesn't know this success text.
  const { imeiNo: second } = world.devices[1];
  await page.route(`**${assumedPaths.iccidRemoval}`, async route => {
    await route.fulfill({ response: await route.fetch(), json: { message: 'Device taken out' } });
  });
  await clickButton(row(page, second), 'Remove');
  await clickButton(alert(page), 'Remove');
  await expect(toast(page)).toContainText('Device taken out');
  await expect(row(page, second)).toBeHidden();
});

test("vehicles can be assigned to the dealer's company and removed from it", async ({ page, demo, world }) => {
  demo.answer('/global/getAssignVehicle', { message: 'No Record Found' }, 1);
  demo.answer('/global/getAssignVehicle', { company: null, vehicledetail: [{ vin: 'V1' }] }, 1);
  await open(page, 'Assign vehicles to company');
  await clickButton(page, 'Try again');
  await expect(page.getByText('No rows')).toBeVisible();
  await clickButton(page, 'Refresh');
  const [first, second] = world.vehicles.map(({ record }) => record);
  for (const [action, message, company] of [
    ['Assign', 'Vehicle Assigned Successfully', 'north'],
    ['Remove', 'Vehicle Removed Successfully', 'acme'],
  ]) {
    await tick(page, second.imeiNo, first.imeiNo);
    await page.getByRole('button', { name: action, exact: true }).dblclick();
    await clickButton(alert(page), 'Ok');
    await expect(alert(page)).toContainText(message);
    await clickButton(page, 'Ok');
    await expect(row(page, first.imeiNo)).toContainText(company);
    await expect(page.getByRole('button', { name: action, exact: true })).toBeDisabled();
  }
  expect(demo.requests('/global/removeAssignedVehicle')[0]).toMatchObject({
    query: { companyid: 'north' },
    body: [second.vin, first.vin],
  });

  await tick(page, first.imeiNo);
  await clickButton(page, 'Remove');
  await clickButton(alert(page), 'Ok');
  await expect(alert(page)).toContainText('Vehicle Not Assigned');
  await clickButton(page, 'Ok');

  demo.answer('/global/removeAssignedVehicle', {}, 1);
  await clickButton(page, 'Remove');
  await clickButton(alert(page), 'Ok');
  await expect(alert(page)).toContainText('The server refused this without giving a reason.');
  await clickButton(page, 'Ok');

  await clickButton(page, 'Remove');
  await expect(alert(page)).toContainText('Are you sure you want to remove?');
  await page.goBack();
  await expect(alert(page)).toBeHidden();
});

test('vehicles from several searches can be assigned together', async ({ page, demo, world }) => {
  await open(page, 'Assign vehicles to me');
  const vehicles = world.vehicles.slice(0, 3).map(({ record }) => record);
  for (const { imeiNo } of vehicles) {
    await page.getByLabel('Search by IMEI').fill(`${imeiNo.slice(0, 5)} ${imeiNo.slice(5)}`);
    await tick(page, imeiNo);
  }
  await page.getByLabel('Search by IMEI').fill('');
  await tick(page, vehicles[0].imeiNo);
  await clickButton(page, 'Assign to me');
  await clickButton(page, 'Confirm');
  await expect(toast(page)).toContainText('Updated Successfully');
  expect(demo.requests('/login/saveDealerVehicles')[0].body).toEqual(
    vehicles.slice(1).map(({ vin }) => ({ vin, companyId: 'qenta-ca', userId: 'north' })),
  );

  await page.getByRole('radio', { name: 'Assigned', exact: true }).click();
  await expect(page.getByRole('gridcell', { name: 'acme' })).toHaveCount(2);
  await page.getByRole('combobox', { name: 'Sub-dealer' }).fill('hill road motors');
  await page.keyboard.press('Tab');
  await expect(page.getByText('No rows', { exact: true })).toBeVisible();
  await page.getByRole('radio', { name: 'Unassigned' }).click();
  await expect(page.getByRole('gridcell', { name: 'ferry' })).toHaveCount(5);
  await clickButton(page, 'Clear');
  await expect(row(page, vehicles[0].imeiNo)).toBeVisible();
});
