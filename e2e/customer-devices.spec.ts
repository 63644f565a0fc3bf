import type { Page } from '@playwright/test';
import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  columnFilter,
  confirmRetry,
  expect,
  holdRequest,
  logInDealer,
  makeListsStale,
  openPage,
  openPrintWindow,
  readQrCode,
  row,
  selectRows,
  test,
  toast,
} from './fixtures';

const openDeviceAction = async (page: Page, action: string, imei: string) => {
  await columnFilter(page, 'IMEI No').fill(`${imei} `);
  await row(page, imei).getByText(imei).click();
  await clickButton(page, action);
};

test('a fitment certificate is created, printed and edited, with a readable QR code', async ({ page, demo, world }) => {
  const { imeiNo, vin } = world.devices.find(
    ({ dealerId, vin, imeiNo }) => dealerId === 'north' && vin && !world.fitmentCertificates.findBy('imeiNo', imeiNo),
  )!;
  const { plateNo } = world.vehicle(vin)!.record;
  const expectedCode = `North Telematics,Chassis:${vin},EngineNo:E7,Reg.No:${plateNo}`;
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  demo.respondWith('/global/getCertificateDetails', { plateno: plateNo, chassisno: vin, message: null }, 1);
  await openDeviceAction(page, 'Fitment certificate', imeiNo);
  await page.getByLabel('Engine number').fill('E7');
  await page.getByLabel('Service engineer').fill('Joseph Raj');
  demo.respondWith('/global/saveCertificateDetails', { message: 'Invalid engine number' }, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Invalid engine number');
  const printWindow = await openPrintWindow(page, () => clickButton(page, 'Save'));
  await expect(printWindow.locator('body[printed]')).toContainText(plateNo);
  expect(await readQrCode(printWindow.locator('app-qr-code'))).toBe(expectedCode);
  expect(demo.requests('/global/saveCertificateDetails').at(-1)!.body).toMatchObject({
    serviceengineer: 'Joseph Raj',
    panicCount: '0',
    createdby: 'north',
  });
  await printWindow.close();
  await closeMessage(page, 'Certificate Saved Successfully');
  await expect(page.locator('app-popup')).toHaveCount(0);

  demo.respondWith('/global/getCertificateDetails', { message: 'Certificate Already generated' }, 1);
  await openDeviceAction(page, 'Fitment certificate', imeiNo);
  await expect(page.getByRole('button', { name: 'Re-Print' })).toBeDisabled();
  await clickButton(page, 'Cancel');
  await expect(page.locator('app-popup')).toHaveCount(0);
  await openDeviceAction(page, 'Fitment certificate', imeiNo);
  await expect(page.getByText('Certificate Already generated')).toBeVisible();
  const reprintWindow = page.waitForEvent('popup');
  await clickButton(page, 'Re-Print');
  expect(await readQrCode((await reprintWindow).locator('app-qr-code'))).toBe(expectedCode);
  await (await reprintWindow).close();

  await clickButton(page, 'Edit');
  // The certificate is printed even if the user closes the message immediately.
  const windowAfterEdit = await openPrintWindow(page, async () => {
    await clickButton(page, 'Save');
    await closeMessage(page, 'Certificate Saved Successfully');
  });
  await windowAfterEdit.close();
  await expect(page.locator('app-popup')).toHaveCount(0);

  await openDeviceAction(page, 'Fitment certificate', imeiNo);
  await expect(page.getByText('Certificate Already generated')).toBeVisible();
  // This device already has a certificate, so the app must ask before starting a new one, even if the server's response
  // is empty.
  demo.respondWith('/global/getCertificateDetails', null, 1);
  await clickButton(page, 'Edit');
  await closeMessage(page, 'The server sent no record.', 'Cancel');
  demo.respondWith('/global/getCertificateDetails', { message: 'Database is busy' }, 1);
  await clickButton(page, 'Try again');
  await closeMessage(page, 'The server sent no record. It answered: “Database is busy”', 'Cancel');
  await clickButton(page, 'Try again');
  await expect(page.getByLabel('Engine number')).toHaveValue('E7');
  const blockedAttempt = page.evaluate(
    () =>
      new Promise<void>(resolve => {
        window.open = () => {
          resolve();
          return null;
        };
      }),
  );
  await clickButton(page, 'Save');
  await blockedAttempt;
  await expect(alert(page)).toContainText('Certificate Saved Successfully');
  await clickButton(page, 'Ok');
  await closeMessage(page, 'The browser blocked the print window');
  await expect(page.getByRole('button', { name: 'Print', exact: true })).toBeVisible();
});

async function fillCompanyForm(page: Page) {
  for (const [label, text] of [
    ['Company name', 'North Depot'],
    ['E-mail', 'depot@north.example'],
    ['Contact number', '9000000300'],
    ['Address', '4 Mill Lane'],
    ['City', 'Tulsihalli'],
  ]) {
    await page.getByLabel(label).fill(text);
  }
  await chooseOptions(page, 'Country', 'India');
}

test('the vehicle form shows no errors right after its company was created', async ({ page, demo, world }) => {
  const device = world.devices.filterBy('dealerId', 'north').find(({ vin }) => !vin)!;
  await logInDealer(page);
  await openPage(page, 'eSIM customers');
  await openDeviceAction(page, 'New vehicle', device.imeiNo);
  await clickButton(page, 'A company');
  await page.getByRole('radio', { name: 'New company' }).click();
  await fillCompanyForm(page);

  // Another dealer's customer has this ID, and must not get the vehicle.
  demo.respondWith('/user/provider/company', { message: 'Company already exist.', CompanyID: 'harbour' }, 1);
  await clickButton(page, 'Add');
  await expect(toast(page)).toContainText('Company already exist.');
  await page.getByRole('radio', { name: 'Vehicle' }).click();
  await expect(page.getByLabel('Company', { exact: true })).toHaveValue('');
  await expect(page.getByLabel('Company', { exact: true })).toBeEditable();

  await page.getByRole('radio', { name: 'New company' }).click();
  await clickButton(page, 'Add');
  await closeMessage(page, 'Successfully Presisted');
  await expect(page.getByLabel('Plate number')).toBeFocused();
  await expect(page.getByText('Please fill this in')).toBeHidden();
});

test('the creation of a company continues after an error, and the device goes into its vehicle', async ({
  page,
  demo,
  world,
}) => {
  const [device, other] = world.devices.filterBy('dealerId', 'north').filter(({ vin }) => !vin);
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await openDeviceAction(page, 'New vehicle', device.imeiNo);
  await clickButton(page, 'A company');
  // If the company fails to load, the app must not claim that it doesn't exist.
  demo.respondWith('/global/getDealerAddressInfo', 'Session expired', 1);
  await chooseOptions(page, 'Company', 'acme');
  await expect.poll(() => demo.requests('/global/getDealerAddressInfo')).toHaveLength(1);
  demo.respondWith('/global/getDealerAddressInfo', null, 1);
  await chooseOptions(page, 'Company', 'globex');
  await closeMessage(page, 'Company Does Not Exits');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Please Select the Company');
  await page.getByRole('radio', { name: 'New company' }).click();
  await page.getByLabel('Contact number').fill('900000030');
  await clickButton(page, 'Add');
  await expect(toast(page)).toContainText('Enter the 10 Digit Contact Number');
  expect(demo.requests('/global/validate/contact')).toEqual([]);
  await fillCompanyForm(page);
  demo.respondWith('/user/provider/company', { message: 'Company already exist.', CompanyID: 'acme' }, 1);
  await clickButton(page, 'Add');
  await expect(toast(page)).toContainText('Company already exist.');
  await page.getByRole('radio', { name: 'Vehicle' }).click();
  await expect(page.getByLabel('Company', { exact: true })).toHaveValue('acme');
  await expect(page.getByLabel('Company', { exact: true })).not.toBeEditable();
  await page.getByRole('radio', { name: 'New company' }).click();
  demo.fail('/global/companyCreation', 503, 1);
  await clickButton(page, 'Add');
  await expect(toast(page)).toContainText("The company's administrator may not have been created");
  await page.getByRole('radio', { name: 'Vehicle' }).click();
  await clickButton(page, 'Submit');
  await closeMessage(page, 'North Depot has no users yet. Please press “Add” under “New company” again.');
  await page.getByRole('radio', { name: 'New company' }).click();
  await clickButton(page, 'Add');
  await closeMessage(page, 'Successfully Presisted');
  expect(demo.requests('/user/provider/company')).toHaveLength(2);
  expect(demo.requests('/global/newFleetCreation')).toHaveLength(1);
  expect(demo.requests('/global/companyCreation').at(-1)!.body).toMatchObject({
    userId: 'North Depot-ca',
    password: '9000000300',
    suffix: '12',
  });

  await expect(page.getByLabel('Company', { exact: true })).toHaveValue('North Depot');
  await page.getByLabel('Plate number').fill('KA01ZZ1000');
  await chooseOptions(page, 'Asset category', 'Car');
  await clickButton(page, 'Submit');
  await expect(page.locator('app-popup')).toHaveCount(0);
  expect(world.vehicle(device.vin)).toMatchObject({ companyId: 'North Depot', record: { plateNo: 'KA01ZZ1000' } });

  await openDeviceAction(page, 'New vehicle', device.imeiNo);
  await closeMessage(page, 'ImeiNo Already Exist');
  await openDeviceAction(page, 'Dealer details', device.imeiNo);
  await page.getByRole('tab', { name: 'Vehicles' }).click();
  await expect(row(page, 'KA01ZZ1000')).toContainText('North Depot');
  await clickButton(page, 'Close');

  await openDeviceAction(page, 'New vehicle', other.imeiNo);
  await clickButton(page, 'An end user');
  await page.getByLabel('Contact number').fill('9000000301');
  await page.getByLabel('Address').fill('4 Mill Lane');
  await page.getByLabel('Plate number').fill('KA01ZZ1001');
  await chooseOptions(page, 'Asset category', 'Bike');
  demo.fail('/site/NewVehicleCreation', 503, 1);
  await clickButton(page, 'Add');
  await closeMessage(page, 'Please check Companies to see whether the vehicle was added.');
  demo.respondWith('/global/validate/contact', { message: 'Available' }, 1);
  await clickButton(page, 'Add');
  await confirmRetry(page);
  await expect(page.locator('app-popup')).toHaveCount(0);
  expect(world.vehicle(other.vin)?.companyId).toBe('9000000301');
});

test('selected devices move to another dealer, and SMS whitelists can be looked up', async ({ page, demo, world }) => {
  const [firstDevice, secondDevice] = world.devices
    .filterBy('dealerId', 'north')
    .filter(
      ({ vin, imeiNo }) =>
        !vin && world.deviceServices.filterBy('imeiNo', imeiNo).some(({ activationDate }) => activationDate),
    );
  await logInDealer(page);
  await openPage(page, 'eSIM customers');
  await selectRows(page, 'IMEI No', firstDevice.imeiNo, secondDevice.imeiNo);
  await makeListsStale(page);
  const release = await holdRequest(page, serverPaths.customerDevices);
  await clickButton(page, 'Assign to a dealer');
  const popup = page.locator('app-assign-dealer');
  await expect(row(popup, firstDevice.imeiNo)).toContainText('North Telematics');
  release();
  await row(popup, secondDevice.imeiNo).getByRole('button', { name: 'Remove' }).click();
  demo.respondWith('/global/getdealerlist', [{ name: 'East Fitments' }], 1);
  await clickButton(page, 'Assign');
  await clickButton(page, 'Try again');
  await clickButton(page, 'East Fitments');
  await clickButton(page, 'Confirm');
  await expect.poll(() => firstDevice.dealerId).toBe('east');
  expect(secondDevice.dealerId).toBe('north');

  const sim = world.sim(secondDevice.iccidNo)!;
  for (const [simNumber, expectedText] of [
    ['5590000001', '9000000300'],
    ['5590000003', 'SMS Whitelisting has not been done for this SIM No 5590000003'],
  ]) {
    sim.simNo2 = simNumber;
    await page.getByRole('radio', { name: 'Replaced' }).click();
    await page.getByRole('radio', { name: 'All devices' }).click();
    await openDeviceAction(page, 'SMS whitelisting', secondDevice.imeiNo);
    await expect(page.getByText(expectedText)).toBeVisible();
    if (expectedText.startsWith('SMS')) await clickButton(page, 'Ok');
    else await clickButton(page, 'Close');
  }
});
