import type { Locator, Page } from '@playwright/test';
import { toIsoDate } from '../src/app/services/dates';
import {
  alert,
  chooseOptions,
  chooseReport,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  columnFilter,
  confirm,
  expect,
  field,
  logIn,
  logInDealer,
  openBackOfficePage,
  openPage,
  openPrintWindow,
  readQrCode,
  row,
  submitInvoice,
  test,
  toast,
} from './fixtures.ts';

const imei = '358899051000777';
const iccid = '89914612000000090011';
const sim = '5754000900777';
const plate = 'KA05HD0777';

async function expectTexts(element: Locator, ...texts: string[]) {
  for (const text of texts) await expect(element).toContainText(text);
}

/** Opens a list, and checks that the device's row contains these texts. */
async function expectInList(page: Page, pageName: string, ...texts: string[]) {
  await openPage(page, pageName);
  await page.getByRole('textbox', { name: /^imei.* filter input/i }).fill(imei);
  await expectTexts(row(page, imei), ...texts);
}

async function searchDevice(page: Page, name: string) {
  await openPage(page, name);
  const search = page.getByRole('main').locator('input[type=search]');
  await search.fill(imei);
  await search.press('Enter');
}

const yearsFromToday = (count: number) => {
  const today = new Date();
  return toIsoDate(new Date(today.getFullYear() + count, today.getMonth(), today.getDate()));
};

test('all pages show the same data for a device, from its purchase to its certificate', async ({
  page: office,
  browser,
  baseURL,
  demo,
  world,
}) => {
  test.slow();
  const fleet = await browser.newPage({ baseURL });
  // Lists render only the visible columns, so use a very wide window.
  const dealer = await browser.newPage({ baseURL, viewport: { width: 2600, height: 900 } });

  // Buy the SIM card
  await openBackOfficePage(office, 'eSIM purchases');
  await chooseOptions(office, 'Service provider', 'Airtel M2M');
  for (const [label, text] of [
    ['Invoice number', 'PO-9001'],
    ['Amount', '180'],
    ['Quantity', '1'],
  ])
    await field(office, label).fill(text);
  await clickButton(office, 'Save');
  await closeMessage(office, 'Purchase Invoice Saved Successfully');
  await openPage(office, 'eSIM cards');
  await chooseOptions(office, 'Purchase order', 'PO-9001');
  await field(office, 'Order quantity').fill('1');
  await chooseSpreadsheet(office, [
    [1, 2].flatMap(n => ['iccidno', 'sim', 'provider', 'imsi'].map(name => name + n)),
    [iccid, sim, 'Airlink', '404451000777', `${iccid.slice(0, -1)}2`, '5590000900777', 'Samvad', '404711000777'],
  ]);
  await clickButton(office, 'Save');
  await closeMessage(office, 'Sim Detail Saved Successfully');

  // Pack the device into a box
  await openPage(office, 'eSIM boxes');
  await clickButton(office, 'Add box');
  await chooseOptions(office, 'Device model', 'NV20');
  await field(office, 'ICCID No').focus();
  for (const number of [iccid, imei, 'VL900777']) {
    await office.keyboard.type(number);
    await office.keyboard.press('Enter');
  }
  await clickButton(office, 'Save');
  await closeMessage(office, 'Box Detail Added Succesfully');
  await expectInList(office, 'eSIM cards', 'PO-9001', iccid);

  // Sell the device to a dealer
  await openPage(office, 'eSIM sales invoices');
  await chooseOptions(office, 'Dealer', 'north');
  await field(office, 'Invoice number').fill('QI-9001');
  await field(office, 'Amount').fill('4200');
  await field(office, 'Units').fill('1');
  await chooseOptions(office, 'Product', 'NV20');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Sales Invoice Saved Successfully');
  await openPage(office, 'eSIM deliveries');
  await clickButton(office, 'Add delivery');
  await chooseOptions(office, 'Distributor', 'north');
  await chooseOptions(office, 'Invoice', 'QI-9001');
  await field(office, 'Sales quantity').fill('1');
  await field(office, 'Box Number').fill('100100');
  await clickButton(office, 'Add');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Sales Details Added Succesfully');
  await logInDealer(dealer);
  await expectInList(dealer, 'Stocks', sim, '100100');

  // Activate the card
  await openPage(dealer, 'eSIM activation');
  await chooseOptions(dealer, 'Invoice', 'QI-9001');
  await clickButton(dealer, 'Search');
  await row(dealer, imei).getByRole('checkbox').click();
  await clickButton(dealer, 'Request activation');
  await chooseOptions(dealer, 'Validity', '1 Year');
  await clickButton(dealer, 'Save');
  await closeMessage(dealer, 'CA Request Saved Successfully');
  await openPage(office, 'eSIM card status');
  await chooseOptions(office, 'CA request', world.serviceRequests.at(-1)!.id);
  await row(office, imei).getByRole('checkbox').click();
  await clickButton(office, 'Update statuses');
  await field(office, 'Comment').fill('Tested');
  await field(office, 'Card activation date').fill(toIsoDate(new Date()));
  await clickButton(office, 'Save');
  await expect(row(office, imei)).toContainText('Active');
  await expectInList(dealer, 'eSIM customers', 'Active', yearsFromToday(1), 'Tested');

  // Install the device in a new customer's vehicle
  await openPage(dealer, 'Companies');
  await clickButton(dealer, 'Add');
  for (const [label, text] of [
    ['Company name', 'Harvest Dairy'],
    ['Login id', 'harvest'],
    ['Password', 'fleet-demo'],
    ['Contact number', '9000000078'],
    ['Address', '9 Quay Road'],
    ['City', 'Mysuru'],
  ])
    await field(dealer, label).fill(text);
  await chooseOptions(dealer, 'Country', 'India');
  await clickButton(dealer, 'Create company');
  await closeMessage(dealer, 'Successfully Presisted');
  await expectInList(dealer, 'Stocks');
  await clickButton(row(dealer, imei), 'Assign to company');
  await field(dealer, 'Search companies').fill('harv');
  await clickButton(dealer, 'Harvest Dairy');
  await confirm(dealer, `You want to assign ${imei} to this company harvest`);
  await clickButton(dealer, 'Add');
  await field(dealer, 'Plate number').fill(plate);
  await expect(dealer.getByRole('combobox', { name: 'IMEI' })).toHaveValue(imei);
  await chooseOptions(dealer, 'Asset category', 'TRUCK');
  await chooseOptions(dealer, 'Fleet manager', 'harvest');
  await clickButton(dealer, 'Save');
  await expect(toast(dealer)).toContainText('This Vehicle Presisted Successfully!');
  await openPage(dealer, 'Stocks');
  await columnFilter(dealer, 'IMEI No').fill(imei);
  // The last match is the visible one, because the grid also announces this text to screen readers.
  await expect(dealer.getByText('No row matches').last()).toBeVisible();
  await expectInList(dealer, 'Device inventory', sim, plate);
  await searchDevice(dealer, 'Check IMEI');
  await expectTexts(dealer.locator('app-card'), plate, 'harvest', sim, 'NV20');

  // Check the live data, a trip and a report
  await logIn(fleet, 'harvest', 'harvest-ca');
  await openPage(fleet, 'Grid view');
  await expect(row(fleet, plate)).toContainText('No position yet');
  demo.passTime(20);
  await expect(row(fleet, plate)).toContainText('Running');
  await clickButton(fleet, 'Trip');
  await clickButton(fleet, 'New trip');
  await clickButton(alert(fleet), 'Custom');
  await clickButton(alert(fleet), 'Ok');
  await expect(fleet.locator('app-trip-card')).toHaveCount(1);
  demo.passTime(300);
  await clickButton(fleet, 'End trip');
  await confirm(fleet, 'want Inactive the trip');
  await fleet.getByRole('radio', { name: 'Ended' }).click();
  const distance = `${(world.vehicles.at(-1)!.record.odometer / 1000).toFixed(1)}`;
  await expect(fleet.locator('app-trip-card')).toContainText(`${distance} km`);
  await openPage(fleet, 'Reports');
  await chooseReport(fleet, 'Trip summary report');
  await chooseOptions(fleet, 'Vehicle', plate);
  await field(fleet, 'From').fill(toIsoDate(new Date()));
  await field(fleet, 'To').fill(toIsoDate(new Date()));
  await field(fleet, 'To time').fill('23:59');
  await clickButton(fleet, 'Show');
  await expect(row(fleet, plate)).toHaveCount(1);
  await expect(row(fleet, plate)).toContainText(distance);

  // Renew the card
  await expectInList(dealer, 'eSIM customers');
  await row(dealer, imei).getByRole('checkbox').click();
  await clickButton(dealer, 'Renewal');
  await chooseOptions(dealer, 'Select the Plan', '1 Year');
  await clickButton(dealer, 'Submit');
  await closeMessage(dealer, 'Renewal Request Saved Successfully');
  await openPage(office, 'Renewal status');
  await office.getByRole('radio', { name: 'Renewal 2' }).click();
  await field(office, 'Renewal request number').fill(world.serviceRequests.at(-1)!.id);
  await clickButton(office, 'Search');
  await expect(office.getByText('No devices in Renewal 2')).toBeVisible();
  await office.getByRole('radio', { name: 'Renewal 1' }).click();
  await row(office, imei).getByText(imei).click();
  await clickButton(office, 'Update status');
  await field(office, 'Comment').fill('Renewed');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Esim Renewal Status Saved Successfully');
  await expectInList(dealer, 'eSIM renewal', 'Active', yearsFromToday(2), 'Renewed');

  // Invoice the renewal and record the payment
  await openPage(office, 'Invoice renewals');
  await chooseOptions(office, 'Dealer', 'north');
  await field(office, 'Units').fill('1');
  await chooseSpreadsheet(office, [
    ['imei', 'renewalno'],
    [imei, '1'],
  ]);
  await clickButton(office, 'Get prices');
  await submitInvoice(office);
  await closeMessage(office, 'Invoice Details Saved Successfully');
  await office.getByRole('button', { name: /^Pending/ }).click();
  await clickButton(row(office, 'north'), 'Generate invoice');
  await submitInvoice(office);
  await closeMessage(office, 'Invoice Details Saved Successfully');
  const { invoiceNo } = world.serviceInvoices.at(-1)!;
  await openPage(office, 'Renewal register');
  await clickButton(row(office, invoiceNo), 'Payment Amt');
  await field(office, 'Received amount').fill('850');
  await clickButton(office, 'Save');
  await closeMessage(office, 'Renewal Invoice Detail Saved Successfully');
  await expect(row(office, invoiceNo).getByRole('gridcell')).toContainText([
    'north',
    invoiceNo,
    '',
    '1',
    '850',
    '850',
    '0',
  ]);
  await searchDevice(dealer, 'IMEI details');
  await expectTexts(row(dealer, 'QI-9001'), yearsFromToday(1), 'Tested');
  await expectTexts(row(dealer, invoiceNo), yearsFromToday(2), 'Renewed');

  // Issue the fitment certificate
  await expectInList(dealer, 'eSIM customers');
  await row(dealer, imei).getByText(imei).click();
  await clickButton(dealer, 'Fitment certificate');
  await expect(field(dealer, 'Plate number')).toHaveValue(plate);
  await field(dealer, 'Engine number').fill('E777');
  await field(dealer, 'Service engineer').fill('Joseph Raj');
  const printWindow = await openPrintWindow(dealer, () => clickButton(dealer, 'Save'));
  const code = await readQrCode(printWindow.locator('app-qr-code'));
  expect(code).toContain(`EngineNo:E777,Reg.No:${plate}`);
  await printWindow.close();
  await closeMessage(dealer, 'Certificate Saved Successfully');
  await searchDevice(dealer, 'Fitment certificate');
  await expect(dealer.locator('app-certificate-search app-fitment-certificate')).toContainText(plate);
});
