import {
  chooseOptions,
  clickButton,
  closeMessage,
  confirm,
  createSpreadsheet,
  expect,
  field,
  loadingIndicators,
  logInDealer,
  openBackOfficePage,
  openPage,
  row,
  test,
  toast,
} from './fixtures';

test('an inventory record is saved only for the device that was looked up', async ({ page, demo, world }) => {
  const [device, other] = world.devices.filterBy('dealerId', 'north').filter(({ vin }) => !vin);
  await openBackOfficePage(page, 'Warranty and inventory');
  await field(page, 'IMEI').fill('8600');
  await clickButton(page, 'Search');
  await closeMessage(page, 'Enter the 15 Digit Imei Number');
  await field(page, 'IMEI').fill(device.imeiNo);
  // An empty record isn't shown, because saving it would overwrite the stored one.
  demo.respondWith('/global/getWarrantyandSimcardno', {}, 1);
  await clickButton(page, 'Search');
  await closeMessage(page, 'The server refused this');
  await expect(field(page, 'Warranty ends')).toHaveCount(0);
  await clickButton(page, 'Search');
  await field(page, 'Warranty ends').fill('2027-02-28');
  await field(page, 'SIM number 2').fill('');

  await field(page, 'IMEI').fill(other.imeiNo);
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await clickButton(page, 'Search');
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  await field(page, 'IMEI').fill(device.imeiNo);
  await clickButton(page, 'Save');
  await confirm(page, 'Are you sure you want to Save?');
  await closeMessage(page, 'Sim Detail Updated Successfully');
  expect(demo.requests('/global/saveWarrantyandSimcardno')[0].body).toMatchObject({
    imeino: device.imeiNo,
    warrantyexpirydate: '2027-02-28',
    simcardno2: '',
  });
  await expect(field(page, 'Warranty ends')).toHaveCount(0);

  await field(page, 'IMEI').fill(other.imeiNo);
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to Delete?');
  await closeMessage(page, 'IMEI No Deleted Successfully');
  expect(world.device(other.imeiNo)).toBeUndefined();
});

test('dealers can send a command to a vehicle, and changing the company clears the vehicle', async ({
  page,
  demo,
  world,
}) => {
  const { record } = world.fleet('acme').find(vehicle => vehicle.record.model === 'AIS1401A')!;
  await logInDealer(page);
  await openPage(page, 'Device commands');
  await chooseOptions(page, 'Company', 'Acme Haulage (acme)');
  await chooseOptions(page, 'Vehicle', `${record.plateNo} · ${record.imeiNo}`);
  await chooseOptions(page, 'Command', 'Other command');
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Enter the Commands');
  await field(page, 'Command text').fill('NONSENSE');
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Command not worked!');
  await clickButton(page, 'Back');
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  await expect(field(page, 'Command text')).toHaveValue('NONSENSE');

  await chooseOptions(page, 'Command', 'Status');
  // Several vehicles match this text. The command must not go to the previous one instead.
  await field(page, 'Vehicle').fill('KA');
  await clickButton(page, 'Send');
  await expect(page.getByText('Please choose from the list')).toBeVisible();
  await field(page, 'Vehicle').fill(record.plateNo);
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Command sent');
  expect(demo.requests('/api/device/command')).toHaveLength(2);
  expect(demo.requests('/api/device/command').at(-1)!.body).toEqual({
    imeiNo: record.imeiNo,
    manufacturer: record.make,
    command: 'GET STATUS',
    pass: '4300',
    model: 'AIS1401A',
  });
  await expect(field(page, 'Vehicle')).toHaveCount(0);

  await chooseOptions(page, 'Company', 'Acme Haulage (acme)');
  await chooseOptions(page, 'Vehicle', `${record.plateNo} · ${record.imeiNo}`);
  await chooseOptions(page, 'Company', 'Globex (globex)');
  await expect(field(page, 'Vehicle')).toHaveValue('');
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Enter the Commands');

  // This text matches several vehicles here, but only one of the other company's.
  await chooseOptions(page, 'Company', 'Acme Haulage (acme)');
  await field(page, 'Vehicle').fill('KA05');
  await chooseOptions(page, 'Company', 'Globex (globex)');
  const vehicleField = page.getByRole('combobox', { name: 'Vehicle' });
  await vehicleField.click();
  await expect(page.getByRole('option')).toHaveCount(2);
  await expect(vehicleField).toHaveValue('');
});

test('firmware can be uploaded with a password, and appears in the history', async ({ page, demo }) => {
  await logInDealer(page);
  await openPage(page, 'Firmware upload');
  await chooseOptions(page, 'Manufacturer', 'HOLM');
  await chooseOptions(page, 'State', 'Kerala');
  await chooseOptions(page, 'Backend server', 'Test server');
  await chooseOptions(page, 'Service provider', 'Vocal');
  await field(page, 'Reason').fill('Faster start');
  await clickButton(page, 'Save');
  await expect(page.getByText('Please fill this in')).toBeVisible();
  await field(page, 'Firmware document').setInputFiles({
    name: 'holm.bin',
    mimeType: 'application/octet-stream',
    buffer: Buffer.from('firmware'),
  });
  await clickButton(page, 'Save');
  await field(page, 'Password').fill('guess');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Password Incorrect');
  await expect(field(page, 'Password')).toBeFocused();
  expect(demo.requests('/global/savetFirmwareUploadDetails')).toEqual([]);
  await field(page, 'Password').fill('firmware-demo');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Firmware Upload Successfully');
  await expect(field(page, 'Reason')).toHaveValue('');
  await expect(field(page, 'Firmware document')).toHaveValue('');

  await openPage(page, 'Firmware');
  await row(page, 'Faster start').click();
  await clickButton(page, 'History');
  await expect(row(page.locator('ion-modal'), 'Emergency button').first()).toBeVisible();
  await expect(row(page.locator('ion-modal'), 'Faster start')).toBeVisible();
});

test('backend servers can be edited without showing their passwords', async ({ page, demo }) => {
  await openBackOfficePage(page, 'Backend servers');
  await expect(row(page, 'City transport')).toContainText('••••••');
  await row(page, 'City transport').getByRole('button', { name: 'Edit' }).click();
  await field(page, 'Name').fill('State control room');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Backend Server Already Exists');
  await field(page, 'Name').fill('City buses');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Backend Server Credintial Details Saved Successfully');
  expect(demo.requests('/global/savebackendservercredintials').map(({ body }) => body)).toMatchObject([
    { id: '1', password: 'outside-demo-1' },
    { id: '1', name: 'City buses', password: 'outside-demo-1', createdby: 'qenta-sa' },
  ]);
  await expect(row(page, 'City buses')).toBeVisible();
  await expect(page.locator('body')).not.toContainText('outside-demo');
});

test('vehicles are added to a third-party server by IMEI, and removed together', async ({ page, demo, world }) => {
  const { record } = world.fleet('acme').at(-1)!;
  await logInDealer(page);
  await openPage(page, 'VIN forwarding');
  const thirdpartyurl = 'https://receiver1.example/vehicles';
  demo.respondWith('/global/getThirdpartyVinsAndUrl', { thirdpartyurl, thirdpartyvins: null }, 2);
  // A URL typed for one server must not be saved for another, even if both have the same stored URL.
  for (const server of ['School board', 'Transport department']) {
    await chooseOptions(page, 'Outside server', server);
    await clickButton(page, 'Search');
    await expect(field(page, 'URL')).toHaveValue(thirdpartyurl);
    await field(page, 'URL').fill('https://typed.example');
  }
  await field(page, 'URL').fill(`${thirdpartyurl} `);
  await field(page, 'IMEI').fill(record.imeiNo);
  await clickButton(page, 'Add');
  await confirm(page, 'Are you sure you want to save?');
  await expect(toast(page)).toContainText('Third Party Vin saved successfully');
  expect(demo.requests('/global/saveThirdpartyVins')[0].body).toMatchObject({ url: thirdpartyurl });
  await expect(row(page, record.imeiNo)).toBeVisible();

  await row(page, record.imeiNo).getByRole('checkbox').check();
  await row(page, world.fleet('acme')[0].record.imeiNo).getByRole('checkbox').check();
  // This request is refused, which marks the list as stale, so it's refreshed before the deletion. The rows must stay
  // ticked, although their data changes with every forwarded report.
  await clickButton(page, 'Add');
  await confirm(page, 'Are you sure you want to save?');
  await closeMessage(page, 'Vin Already Exists');
  await expect(loadingIndicators(page)).toHaveCount(0);
  await expect(page.getByText('2 ticked')).toBeVisible();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await closeMessage(page, 'Third Party Vins Removed Successfully');
  expect(demo.requests('/global/DeleteThirdpartyVins')[0].body).toHaveLength(2);
  await expect(field(page, 'URL')).toHaveCount(0);

  // The IMEI field must be empty for the next search, both after a deletion and after pressing "Clear".
  for (let time = 0; time < 2; time++) {
    await chooseOptions(page, 'Outside server', 'Transport department');
    // Some servers send `null` if no vehicles are forwarded.
    demo.respondWith('/global/getThirdpartyVinsAndUrl', null, 1);
    await clickButton(page, 'Search');
    await expect(field(page, 'IMEI')).toHaveValue('');
    await field(page, 'IMEI').fill(record.imeiNo);
    await clickButton(page, 'Clear');
  }
});

test('the back office corrects SIM numbers, missing reports, odometers and the dealer of a box', async ({
  page,
  demo,
  world,
}) => {
  const { iccidNo, boxNo } = world.devices.find(device => !!device.boxNo && !device.vin)!;
  const { record } = world.fleet('globex')[0];
  await openBackOfficePage(page, 'SIM provider change');
  const simChange = { iccidno1: iccidNo, iccidno2: '89910000000000000009', sim2: '9000000999', provider2: 'Airtel' };
  const file = await createSpreadsheet('sims.xlsx', [
    [...Object.keys(simChange), 'remark'],
    [...Object.values(simChange), 'second card'],
  ]);
  await page.locator('input[type=file]').setInputFiles(file);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Sim Changed Successfully');
  expect(demo.requests('/esim/SimProviderChange')[0].body).toEqual([simChange]);
  expect(world.sim(iccidNo)).toMatchObject({ simNo2: '9000000999' });

  await openPage(page, 'Missing summary report');
  await field(page, 'Company id').fill('globex');
  await field(page, 'Plate number').fill('lost');
  await clickButton(page, 'Update');
  await closeMessage(page, 'Invalid Company Id or Plate No');
  await field(page, 'Plate number').fill(record.plateNo);
  await clickButton(page, 'Update');
  await closeMessage(page, 'Record Updated Successfully');
  await expect(field(page, 'Company id')).toHaveValue('');

  // When a vehicle is added in "Company vehicles", the form doesn't ask for an odometer reading and sends the word
  // "true" instead.
  world.vehicle(record.vin)!.enteredDetails.odometer = 'true';
  await openPage(page, 'Odometer changes');
  await field(page, 'Company id').fill('globex');
  await clickButton(page, 'Search');
  await row(page, record.plateNo).click();
  await clickButton(page, 'Edit');
  await expect(field(page, 'Odometer (km)')).toHaveValue('');
  await field(page, 'Odometer (km)').fill('4,321');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Odometer Changed Successfully');
  await expect(row(page, record.plateNo)).toContainText('4321');

  await openPage(page, 'Box dealer change');
  await field(page, 'Box serial number').fill(boxNo);
  await chooseOptions(page, 'New dealer', 'pier');
  await clickButton(page, 'Change');
  await confirm(page, 'Are you sure');
  await closeMessage(page, 'Box Dealer Changed Successfully');
  expect(world.devices.filterBy('boxNo', boxNo).every(({ dealerId }) => dealerId === 'pier')).toBe(true);
});
