import type { Page } from '@playwright/test';
import { dayText } from '../src/app/services/dates';
import { choose, expect, filter, logInDealer, openPage, press, read, readCode, row, test, tick } from './fixtures';

/** Ticks devices in a list that shows them all. */
async function tickListed(page: Page, devices: { imeiNo: string }[]) {
  for (const { imeiNo } of devices) await row(page, imeiNo).getByRole('checkbox').click();
}

test('cards come into service and stay there, between a dealer and the back office', async ({
  page: dealer,
  browser,
  baseURL,
  world,
}) => {
  test.slow();
  const isNew = ({ imeiNo }: { imeiNo: string }) => !world.services.of('imeiNo', imeiNo).length;
  const box = world.salesInvoices
    .of('dealerId', 'north')
    .flatMap(({ no }) => world.boxes.of('invoiceNo', no))
    .find(({ no }) => world.devices.of('boxNo', no).filter(isNew).length >= 3)!;
  const devices = world.devices.of('boxNo', box.no).filter(isNew).slice(0, 3);
  const [renewed, toppedUp, extended] = devices;
  const newest = ({ imeiNo }: { imeiNo: string }) => world.services.of('imeiNo', imeiNo).at(-1)!;

  await logInDealer(dealer);
  await openPage(dealer, 'eSIM activation');
  await choose(dealer, 'Invoice', box.invoiceNo!);
  await choose(dealer, 'Box', box.no);
  await press(dealer, 'Search');
  await tickListed(dealer, devices);
  await press(dealer, 'Request activation');
  await choose(dealer, 'Validity', '1 Year');
  await press(dealer, 'Save');
  await read(dealer, 'CA Request Saved Successfully');

  const office = await browser.newPage({ baseURL });
  const { id } = newest(renewed).request;
  await logInDealer(office, 'qenta-sa');
  await openPage(office, 'eSIM CA requests');
  await office.getByRole('searchbox', { name: 'CA request number' }).fill(id);
  await press(office, 'Search');
  await expect(row(office, id)).toContainText('north');

  await openPage(office, 'eSIM card status');
  await choose(office, 'CA request', id);
  await tickListed(office, devices);
  await press(office, 'Update statuses');
  await office.getByLabel('Comment', { exact: true }).fill('Tested');
  await office.getByLabel('Card activation date').fill(dayText(new Date()));
  await press(office, 'Save');
  await expect(row(office, renewed.imeiNo)).toContainText('Active');

  await openPage(office, 'BSNL certificates');
  await choose(office, 'CA request', id);
  await tickListed(office, devices);
  await press(office, 'Certify selected');
  await choose(office, 'Select the Plan', '2 Year');
  await press(office, 'Submit');
  await read(office, 'Certificate Created Successfully');
  await office.getByLabel('User ID').fill('qenta-sa');
  await office.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await press(office, 'Submit');
  await read(office, 'Are you sure want to Submit?');
  await read(office, 'Invoice Details Saved Successfully');
  expect(newest(renewed)).toMatchObject({ invoiceNo: expect.any(String), request: { kind: 'certificate' } });

  await openPage(dealer, 'eSIM customers');
  await tick(dealer, 'IMEI No', renewed.imeiNo);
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
  expect(devices.map(device => newest(device).request.kind)).toEqual(['renewal', 'topup', 'extendoneyear']);

  await dealer.context().addInitScript(() => (window.print = () => document.body.setAttribute('printed', '')));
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
  const printed = dealer.waitForEvent('popup');
  await press(dealer, 'Save');
  const code = (await printed).locator('app-qr-code');
  expect(await readCode(code)).toBe('North Telematics,Chassis:MA1,EngineNo:E7,Reg.No:KA01ZZ1002');
});
