import type { Page } from '@playwright/test';
import type { Device } from '../demo-server/world.ts';
import { toIsoDate } from '../src/app/services/dates';
import {
  chooseOptions,
  clickButton,
  closeMessage,
  columnFilter,
  confirm,
  downloadSpreadsheet,
  expect,
  field,
  logInDealer,
  openBackOfficePage,
  openPage,
  openPrintWindow,
  readQrCode,
  row,
  selectRows,
  submitInvoice,
  test,
} from './fixtures';

/** Ticks devices in a short list. `selectRows` needs column filters, which short lists don't have. */
async function tickDevices(page: Page, devices: Device[]) {
  for (const { imeiNo } of devices) await row(page, imeiNo).getByRole('checkbox').click();
}

async function requestServices(dealer: Page, renewedDevices: Device[], toppedUpDevice: Device, extendedDevice: Device) {
  await openPage(dealer, 'eSIM customers');
  await selectRows(dealer, 'IMEI No', ...renewedDevices.map(({ imeiNo }) => imeiNo));
  await clickButton(dealer, 'Renewal');
  await chooseOptions(dealer, 'Select the Plan', '2 Year');
  await clickButton(dealer, 'Submit');
  await closeMessage(dealer, 'Renewal Request Saved Successfully');
  await selectRows(dealer, 'IMEI No', toppedUpDevice.imeiNo);
  await clickButton(dealer, 'Topup');
  await chooseOptions(dealer, 'Select the Plan', '3 Month');
  await clickButton(dealer, 'Submit');
  await closeMessage(dealer, 'Topup Request Saved Successfully');
  await selectRows(dealer, 'IMEI No', extendedDevice.imeiNo);
  await clickButton(dealer, 'Extend 1 Year');
  await confirm(dealer, 'Are you sure you want to Extend 1 Year ?');
  await closeMessage(dealer, 'Extend One Year Request Saved Successfully');
}

test('a dealer and the back office activate, certify and renew cards', async ({
  page: dealer,
  browser,
  baseURL,
  world,
}) => {
  test.slow();
  const isNew = ({ imeiNo }: Device) => !world.deviceServices.filterBy('imeiNo', imeiNo).length;
  const box = world.salesInvoices
    .filterBy('dealerId', 'north')
    .flatMap(({ invoiceNo }) => world.boxes.filterBy('invoiceNo', invoiceNo))
    .find(({ boxNo }) => world.devices.filterBy('boxNo', boxNo).filter(isNew).length >= 3)!;
  const devices = world.devices.filterBy('boxNo', box.boxNo).filter(isNew).slice(0, 3);
  const [renewedDevice, toppedUpDevice, extendedDevice] = devices;
  const getLatestService = ({ imeiNo }: Device) => world.deviceServices.filterBy('imeiNo', imeiNo).at(-1)!;

  await logInDealer(dealer);
  await openPage(dealer, 'eSIM activation');
  await chooseOptions(dealer, 'Invoice', box.invoiceNo!);
  await chooseOptions(dealer, 'Box', box.boxNo);
  await clickButton(dealer, 'Search');
  await tickDevices(dealer, devices);
  await clickButton(dealer, 'Request activation');
  await chooseOptions(dealer, 'Validity', '1 Year');
  await clickButton(dealer, 'Save');
  await closeMessage(dealer, 'CA Request Saved Successfully');

  const office = await browser.newPage({ baseURL });
  const { id } = getLatestService(renewedDevice).request;
  await openBackOfficePage(office, 'eSIM CA requests');
  await field(office, 'CA request number').fill(id);
  await clickButton(office, 'Search');
  await expect(row(office, id)).toContainText('north');

  await openPage(office, 'eSIM card status');
  await chooseOptions(office, 'CA request', id);
  await tickDevices(office, devices);
  await clickButton(office, 'Update statuses');
  await office.getByLabel('Comment', { exact: true }).fill('Tested');
  await office.getByLabel('Card activation date').fill(toIsoDate(new Date()));
  await clickButton(office, 'Save');
  await expect(row(office, renewedDevice.imeiNo)).toContainText('Active');

  await openPage(office, 'BSNL certificates');
  await chooseOptions(office, 'CA request', id);
  await tickDevices(office, devices);
  await clickButton(office, 'Certify selected');
  await chooseOptions(office, 'Select the Plan', '2 Year');
  await clickButton(office, 'Submit');
  await closeMessage(office, 'Certificate Created Successfully');
  await submitInvoice(office);
  await closeMessage(office, 'Invoice Details Saved Successfully');
  expect(getLatestService(renewedDevice)).toMatchObject({
    approval: { status: 'Pending' },
    request: { kind: 'certificate' },
  });

  await requestServices(dealer, [renewedDevice], toppedUpDevice, extendedDevice);
  expect(devices.map(device => getLatestService(device).request.kind)).toEqual(['renewal', 'topup', 'extendoneyear']);

  await columnFilter(dealer, 'IMEI No').fill(renewedDevice.imeiNo);
  await row(dealer, renewedDevice.imeiNo).getByText(renewedDevice.imeiNo).click();
  await clickButton(dealer, 'Fitment certificate');
  for (const [label, text] of [
    ['Plate number', 'KA01ZZ1002'],
    ['Engine number', 'E7'],
    ['Chassis number', 'MA1'],
    ['Service engineer', 'Joseph Raj'],
  ]) {
    await dealer.getByLabel(label).fill(text);
  }
  const printWindow = await openPrintWindow(dealer, () => clickButton(dealer, 'Save'));
  expect(await readQrCode(printWindow.locator('app-qr-code'))).toBe(
    'North Telematics,Chassis:MA1,EngineNo:E7,Reg.No:KA01ZZ1002',
  );
});

test('the back office completes the renewals, top-ups and extensions that a dealer has requested', async ({
  page: dealer,
  browser,
  baseURL,
  world,
}) => {
  test.slow();
  const findServices = ({ imeiNo }: Device) => world.deviceServices.filterBy('imeiNo', imeiNo);
  const devices = world.devices
    .filterBy('dealerId', 'north')
    .filter(device => findServices(device).length && findServices(device).every(({ activationDate }) => activationDate))
    .slice(0, 4);
  const [renewedDevice, otherRenewedDevice, toppedUpDevice, extendedDevice] = devices;
  const getLatestService = (device: Device) => findServices(device).at(-1)!;
  const getEndDate = ({ iccidNo }: Device) => world.sim(iccidNo)!.validUntil;
  const endDates = devices.map(getEndDate);
  world.sim(renewedDevice.iccidNo)!.simNo2 = '';

  await logInDealer(dealer);
  await requestServices(dealer, [renewedDevice, otherRenewedDevice], toppedUpDevice, extendedDevice);

  const office = await browser.newPage({ baseURL });
  const { id } = getLatestService(renewedDevice).request;
  await openBackOfficePage(office, 'Renewal requests');
  await field(office, 'Renewal request number').fill(id);
  await clickButton(office, 'Search');
  await expect(office.getByRole('button', { name: 'Download' })).toHaveCount(1);
  const { table } = await downloadSpreadsheet(office, office.getByRole('button', { name: 'Download' }));
  expect(table.slice(1).map(([, imei]) => imei)).toEqual([renewedDevice.imeiNo, otherRenewedDevice.imeiNo]);

  await openPage(office, 'Renewal status');
  await office.getByRole('radio', { name: `Renewal ${getLatestService(renewedDevice).stage}` }).click();
  await field(office, 'Renewal request number').fill(id);
  await clickButton(office, 'Search');
  await row(office, renewedDevice.imeiNo).getByText(renewedDevice.imeiNo).click();
  await clickButton(office, 'Update status');
  await closeMessage(office, 'Update Sim No before updating Card Status', 'Cancel');
  await clickButton(office, 'SIM numbers');
  await field(office, 'SIM 2').fill('5550001112223');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Changed Successfully');
  await expect(row(office, renewedDevice.imeiNo)).toContainText('5550001112223');
  await row(office, renewedDevice.imeiNo).getByText(renewedDevice.imeiNo).click();
  await clickButton(office, 'Update status');
  await field(office, 'Comment').fill('Renewed');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Esim Renewal Status Saved Successfully');
  await expect(row(office, renewedDevice.imeiNo)).toContainText('Active');
  await row(office, otherRenewedDevice.imeiNo).getByRole('checkbox').click();
  await clickButton(office, 'Update statuses');
  await field(office, 'Comment').fill('Renewed too');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Esim Renewal Status Saved Successfully');

  for (const [name, { imeiNo }, message] of [
    ['Top-up status', toppedUpDevice, 'Topup Status Updated Successfully'],
    ['Extension status', extendedDevice, 'Extend One Year Status Updated Successfully'],
  ] as const) {
    // The device may also have completed requests, but pending ones are listed first.
    await openPage(office, name);
    await row(office, imeiNo).getByRole('button', { name: 'Status Update' }).first().click();
    await field(office, 'Comment').fill('Done');
    await clickButton(office, 'Save');
    await closeMessage(office, message);
  }

  await openPage(dealer, 'eSIM renewal');
  for (const [i, device] of devices.entries()) {
    expect(getEndDate(device) > endDates[i]).toBe(true);
    await columnFilter(dealer, 'IMEI No').fill(device.imeiNo);
    await expect(row(dealer, device.imeiNo)).toContainText(getEndDate(device));
  }
  await openPage(dealer, 'Top-ups by device');
  await expect(row(dealer, getLatestService(toppedUpDevice).request.id)).toContainText(toppedUpDevice.imeiNo);

  await openPage(dealer, 'eSIM renewal');
  await columnFilter(dealer, 'IMEI No').fill(renewedDevice.imeiNo);
  await row(dealer, renewedDevice.imeiNo).getByText(renewedDevice.imeiNo).click();
  await clickButton(dealer, 'Certificate');
  await dealer.getByLabel('Engine number').fill('E7');
  await dealer.getByLabel('Service engineer').fill('Joseph Raj');
  await dealer.getByLabel('Panic buttons').fill('2');
  const printWindow = await openPrintWindow(dealer, () => clickButton(dealer, 'Save'));
  expect(await readQrCode(printWindow.locator('app-qr-code'))).toContain('EngineNo:E7');
  expect(world.fitmentCertificates.filterBy('imeiNo', renewedDevice.imeiNo).at(-1)).toMatchObject({
    stage: getLatestService(renewedDevice).stage,
    panicButtons: '2',
  });
});
