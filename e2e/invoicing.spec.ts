import type { Locator, Page } from '@playwright/test';
import type { ServiceKind, World } from '../demo-server/world.ts';
import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  confirm,
  downloadSpreadsheet,
  expect,
  field,
  holdRequest,
  logInBackOffice,
  logInToAccounts,
  loseResponse,
  openBackOfficePage,
  openPage,
  row,
  submitInvoice,
  test,
  toast,
} from './fixtures';

const popup = (page: Page) => page.locator('app-generate-invoice');
const clickButtonIn = (line: Locator, name: string) => line.getByRole('button', { name, exact: true }).click();
/** The button that opens the pending invoices. Its label includes how many there are. */
const pendingButton = (page: Page, count: number) =>
  page.getByRole('button', { name: `Pending ${count}`, exact: true });
const statusOption = (page: Page, name: string) => page.getByRole('radio', { name: new RegExp(`^${name}`) });

/** Returns services for the dealer `north` that have no invoice yet, not even a pending one. */
const findUnbilledServices = (world: World, kind: ServiceKind) =>
  world.deviceServices.filter(
    ({ request, invoiceNo, approval }) =>
      request.kind === kind && request.dealerId === 'north' && !invoiceNo && approval?.status !== 'Pending',
  );

test('a renewal is priced, approved, invoiced and paid', async ({ page, demo, world }) => {
  const [firstService, secondService, thirdService] = findUnbilledServices(world, 'renewal');
  await openBackOfficePage(page, 'Invoice renewals');
  await expect(pendingButton(page, 0)).toBeVisible();

  await chooseOptions(page, 'Dealer', 'north');
  await field(page, 'Units').fill('3');
  await clickButton(page, 'Get prices');
  await closeMessage(page, 'IMEI Excel not Upload');
  const toSheetRow = ({ imeiNo, stage }: typeof firstService) => [imeiNo, String(stage)];
  await chooseSpreadsheet(page, [['imei', 'renewalno'], toSheetRow(firstService), [secondService.imeiNo, null]]);
  await clickButton(page, 'Get prices');
  await closeMessage(page, "Check your excell file,don't enter blank spaces");
  await field(page, 'Units').fill('4');
  await chooseSpreadsheet(page, [
    ['imei', 'renewalno'],
    toSheetRow(firstService),
    toSheetRow(secondService),
    toSheetRow(thirdService),
    // A renewal must only be invoiced once, even if it's listed twice.
    toSheetRow(firstService),
  ]);
  await expect(field(page, 'Units')).toHaveValue('4');
  await clickButton(page, 'Get prices');

  await clickButtonIn(row(popup(page), secondService.imeiNo), 'Edit');
  const productField = page.getByRole('combobox', { name: 'Product Name' });
  // Several products match this text. The line must not keep the previous one as if it had been saved.
  await productField.fill('2 Year');
  await clickButton(popup(page), 'Save');
  await expect(popup(page).getByText('Please choose from the list')).toBeVisible();
  await productField.click();
  await page.getByRole('option', { name: 'renewal 2 Year' }).click();
  await clickButton(popup(page), 'Save');
  await clickButtonIn(row(popup(page), thirdService.imeiNo), 'Delete');
  await confirm(page, 'Are you sure you want to remove?');
  await submitInvoice(page, 'wrong & + #');
  await closeMessage(page, 'Invalid User Id or Password');
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  const { query, body } = demo.requests('/esim/saveEsimInvoiceApproved')[0];
  expect(query).toEqual({ dealername: 'north', username: 'qenta-sa', password: 'wrong & + #' });
  expect(body).toMatchObject([
    { imei: firstService.imeiNo, renewalno: String(firstService.stage), rate: 850, pagename: 'Renewal' },
    { imei: secondService.imeiNo, rate: 1640, purchaserate: 1180 },
  ]);

  await pendingButton(page, 1).click();
  await expect(statusOption(page, 'Pending')).toBeChecked();
  const approvedInvoice = row(page, 'north');
  await expect(approvedInvoice).toContainText('2,490.00');
  await clickButtonIn(approvedInvoice, 'Delete');
  await confirm(page, 'Are you sure you want to Delete?');
  await logInToAccounts(page);
  await closeMessage(page, 'Pending Invoice Deleted Successfully');
  await expect(statusOption(page, 'Pending')).toHaveText('Pending 0');
  await statusOption(page, 'Deleted').click();
  await clickButtonIn(approvedInvoice, 'Restore');
  await confirm(page, 'Are you sure you want to Restore?');
  await closeMessage(page, 'Deleted Invoice Restored Successfully');
  await expect(statusOption(page, 'Pending')).toHaveText('Pending 1');
  await expect(statusOption(page, 'Pending')).toBeChecked();

  await clickButtonIn(approvedInvoice, 'Generate invoice');
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  await expect(statusOption(page, 'Pending')).toHaveText('Pending 0');
  await expect(statusOption(page, 'Close')).toHaveText('Close 1');

  await clickButton(page, 'Back');
  const { invoiceNo } = world.serviceInvoices.at(-1)!;
  const invoice = row(page, invoiceNo);
  await expect(invoice).toContainText('2,490.00');
  await clickButtonIn(invoice, 'Edit');
  await clickButtonIn(row(popup(page), firstService.imeiNo), 'Delete');
  await confirm(page, 'Are you sure you want to remove?');
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect(demo.requests('/esim/saveZohoRenewalInvoiceHeader')[0].query).toMatchObject({ noofunits: '1' });

  const expectCells = (cells: string[]) => expect(invoice.getByRole('gridcell')).toContainText(cells);
  const savePayment = async (amount: string) => {
    await clickButtonIn(invoice, 'Payment Amt');
    await field(page, 'Received amount').fill(amount);
    await clickButton(page, 'Save');
  };
  await expectCells(['north', invoiceNo, '', '1', '1,640.00', '0.00', '1,640.00']);
  await savePayment('640');
  await closeMessage(page, 'Renewal Invoice Detail Saved Successfully');
  await expectCells(['north', invoiceNo, '', '1', '1,640.00', '640.00', '1,000.00']);
  await savePayment('1001');
  await closeMessage(page, 'Your Amount is greater than invoice amount');
  await field(page, 'Received amount').fill('1000');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Renewal Invoice Detail Saved Successfully');
  await expectCells(['north', invoiceNo, '', '1', '1,640.00', '1,640.00', '0.00']);
});

for (const { name, kind, pagename, register } of [
  { name: 'Invoice top-ups', kind: 'topup', pagename: 'Topup', register: 'Top-up register' },
  { name: 'Invoice extensions', kind: 'extendoneyear', pagename: 'Extend', register: 'Extension register' },
  {
    name: 'Invoice BSNL certificates',
    kind: 'certificate',
    pagename: 'BSNL Certificate',
    register: 'BSNL certificate register',
  },
  { name: 'Invoice sales', kind: undefined, pagename: 'Sales', register: 'eSIM sales invoices' },
] as const) {
  test(`“${name}” creates an invoice`, async ({ page, demo, world }) => {
    await openBackOfficePage(page, name);
    await chooseOptions(page, 'Dealer', 'north');
    await field(page, 'Units').fill('1');
    if (kind) await chooseSpreadsheet(page, [['imei'], [findUnbilledServices(world, kind)[0].imeiNo]]);
    else await chooseOptions(page, 'Service provider', 'Vocal');
    await clickButton(page, 'Get prices');
    await submitInvoice(page);
    await closeMessage(page, 'Invoice Details Saved Successfully');

    await pendingButton(page, 2).click();
    await clickButtonIn(row(page, 'north'), 'Generate invoice');
    await submitInvoice(page);
    await closeMessage(page, 'Invoice Details Saved Successfully');
    if (kind) {
      // The deleted approval can't be restored, because one of its devices has been invoiced since.
      await statusOption(page, 'Deleted').click();
      await clickButtonIn(row(page, 'north'), 'Restore');
      await confirm(page, 'Are you sure you want to Restore?');
      await closeMessage(page, 'Its Devices Have Been Invoiced Meanwhile');
    }
    expect(demo.requests(serverPaths.pendingInvoice)[0].body).toMatchObject([{ pagename }, {}].slice(0, kind ? 1 : 2));
    await openPage(page, register);
    const { invoiceNo } = (kind ? world.serviceInvoices : world.salesInvoices).at(-1)!;
    await expect(row(page, invoiceNo)).toContainText('north');
  });
}

test('a payment is neither lost nor booked twice if the previous one got no response', async ({
  page,
  demo,
  world,
}) => {
  const path = '/esim/saveEsimTopupInvoiceDetails';
  const [{ invoiceNo }] = world.serviceInvoices.filterBy('kind', 'topup');
  const savePayment = async () => {
    await clickButtonIn(row(page, invoiceNo), 'Payment Amt');
    await field(page, 'Received amount').fill('50');
    await clickButton(page, 'Save');
  };
  const release = await holdRequest(page, path);
  await openBackOfficePage(page, 'Top-up register');
  await savePayment();
  await clickButton(page, 'Cancel');
  await expect(popup(page)).toHaveCount(0);
  await clickButtonIn(row(page, invoiceNo), 'Payment Amt');
  await expect(popup(page)).toHaveCount(0);
  release();
  await closeMessage(page, 'Topup Invoice Detail Saved Successfully');
  await expect(row(page, invoiceNo)).toContainText('50.00');
  await savePayment();
  await closeMessage(page, 'Topup Invoice Detail Saved Successfully');
  await expect(row(page, invoiceNo)).toContainText('100.00');
  expect(demo.requests(path)).toHaveLength(2);

  await page.route(`**${path}*`, loseResponse, { times: 1 });
  await savePayment();
  await closeMessage(page, 'check Details to see whether the payment was saved');
  // The payment was saved although the response was lost, so the details above the form include it.
  const paymentDetails = page.locator('app-received-details');
  await expect(paymentDetails).toContainText('150.00');
  // The app can't tell whether the payment without a response was saved. So it asks before sending another one, even if
  // the amount is different or the server has rejected a payment in the meantime.
  await field(page, 'Supplied units').fill('1');
  await clickButton(page, 'Save');
  await closeMessage(page, 'The previous payment may already have been saved', 'Cancel');
  await field(page, 'Received amount').fill('1000000');
  await clickButton(page, 'Save');
  await confirm(page, 'The previous payment may already have been saved', 'Send payment');
  await closeMessage(page, 'Your Amount is greater than invoice amount');
  await field(page, 'Received amount').fill('20');
  await clickButton(page, 'Save');
  await confirm(page, 'The previous payment may already have been saved', 'Send payment');
  await closeMessage(page, 'Topup Invoice Detail Saved Successfully');
  expect(demo.requests(path).map(({ body }) => (body as { receivedamount: string }).receivedamount)).toEqual([
    '50',
    '50',
    '50',
    '1000000',
    '20',
  ]);
});

test('a certificate invoice can be paid, and a device can be removed from it', async ({ page, demo, world }) => {
  const { id, invoiceNo } = world.serviceInvoices
    .filterBy('kind', 'certificate')
    .find(({ payments }) => !payments.length)!;
  const [{ imeiNo }] = world.deviceServices.filterBy('invoiceNo', invoiceNo);
  await openBackOfficePage(page, 'Invoice BSNL certificates');
  await clickButtonIn(row(page, invoiceNo), 'Payment Amt');
  await field(page, 'Received amount').fill('10');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Certificate Invoice Detail Saved Successfully');
  await expect(row(page, invoiceNo).getByRole('gridcell').nth(5)).toHaveText('10.00');
  expect(demo.requests('/esim/saveEsimCertificateInvoiceDetails')[0].body).toEqual({
    createdby: 'qenta-sa',
    headerid: id,
    receiveddate: expect.stringMatching(/ 00:00:00$/),
    receivedamount: '10',
  });
  await openPage(page, 'BSNL certificate register');
  await clickButtonIn(row(page, invoiceNo), 'IMEI');
  await clickButtonIn(row(page.locator('app-view-imei'), imeiNo), 'Remove');
  await confirm(page, 'Are you sure you want to remove?');
  await closeMessage(page, 'IMEI Removed Successfully');
  expect(demo.requests('/esim/removeCertificateInvoiceimei')[0].query).toEqual({
    invoiceno: invoiceNo,
    imeino: imeiNo,
  });
});

test("an approval without a response is reported, and an invoice can't be submitted before its lines load", async ({
  page,
  demo,
  world,
}) => {
  const linesPath = '/esim/getedittopupzohobookproductdetails';
  await openBackOfficePage(page, 'Invoice top-ups');
  await chooseOptions(page, 'Dealer', 'north');
  await field(page, 'Units').fill('1');
  await chooseSpreadsheet(page, [['imei'], [findUnbilledServices(world, 'topup')[0].imeiNo]]);
  demo.fail('/esim/gettopupzohobookproductdetails', 503, 1);
  await clickButton(page, 'Get prices');
  await expect(toast(page)).toContainText('Please try again');
  await clickButton(page, 'Get prices');
  demo.fail('/esim/saveEsimInvoiceApproved', 503, 1);
  await submitInvoice(page);
  await closeMessage(page, 'check the pending invoices');
  await clickButton(page, 'Cancel');

  const [{ invoiceNo }] = world.serviceInvoices.filterBy('kind', 'topup');
  demo.fail(linesPath, 503, 1);
  await clickButtonIn(row(page, invoiceNo), 'Edit');
  await expect(popup(page).getByText('Not everything could be loaded.')).toBeVisible();
  await expect(popup(page).getByRole('button', { name: 'Submit' })).toBeDisabled();
  await clickButton(popup(page), 'Try again');
  const deleteButtons = popup(page).getByRole('button', { name: 'Delete' });
  const { length } = world.deviceServices.filterBy('invoiceNo', invoiceNo);
  await expect(deleteButtons).toHaveCount(length);
  for (let remainingLines = length; remainingLines; remainingLines--) {
    await deleteButtons.first().click();
    await confirm(page, 'Are you sure you want to remove?');
  }
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect(demo.requests('/esim/saveZohoTopupInvoiceHeader')[0]).toMatchObject({ body: [], query: { noofunits: '0' } });
});

test("pressing Enter in the filter of an invoice's lines doesn't submit the invoice", async ({ page, demo }) => {
  const lines = Array.from({ length: 12 }, (_, i) => ({
    imei: `86${i + 10}`,
    productid: 'P',
    rate: 1,
    purchaserate: 1,
  }));
  demo.respondWith('/esim/getedittopupzohobookproductdetails', lines, 1);
  await openBackOfficePage(page, 'Invoice top-ups');
  await row(page, 'SI-').first().getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('User ID').fill('qenta-sa');
  await field(page, 'Password').fill('dealer-demo');
  await popup(page).getByRole('textbox', { name: 'IMEI Filter Input' }).fill('8615');
  await page.keyboard.press('Enter');
  await expect(row(popup(page), '8614')).toHaveCount(0);
  await page.waitForTimeout(500);
  await expect(alert(page)).toHaveCount(0);
});

test('a renewal invoice can contain the same device twice', async ({ page, demo, world }) => {
  const [, { invoiceNo }] = world.serviceInvoices.filterBy('kind', 'renewal');
  const services = world.deviceServices.filterBy('invoiceNo', invoiceNo);
  const { imeiNo } = services.find(
    (service, index) => services.findIndex(({ imeiNo }) => imeiNo === service.imeiNo) < index,
  )!;
  await openBackOfficePage(page, 'Renewal register');
  await clickButtonIn(row(page, invoiceNo), 'IMEI');
  await row(page.locator('app-view-imei'), imeiNo).last().getByRole('button', { name: 'Remove' }).click();
  demo.fail('/esim/removeRenewalInvoiceIMEI', 503, 1);
  await closeMessage(page, 'is in this list more than once');
  await closeMessage(page, 'see whether the IMEI is still there');
  // The popup closes, because trying again could remove the device's other renewal.
  await expect(page.locator('app-view-imei')).toHaveCount(0);

  await openPage(page, 'Invoice renewals');
  const linesOfDevice = row(popup(page), imeiNo);
  await clickButtonIn(row(page, invoiceNo), 'Edit');
  await expect(linesOfDevice).toHaveCount(2);
  await page.mouse.click(20, 20);
  await expect(popup(page)).toHaveCount(0);
  await clickButtonIn(row(page, invoiceNo), 'Edit');
  await expect(linesOfDevice).toHaveCount(2);
  await linesOfDevice.last().getByRole('button', { name: 'Edit' }).click();
  // Clicking another line doesn't change which line is being edited.
  await linesOfDevice.first().click();
  await page.getByRole('combobox', { name: 'Product Name' }).click();
  await page.getByRole('option', { name: 'renewal 3 Year' }).click();
  await linesOfDevice.first().getByRole('button', { name: 'Edit' }).click();
  await closeMessage(page, `Please save or clear the new product for ${imeiNo} first`);
  await clickButton(popup(page), 'Save');
  await expect(linesOfDevice.first()).toContainText('1 Year');
  await expect(linesOfDevice.last()).toContainText('3 Year');
  await page.mouse.click(20, 20);
  await closeMessage(page, 'Leave without saving?', 'Stay');
  expect(demo.requests('/esim/removeRenewalInvoiceIMEI')).toHaveLength(1);
});

test('an invoice can be recorded with its document, and copied from another one', async ({ page, demo, world }) => {
  const path = '/esim/saveEsimTopupInvoiceHeader';
  const [device, other] = findUnbilledServices(world, 'topup');
  const [existingInvoice] = world.serviceInvoices.filterBy('kind', 'topup');
  const invoiceDate = existingInvoice.date;
  existingInvoice.date += ' 00:00:00.0';
  await openBackOfficePage(page, 'Top-up register');
  await clickButtonIn(row(page, existingInvoice.invoiceNo), 'Copy');
  await expect(field(page, 'Invoice date')).toHaveValue(invoiceDate);
  await expect(field(page, 'Units')).toHaveValue(existingInvoice.units);
  await field(page, 'Units').fill('1');
  await clickButtonIn(row(page, existingInvoice.invoiceNo), 'Copy');
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  await expect(field(page, 'Units')).toHaveValue('1');
  await chooseSpreadsheet(page, [['imei'], [device.imeiNo]]);
  await clickButton(page, 'Save');
  await closeMessage(page, `Invoice No ${existingInvoice.invoiceNo} Already Exists`);
  await field(page, 'Invoice number').fill('T-1');
  const scannedDocument = { name: 'scan.txt', mimeType: 'text/plain', buffer: Buffer.from('Scan') };
  await field(page, 'Invoice document').setInputFiles(scannedDocument);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Topup Invoice Saved Successfully');
  expect(demo.requests(path)[1].body).toMatchObject({
    data: { headerid: '', dealerid: existingInvoice.dealerId, invoiceno: 'T-1', imeinos: [{ imei: device.imeiNo }] },
  });
  await expect(field(page, 'Invoice number')).toHaveValue('');

  await clickButtonIn(row(page, 'T-1'), 'IMEI');
  await clickButtonIn(row(page.locator('app-view-imei'), device.imeiNo), 'Remove');
  await confirm(page, 'Are you sure you want to remove?');
  await closeMessage(page, 'IMEI Removed Successfully');
  await expect(row(page, 'T-1').getByRole('gridcell').nth(3)).toHaveText('0');

  demo.fail(path, 503, 1);
  const [documentField, chosenSheet] = [field(page, 'Invoice document'), page.getByText('list.xlsx')];
  await documentField.setInputFiles(scannedDocument);
  await chooseSpreadsheet(page, [['imei'], [other.imeiNo]]);
  await clickButtonIn(row(page, 'T-1'), 'Copy');
  await clickButtonIn(row(page, existingInvoice.invoiceNo), 'Copy');
  // Copying an invoice keeps the files that were already chosen for the new one.
  await expect(field(page, 'Invoice number')).toHaveValue(existingInvoice.invoiceNo);
  await expect(documentField).toHaveValue(/scan/);
  await expect(chosenSheet).toBeVisible();
  await field(page, 'Invoice number').fill('T-2');
  const listRequestCount = demo.requests(serverPaths.topupInvoices).length;
  await clickButton(page, 'Save');
  await closeMessage(page, 'check the list to see whether it was saved');
  await expect.poll(() => demo.requests(serverPaths.topupInvoices).length).toBe(listRequestCount + 1);
  await expect(field(page, 'Invoice number')).toHaveValue('T-2');
  await clickButton(page, 'Clear');
  await expect(page.getByText('list.xlsx')).toHaveCount(0);
  expect((await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }))).name).toBe(
    'Device Topup Invoice Details.xlsx',
  );
});

test('an edited sales invoice gets new prices, even if another row was clicked', async ({ page, demo, world }) => {
  const [editedInvoice, otherInvoice] = world.salesInvoices;
  await openBackOfficePage(page, 'Invoice sales');
  await clickButtonIn(row(page, editedInvoice.invoiceNo), 'Edit');
  await row(page, otherInvoice.invoiceNo).getByText(otherInvoice.invoiceNo).click();
  await chooseOptions(page, 'Service provider', 'Airlink');
  await field(page, 'Units').fill('12');
  await clickButton(page, 'Get prices');
  await submitInvoice(page);
  await closeMessage(page, 'Invoice Details Saved Successfully');
  expect(demo.requests('/esim/geteditsaleszohobookproductdetails')[0].body).toMatchObject({
    headerid: editedInvoice.id,
    noofunits: '12',
  });
  const { query, body } = demo.requests('/esim/saveZohoSalesInvoiceHeader')[0];
  expect(query).toEqual({
    dealerid: editedInvoice.dealerId,
    headerid: editedInvoice.id,
    invoicedate: editedInvoice.date,
    createdby: 'qenta-sa',
    userid: 'qenta-sa',
    password: 'dealer-demo',
  });
  expect(body).toMatchObject([{ purchaserate: 3100, rate: 4200, noofunits: 12 }, { purchaserate: null }]);
  await expect(row(page, editedInvoice.invoiceNo)).toContainText('50,400.00');

  await pendingButton(page, 1).click();
  await clickButtonIn(row(page, 'brenk-sa'), 'View');
  await expect(row(page.locator('app-view-details'), 'tracker')).toContainText('42,000.00');
  await clickButton(page, 'Close');
  // Some servers omit the paid amount from the list, and only send it with an invoice's details.
  demo.respondWith(
    serverPaths.salesInvoices,
    [{ headerid: 1, invoiceno: editedInvoice.invoiceNo, invoiceamount: '50400' }],
    1,
  );
  await clickButton(page, 'Back');
  await expect(row(page, editedInvoice.invoiceNo)).toContainText('50,400.00');
  await expect(page.getByRole('columnheader', { name: 'Balance' })).toHaveCount(0);
});

test("the SIM provider's bills can be invoiced from the pending list", async ({ page, demo }) => {
  await logInBackOffice(page);
  await page.goto('/#/pending-invoice?pageName=Sensorise');
  await expect(statusOption(page, 'Pending')).toHaveText('Pending 2');
  expect(demo.requests('//sensorise/getSensoriseBillsCount')).toHaveLength(1);
  await clickButtonIn(row(page, 'SB-702'), 'Generate invoice');
  await expect(alert(page)).toContainText('Generate invoice');
  await logInToAccounts(page);
  await closeMessage(page, 'Sensorise Invoice Saved Successfully');
  const [{ query, body }] = demo.requests('/sensorise/saveZohoSensoriseInvoiceDetails');
  expect(body).toEqual({ actionname: 'Renewal', productname: 'M2M 1 Year', quantity: '5' });
  expect(query).toMatchObject({ billno: 'SB-702', approveid: '2', username: 'qenta-sa', password: 'dealer-demo' });
  await expect(statusOption(page, 'Close')).toHaveText('Close 2');
});

test('dealers can be mapped to customers in the accounts', async ({ page, demo }) => {
  const path = '/esim/saveZohoBooksCustomers';
  const releaseCustomers = await holdRequest(page, '/esim/getZohoBooksCustomers');
  await openBackOfficePage(page, 'Account customers');
  await clickButtonIn(row(page, 'C-103'), 'Edit');
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  releaseCustomers();
  await chooseOptions(page, 'Customer', 'Brenk (C-120)');
  demo.respondWith(path, { message: 'Closed for today' }, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Closed for today');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Zoho Book Customer Details Saved Successfully');
  const editedMapping = { id: '3', dealername: 'brenk-sa', customername: 'Brenk', customerid: 'C-120' };
  expect(demo.requests(path).map(({ body }) => body)).toEqual([editedMapping, editedMapping]);

  // If a mapping has no customer ID, the app looks up the customer by name.
  const mappingOfNorth = { id: '1', dealername: 'north', customername: 'North Telematics', customerid: 'C-101' };
  demo.respondWith('/esim/getZohoBooksCustomerDetails', [{ ...mappingOfNorth, customerid: null }], 1);
  for (const listedCustomer of ['C-120', 'North Telematics']) {
    await clickButtonIn(row(page, listedCustomer), 'Edit');
    await clickButton(page, 'Save');
    await closeMessage(page, 'Zoho Book Customer Details Saved Successfully');
  }
  expect(demo.requests(path).at(-1)!.body).toEqual(mappingOfNorth);
});

test('cards can be mapped to products in the accounts, one by one or with a spreadsheet', async ({
  page,
  demo,
  world,
}) => {
  const path = '/esim/saveZohoBooksProducts';
  const { imeiNo, stage } = findUnbilledServices(world, 'renewal').find(
    ({ imeiNo }) => world.sim(world.device(imeiNo)!.iccidNo)!.provider1 === 'Vocal',
  )!;
  await openBackOfficePage(page, 'Account products');
  await clickButtonIn(row(page, 'Intalia-1 Intalia renewal 1 Year'), 'Edit');
  await expect(page.getByRole('combobox', { name: 'Product' })).toHaveValue('Intalia renewal 1 Year');
  await field(page, 'Rate').fill('799');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Zoho Book Product Details Saved Successfully');
  await clickButtonIn(row(page, 'Intalia-10'), 'Edit');
  await expect(page.getByRole('combobox', { name: 'Product' })).toHaveValue('Intalia top-up 1 Month (Intalia-10)');
  await expect(field(page, 'Purchase rate')).toHaveValue('0.0');
  await expect(field(page, 'Rate')).toHaveValue('150.75');
  await chooseOptions(page, 'Product', 'Intalia renewal 2 Year');
  await expect(field(page, 'Rate')).toHaveValue('1640');
  await field(page, 'Rate').fill('99');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Zoho Book Product Details Saved Successfully');
  expect(demo.requests(path)[1].body).toMatchObject({
    id: '10',
    productid: 'Intalia-2',
    purchaserate: '1180.50',
    rate: '99',
  });

  const columns = [
    'serviceprovider',
    'cardstatus',
    'productid',
    'productname',
    'purchaserate',
    'rate',
    'validityperiod',
  ];
  await chooseSpreadsheet(page, [columns, ['intalia', 'Active', 'O-1', 'Orbit renewal', 10, '1,640.50', '1 Year']]);
  const sheetChooser = page.locator('app-sheet-chooser');
  await clickButton(sheetChooser, 'Save');
  await closeMessage(page, 'Please Select the Dealer');
  await chooseOptions(page, 'Dealer for the spreadsheet', 'north');
  // Several dealers match this text. The prices must not go to the previous one instead.
  await page.getByRole('combobox', { name: 'Dealer for the spreadsheet' }).fill('e');
  await clickButton(sheetChooser, 'Save');
  await closeMessage(page, 'Please Select the Dealer');
  await chooseOptions(page, 'Dealer for the spreadsheet', 'east');
  const countListRequests = () => demo.requests('/esim/getZohoBooksProductsDetails').length;
  const requestCount = countListRequests();
  demo.respondWith('/esim/saveZohoBooksBulkProducts', { message: 'Unknown item' }, 1);
  await clickButton(sheetChooser, 'Save');
  await closeMessage(page, 'Unknown item');
  expect(countListRequests()).toBe(requestCount);
  await clickButton(sheetChooser, 'Save');
  await closeMessage(page, 'Zoho Book Product Details Saved Successfully');
  expect(demo.requests('/esim/saveZohoBooksBulkProducts')[1]).toMatchObject({
    query: { createdby: 'qenta-sa', dealername: 'east' },
    body: [{ serviceprovider: 'Intalia', purchaserate: '10', rate: '1640.50', description: '' }],
  });
  await expect(row(page, 'Orbit renewal')).toContainText('east');
  await expect(sheetChooser.getByText('list.xlsx')).toHaveCount(0);

  await openPage(page, 'Invoice renewals');
  await chooseOptions(page, 'Dealer', 'north');
  await field(page, 'Units').fill('1');
  await chooseSpreadsheet(page, [
    ['imei', 'renewalno'],
    [imeiNo, String(stage)],
  ]);
  await clickButton(page, 'Get prices');
  await expect(row(popup(page), imeiNo)).toContainText('799.00');
});
