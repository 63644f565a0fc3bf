import type { Page } from '@playwright/test';
import type { Device } from '../demo-server/world.ts';
import { isoDate } from '../src/app/services/dates';
import {
  choose,
  expect,
  field,
  filter,
  logInDealer,
  openOffice,
  openPage,
  press,
  printed,
  read,
  readCode,
  row,
  sendInvoice,
  test,
  tick,
  written,
} from './fixtures';

/** Ticks devices in a list that shows them all. */
async function tickListed(page: Page, devices: Device[]) {
  for (const { imeiNo } of devices) await row(page, imeiNo).getByRole('checkbox').click();
}

async function askForServices(dealer: Page, renewed: Device[], toppedUp: Device, extended: Device) {
  await openPage(dealer, 'eSIM customers');
  await tick(dealer, 'IMEI No', ...renewed.map(({ imeiNo }) => imeiNo));
  await press(dealer, 'Renewal');
  await choose(dealer, 'Select the Plan', '2 Year');
  await press(dealer, 'Submit');
  await read(dealer, 'Renewal Request Saved Successfully');
  await tick(dealer, 'IMEI No', toppedUp.imeiNo);
  await press(dealer, 'Topup');
  await choose(dealer, 'Select the Plan', '3 Month');
  await press(dealer, 'Submit');
  await read(dealer, 'Topup Request Saved Successfully');
  await tick(dealer, 'IMEI No', extended.imeiNo);
  await press(dealer, 'Extend 1 Year');
  await read(dealer, 'Are you sure you want to Extend 1 Year ?');
  await read(dealer, 'Extend One Year Request Saved Successfully');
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
  const [renewed, toppedUp, extended] = devices;
  const newest = ({ imeiNo }: Device) => world.deviceServices.filterBy('imeiNo', imeiNo).at(-1)!;

  await logInDealer(dealer);
  await openPage(dealer, 'eSIM activation');
  await choose(dealer, 'Invoice', box.invoiceNo!);
  await choose(dealer, 'Box', box.boxNo);
  await press(dealer, 'Search');
  await tickListed(dealer, devices);
  await press(dealer, 'Request activation');
  await choose(dealer, 'Validity', '1 Year');
  await press(dealer, 'Save');
  await read(dealer, 'CA Request Saved Successfully');

  const office = await browser.newPage({ baseURL });
  const { id } = newest(renewed).request;
  await openOffice(office, 'eSIM CA requests');
  await field(office, 'CA request number').fill(id);
  await press(office, 'Search');
  await expect(row(office, id)).toContainText('north');

  await openPage(office, 'eSIM card status');
  await choose(office, 'CA request', id);
  await tickListed(office, devices);
  await press(office, 'Update statuses');
  await office.getByLabel('Comment', { exact: true }).fill('Tested');
  await office.getByLabel('Card activation date').fill(isoDate(new Date()));
  await press(office, 'Save');
  await expect(row(office, renewed.imeiNo)).toContainText('Active');

  await openPage(office, 'BSNL certificates');
  await choose(office, 'CA request', id);
  await tickListed(office, devices);
  await press(office, 'Certify selected');
  await choose(office, 'Select the Plan', '2 Year');
  await press(office, 'Submit');
  await read(office, 'Certificate Created Successfully');
  await sendInvoice(office);
  await read(office, 'Invoice Details Saved Successfully');
  expect(newest(renewed)).toMatchObject({ approval: { status: 'Pending' }, request: { kind: 'certificate' } });

  await askForServices(dealer, [renewed], toppedUp, extended);
  expect(devices.map(device => newest(device).request.kind)).toEqual(['renewal', 'topup', 'extendoneyear']);

  await filter(dealer, 'IMEI No').fill(renewed.imeiNo);
  await row(dealer, renewed.imeiNo).getByText(renewed.imeiNo).click();
  await press(dealer, 'Fitment certificate');
  for (const [field, text] of [
    ['Plate number', 'KA01ZZ1002'],
    ['Engine number', 'E7'],
    ['Chassis number', 'MA1'],
    ['Service engineer', 'Joseph Raj'],
  ]) {
    await dealer.getByLabel(field).fill(text);
  }
  const paper = await printed(dealer, () => press(dealer, 'Save'));
  expect(await readCode(paper.locator('app-qr-code'))).toBe(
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
  const services = ({ imeiNo }: Device) => world.deviceServices.filterBy('imeiNo', imeiNo);
  const devices = world.devices
    .filterBy('dealerId', 'north')
    .filter(device => services(device).length && services(device).every(({ activationDate }) => activationDate))
    .slice(0, 4);
  const [renewed, renewedToo, toppedUp, extended] = devices;
  const newest = (device: Device) => services(device).at(-1)!;
  const endOf = ({ iccidNo }: Device) => world.sim(iccidNo)!.validUntil;
  const ends = devices.map(endOf);
  world.sim(renewed.iccidNo)!.simNo2 = '';

  await logInDealer(dealer);
  await askForServices(dealer, [renewed, renewedToo], toppedUp, extended);

  const office = await browser.newPage({ baseURL });
  const { id } = newest(renewed).request;
  await openOffice(office, 'Renewal requests');
  await field(office, 'Renewal request number').fill(id);
  await press(office, 'Search');
  await expect(office.getByRole('button', { name: 'Download' })).toHaveCount(1);
  const { table } = await written(office, office.getByRole('button', { name: 'Download' }));
  expect(table.slice(1).map(([, imei]) => imei)).toEqual([renewed.imeiNo, renewedToo.imeiNo]);

  await openPage(office, 'Renewal status');
  await office.getByRole('radio', { name: `Renewal ${newest(renewed).stage}` }).click();
  await field(office, 'Renewal request number').fill(id);
  await press(office, 'Search');
  await row(office, renewed.imeiNo).getByText(renewed.imeiNo).click();
  await press(office, 'Update status');
  await read(office, 'Update Sim No before updating Card Status', 'Cancel');
  await press(office, 'SIM numbers');
  await field(office, 'SIM 2').fill('5550001112223');
  await press(office, 'Save');
  await read(office, 'Changed Successfully');
  await expect(row(office, renewed.imeiNo)).toContainText('5550001112223');
  await row(office, renewed.imeiNo).getByText(renewed.imeiNo).click();
  await press(office, 'Update status');
  await field(office, 'Comment').fill('Renewed');
  await press(office, 'Save');
  await read(office, 'Esim Renewal Status Saved Successfully');
  await expect(row(office, renewed.imeiNo)).toContainText('Active');
  await row(office, renewedToo.imeiNo).getByRole('checkbox').click();
  await press(office, 'Update statuses');
  await field(office, 'Comment').fill('Renewed too');
  await press(office, 'Save');
  await read(office, 'Esim Renewal Status Saved Successfully');

  for (const [name, { imeiNo }, said] of [
    ['Top-up status', toppedUp, 'Topup Status Updated Successfully'],
    ['Extension status', extended, 'Extend One Year Status Updated Successfully'],
  ] as const) {
    // What still waits stands first.
    await openPage(office, name);
    await row(office, imeiNo).getByRole('button', { name: 'Status Update' }).first().click();
    await field(office, 'Comment').fill('Done');
    await press(office, 'Save');
    await read(office, said);
  }

  await openPage(dealer, 'eSIM renewal');
  for (const [i, device] of devices.entries()) {
    expect(endOf(device) > ends[i]).toBe(true);
    await filter(dealer, 'IMEI No').fill(device.imeiNo);
    await expect(row(dealer, device.imeiNo)).toContainText(endOf(device));
  }
  await openPage(dealer, 'Top-ups by device');
  await expect(row(dealer, newest(toppedUp).request.id)).toContainText(toppedUp.imeiNo);

  await openPage(dealer, 'eSIM renewal');
  await filter(dealer, 'IMEI No').fill(renewed.imeiNo);
  await row(dealer, renewed.imeiNo).getByText(renewed.imeiNo).click();
  await press(dealer, 'Certificate');
  await dealer.getByLabel('Engine number').fill('E7');
  await dealer.getByLabel('Service engineer').fill('Joseph Raj');
  await dealer.getByLabel('Panic buttons').fill('2');
  const paper = await printed(dealer, () => press(dealer, 'Save'));
  expect(await readCode(paper.locator('app-qr-code'))).toContain('EngineNo:E7');
  expect(world.fitmentCertificates.filterBy('imeiNo', renewed.imeiNo).at(-1)).toMatchObject({
    stage: newest(renewed).stage,
    panicButtons: '2',
  });
});
