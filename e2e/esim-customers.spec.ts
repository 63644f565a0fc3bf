import type { Page } from '@playwright/test';
import type { World } from '../demo-server/world.ts';
import { toIsoDate } from '../src/app/services/dates';
import { serverPaths } from '../src/app/services/server/server-paths';
import {
  alert,
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  columnFilter,
  confirm,
  downloadSpreadsheet,
  expect,
  field,
  holdRequest,
  logInDealer,
  loseResponse,
  openBackOfficePage,
  openPage,
  row,
  selectRows,
  setSessionValues,
  submitInvoice,
  test,
  toast,
} from './fixtures';

test('a dealer requests the activation of devices from a box', async ({ page, demo, world }) => {
  const isRequested = (imei: string) => world.deviceServices.filterBy('imeiNo', imei).length > 0;
  const device = world.devices.find(({ imeiNo, boxNo }) => {
    const invoice = world.salesInvoices.findBy('invoiceNo', world.boxes.findBy('boxNo', boxNo)?.invoiceNo);
    return invoice?.dealerId === 'brenk-sa' && !isRequested(imeiNo);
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

  demo.respondWith('/esim/saveEsimCARequest', { message: 'Invoice is not paid' }, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Invoice is not paid');
  await clickButton(page, 'Save');
  await closeMessage(page, 'CA Request Saved Successfully');
  await expect(row(page, device.imeiNo)).toHaveCount(0);

  // The response is lost, but the device disappears from the reloaded list, which shows that the request was saved.
  const otherDevice = world.devices.find(({ boxNo, imeiNo }) => boxNo === device.boxNo && !isRequested(imeiNo))!;
  await page.route('**/esim/saveEsimCARequest*', loseResponse);
  await row(page, otherDevice.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Request activation');
  await chooseOptions(page, 'Validity', '1 Year');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please check the list: devices that are no longer in it have been requested.');
  await expect(row(page, otherDevice.imeiNo)).toHaveCount(0);

  const [{ request }] = world.deviceServices.filterBy('imeiNo', device.imeiNo);
  expect(request).toMatchObject({ kind: 'activation', dealerId: 'brenk-sa', validity: '2 Year' });
  const { query } = demo.requests('/esim/saveEsimCARequest').at(-1)!;
  expect(query).toEqual({ companyid: 'qenta', branchid: 'qenta', dealerid: 'brenk-sa' });
});

test('the back office can find, view and delete an activation request', async ({ page, world }) => {
  const request = world.serviceRequests.findLast(({ kind }) => kind === 'activation')!;
  const services = world.deviceServices.filterBy('requestId', request.id);
  for (const service of services) service.activationDate = '';
  await openBackOfficePage(page, 'eSIM CA requests');
  const requestNumber = field(page, 'CA request number');

  await requestNumber.fill('none');
  await clickButton(page, 'Search');
  await closeMessage(page, 'CA request not available');
  await requestNumber.fill(request.id);
  await clickButton(page, 'Search');
  await expect(page.getByRole('button', { name: 'Remove' })).toHaveCount(1);
  const exportFile = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect(exportFile.table[0]).toEqual([
    'carequestid',
    'distributor',
    'carequestdate',
    'carequestqty',
    'validityperiod',
  ]);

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
      kind === 'activation' &&
      world.deviceServices.filterBy('requestId', id).every(({ activationDate }) => !activationDate),
  )!;
  const [firstService, secondService, thirdService] = world.deviceServices.filterBy('requestId', request.id);
  const activationDateField = page.getByLabel('Card activation date');
  const daysAgo = (days: number) => {
    const now = new Date();
    return toIsoDate(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days));
  };
  await openBackOfficePage(page, 'eSIM card status');
  await expect(page.getByRole('button', { name: 'Update status' })).toHaveCount(0);
  await chooseOptions(page, 'CA request', request.id);

  await row(page, firstService.imeiNo).getByText(firstService.imeiNo).click();
  await clickButton(page, 'Update status');
  await page.getByLabel('Comment', { exact: true }).fill('Tested');
  await activationDateField.fill(daysAgo(8));
  await clickButton(page, 'Save');
  await expect(page.getByText('This date is more than 7 days ago')).toBeVisible();
  await activationDateField.fill(daysAgo(7));
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim CA Status Saved Successfully');
  await expect(row(page, firstService.imeiNo)).toContainText('Active');
  expect(firstService.activationDate).toBe(daysAgo(7));
  await row(page, firstService.imeiNo).getByText(firstService.imeiNo).click();
  await clickButton(page, 'Update status');
  await closeMessage(page, 'Already Activated This IMEI No');

  for (const { imeiNo } of [firstService, secondService, thirdService])
    await row(page, imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Update statuses');
  await closeMessage(page, '1 card is already active', 'Cancel');
  await row(page, firstService.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Update statuses');
  await page.getByLabel('Comment', { exact: true }).fill('Both tested');
  await clickButton(page, 'Save');
  await expect(row(page, thirdService.imeiNo)).toContainText('Both tested');
  expect([secondService, thirdService].map(({ status }) => status)).toEqual(['Active', 'Active']);

  await row(page, thirdService.imeiNo).getByRole('checkbox').click();
  await clickButton(page, 'Certificates');
  await chooseOptions(page, 'Select the Plan', '3 Year');
  await clickButton(page, 'Submit');
  await expect(toast(page)).toContainText('Certificate Created Successfully');
  const certificateRequest = world.deviceServices.filterBy('imeiNo', thirdService.imeiNo).at(-1)!.request;
  expect(certificateRequest).toMatchObject({ kind: 'certificate', validity: '3 Year', dealerId: request.dealerId });
});

test("a dealer can select customers' devices only after their cards were activated", async ({ page, world }) => {
  const ownDevices = world.devices.filterBy('dealerId', 'north');
  const isActive = ({ imeiNo }: { imeiNo: string }) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).some(service => service.activationDate);
  const [activeDevice, inactiveDevice] = [
    ownDevices.find(isActive)!,
    ownDevices.findLast(device => !isActive(device))!,
  ];
  const getRow = ({ imeiNo }: { imeiNo: string }) => row(page, imeiNo);
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await expect(getRow(activeDevice)).toBeVisible();
  await expect(page.getByRole('columnheader').getByRole('checkbox')).toHaveCount(0);
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect([name, table.length]).toEqual(['Customer CA Details.xlsx', ownDevices.length + 1]);
  expect(table[0]).not.toContain('imsi1');

  await columnFilter(page, 'IMEI No').fill(inactiveDevice.imeiNo);
  await getRow(inactiveDevice).getByRole('checkbox').click({ force: true });
  await closeMessage(page, 'only available after the ICCID has been activated');
  await expect(getRow(inactiveDevice).getByRole('checkbox')).not.toBeChecked();
  await getRow(inactiveDevice).getByText(inactiveDevice.imeiNo).click();
  await page.keyboard.press('Space');
  await closeMessage(page, 'only available after the ICCID has been activated');

  await columnFilter(page, 'IMEI No').fill(activeDevice.imeiNo);
  await getRow(activeDevice).getByText(activeDevice.imeiNo).click();
  await clickButton(page, 'Status');
  await expect(row(page, world.deviceServices.filterBy('imeiNo', activeDevice.imeiNo)[0].request.id)).toBeVisible();
});

/** Returns the dealer's devices whose cards can be renewed, i.e. those with at least one service and none pending. */
const findRenewableDevices = (world: World, dealerId: string) =>
  world.devices.filterBy('dealerId', dealerId).filter(({ imeiNo }) => {
    const services = world.deviceServices.filterBy('imeiNo', imeiNo);
    return services.length > 0 && services.every(({ activationDate }) => activationDate);
  });

const getNextRenewalNumber = (world: World, imeiNo: string) =>
  String(Math.max(...world.deviceServices.filterBy('imeiNo', imeiNo).map(({ stage }) => stage)) + 1);

async function requestRenewal(page: Page) {
  await clickButton(page, 'Renewal');
  await chooseOptions(page, 'Select the Plan', '2 Year');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
}

test('a dealer requests the renewal, top-up and extension of cards', async ({ page, demo, world }) => {
  const getLatestRequest = ({ imeiNo }: { imeiNo: string }) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).at(-1)!.request;
  const [renewedDevice, toppedUpDevice, extendedDevice, uploadedDevice] = findRenewableDevices(world, 'north');
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await selectRows(page, 'IMEI No', renewedDevice.imeiNo);
  await requestRenewal(page);
  expect(getLatestRequest(renewedDevice)).toMatchObject({ kind: 'renewal', validity: '2 Year', dealerId: 'north' });

  await selectRows(page, 'IMEI No', renewedDevice.imeiNo);
  await clickButton(page, 'Topup');
  await closeMessage(page, 'Request Already Pending');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await selectRows(page, 'IMEI No', renewedDevice.imeiNo);
  await selectRows(page, 'IMEI No', toppedUpDevice.imeiNo);
  await clickButton(page, 'Topup');
  await chooseOptions(page, 'Select the Plan', '11 Month');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Topup Request Saved Successfully');
  expect(getLatestRequest(toppedUpDevice)).toMatchObject({ kind: 'topup', validity: '11 Month' });

  await selectRows(page, 'IMEI No', extendedDevice.imeiNo);
  await clickButton(page, 'Extend 1 Year');
  await confirm(page, 'Are you sure you want to Extend 1 Year ?');
  await closeMessage(page, 'Extend One Year Request Saved Successfully');
  expect(getLatestRequest(extendedDevice)).toMatchObject({ kind: 'extendoneyear', validity: '1 Year' });

  await clickButton(page, 'Bulk renewal');
  await chooseOptions(page, 'Validity', '3 Year');
  await chooseSpreadsheet(page, [['imei'], [Number(renewedDevice.imeiNo)]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Request Already Pending');
  await chooseSpreadsheet(page, [['imei'], [Number(uploadedDevice.imeiNo)]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
  expect(getLatestRequest(uploadedDevice)).toMatchObject({ kind: 'renewal', validity: '3 Year' });
  const [{ query }] = demo.requests('/esim/saveEsimBulkRenewalRequest');
  expect(query).toEqual({ companyid: 'qenta', dealerid: 'north', validityperiod: '3 Year' });
});

test("a late response opens no popup on another page, and a saved renewal isn't offered again", async ({
  page,
  demo,
  world,
}) => {
  const [device, other] = findRenewableDevices(world, 'north');
  await logInDealer(page);
  await openPage(page, 'eSIM customers');

  await selectRows(page, 'IMEI No', device.imeiNo);
  demo.delay('/esim/saveEsimRenewalRequest', 2000, 1);
  demo.fail(serverPaths.customerDevices, 500, 1);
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
  // The loading indicator blocks all clicks, but users can still enter a URL.
  await expect(page.locator('ion-loading')).toBeVisible();
  await page.goto('/#/tabs-login/esim-dealer-detail');
  await expect(page.getByRole('heading', { name: 'eSIM activation' })).toBeVisible();
  const topupResponse = page.waitForResponse(/saveEsimTopupCheck/);
  release();
  await topupResponse;
  await page.waitForTimeout(500);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('the back office invoices renewals right after requesting them', async ({ page, demo, world }) => {
  const pricingPath = '/esim/getrenewalzohobookproductdetails';
  const devices = findRenewableDevices(world, 'north').slice(0, 2);
  const renewals = devices.map(({ imeiNo: imei }) => ({ imei, renewalno: getNextRenewalNumber(world, imei) }));
  await openBackOfficePage(page, 'eSIM customers');

  demo.fail(pricingPath, 503, 1);
  demo.respondWith(pricingPath, [{ message: 'No price for this dealer' }], 1);
  await selectRows(page, 'IMEI No', ...devices.map(({ imeiNo }) => imeiNo));
  await requestRenewal(page);
  await closeMessage(page, 'No price for this dealer');
  await closeMessage(page, 'Your request itself has been saved', 'Try again');
  await closeMessage(page, 'Your request itself has been saved', 'Try again');
  await expect(page.getByLabel('User ID')).toBeFocused();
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
  await confirm(page, 'Are you sure want to Submit?');
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect(demo.requests('/esim/saveEsimInvoiceApproved')[0].body).toMatchObject([
    { imei: devices[0].imeiNo, rate: 1640, purchaserate: 1180, validityperiod: '2 Year' },
    { imei: devices[1].imeiNo, rate: 2400, validityperiod: '3 Year', pagename: 'Renewal' },
  ]);
  expect(demo.requests('/esim/saveEsimRenewalRequest')).toHaveLength(1);
  expect(demo.requests(pricingPath).at(-1)!.body).toMatchObject({
    dealerid: 'north',
    noofunits: 2,
    imeinos: renewals,
    createdby: 'qenta-sa',
  });
  expect(world.deviceServices.filterBy('imeiNo', devices[1].imeiNo).at(-1)!.approval).toMatchObject({
    status: 'Pending',
  });

  // The statistics count these renewals for the dealer, even though the manufacturer requested them.
  await openPage(page, 'eSIM home');
  await page.getByLabel('List').selectOption('Renewals by month');
  await expect(row(page, 'Qenta').getByRole('gridcell')).toHaveText(['Qenta', ...Array<string>(6).fill('--')]);
});

test("a renewal isn't requested again if its invoice has no price", async ({ page, demo, world }) => {
  const [{ imeiNo }] = findRenewableDevices(world, 'north');
  await openBackOfficePage(page, 'eSIM customers');
  await selectRows(page, 'IMEI No', imeiNo);
  demo.respondWith('/esim/getrenewalzohobookproductdetails', { message: 'No price for this dealer' }, 1);
  await requestRenewal(page);
  await closeMessage(page, 'No price for this dealer');
  await closeMessage(page, 'Your request itself has been saved', 'Cancel');
  // The device is still ticked.
  await clickButton(page, 'Renewal');
  await closeMessage(page, `${imeiNo} has been changed in the meantime`);
});

test('an invoice is for a single dealer, or for the manufacturer if its devices come from a spreadsheet', async ({
  page,
  demo,
  world,
}) => {
  const pricingPath = '/esim/getrenewalzohobookproductdetails';
  const [[firstDevice, secondDevice, ...otherDevices], [deviceOfOtherDealer]] = [
    findRenewableDevices(world, 'north'),
    findRenewableDevices(world, 'brenk-sa'),
  ];
  const uploadedDevice = otherDevices.find(({ imeiNo }) => getNextRenewalNumber(world, imeiNo) !== '1')!;
  const renewalno = getNextRenewalNumber(world, uploadedDevice.imeiNo);
  // Some servers send numbers unquoted, so return this IMEI as a JSON number.
  await page.route(`**${serverPaths.customerDevices}*`, async route => {
    const response = await route.fetch();
    await route.fulfill({
      response,
      body: (await response.text()).replace(`"${uploadedDevice.imeiNo}"`, uploadedDevice.imeiNo),
    });
  });
  await openBackOfficePage(page, 'eSIM customers');

  await selectRows(page, 'IMEI No', firstDevice.imeiNo, deviceOfOtherDealer.imeiNo);
  await requestRenewal(page);
  await closeMessage(page, 'The Selected Imei has been different Dealer ID');
  expect(demo.requests(pricingPath)).toEqual([]);

  await clickButton(page, 'Bulk renewal');
  await chooseOptions(page, 'Validity', '2 Year');
  // The spreadsheet lists the device twice, but it must only be renewed and invoiced once.
  await chooseSpreadsheet(page, [['imei'], [uploadedDevice.imeiNo], [uploadedDevice.imeiNo]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
  await clickButton(page, 'Cancel');
  expect(demo.requests('/esim/saveEsimBulkRenewalRequest')[0].body).toEqual([{ imei: uploadedDevice.imeiNo }]);
  const [{ body }] = demo.requests(pricingPath);
  expect(body).toMatchObject({ dealerid: 'qenta', imeinos: [{ imei: uploadedDevice.imeiNo, renewalno }] });

  await setSessionValues(page, { zohoInvoice: '0' });
  await selectRows(page, 'IMEI No', secondDevice.imeiNo);
  await requestRenewal(page);
  await expect(page.getByRole('button', { name: 'Renewal', exact: true })).toBeDisabled();
  expect(demo.requests(pricingPath)).toHaveLength(1);
});

test('a bulk renewal reloads a missing list first, because its invoice needs the renewal numbers', async ({
  page,
  demo,
  world,
}) => {
  const { imeiNo } = findRenewableDevices(world, 'north').find(
    device => getNextRenewalNumber(world, device.imeiNo) !== '1',
  )!;
  const renewalno = getNextRenewalNumber(world, imeiNo);
  demo.fail(serverPaths.customerDevices, 500, 1);
  await openBackOfficePage(page, 'eSIM customers');
  await expect(page.getByText('The list could not be loaded.')).toBeVisible();

  await clickButton(page, 'Bulk renewal');
  await chooseOptions(page, 'Validity', '2 Year');
  await chooseSpreadsheet(page, [['imei'], [imeiNo]]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
  await expect(page.getByLabel('User ID')).toBeVisible();
  const [{ body }] = demo.requests('/esim/getrenewalzohobookproductdetails');
  expect(body).toMatchObject({ imeinos: [{ imei: imeiNo, renewalno }] });
});

test('the back office creates BSNL certificates and invoices them to the dealer', async ({ page, demo, world }) => {
  const requestedServices = world.serviceRequests
    .filter(({ kind }) => kind === 'activation')
    .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id));
  const findServicesOfDealer = (dealerId: string) =>
    requestedServices.filter(({ request }) => request.dealerId === dealerId);
  const [[firstService, secondService, thirdService], [serviceOfOtherDealer]] = [
    findServicesOfDealer('north'),
    findServicesOfDealer('brenk-sa'),
  ];
  const getLatestService = ({ imeiNo }: { imeiNo: string }) => world.deviceServices.filterBy('imeiNo', imeiNo).at(-1)!;
  const requestCertificates = async (button: string) => {
    await clickButton(page, button);
    await chooseOptions(page, 'Select the Plan', '3 Year');
    await clickButton(page, 'Submit');
  };
  await openBackOfficePage(page, 'BSNL certificates');

  await clickButton(page, 'Certify selected');
  await expect(toast(page)).toContainText('different Dealer ID');
  await selectRows(page, 'IMEI No', firstService.imeiNo, serviceOfOtherDealer.imeiNo);
  await clickButton(page, 'Certify selected');
  await closeMessage(page, 'different Dealer ID');
  await selectRows(page, 'IMEI No', serviceOfOtherDealer.imeiNo, secondService.imeiNo, thirdService.imeiNo);

  demo.respondWith('/esim/saveBulkBSNLCertificatedetails', { message: 'No BSNL SIM' }, 1);
  await requestCertificates('Certify selected');
  await closeMessage(page, 'No BSNL SIM');
  await requestCertificates('Certify selected');
  await closeMessage(page, 'Certificate Created Successfully');
  const invoice = page.locator('app-generate-invoice');
  await invoice.getByRole('button', { name: 'Delete' }).nth(1).click();
  await confirm(page, 'Are you sure you want to remove?');
  await submitInvoice(page, 'wrong');
  await closeMessage(page, 'Invalid User Id or Password');
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect([firstService, secondService, thirdService].map(service => !!getLatestService(service).approval)).toEqual([
    true,
    false,
    true,
  ]);
  const { query, body } = demo.requests('/esim/saveEsimInvoiceApproved').at(-1)!;
  expect(query).toMatchObject({ dealername: 'north', username: 'qenta-sa' });
  expect(body).toMatchObject([{ imei: firstService.imeiNo, purchaserate: 38, pagename: 'BSNL Certificate' }, {}]);

  await columnFilter(page, 'IMEI No').fill(serviceOfOtherDealer.imeiNo);
  await row(page, serviceOfOtherDealer.imeiNo).getByText(serviceOfOtherDealer.imeiNo).click();
  await requestCertificates('Certify device');
  await closeMessage(page, 'Certificate Created Successfully');
  await expect(row(invoice, serviceOfOtherDealer.imeiNo)).toBeVisible();
  await clickButton(page, 'Cancel');
  expect(getLatestService(serviceOfOtherDealer)).toMatchObject({
    createdBy: 'qenta-sa',
    request: { dealerId: 'brenk-sa', validity: '3 Year' },
  });
  expect(demo.requests('/esim/saveBSNLCertificatedetails')[0].query).toEqual({ dealerid: 'qenta-sa' });
  expect(demo.requests('/esim/getcertificatezohobookproductdetails').at(-1)!.body).toMatchObject({ noofunits: '1' });
});
