import type { Page } from '@playwright/test';
import type { SheetData } from 'write-excel-file/node';
import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  clickButton,
  closeMessage,
  confirmRetry,
  createSpreadsheet,
  downloadSpreadsheet,
  expect,
  logInDealer,
  loseResponse,
  openPage,
  row,
  test,
  toast,
} from './fixtures';

async function openStockPage(page: Page, name: string) {
  await logInDealer(page);
  await openPage(page, name);
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();
}

const chooseFile = async (page: Page, name: string, rows: SheetData = []) =>
  page.locator('input[type=file]').setInputFiles(await createSpreadsheet(name, rows));

const tickRows = async (page: Page, ...texts: string[]) => {
  for (const text of texts) await row(page, text).getByRole('checkbox').click();
};

const stockHeader = ['IMEI_NO', 'SIM_NO', 'SIM_NO2', 'PROVIDER', 'MANUFACTURE', 'MODEL'];

test('new devices are added to the stock, and refused ones are listed', async ({ page, demo, world }) => {
  await openStockPage(page, 'Stock upload');
  const knownImei = world.devices[0].imeiNo;
  await chooseFile(page, 'devices.xlsx', [
    stockHeader,
    [358899051234567, '5754100012345', null, 'Airlink', 'Teka', 3],
    [knownImei, '5754100012346', '559', 'Airlink', 'Teka', 'TK003'],
  ]);
  // Unlike an empty list, an empty text doesn't mean that there's anything wrong with the file, so the message must not
  // blame it.
  demo.respondWith('/global/comp/inventory', '', 1);
  await clickButton(page, 'Upload');
  await expect(alert(page)).toContainText('Please check Device inventory');
  await clickButton(page, 'Ok');
  await clickButton(page, 'Upload');
  await confirmRetry(page);
  await expect(alert(page)).toContainText('uploaded');
  await clickButton(page, 'Ok');
  await expect(row(page, knownImei)).toContainText('IMEI Already Exists');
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
    expect.objectContaining({ IMEI_NO: knownImei, MODEL: 'TK003' }),
  ]);

  await chooseFile(page, 'more.xlsx', [stockHeader, ['358899051234568', '1', '2', null, 'Teka', 'TK003']]);
  await expect(row(page, knownImei)).toBeHidden();
  await clickButton(page, 'Upload');
  await closeMessage(page, "Check your excell file,don't enter blank spaces");
  expect(demo.requests('/global/comp/inventory')).toHaveLength(2);

  await chooseFile(page, 'known.xlsx', [stockHeader, [knownImei, '5754100012346', '559', 'Airlink', 'Teka', 'TK003']]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'No devices were saved');
  await expect(row(page, knownImei)).toContainText('IMEI Already Exists');
});

test('a spreadsheet of 20,000 devices can be uploaded without blocking the page', async ({ page, demo }) => {
  test.slow();
  await openStockPage(page, 'Stock upload');
  const rows = Array.from({ length: 20_000 }, (_, i) => [
    `${86e13 + i}`,
    `${575e10 + i}`,
    null,
    'Airlink',
    'Teka',
    'TK003',
  ]);
  const file = await createSpreadsheet('devices.xlsx', [stockHeader, ...rows]);
  // Compare the main thread's CPU time with that of the whole process, so the result doesn't depend on how busy the
  // machine is.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const getCpuTimes = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return ['ThreadTime', 'ProcessTime'].map(name => metrics.find(metric => metric.name === name)!.value);
  };
  const timesBefore = await getCpuTimes();
  await page.locator('input[type=file]').setInputFiles(file);
  await expect(page.getByText('20,000 rows')).toBeVisible({ timeout: 30_000 });
  const [mainThreadTime, processTime] = (await getCpuTimes()).map((time, i) => time - timesBefore[i]);
  expect(mainThreadTime / processTime).toBeLessThan(0.5);

  await clickButton(page, 'Upload');
  await expect(alert(page)).toContainText('uploaded', { timeout: 30_000 });
  expect(demo.requests('/global/comp/inventory')[0].body).toHaveLength(20_000);
});

test('devices can be assigned to a sub-dealer and taken back', async ({ page, demo, world }) => {
  await openStockPage(page, 'Stocks');
  const [firstDevice, secondDevice, thirdDevice] = world.devices.filter(
    ({ dealerId, vin }) => dealerId === 'north' && !vin,
  );
  await expect(page.getByRole('button', { name: 'Assign selected' })).toBeDisabled();
  await tickRows(page, firstDevice.imeiNo, secondDevice.imeiNo, thirdDevice.imeiNo);
  await tickRows(page, firstDevice.imeiNo);
  await clickButton(page, 'Assign selected');
  await page.getByLabel('Search dealers').fill('quay <');
  await clickButton(page, 'Quay <img src=x onerror=alert(1)>');
  await expect(alert(page)).toContainText('to this company Quay <img src=x onerror=alert(1)>');
  await clickButton(page, 'Confirm');
  await expect(toast(page)).toContainText('Updated Successfully');
  await expect(row(page, secondDevice.imeiNo)).toBeHidden();
  await expect(row(page, firstDevice.imeiNo)).toBeVisible();

  // Some servers send these IDs as numbers, but expect strings in return.
  const holder = { dealer: 'Quay <img src=x onerror=alert(1)>', currentAgency: 123, previousAgency: 12 };
  const listedDevices = [secondDevice, thirdDevice].map(({ imeiNo }) => ({ imei: Number(imeiNo), ...holder }));
  demo.respondWith('/global/getImeiNoDetail', listedDevices, 2);
  await page.getByRole('radio', { name: 'Revoke' }).click();
  await expect(row(page, secondDevice.imeiNo)).toContainText(holder.dealer);
  await tickRows(page, secondDevice.imeiNo, thirdDevice.imeiNo);
  await clickButton(page, 'Revoke selected');
  demo.respondWith('/simcard/update/asset/manager', 'Error', 2);
  await clickButton(page, 'Confirm');
  for (const { imeiNo } of [secondDevice, thirdDevice])
    await expect(toast(page)).toContainText(`Reassign error: ${imeiNo}`);
  await clickButton(page, 'Revoke selected');
  await clickButton(page, 'Confirm');
  await expect(row(page, secondDevice.imeiNo)).toBeHidden();
  expect(demo.requests('/simcard/update/asset/manager').map(({ body }) => body)).toEqual([
    { fromDelar: '12', toDelar: '123', imeiNo: [secondDevice.imeiNo, thirdDevice.imeiNo] },
    ...[secondDevice, thirdDevice].map(({ imeiNo }) => ({ fromDelar: '123', toDelar: '12', imeiNo: [imeiNo] })),
    { fromDelar: '123', toDelar: '12', imeiNo: [secondDevice.imeiNo] },
    { fromDelar: '123', toDelar: '12', imeiNo: [thirdDevice.imeiNo] },
  ]);
});

test('devices can be taken back with a spreadsheet, unless it is invalid or empty', async ({ page, demo }) => {
  await openStockPage(page, 'Stocks');
  await page.getByRole('radio', { name: 'Revoke' }).click();
  const assignedRows = page.getByRole('row').filter({ hasText: 'East Fitments' });
  const imei = (await assignedRows.first().getByRole('gridcell').nth(1).textContent())!;
  const revokeButton = page.locator('app-sheet-chooser').getByRole('button', { name: 'Revoke' });

  await chooseFile(page, 'devices.xlsx', [['imeino'], [imei]]);
  await expect(revokeButton).toBeVisible();
  await chooseFile(page, 'devices.XLSX');
  await expect(alert(page)).toContainText('Please insert only excel file (.xlsx)');
  await clickButton(page, 'Ok');
  await expect(revokeButton).toBeHidden();

  await chooseFile(page, 'devices.xlsx', [['imeino']]);
  await revokeButton.click();
  await expect(alert(page)).toContainText("Check your excell file,don't enter blank spaces");
  await clickButton(page, 'Ok');

  await chooseFile(page, 'devices.xlsx', [['imeino'], [imei]]);
  demo.respondWith('/simcard/update/asset/manager', { message: 'Stock is being counted' }, 1);
  await revokeButton.click();
  await clickButton(page, 'Confirm');
  await expect(alert(page)).toContainText('Stock is being counted');
  await clickButton(page, 'Ok');
  await revokeButton.click();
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
  await openStockPage(page, 'Stocks');
  const ownDevices = world.devices.filter(({ dealerId, vin }) => dealerId === 'north' && !vin);
  await expect(row(page, ownDevices[0].imeiNo)).toBeVisible();
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect(name).toBe('Assign.xlsx');
  expect(table[0]).toEqual(['imei', 'simno', 'vltdsno', 'serialno', 'slotno']);
  const devices = table.slice(1).map(([imei, , vltd, box]) => [imei, vltd ?? '', box ?? '']);
  expect(devices).toEqual(ownDevices.map(({ imeiNo, vltdNo, boxNo }) => [imeiNo, vltdNo, boxNo]));
});

test('the dealer stock offers a retry if it fails to load, and shows the details of a dealer', async ({
  page,
  demo,
}) => {
  demo.fail('/global/getDealerStockList', 503, 1);
  await openStockPage(page, 'Dealer stock');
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
  demo.respondWith('/global/getdealerlist', dealers);
  demo.respondWith(
    '/global/getDealerStockList',
    dealers.map(({ name: DealerName }) => ({ DealerName, ...counts })),
    1,
  );
  await openStockPage(page, 'Dealer stock');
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
  const [firstDevice, secondDevice] = world.devices;
  await page.route('**/getIccidDetails*', async route => {
    const response = await route.fetch();
    const devices: { imeino: string; linkApi: string }[] = await response.json();
    devices.find(({ imeino }) => imeino === secondDevice.imeiNo)!.linkApi = 'javascript:alert(1)';
    await route.fulfill({ response, json: devices });
  });
  await openStockPage(page, 'Device inventory');
  for (const { imeiNo } of [secondDevice, firstDevice]) {
    await clickButton(row(page, imeiNo), 'Track Now');
    await expect(toast(page)).toContainText('This device has no Track Now link');
  }
  const addTrackNow = async (...imeis: string[]) => {
    await tickRows(page, ...imeis);
    await clickButton(page, 'Add Track Now');
    await clickButton(alert(page), 'Ok');
  };
  await addTrackNow(firstDevice.imeiNo);
  await expect(alert(page)).toContainText('Successfully Add Track Now.');
  await clickButton(page, 'Ok');
  await expect(page.getByRole('button', { name: 'Add Track Now' })).toBeDisabled();
  const pendingPage = context.waitForEvent('page');
  await clickButton(row(page, firstDevice.imeiNo), 'Track Now');
  const trackNow = await pendingPage;
  await expect(trackNow.getByText(`Device ${firstDevice.imeiNo}`)).toBeVisible();
  expect(await trackNow.evaluate(() => opener)).toBeNull();
  expect(context.pages()).toEqual([page, trackNow]);

  demo.respondWith('/tracknow/generateBulkTrackNow', { message: 'Success' }, 1);
  await addTrackNow(secondDevice.imeiNo);
  await closeMessage(page, 'Successfully Add Track Now.');
  await addTrackNow(secondDevice.imeiNo, firstDevice.imeiNo);
  await expect(alert(page)).toContainText('Already Assined this IMEI');
  expect(demo.requests('/tracknow/generateBulkTrackNow').at(-1)!.body).toEqual(
    [secondDevice, firstDevice].map(({ imeiNo }) => ({ imeiNo, companyId: 'north', userId: 'north' })),
  );
});

test('a device in the inventory can be edited and removed', async ({ page, world }) => {
  await openStockPage(page, 'Device inventory');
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

  // The app doesn't know this success message, so it displays the text and reloads the list.
  const { imeiNo: secondImei } = world.devices[1];
  await page.route(`**${serverPaths.iccidRemoval}`, async route => {
    await route.fulfill({ response: await route.fetch(), json: { message: 'Device taken out' } });
  });
  await clickButton(row(page, secondImei), 'Remove');
  await clickButton(alert(page), 'Remove');
  await expect(toast(page)).toContainText('Device taken out');
  await expect(row(page, secondImei)).toBeHidden();
});

test("vehicles can be assigned to the dealer's company and removed from it", async ({ page, demo, world }) => {
  demo.respondWith('/global/getAssignVehicle', { message: 'No Record Found' }, 1);
  demo.respondWith('/global/getAssignVehicle', { company: null, vehicledetail: [{ vin: 'V1' }] }, 1);
  await openStockPage(page, 'Assign vehicles to company');
  await clickButton(page, 'Try again');
  await expect(page.getByText('No rows')).toBeVisible();
  await clickButton(page, 'Refresh');
  const [firstVehicle, secondVehicle] = world.vehicles.map(({ record }) => record);
  for (const [action, message, company] of [
    ['Assign', 'Vehicle Assigned Successfully', 'north'],
    ['Remove', 'Vehicle Removed Successfully', 'acme'],
  ]) {
    await tickRows(page, secondVehicle.imeiNo, firstVehicle.imeiNo);
    await page.getByRole('button', { name: action, exact: true }).dblclick();
    await clickButton(alert(page), 'Ok');
    await expect(alert(page)).toContainText(message);
    await clickButton(page, 'Ok');
    await expect(row(page, firstVehicle.imeiNo)).toContainText(company);
    await expect(page.getByRole('button', { name: action, exact: true })).toBeDisabled();
  }
  expect(demo.requests('/global/removeAssignedVehicle')[0]).toMatchObject({
    query: { companyid: 'north' },
    body: [secondVehicle.vin, firstVehicle.vin],
  });

  await tickRows(page, firstVehicle.imeiNo);
  await clickButton(page, 'Remove');
  await clickButton(alert(page), 'Ok');
  await expect(alert(page)).toContainText('Vehicle Not Assigned');
  await clickButton(page, 'Ok');

  demo.respondWith('/global/removeAssignedVehicle', {}, 1);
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
  await openStockPage(page, 'Assign vehicles to me');
  const vehicles = world.vehicles.slice(0, 3).map(({ record }) => record);
  for (const { imeiNo } of vehicles) {
    await page.getByLabel('Search by IMEI').fill(`${imeiNo.slice(0, 5)} ${imeiNo.slice(5)}`);
    await tickRows(page, imeiNo);
  }
  await page.getByLabel('Search by IMEI').fill('');
  await tickRows(page, vehicles[0].imeiNo);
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
