import { addDays, toIsoDate } from '../src/app/services/dates';
import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  confirm,
  createSpreadsheet,
  downloadSpreadsheet,
  expect,
  field,
  logIn,
  logInDealer,
  logOut,
  loseResponse,
  openBackOfficePage,
  openPage,
  row,
  test,
  toast,
} from './fixtures';

test('the back office updates the status of a card and corrects its SIM numbers', async ({ page, demo, world }) => {
  const pendingActivation = world.deviceServices.find(({ activationDate, stage }) => !activationDate && !stage)!;
  const { imeiNo, request } = pendingActivation;
  const { iccidNo } = world.device(imeiNo)!;
  await openBackOfficePage(page, 'Card status');
  await field(page, 'IMEI').fill('1');
  await clickButton(page, 'Search');
  await closeMessage(page, 'Invalid IMEI No');

  await field(page, 'IMEI').fill(imeiNo);
  await clickButton(page, 'Search');
  // Click the middle of the row. Clicking a cell near the edge could scroll the list sideways, and columns that are out
  // of view aren't rendered.
  await row(page, imeiNo).click();
  await clickButton(page, 'Update status');
  await field(page, 'Comment').fill('Papers complete');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim CA Status Saved Successfully');
  expect(demo.requests('/esim/saveEsimCAStatus')[0].body).toMatchObject({ iccidno: iccidNo, cardenddate: '' });
  await expect(row(page, imeiNo)).toContainText(pendingActivation.endDate);

  // Suspending a card doesn't change its end date.
  const [activatedOn, endsOn] = [toIsoDate(addDays(new Date(), -100)), toIsoDate(addDays(new Date(), 265))];
  Object.assign(pendingActivation, { activationDate: activatedOn, endDate: endsOn });
  await clickButton(page, 'Search');
  await clickButton(page, 'Update status');
  await confirm(page, 'Do you want to update IMEI Status?', 'yes');
  await expect(field(page, 'Card activation date')).toHaveValue(activatedOn);
  await chooseOptions(page, 'Card status', 'Suspended');
  await field(page, 'Comment').fill('Unpaid');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim CA Status Saved Successfully');
  expect(pendingActivation).toMatchObject({ activationDate: activatedOn, endDate: endsOn, status: 'Suspended' });

  // A colleague corrects the number, so the one in the list is out of date.
  const sim = world.sim(iccidNo)!;
  const listedNumber = sim.simNo1;
  sim.simNo1 = '5754000000001';
  await clickButton(page, 'SIM numbers');
  await expect(field(page, 'SIM 1')).toHaveValue('5754000000001');
  await clickButton(page, 'Cancel');
  for (const unknownDevice of [[{ message: 'Invalid IMEI No' }], { message: 'Invalid IMEI No' }, null]) {
    demo.respondWith('/esim/getDealerCARequest', unknownDevice, 1);
    await clickButton(page, 'SIM numbers');
    await expect(field(page, 'SIM 1')).toHaveValue(listedNumber);
    await clickButton(page, 'Cancel');
  }
  // Servers may send a single comma instead of an empty serial number.
  demo.respondWith('/esim/getDealerCARequest', [{ imei: imeiNo, vltdsno: ',', sim1: '1', sim2: '2' }], 1);
  await clickButton(page, 'SIM numbers');
  await expect(field(page, 'SIM 1')).toHaveValue('1');
  await expect(field(page, 'VLTD No')).toHaveValue('');
  await clickButton(page, 'Cancel');
  demo.respondWith('/esim/getDealerCARequest', [{ error: 'Out of order' }], 1);
  await clickButton(page, 'SIM numbers');
  await clickButton(page, 'Try again');
  await expect(field(page, 'SIM 1')).toHaveValue('5754000000001');
  await clickButton(page, 'Cancel');

  // Many devices have only one SIM number.
  sim.simNo2 = '';
  await clickButton(page, 'Search');
  await expect(row(page, '5754000000001')).toBeVisible();
  await clickButton(page, 'Update status');
  await confirm(page, 'Update Sim No before updating Card Status', 'It has only one SIM');
  await confirm(page, 'Do you want to update IMEI Status?', 'yes');
  await expect(field(page, 'Comment')).toBeVisible();
  await clickButton(page, 'Cancel');
  await clickButton(page, 'SIM numbers');
  await field(page, 'SIM 1').fill('5754000000002');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Changed Successfully');
  expect(sim).toMatchObject({ simNo1: '5754000000002', simNo2: '' });

  await clickButton(page, 'End date');
  await field(page, 'Card end date').fill('2020-01-01');
  await clickButton(page, 'Save');
  await expect(page.getByText('The end date is before the start date')).toBeVisible();
  await clickButton(page, 'Cancel');

  await clickButton(page, 'Comments');
  await expect(row(page.locator('app-popup'), 'Papers complete')).toBeVisible();
  await page.getByRole('textbox', { name: 'Comment' }).fill('Called back');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim CA Comment Saved Successfully');

  // Choosing another stage repeats the search. If the server rejects the search, the previous results disappear.
  await page.getByRole('radio', { name: 'Renewal 2' }).click();
  await closeMessage(page, 'This IMEI has no renewal 2 request');
  await expect(page.getByRole('button', { name: 'Remove IMEI' })).toHaveCount(0);

  await page.getByRole('radio', { name: 'CA' }).click();
  await expect(row(page, imeiNo)).toBeVisible();
  await field(page, 'IMEI').fill('');
  await page.getByRole('radio', { name: 'Renewal 4' }).click();
  await expect(row(page, imeiNo)).toHaveCount(0);

  await field(page, 'IMEI').fill(imeiNo);
  await page.getByRole('radio', { name: 'CA' }).click();
  await clickButton(page, 'Remove IMEI');
  await confirm(page, 'Do you want to Remove this IMEI?', 'yes');
  await field(page, 'Password').fill('wrong');
  await clickButton(page, 'Remove');
  await closeMessage(page, 'Invalid Password.');
  expect(demo.requests('/esim/deleteEsimCARequestimei')).toEqual([]);
  await field(page, 'Password').fill('card-demo');
  await clickButton(page, 'Remove');
  await closeMessage(page, 'CA Requested IMEI Removed Successfully');
  await expect(page.getByText('Search for an IMEI to see its card')).toBeVisible();
  await expect(alert(page)).toHaveCount(0);
  expect(world.deviceServices.filterBy('requestId', request.id).some(service => service.imeiNo === imeiNo)).toBe(false);
  await expect(page.getByText('Search for an IMEI to see its card')).toBeVisible();
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

test('card statuses can be uploaded from a spreadsheet for the selected stage', async ({ page, demo, world }) => {
  const { imeiNo } = world.deviceServices.find(({ activationDate, stage }) => !activationDate && stage === 1)!;
  await openBackOfficePage(page, 'Card status');
  await page.getByRole('radio', { name: 'Renewal 1' }).click();
  const columns = ['imeino', 'cardactivationdate', 'cardenddate', 'cardstatus', 'comment'];
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles(await createSpreadsheet('list.xlsx', [columns, [imeiNo, '2026-01-02', null, 'Active', 'Paid']]));
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Esim Renewal Status Saved Successfully');
  const [{ query, body }] = demo.requests('/esim/saveEsimRenewalStatusUpdate');
  expect(query).toMatchObject({ renewalno: '1' });
  expect(body).toEqual([{ imeino: imeiNo, cardactivationdate: '2026-01-02', cardstatus: 'Active', comment: 'Paid' }]);
});

test('dealers can look up the history of a device, its card and its requests', async ({ page, demo, world }) => {
  const service = world.deviceServices.find(
    ({ request, activationDate }) => request.dealerId === 'north' && !!activationDate,
  )!;
  const { imeiNo, request } = service;
  world.device(imeiNo)!.comments.push({ date: '', createdBy: 'north', text: 'Fitted at the depot', stage: 0 });
  const { simNo2, iccidNo } = world.sim(world.device(imeiNo)!.iccidNo)!;
  await logInDealer(page);

  await openPage(page, 'Activation history');
  await field(page, 'IMEI').fill(imeiNo);
  await clickButton(page, 'Search');
  await row(page, 'Fitted at the depot').click();
  const file = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect(file.name).toBe('Device Activation Hitory.xlsx');
  expect(file.table[0]).toContain('cardactivationdate');
  expect(file.table[0]).not.toContain('comment');
  await clickButton(page, 'Comments');
  await expect(row(page.locator('ion-modal'), 'Fitted at the depot')).toBeVisible();
  await clickButton(page, 'Close');

  await openPage(page, 'IMEI details');
  await clickButton(page, 'Search');
  await expect(page.getByText('Please fill this in')).toBeVisible();
  await field(page, 'IMEI').fill('860000000000000');
  await clickButton(page, 'Search');
  await closeMessage(page, 'No Record Found.');
  await field(page, 'IMEI').fill(imeiNo);
  demo.respondWith('/global/getAllImeiNoDetails', { message: 'Success', simNo2 }, 1);
  await clickButton(page, 'Search');
  await expect(row(page, request.id)).toBeVisible();
  await page.getByRole('radio', { name: 'Order Events' }).click();
  await expect(row(page, 'Activation').last()).toContainText(simNo2);

  await openPage(page, 'CA report');
  await chooseOptions(page, 'CA request', request.id);
  await clickButton(page, 'Search');
  await expect(row(page, iccidNo)).toBeVisible();
  await field(page, 'CA request').fill('');
  await expect(row(page, iccidNo)).toHaveCount(0);

  await openPage(page, 'IMEIs by dealer');
  await chooseOptions(page, 'Dealer', 'pier');
  await expect(row(page, world.devices.findBy('dealerId', 'pier')!.imeiNo)).toBeVisible();
});

test('the back office can search activation requests and download their ICCIDs', async ({ page, demo, world }) => {
  const { id } = world.serviceRequests.findBy('kind', 'activation')!;
  await openBackOfficePage(page, 'Provider CA requests');
  await field(page, 'SR date').fill('2999-01-01');
  await clickButton(page, 'Search');
  await field(page, 'SR date').fill('');
  await field(page, 'SR date').press('3');
  await clickButton(page, 'Clear');
  await field(page, 'SR status').fill('Lost');
  await clickButton(page, 'Search');
  await closeMessage(page, 'SR status not available');
  await expect(row(page, id).first()).toBeVisible();
  await field(page, 'SR status').fill('');
  await field(page, 'CA request').fill(id);
  await clickButton(page, 'Search');
  await expect(page.getByRole('button', { name: 'Download' })).toHaveCount(1);
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Download' }));
  expect(name).toBe('ICCID Details.xlsx');
  expect(table).toHaveLength(world.deviceServices.filterBy('requestId', id).length + 1);
  expect(demo.requests('/sensorise/getSensoriseCARequest')).toHaveLength(4);
});

test('a dealer can find companies and vehicles, and delete them with the password', async ({ page, demo, world }) => {
  const [{ record }, remainingVehicle] = world.fleet('globex');
  const [{ record: other }] = world.fleet('acme');
  await logInDealer(page);
  await openPage(page, 'Check IMEI');
  await field(page, 'Enter the Imei Number').fill('12345');
  await clickButton(page, 'Search');
  await expect(toast(page)).toContainText('please check the number');
  await field(page, 'Enter the Imei Number').fill(record.imeiNo);
  await clickButton(page, 'Search');
  await clickButton(page, 'Delete vehicle');
  await expect(alert(page)).toContainText(`vehicle will be deleted: ${record.plateNo}, ${record.imeiNo}`);
  await page.getByPlaceholder('Enter dealer password').fill('Dealer-Demo');
  await clickButton(page, 'ok');
  await expect(toast(page)).toContainText('dealer password is wrong');
  expect(demo.requests('/global/delete/imei')).toEqual([]);
  await clickButton(page, 'Delete vehicle');
  await page.getByPlaceholder('Enter dealer password').fill('dealer-demo');
  await clickButton(page, 'ok');
  await expect(toast(page)).toContainText('Successfully deleted');
  expect(world.device(record.imeiNo)).toBeUndefined();

  // Some servers leave the IMEI out of the search result.
  demo.respondWith('/global/searchimei', [{ plateNo: other.plateNo }], 1);
  await field(page, 'Enter the Imei Number').fill(other.imeiNo);
  await clickButton(page, 'Search');
  await clickButton(page, 'Delete vehicle');
  await page.getByPlaceholder('Enter dealer password').fill('dealer-demo');
  await page.route('**/global/delete/imei*', loseResponse, { times: 1 });
  await clickButton(page, 'ok');
  await expect(toast(page)).toContainText('Imei not available');
  await closeMessage(page, 'Please use Check IMEI to see whether it was deleted');
  await expect(page.getByRole('button', { name: 'Delete vehicle' })).toHaveCount(0);

  await page.getByRole('radio', { name: 'Company' }).click();
  await field(page, 'Search Company').fill('City Cabs ');
  await clickButton(page, 'Search');
  await expect(toast(page)).toContainText('Company not available');
  expect(demo.requests('/global/searchCompany')[0].query).toEqual({ companyId: 'City Cabs' });
  await field(page, 'Search Company').fill('globex');
  await clickButton(page, 'Search');
  await page.getByRole('link', { name: 'Devices' }).click();
  await expect(row(page, remainingVehicle.record.imeiNo)).toBeVisible();
  await page.goBack();
  // Some servers add the IMEI of one of the company's devices to the search result. The app must still delete the
  // company, not the device.
  demo.respondWith('/global/searchCompany', [{ companyId: 'globex', imei: remainingVehicle.record.imeiNo }], 1);
  await page.getByRole('radio', { name: 'Company' }).click();
  await field(page, 'Search Company').fill('globex');
  await clickButton(page, 'Search');
  await clickButton(page, 'Delete company');
  await expect(alert(page)).toContainText('company will be deleted');
  await page.getByPlaceholder('Enter dealer password').fill('dealer-demo');
  await clickButton(page, 'ok');
  await expect(toast(page)).toContainText('Deleted Successfully');
  await expect(page.getByText('globex')).toHaveCount(0);
});

test("a dealer disables single devices and lists of devices, and customers can't see their vehicles", async ({
  page,
  browser,
  baseURL,
  demo,
  world,
}) => {
  const [firstImei, secondImei] = world.fleet('acme').map(({ record }) => record.imeiNo);
  const { plateNo } = world.fleet('acme')[0].record;
  const fleet = await browser.newPage({ baseURL });
  await logIn(fleet);
  await openPage(fleet, 'Grid view');
  await expect(row(fleet, plateNo)).toBeVisible();
  await logInDealer(page);
  await openPage(page, 'Device block');
  await page.getByRole('radio', { name: 'Disable' }).first().click();
  await field(page, 'IMEI').fill('1');
  await clickButton(page, 'Disable device');
  await closeMessage(page, 'No vehicle has the IMEI 1');
  await field(page, 'IMEI').fill(firstImei);
  await page.getByRole('button', { name: 'Disable device', exact: true }).dblclick();
  await closeMessage(page, 'Successfully Disabled');
  await expect(row(page, firstImei)).toBeVisible();
  await expect(row(fleet, plateNo)).toHaveCount(0);
  expect(demo.requests('/site/vehicleuserremoved')).toHaveLength(2);
  await expect(field(page, 'IMEI')).toHaveValue('');

  const rows = [['imei', 'note'], ...[firstImei, secondImei].map(imei => [Number(imei), 'stolen'])];
  await page.locator('input[type=file]').setInputFiles(await createSpreadsheet('list.xlsx', rows));
  await expect(page.getByText('2 rows')).toBeVisible();
  await page.getByRole('radio', { name: 'Disable' }).last().click();
  await clickButton(page, 'Disable list');
  await closeMessage(page, 'Successfully Disabled');
  await expect(row(page, secondImei)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Enable list' })).toHaveCount(0);
  expect(demo.requests('/site/vehicleuserremoved').at(-1)).toMatchObject({
    query: { type: 'disable', disabledby: 'north' },
    body: [{ imei: firstImei }, { imei: secondImei }],
  });
  const guestPage = await browser.newPage({ baseURL });
  await guestPage.goto('/?link=trip-1');
  await expect(guestPage.getByText('No Vehicle is Available')).toBeVisible();
  await field(page, 'IMEI').fill(firstImei);
  await clickButton(page, 'Enable device');
  await closeMessage(page, 'Successfully Enabled');
  await expect(row(fleet, plateNo)).toBeVisible();

  await openPage(page, 'Data last received');
  await chooseOptions(page, 'Company', 'acme');
  await clickButton(row(page, firstImei), 'Details');
  await expect(field(page, 'IMEI')).toHaveValue(firstImei);
  await clickButton(page, 'Back');
  await expect(row(page, firstImei)).toBeVisible();
  // When opened from the menu, the page starts without a company. Going back restores the company that was chosen
  // before.
  await openPage(page, 'Data last received');
  await expect(row(page, firstImei)).toHaveCount(0);
  await clickButton(page, 'Back');
  await expect(row(page, firstImei)).toBeVisible();

  // After a logout, the next dealer must not be able to go back to this company's list. A link to the list still works,
  // even though the "Company" field doesn't offer this company.
  await openPage(page, 'Check IMEI');
  await logOut(page);
  await logInDealer(page, 'brenk-sa');
  await page.evaluate(() => history.go(-2));
  await expect(page.getByText('Choose a company to see')).toBeVisible();
  await openPage(page, 'Check IMEI');
  await page.getByRole('radio', { name: 'Company' }).click();
  await field(page, 'Search Company').fill('acme');
  await clickButton(page, 'Search');
  await page.getByRole('link', { name: 'Devices' }).click();
  await clickButton(row(page, firstImei), 'Details');
  await expect(page.getByRole('heading', { name: 'IMEI details' })).toBeVisible();
  await clickButton(page, 'Back');
  await expect(row(page, firstImei)).toBeVisible();
});

test('devices can be found by their box, replaced and returned', async ({ page, demo, world }) => {
  const freeDevices = world.devices.filter(({ boxNo, vin, replacedBy }) => boxNo.length > 1 && !vin && !replacedBy);
  const [replacedDevice, newDevice] = freeDevices.filter(({ boxNo }) => boxNo === freeDevices[0].boxNo);
  const soldDevices = world.devices
    .filterBy('dealerId', 'north')
    .filter(({ imeiNo, slotNo }) => slotNo && !world.deviceServices.filterBy('imeiNo', imeiNo).length);
  await logInDealer(page);
  await openPage(page, 'Device replacement');
  await expect(row(page, world.replacements[0].imeiNo)).toBeVisible();
  await clickButton(page, 'Search');
  await closeMessage(page, 'Enter the Box No or Imei No');

  await clickButton(page, 'Add device');
  await chooseOptions(page, 'Dealer', 'pier');
  await field(page, 'IMEI').last().fill('860000000000001');
  await field(page, 'ICCID').fill('8991000000000000001');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Device Added Successfully');

  await field(page, 'Box No').fill(replacedDevice.boxNo);
  await clickButton(page, 'Search');
  await row(page, replacedDevice.imeiNo).click();
  await clickButton(page, 'Replace');
  await field(page, 'New IMEI').fill(newDevice.imeiNo);
  await field(page, 'New ICCID').fill('1');
  await clickButton(page, 'Save');
  await closeMessage(page, `Invalid IMEI or ICCID No ${newDevice.imeiNo}`);
  await field(page, 'New ICCID').fill(newDevice.iccidNo);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Device Replaced Successfully');
  await field(page, 'IMEI').fill(replacedDevice.imeiNo);
  await clickButton(page, 'History');
  await expect(row(page, newDevice.imeiNo)).toContainText(replacedDevice.iccidNo);
  await expect(page.getByText('Replace Status')).toHaveCount(0);
  await clickButton(page, 'Clear');
  await expect(row(page, world.replacements[0].imeiNo)).toBeVisible();

  await openPage(page, 'Device return');
  await field(page, 'IMEI').fill('860000000000001');
  await clickButton(page, 'Search');
  await row(page, '860000000000001').click();
  await clickButton(page, 'Remove');
  await closeMessage(page, 'Are you sure you want to remove?', 'Cancel');
  expect(demo.requests('/esim/deleteimeino')).toEqual([]);
  await clickButton(page, 'Remove');
  await confirm(page, 'Are you sure you want to remove?');
  await closeMessage(page, 'Device Successfully Removed');
  await expect(row(page, '860000000000001')).toHaveCount(0);

  await page
    .locator('input[type=file]')
    .setInputFiles(await createSpreadsheet('list.xlsx', [['imeino'], ['860000000000001']]));
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Are you sure, you want to submit?', 'No');
  await clickButton(page, 'Upload');
  await confirm(page, 'Are you sure, you want to submit?', 'Yes');
  await closeMessage(page, 'The device 860000000000001 is with no dealer');
  await expect(page.getByRole('button', { name: 'Upload', exact: true })).toHaveCount(0);
  expect(demo.requests('/esim/deletebulkimeino')).toHaveLength(1);

  // A returned device no longer belongs to the dealer, so the dealer can't request its activation.
  const [returnedDevice, keptDevice] = soldDevices;
  await field(page, 'IMEI').fill(returnedDevice.imeiNo);
  await clickButton(page, 'Search');
  await row(page, returnedDevice.imeiNo).click();
  await clickButton(page, 'Remove');
  await confirm(page, 'Are you sure you want to remove?');
  await closeMessage(page, 'Device Successfully Removed');
  await openPage(page, 'eSIM activation');
  await expect(row(page, keptDevice.imeiNo)).toBeVisible();
  await expect(row(page, returnedDevice.imeiNo)).toHaveCount(0);
});

test("a dealer activates a device with the customer's documents", async ({ page, demo, world }) => {
  const { imeiNo } = world.deviceServices.find(({ activationDate, stage }) => !activationDate && !stage)!;
  await logInDealer(page);
  await openPage(page, 'Device activation');
  await field(page, 'Customer name').fill('Asha Rao');
  await clickButton(page, 'Activate');
  await field(page, 'Address').fill('4 Ridge Road');
  await chooseOptions(page, 'Proof', 'PASSPORT NO');
  await field(page, 'Proof number').fill('P1234567');
  await field(page, 'IMEI').fill('860000000000000');
  await field(page, 'Vehicle number').fill('KA01TX1');
  await field(page, 'Chassis number').fill('CH12345');
  await field(page, 'Engine number').fill('EN12345');
  await clickButton(page, 'Activate');
  await expect(toast(page)).toContainText('please insert one document');
  expect(demo.requests('/site/insert/s3')).toEqual([]);

  const createScan = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) });
  for (const name of ['passport.pdf', 'blurred.pdf', 'visa.pdf']) {
    await field(page, 'Documents').setInputFiles(createScan(name));
  }
  await clickButton(page, 'Remove blurred.pdf');
  await clickButton(page, 'Activate');
  await expect(toast(page)).toContainText('please give an valid details to activate');
  await field(page, 'IMEI').fill(imeiNo);
  await clickButton(page, 'Activate');
  await page.waitForURL(/new-dashboard/);

  const [, sentRequest] = demo.requests('/site/insert/s3');
  const { file, data } = sentRequest.body as { file: File[]; data: object };
  expect(file.map(({ name }) => name)).toEqual(['passport.pdf', 'visa.pdf']);
  expect(Object.entries(data)).toEqual([
    ['imeiNO', imeiNo],
    ['customerName', 'Asha Rao'],
    ['address', '4 Ridge Road'],
    ['mobile', null],
    ['EngineNo', 'EN12345'],
    ['ChassisNo', 'CH12345'],
    ['vehicleNo', 'KA01TX1'],
    ['PASSPORT NO', 'P1234567'],
  ]);
});
