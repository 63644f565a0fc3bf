import type { Page } from '@playwright/test';
import { formatDateTime } from '../demo-server/dates';
import { serverPaths } from '../src/app/services/server/server-paths';
import {
  clickButton,
  closeMessage,
  confirm,
  expect,
  field,
  logInDealer,
  openPage,
  openPrintWindow,
  readQrCode,
  test,
  waitOutDoubleClick,
} from './fixtures';

const certificate = (page: Page) => page.locator('app-certificate-search app-fitment-certificate');
const searchField = (page: Page) => page.locator('app-search').getByLabel('IMEI');
/** The IMEI field in the form, not the page's search field. */
const imeiField = (page: Page) => page.getByRole('textbox', { name: 'IMEI', exact: true });

async function search(page: Page, imei: string) {
  await searchField(page).fill(imei);
  await clickButton(page, 'Search');
}

/** Returns the end date of a certificate that has this many full days left. Today doesn't count. */
function getEndDate(remainingDays: number) {
  const millisecondsPerDay = 86_400_000;
  return new Date(Date.now() + (remainingDays + 1) * millisecondsPerDay).toISOString().slice(0, 10);
}

test('a fitment certificate is printed on one page, with a readable QR code', async ({ page, demo, world }) => {
  const [{ imeiNo, plateNo, chassisNo, engineNo, centre, date, otherFields }] = world.fitmentCertificates;
  otherFields.OwnerAddress = otherFields.InstallationAddress =
    'Plot 4, Harbour Road, behind the Old Customs House, Tulsihalli.'.repeat(15);
  const other = world.devices.find(({ vin, imeiNo }) => vin && !world.fitmentCertificates.findBy('imeiNo', imeiNo))!;
  await logInDealer(page);
  await openPage(page, 'Fitment certificate');
  await clickButton(page, 'Search');
  await closeMessage(page, 'please check the Imei number');
  expect(demo.requests('/global/get/certificate')).toEqual([]);

  await search(page, imeiNo);
  await expect(certificate(page)).toContainText(plateNo);
  for (const width of [768, 940, 1100, 1440]) {
    await page.setViewportSize({ width, height: 900 });
    const fitsWidth = certificate(page).evaluate(({ scrollWidth, clientWidth }) => scrollWidth <= clientWidth);
    expect(await fitsWidth, `at a width of ${width}`).toBe(true);
  }
  const printWindow = await openPrintWindow(page, () => clickButton(page, 'Print'));
  await expect(printWindow.locator('body[printed]')).toContainText(String(otherFields.OwnerAddress));
  const fitsPage = printWindow.locator('main').evaluate(element => element.scrollHeight <= element.clientHeight);
  expect(await fitsPage).toBe(true);
  for (const secret of [otherFields.AadharNo, otherFields.PanNo, otherFields.Emailid]) {
    await expect(printWindow.locator('body')).not.toContainText(String(secret));
  }
  expect(await readQrCode(printWindow.locator('app-qr-code'))).toBe(
    `${centre},SerialNo:${otherFields.VltdSerialNo},Date:${date},Chassis:${chassisNo},EngineNo:${engineNo},Reg.No:${plateNo}`,
  );
  const pdf = (await printWindow.pdf({ format: 'A4', preferCSSPageSize: true })).toString('latin1');
  expect(pdf.match(/\/Type\s*\/Page\b/g)).toHaveLength(1);
  await printWindow.close();

  for (const [responseBody, message] of [
    [undefined, 'Imei not available press add button to add a Certificate'],
    [{}, 'Imei not available press add button to add a Certificate'],
    ['', 'Imei not available press add button to add a Certificate'],
    [{ message: 'Dealer is blocked' }, 'Dealer is blocked'],
  ] as const) {
    await search(page, imeiNo);
    await expect(certificate(page)).toBeVisible();
    if (responseBody !== undefined) demo.respondWith('/global/get/certificate', responseBody, 1);
    await search(page, other.imeiNo);
    await closeMessage(page, message);
    await expect(certificate(page)).toHaveCount(0);
    await expect(page.getByRole('button', { name: 'Print' })).toHaveCount(0);
  }

  // The SIM numbers from the inventory must stay when we find out that there's no certificate yet.
  demo.delay('/global/get/certificate', 1000, 1);
  await clickButton(page, 'Add');
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Save' })).toBeEnabled();
  await expect(field(page, 'SIM 2')).toHaveValue(world.sim(other.iccidNo)!.simNo2);
});

test('saving a certificate shows how long it is valid', async ({ page, demo, world }) => {
  const [{ imeiNo, otherFields }] = world.fitmentCertificates;
  const picture = { name: 'truck.png', mimeType: 'image/png', buffer: Buffer.from('Truck') };
  await logInDealer(page);
  await openPage(page, 'Distributor fitment');
  await search(page, imeiNo);
  await clickButton(page, 'Edit');
  await expect(field(page, 'Name')).toHaveValue(String(otherFields.OwnerName));
  await expect(imeiField(page)).not.toBeEditable();
  await expect(page.getByText(world.device(imeiNo)!.model)).toBeVisible();
  for (const label of [
    'Unique number',
    'Tag number',
    'SIM card ID',
    'Distributor',
    'Distributor address',
    'Distributor number',
  ]) {
    await field(page, label).fill('7');
  }
  await field(page, 'Engine number').fill('');
  await field(page, 'Panic buttons').fill('');
  await field(page, 'Valid up to').fill(getEndDate(29));
  await field(page, 'Warranty up to').fill(getEndDate(400));
  await field(page.getByRole('group', { name: 'Pictures' }), 'Vehicle').setInputFiles(picture);
  await clickButton(page, 'Save');
  await expect(page.locator('ion-alert')).toContainText('Saved pictures that you have not replaced may be lost.');
  await closeMessage(page, 'Certificate Valid Date is', 'Cancel');
  expect(demo.requests(serverPaths.certificateUpdate)).toEqual([]);

  demo.respondWith(serverPaths.certificateUpdate, 'Internal trouble', 1);
  await clickButton(page, 'Save');
  await confirm(page, '400 days 12 months 1 years');
  await closeMessage(page, 'Please contact support team');
  await clickButton(page, 'Save');
  await confirm(page, '400 days 12 months 1 years');
  await closeMessage(page, 'Certificate Updated Sucessfully');
  const body = demo.requests(serverPaths.certificateUpdate).at(-1)!.body as Record<string, File>;
  expect(Object.keys(body)).toEqual(['vehicle', 'capture', 'camera', 'data']);
  expect([body['vehicle'].name, body['capture'].name, body['camera'].name]).toEqual([
    'truck.png',
    'File name',
    'File name',
  ]);
  expect(body['data']).toMatchObject({ EngineNo: 'N/A', paniccount: '0', uniqueno: '7', imeiNumber: imeiNo });
  await expect(certificate(page)).toContainText('N/A');
  // Saving the form must keep the details that it doesn't show.
  expect(world.fitmentCertificates.findBy('imeiNo', imeiNo)!.otherFields).toMatchObject(otherFields);

  const timeBefore = formatDateTime(new Date());
  const printWindow = await openPrintWindow(page, () => clickButton(page, 'Print'));
  const printNote = await printWindow.getByText('Printed on').innerText();
  expect(printNote >= `Printed on ${timeBefore}`, printNote).toBe(true);
});

test('a certificate can be added in a popup or on a page of its own', async ({ page, demo, world }) => {
  const [firstDevice, secondDevice, thirdDevice] = world.devices.filter(
    ({ vin, imeiNo }) => vin && !world.fitmentCertificates.findBy('imeiNo', imeiNo),
  );
  const fillAndSaveForm = async () => {
    for (const label of [
      'Registration number',
      'Transport office',
      'Chassis number',
      'Name',
      'Address',
      'Phone',
      'Installed by',
    ]) {
      await field(page, label).fill('12');
    }
    await field(page, 'Renewal date').fill(getEndDate(2));
    await clickButton(page, 'Save');
    await confirm(page, '2 days 0 months 0 years');
  };
  await logInDealer(page);
  await openPage(page, 'RTO fitment');
  await search(page, firstDevice.imeiNo);
  await closeMessage(page, 'Imei not available');
  // If the server responds with an error message instead of a certificate, the app asks before it offers an empty form,
  // because saving that form could overwrite an existing certificate.
  demo.respondWith('/global/get/certificate', { message: 'Internal error' }, 1);
  await clickButton(page, 'Edit');
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('“Internal error”');
  // Escape must close the confirmation prompt, not the popup that opens behind it at the same time.
  await waitOutDoubleClick(page);
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  demo.delay('/global/get/certificate', 1000, 1);
  await clickButton(page, 'Try again');
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await expect(imeiField(page)).toHaveValue(firstDevice.imeiNo);
  await expect(page.getByRole('button', { name: 'Save' })).toBeEnabled();
  demo.respondWith(serverPaths.certificateAddition, { message: 'Plate is in use' }, 1);
  await fillAndSaveForm();
  await closeMessage(page, 'Plate is in use');
  await clickButton(page, 'Save');
  await confirm(page, '2 days 0 months 0 years');
  await closeMessage(page, 'Certificate Added Sucessfully');
  await expect(certificate(page)).toContainText('Installed by');

  await page.goto('/#/tabs-login/custom-certificate/create-certificates');
  await imeiField(page).fill(secondDevice.imeiNo);
  await fillAndSaveForm();
  await closeMessage(page, 'Certificate Added Sucessfully');
  await page.waitForURL(/custom-certificate$/);
  await expect(searchField(page)).toHaveValue(secondDevice.imeiNo);

  // If the user opens another page while a certificate is being saved, the app must stay on that page.
  await clickButton(page, 'Clear');
  await clickButton(page, 'Add');
  await imeiField(page).fill(thirdDevice.imeiNo);
  demo.delay(serverPaths.certificateAddition, 2000, 1);
  await fillAndSaveForm();
  await page.goto('/#/tabs-login/device-certificate-request');
  await closeMessage(page, 'Certificate Added Sucessfully');
  await expect(page).toHaveURL(/device-certificate-request$/);
});
