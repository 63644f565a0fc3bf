import type { Page } from '@playwright/test';
import type { World } from '../demo-server/world.ts';
import { isoDate } from '../src/app/services/dates';
import { assumedPaths } from '../src/app/services/server/assumed-paths';
import {
  alert,
  chooseOptions,
  chooseSpreadsheet,
  expect,
  field,
  columnFilter,
  holdRequest,
  logInDealer,
  waitOutDoubleClick,
  loseResponse,
  openBackOfficePage,
  openPage,
  clickButton,
  closeMessage,
  row,
  submitInvoice,
  test,
  selectRows,
  toast,
  setSessionValues,
  downloadSpreadsheet,
} from './fixtures';

test('a dealer requests the activation of devices from a box', async ({ page, demo, world }) => {
  const isAsked = (imei: string) => world.deviceServices.filterBy('imeiNo', imei).length > 0;
  const device = world.devices.find(({ imeiNo, boxNo }) => {
    const invoice = world.salesInvoices.findBy('invoiceNo', world.boxes.findBy('boxNo', boxNo)?.invoiceNo);
    return invoice?.dealerId === 'brenk-sa' && !isAsked(imeiNo);
  })!;
  const { invoiceNo } = world.boxes.findBy('boxNo', device.boxNo)!;

  await page.goto('/#/tabs-login/dealarlogin/login');
  await page.getByLabel('User id').fill('brenk-sa');
  await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await clickButton(page, 'Log in');
  await page.waitForURL(/esim-dealer-detail/);

  await chooseOptions(page, 'Invoice', invoiceNo!);
  await chooseOptions(page, 'Box', device.boxNo!);
  await clickButton(page, 'Search');
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect(name).toBe('Commercial Activation Request.xlsx');
  expect(table[0]).toContain('vltdsno');
  await row(page, device.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Request activation');
  await chooseOptions(page, 'Validity', '2 Year');

  demo.answer('/esim/saveEsimCARequest', { message: 'Invoice is not paid' }, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Invoice is not paid');
  await clickButton(page, 'Save');
  await closeMessage(page, 'CA Request Saved Successfully');
  await expect(row(page, device.imeiNo)).toHaveCount(0);

  // The response is lost, but the reloaded list shows that the device was requested.
  const lost = world.devices.find(({ boxNo, imeiNo }) => boxNo === device.boxNo && !isAsked(imeiNo))!;
  await page.route('**/esim/saveEsimCARequest*', loseResponse);
  await row(page, lost.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Request activation');
  await chooseOptions(page, 'Validity', '1 Year');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please check the list: devices that are no longer in it have been requested.');
  await expect(row(page, lost.imeiNo)).toHaveCount(0);

  const [{ request }] = world.deviceServices.filterBy('imeiNo', device.imeiNo);
  expect(request).toMatchObject({ kind: 'ca', dealerId: 'brenk-sa', validity: '2 Year' });
  const { query } = demo.requests('/esim/saveEsimCARequest').at(-1)!;
  expect(query).toEqual({ companyid: 'qenta', branchid: 'qenta', dealerid: 'brenk-sa' });
});

test('the back office can find, view and delete an activation request', async ({ page, world }) => {
  const request = world.serviceRequests.findLast(({ kind }) => kind === 'ca')!;
  const services = world.deviceServices.filterBy('requestId', request.id);
  for (const service of services) service.activationDate = '';
  await openBackOfficePage(page, 'eSIM CA requests');
  const number = field(page, 'CA request number');

  await number.fill('none');
  await clickButton(page, 'Search');
  await closeMessage(page, 'CA request not available');
  await number.fill(request.id);
  await clickButton(page, 'Search');
  await expect(page.getByRole('button', { name: 'Remove' })).toHaveCount(1);
  const exported = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect(exported.table[0]).toEqual(['carequestid', 'distributor', 'carequestdate', 'carequestqty', 'validityperiod']);

  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Download' }));
  expect(name).toBe('ICCID Details.xlsx');
  expect(table[0].slice(0, 3)).toEqual(['VlTD No', 'IMEI', 'Iccid No 1']);
  expect(table[1][1]).toBe(services[0].imeiNo);
  await clickButton(page, 'View');
  await expect(row(page, services[0].imeiNo)).toBeVisible();
  await clickButton(page, 'Close');

  await clickButton(page, 'Remove');
  await clickButton(page, 'Ok');
  await expect(alert(page)).toContainText('CA Request Deleted Successfully');
  expect(world.serviceRequests).not.toContain(request);
});

test('the back office records card activations and creates certificates', async ({ page, world }) => {
  const request = world.serviceRequests.findLast(
    ({ kind, id }) =>
      kind === 'ca' && world.deviceServices.filterBy('requestId', id).every(({ activationDate }) => !activationDate),
  )!;
  const [first, second, third] = world.deviceServices.filterBy('requestId', request.id);
  const day = page.getByLabel('Card activation date');
  const daysAgo = (days: number) => {
    const now = new Date();
    return isoDate(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days));
  };
  await openBackOfficePage(page, 'eSIM card status');
  await expect(page.getByRole('button', { name: 'Update status' })).toHaveCount(0);
  await chooseOptions(page, 'CA request', request.id);

  await row(page, first.imeiNo).getByText(first.imeiNo).click();
  await clickButton(page, 'Update status');
  await page.getByLabel('Comment', { exact: true }).fill('Tested');
  await day.fill(daysAgo(8));
  await clickButton(page, 'Save');
  await expect(page.getByText('This date is more than 7 days ago')).toBeVisible();
  await day.fill(daysAgo(7));
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim CA Status Saved Successfully');
  await expect(row(page, first.imeiNo)).toContainText('Active');
  expect(first.activationDate).toBe(daysAgo(7));
  await row(page, first.imeiNo).getByText(first.imeiNo).click();
  await clickButton(page, 'Update status');
  await closeMessage(page, 'Already Activated This IMEI No');

  for (const { imeiNo } of [first, second, third]) await row(page, imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Update statuses');
  await closeMessage(page, '1 card is already active', 'Cancel');
  await row(page, first.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Update statuses');
  await page.getByLabel('Comment', { exact: true }).fill('Both tested');
  await clickButton(page, 'Save');
  await expect(row(page, third.imeiNo)).toContainText('Both tested');
  expect([second, third].map(({ status }) => status)).toEqual(['Active', 'Active']);

  await row(page, third.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Certificates');
  await chooseOptions(page, 'Select the Plan', '3 Year');
  await clickButton(page, 'Submit');
  await expect(toast(page)).toContainText('Certificate Created Successfully');
  const made = world.deviceServices.filterBy('imeiNo', third.imeiNo).at(-1)!.request;
  expect(made).toMatchObject({ kind: 'certificate', validity: '3 Year', dealerId: request.dealerId });
});

test("a dealer can select customers' devices only after their cards were activated", async ({ page, world }) => {
  const held = world.devices.filterBy('dealerId', 'north');
  const isActive = ({ imeiNo }: { imeiNo: string }) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).some(each => each.activationDate);
  const [active, waiting] = [held.find(isActive)!, held.findLast(device => !isActive(device))!];
  const found = ({ imeiNo }: { imeiNo: string }) => row(page, imeiNo);
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await expect(found(active)).toBeVisible();
  await expect(page.getByRole('columnheader').getByRole('checkbox')).toHaveCount(0);
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect([name, table.length]).toEqual(['Customer CA Details.xlsx', held.length + 1]);
  expect(table[0]).not.toContain('imsi1');

  await columnFilter(page, 'IMEI No').fill(waiting.imeiNo);
  await found(waiting).getByRole('checkbox').click({ force: true });
  await closeMessage(page, 'only available after the ICCID has been activated');
  await expect(found(waiting).getByRole('checkbox')).not.toBeChecked();
  await found(waiting).getByText(waiting.imeiNo).click();
  await page.keyboard.press('Space');
  await closeMessage(page, 'only available after the ICCID has been activated');

  await columnFilter(page, 'IMEI No').fill(active.imeiNo);
  await found(active).getByText(active.imeiNo).click();
  await clickButton(page, 'Status');
  await expect(row(page, world.deviceServices.filterBy('imeiNo', active.imeiNo)[0].request.id)).toBeVisible();
});

/** Returns the devices of a dealer whose cards can be renewed: they have services, and none is pending. */
const active = (world: World, dealerId: string) =>
  world.devices.filterBy('dealerId', dealerId).filter(({ imeiNo }) => {
    const services = world.deviceServices.filterBy('imeiNo', imeiNo);
    return services.length > 0 && services.every(({ activationDate }) => activationDate);
  });

const nextRenewal = (world: World, imeiNo: string) =>
  String(Math.max(...world.deviceServices.filterBy('imeiNo', imeiNo).map(({ stage }) => stage)) + 1);

async function renew(page: Page) {
  await clickButton(page, 'Renewal');
  await chooseOptions(page, 'Select the Plan', '2 Year');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
}

test('a dealer requests the renewal, top-up and extension of cards', async ({ page, demo, world }) => {
  const asked = ({ imeiNo }: { imeiNo: string }) => world.deviceServices.filterBy('imeiNo', imeiNo).at(-1)!.request;
  const [renewed, toppedUp, extended, listed] = active(world, 'north');
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await selectRows(page, 'IMEI No', renewed.imeiNo);
  await renew(page);
  expect(asked(renewed)).toMatchObject({ kind: 'renewal', validity: '2 Year', dealerId: 'north' });

  await selectRows(page, 'IMEI No', renewed.imeiNo);
  await clickButton(page, 'Topup');
  await closeMessage(page, 'Request Already Pending');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await selectRows(page, 'IMEI No', renewed.imeiNo);
  await selectRows(page, 'IMEI No', toppedUp.imeiNo);
  await clickButton(page, 'Topup');
  await chooseOptions(page, 'Select the Plan', '11 Month');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Topup Request Saved Successfully');
  expect(asked(toppedUp)).toMatchObject({ kind: 'topup', validity: '11 Month' });

  await selectRows(page, 'IMEI No', extended.imeiNo);
  await clickButton(page, 'Extend 1 Year');
  await closeMessage(page, 'Are you sure you want to Extend 1 Year ?');
  await closeMessage(page, 'Extend One Year Request Saved Successfully');
  expect(asked(extended)).toMatchObject({ kind: 'extendoneyear', validity: '1 Year' });

  await clickButton(page, 'Bulk renewal');
  await chooseOptions(page, 'Validity', '3 Year');
  await chooseSpreadsheet(page, [['imei'], [Number(renewed.imeiNo)]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Request Already Pending');
  await chooseSpreadsheet(page, [['imei'], [Number(listed.imeiNo)]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
  expect(asked(listed)).toMatchObject({ kind: 'renewal', validity: '3 Year' });
  const [{ query }] = demo.requests('/esim/saveEsimBulkRenewalRequest');
  expect(query).toEqual({ companyid: 'qenta', dealerid: 'north', validityperiod: '3 Year' });
});

test("a late response opens no popup on another page, and a saved renewal isn't offered again", async ({
  page,
  demo,
  world,
}) => {
  const [device, other] = active(world, 'north');
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await selectRows(page, 'IMEI No', device.imeiNo);
  demo.delay('/esim/saveEsimRenewalRequest', 2000, 1);
  demo.fail(assumedPaths.customerDevices, 500, 1);
  await clickButton(page, 'Renewal');
  await chooseOptions(page, 'Select the Plan', '2 Year');
  await clickButton(page, 'Submit');
  await expect(page.locator('ion-loading')).toBeVisible();
  await page.goBack();
  await closeMessage(page, 'Renewal Request Saved Successfully');
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await expect(page.getByText('The list could not be loaded.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Renewal', exact: true })).toBeDisabled();
  await clickButton(page, 'Try again');

  const release = await holdRequest(page, '/esim/saveEsimTopupCheck');
  await selectRows(page, 'IMEI No', other.imeiNo);
  await clickButton(page, 'Topup');
  // The loading indicator keeps users from changing the ticks, but they can still enter a URL.
  await expect(page.locator('ion-loading')).toBeVisible();
  await page.goto('/#/tabs-login/esim-dealer-detail');
  await expect(page.getByRole('heading', { name: 'eSIM activation' })).toBeVisible();
  const answered = page.waitForResponse(/saveEsimTopupCheck/);
  release();
  await answered;
  await page.waitForTimeout(500);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('the back office invoices renewals right after requesting them', async ({ page, demo, world }) => {
  const pricing = '/esim/getrenewalzohobookproductdetails';
  const devices = active(world, 'north').slice(0, 2);
  const renewals = devices.map(({ imeiNo: imei }) => ({ imei, renewalno: nextRenewal(world, imei) }));
  await openBackOfficePage(page, 'eSIM customers');

  demo.fail(pricing, 503, 1);
  demo.answer(pricing, [{ message: 'No price for this dealer' }], 1);
  await selectRows(page, 'IMEI No', ...devices.map(({ imeiNo }) => imeiNo));
  await renew(page);
  await closeMessage(page, 'No price for this dealer');
  await closeMessage(page, 'Your request itself has been saved', 'Try again');
  await closeMessage(page, 'Your request itself has been saved', 'Try again');
  await expect(page.getByLabel('User ID')).toBeFocused();
  await waitOutDoubleClick(page);
  await page.mouse.click(20, 20);
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await page.getByRole('button', { name: 'Edit' }).last().click();
  await page.getByRole('combobox', { name: 'Product Name' }).click();
  await page.getByRole('option', { name: 'renewal 3 Year' }).click();
  await page.getByLabel('User ID').fill('qenta-sa');
  await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Please save or clear the new product');
  await clickButton(page, 'Save');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Are you sure want to Submit?');
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect(demo.requests('/esim/saveEsimInvoiceApproved')[0].body).toMatchObject([
    { imei: devices[0].imeiNo, rate: 1640, purchaserate: 1180, validityperiod: '2 Year' },
    { imei: devices[1].imeiNo, rate: 2400, validityperiod: '3 Year', pagename: 'Renewal' },
  ]);
  expect(demo.requests('/esim/saveEsimRenewalRequest')).toHaveLength(1);
  expect(demo.requests(pricing).at(-1)!.body).toMatchObject({
    dealerid: 'north',
    noofunits: 2,
    imeinos: renewals,
    createdby: 'qenta-sa',
  });
  expect(world.deviceServices.filterBy('imeiNo', devices[1].imeiNo).at(-1)!.approval).toMatchObject({
    status: 'Pending',
  });

  // These renewals count for the dealer, not for the manufacturer.
  await openPage(page, 'eSIM home');
  await page.getByLabel('List').selectOption('Renewals by month');
  await expect(row(page, 'Qenta').getByRole('gridcell')).toHaveText(['Qenta', ...Array<string>(6).fill('--')]);
});

test('an invoice is for a single dealer, or for the manufacturer if its devices come from a spreadsheet', async ({
  page,
  demo,
  world,
}) => {
  const pricing = '/esim/getrenewalzohobookproductdetails';
  const [[first, second, ...others], [other]] = [active(world, 'north'), active(world, 'brenk-sa')];
  const listed = others.find(({ imeiNo }) => nextRenewal(world, imeiNo) !== '1')!;
  const renewalno = nextRenewal(world, listed.imeiNo);
  // Some servers send numbers without quotes.
  await page.route(`**${assumedPaths.customerDevices}*`, async route => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replace(`"${listed.imeiNo}"`, listed.imeiNo) });
  });
  await openBackOfficePage(page, 'eSIM customers');

  await selectRows(page, 'IMEI No', first.imeiNo, other.imeiNo);
  await renew(page);
  await closeMessage(page, 'The Selected Imei has been different Dealer ID');
  expect(demo.requests(pricing)).toEqual([]);

  await clickButton(page, 'Bulk renewal');
  await chooseOptions(page, 'Validity', '2 Year');
  await chooseSpreadsheet(page, [['imei'], [listed.imeiNo]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
  await clickButton(page, 'Cancel');
  const [{ body }] = demo.requests(pricing);
  expect(body).toMatchObject({ dealerid: 'qenta', imeinos: [{ imei: listed.imeiNo, renewalno }] });

  await setSessionValues(page, { zohoInvoice: '0' });
  await selectRows(page, 'IMEI No', second.imeiNo);
  await renew(page);
  await expect(page.getByRole('button', { name: 'Renewal', exact: true })).toBeDisabled();
  expect(demo.requests(pricing)).toHaveLength(1);
});

test('the back office creates BSNL certificates and invoices them to the dealer', async ({ page, demo, world }) => {
  const asked = world.serviceRequests
    .filter(({ kind }) => kind === 'ca')
    .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id));
  const of = (dealerId: string) => asked.filter(({ request }) => request.dealerId === dealerId);
  const [[first, second, third], [other]] = [of('north'), of('brenk-sa')];
  const newest = ({ imeiNo }: { imeiNo: string }) => world.deviceServices.filterBy('imeiNo', imeiNo).at(-1)!;
  const certify = async (button: string) => {
    await clickButton(page, button);
    await chooseOptions(page, 'Select the Plan', '3 Year');
    await clickButton(page, 'Submit');
  };
  await openBackOfficePage(page, 'BSNL certificates');

  await clickButton(page, 'Certify selected');
  await expect(toast(page)).toContainText('different Dealer ID');
  await selectRows(page, 'IMEI No', first.imeiNo, other.imeiNo);
  await clickButton(page, 'Certify selected');
  await closeMessage(page, 'different Dealer ID');
  await selectRows(page, 'IMEI No', other.imeiNo, second.imeiNo, third.imeiNo);

  demo.answer('/esim/saveBulkBSNLCertificatedetails', { message: 'No BSNL SIM' }, 1);
  await certify('Certify selected');
  await closeMessage(page, 'No BSNL SIM');
  await certify('Certify selected');
  await closeMessage(page, 'Certificate Created Successfully');
  const invoice = page.locator('app-generate-invoice');
  await invoice.getByRole('button', { name: 'Delete' }).nth(1).click();
  await closeMessage(page, 'Are you sure you want to remove?');
  await submitInvoice(page, 'wrong');
  await closeMessage(page, 'Invalid User Id or Password');
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect([first, second, third].map(each => !!newest(each).approval)).toEqual([true, false, true]);
  const { query, body } = demo.requests('/esim/saveEsimInvoiceApproved').at(-1)!;
  expect(query).toMatchObject({ dealername: 'north', username: 'qenta-sa' });
  expect(body).toMatchObject([{ imei: first.imeiNo, purchaserate: 38, pagename: 'BSNL Certificate' }, {}]);

  await columnFilter(page, 'IMEI No').fill(other.imeiNo);
  await row(page, other.imeiNo).getByText(other.imeiNo).click();
  await certify('Certify device');
  await closeMessage(page, 'Certificate Created Successfully');
  await expect(row(invoice, other.imeiNo)).toBeVisible();
  await clickButton(page, 'Cancel');
  expect(newest(other)).toMatchObject({ createdBy: 'qenta-sa', request: { dealerId: 'brenk-sa', validity: '3 Year' } });
  expect(demo.requests('/esim/saveBSNLCertificatedetails')[0].query).toEqual({ dealerid: 'qenta-sa' });
  expect(demo.requests('/esim/getcertificatezohobookproductdetails').at(-1)!.body).toMatchObject({ noofunits: '1' });
});
