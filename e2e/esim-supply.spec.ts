import type { Route } from '@playwright/test';
import { extractText } from 'unpdf';
import type { World } from '../demo-server/world.ts';
import {
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  confirm,
  confirmRetry,
  doubleClick,
  downloadSpreadsheet,
  expect,
  field,
  holdRequest,
  loadingIndicators,
  loseResponse,
  openBackOfficePage,
  openPage,
  openPrintWindow,
  readQrCode,
  row,
  test,
} from './fixtures';

const scannedDocument = { name: 'scan.txt', mimeType: 'text/plain', buffer: Buffer.from('What was scanned') };

/** Returns the SIM cards that aren't in a device yet. */
const findFreeSims = (world: World) => world.sims.filter(({ iccidNo }) => !world.devices.findBy('iccidNo', iccidNo));

test('a box can be added from a spreadsheet, viewed and removed', async ({ page, demo, world }) => {
  const devices = findFreeSims(world).map(({ iccidNo }, i) => [iccidNo, `8600000000001${i + 10}`, `VL${i}`]);
  const columns = ['iccidno', 'imei', 'vltdsno'];
  await openBackOfficePage(page, 'eSIM boxes');
  await clickButton(page, 'Add box');
  await chooseOptions(page, 'Device model', 'NV20');
  await chooseSpreadsheet(page, [columns, [devices[0][0], null, 'VL']]);
  await clickButton(page, 'Save');
  await closeMessage(page, "check your excell file,don't enter blank spaces");
  await chooseSpreadsheet(page, [columns, ...devices.slice(0, 2)]);
  await expect(row(page, '...')).toBeVisible();
  await clickButton(page, 'Save');
  await closeMessage(page, 'Box Detail Added Succesfully');
  expect(demo.requests('/esim/saveEsimBulkProduction')[0].body).toMatchObject({ quantity: 2 });

  await row(page, '100100').getByRole('button', { name: 'View Details' }).click();
  await expect(row(page, devices[1][0])).toContainText(devices[1][1]);
  await clickButton(page, 'Close');
  for (const [boxNo, message] of [
    ['100001', 'Box Already Sold'],
    ['100100', 'Box Removed Successfully'],
  ]) {
    await row(page, boxNo).getByRole('button', { name: 'Remove' }).click();
    await confirm(page, 'Are you sure you want to remove?');
    await closeMessage(page, message);
  }
  await expect(row(page, '100100')).toBeHidden();
  await expect(row(page, '100001')).toBeVisible();
});

test('a transport is saved with its document, and keeps it after an edit', async ({ page, demo }) => {
  const getSentTransport = () =>
    (demo.requests('/esim/saveEsimTrasnsportDetails').at(-1)!.body as { data: object }).data;
  await openBackOfficePage(page, 'eSIM transports');
  demo.respondWith('/esim/getDealer', [{ dealername: 'Brenk', dealerid: 'brenk-sa' }], 1);
  demo.respondWith('/esim/getTransportDealerInvoice', [{ dealername: 'Brenk', invoiceno: 'QI-2002' }], 1);
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Dealer', 'brenk-sa');
  await chooseOptions(page, 'Invoice', 'QI-2002');
  await field(page, 'Transport number').fill('RL7701');
  await field(page, 'Transport date').fill('2026-01-02');
  await field(page, 'Document').setInputFiles(scannedDocument);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Transport Detail already persiste');
  await field(page, 'Transport number').fill('RL9000');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Transport Detail Saved Successfully');
  expect(getSentTransport()).toEqual({
    id: '',
    dealer: 'brenk-sa',
    invoiceno: 'QI-2002',
    transportno: 'RL9000',
    transportdate: '2026-01-02 00:00:00',
    transportamount: '',
    createdby: 'qenta-sa',
  });

  await row(page, 'RL9000').getByRole('button', { name: 'Edit' }).click();
  await expect(field(page, 'Transport date')).toHaveValue('2026-01-02');
  await field(page, 'Amount').fill('300');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Transport Detail Saved Successfully');
  expect(getSentTransport()).toMatchObject({ id: '7', transportamount: '300' });
  await expect(page.locator('.current-row')).toHaveCount(0);

  const documentWindow = page.waitForEvent('popup');
  await row(page, '300').getByRole('button', { name: 'Download' }).click();
  await expect((await documentWindow).getByText('What was scanned')).toBeVisible();
  await row(page, 'RL7702').getByRole('button', { name: 'Download' }).click();
  await closeMessage(page, 'Invoice Document Not Uploaded');
});

test('a new transport is listed even if its popup was closed before the server responded', async ({ page, demo }) => {
  await openBackOfficePage(page, 'eSIM transports');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Dealer', 'brenk-sa');
  await chooseOptions(page, 'Invoice', 'QI-2002');
  await field(page, 'Transport number').fill('RL9000');
  demo.delay('/esim/saveEsimTrasnsportDetails', 1500, 1);
  await clickButton(page, 'Save');
  await clickButton(page, 'Cancel');
  await closeMessage(page, 'Transport Detail Saved Successfully');
  await expect(row(page, 'RL9000')).toBeVisible();
});

test('saving an edited invoice again after a refusal updates the same invoice', async ({ page, world }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  await row(page, 'QI-1001').getByRole('button', { name: 'Edit' }).click();
  await field(page, 'Invoice document').setInputFiles(scannedDocument);
  await row(page, 'QI-2002').getByRole('button', { name: 'Edit' }).click();
  await confirm(page, 'What you have entered will be lost.', 'Leave');
  // The document was chosen for the first invoice, so switching to another one clears the field.
  await expect(field(page, 'Invoice document')).toHaveValue('');
  await field(page, 'Invoice number').fill('QI-2001');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Invoice No QI-2001 Already Exists');
  await expect(page.getByRole('heading', { name: 'Edit invoice' })).toBeVisible();
  await row(page, 'QI-1001').click();
  await field(page, 'Invoice number').fill('QI-2002-B');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sales Invoice Saved Successfully');
  await expect(row(page, 'QI-2002-B')).toBeVisible();
  expect(world.salesInvoices.slice(0, 3).map(({ invoiceNo }) => invoiceNo)).toEqual([
    'QI-2001',
    'QI-2002-B',
    'QI-1001',
  ]);

  await expect(page.getByRole('heading', { name: 'New invoice' })).toBeVisible();
  await chooseOptions(page, 'Dealer', 'north');
  await field(page, 'Invoice number').fill('QI-3000');
  await field(page, 'Amount').fill('500');
  await field(page, 'Units').fill('2');
  await chooseOptions(page, 'Product', 'NV20');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sales Invoice Saved Successfully');
  await expect(row(page, 'QI-3000')).toContainText('500.00');
});

test('an invoice that was saved after a timeout is listed after a retry', async ({ page }) => {
  await openBackOfficePage(page, 'eSIM purchases');
  let saveAfterTimeout!: () => Promise<unknown>;
  const respondWithTimeout = async (route: Route) => {
    saveAfterTimeout = () => route.fetch();
    await route.fulfill({ status: 504 });
  };
  await page.route('**/esim/saveEsimPurchaseInvoiceHeader*', respondWithTimeout, { times: 1 });
  await chooseOptions(page, 'Service provider', 'Vocal');
  await field(page, 'Invoice number').fill('PO-4001');
  await field(page, 'Amount').fill('360');
  await field(page, 'Quantity').fill('2');
  await clickButton(page, 'Save');
  await closeMessage(page, 'The server did not answer');
  await expect(loadingIndicators(page)).toHaveCount(0);
  await saveAfterTimeout();
  await clickButton(page, 'Save');
  await confirmRetry(page);
  await closeMessage(page, 'Invoice No is already persiste');
  await expect(row(page, 'PO-4001')).toBeVisible();
});

test('SIM cards are bought, packed with devices, sold and paid for', async ({ page, demo }) => {
  const profiles = ['iccidno', 'sim', 'provider', 'imsi'];
  const columns = [1, 2].flatMap(n => profiles.map(name => `${name}${n}`));
  const cards = [1, 2].map(n => columns.map(column => `${column}-${n}`));
  const [firstCard, secondCard] = cards.map(([iccidNo]) => ({ iccidNo }));
  await openBackOfficePage(page, 'eSIM purchases');
  await chooseOptions(page, 'Service provider', 'Vocal');
  await field(page, 'Invoice number').fill('PO-3001');
  await field(page, 'Amount').fill('360');
  await field(page, 'Quantity').fill('2');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Invoice No is already persiste');
  await field(page, 'Invoice number').fill('PO/17 & 18');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Purchase Invoice Saved Successfully');

  demo.respondWith('/esim/getSingleEsimInvoice', { invoiceno: null, invoiceamount: '360' }, 1);
  await clickButton(row(page, 'PO/17'), 'Payment Amt');
  await field(page, 'Paid amount').fill('361');
  await field(page, 'UTR number').fill('UTR-1');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Purchase Invoice Detail Not Saved Successfully');
  expect(demo.requests('/esim/saveEsimPurchaseInvoiceDetails')[0].body).toMatchObject({ invoiceno: '' });
  await clickButton(page, 'Save');
  await closeMessage(page, 'Your Paid Amount is greater than invoice amount');
  await field(page, 'Paid amount').fill('100');
  await page.route('**/esim/saveEsimPurchaseInvoiceDetails*', loseResponse, { times: 1 });
  await clickButton(page, 'Save');
  await closeMessage(page, 'check Details to see whether the payment was saved');
  await expect(page.locator('app-pay-details')).toContainText('260.00');
  await field(page, 'Paid amount').fill('200');
  await clickButton(page, 'Save');
  await confirm(page, 'The previous payment may already have been saved', 'Send payment');
  await closeMessage(page, 'Purchase Invoice Detail Saved Successfully');
  await expect(row(page, 'PO/17')).toContainText('60');
  await clickButton(row(page, 'PO/17'), 'Details');
  await expect(row(page, 'UTR-1')).toContainText(['100', '200']);
  await clickButton(page, 'Close');

  await openPage(page, 'eSIM cards');
  await chooseSpreadsheet(page, [columns, [...cards[0].slice(0, 7), null]]);
  await clickButton(page, 'Save');
  await closeMessage(page, "check your excell file,don't enter blank spaces");
  await chooseOptions(page, 'Purchase order', 'PO/17 & 18');
  await field(page, 'Order quantity').fill('2');
  await chooseSpreadsheet(page, [columns, ...cards]);
  await expect(row(page, '...')).toBeVisible();
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sim Detail Saved Successfully');
  await expect(row(page, '...')).toBeHidden();
  const [cardRequest] = demo.requests('/esim/saveEsimPurchase');
  expect(cardRequest.query).toMatchObject({ orderno: 'PO/17 & 18', orderquantity: '2' });
  expect(cardRequest.body).toMatchObject([
    { iccidno1: firstCard.iccidNo, iccidno3: '', updatedby: null },
    { imsi2: 'imsi2-2' },
  ]);

  await openPage(page, 'eSIM boxes');
  await clickButton(page, 'Add box');
  await expect(page.getByRole('heading', { name: 'Box 100100' })).toBeVisible();
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please select the device model');
  // Barcode scanners send Enter after each number. Pasted numbers may end with a space.
  await field(page, 'ICCID No').focus();
  for (const number of [firstCard.iccidNo, '860000000000001 ', 'VL1', secondCard.iccidNo, '860000000000001', 'VL2']) {
    await page.keyboard.type(number);
    await page.keyboard.press('Enter');
  }
  await closeMessage(page, 'This device is already in the box');
  await field(page, 'IMEI No').fill('860000000000002');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please press “Add” to include the line you have typed');
  await clickButton(page, 'Add');
  // Removing a spreadsheet that was chosen by mistake doesn't discard the devices entered by hand.
  await chooseSpreadsheet(page, [['iccidno', 'imei', 'vltdsno']]);
  await clickButton(page, 'Remove the file');
  await expect(row(page, secondCard.iccidNo)).toBeVisible();
  await page.mouse.click(20, 20);
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await chooseOptions(page, 'Device model', 'NV20');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Box Detail Added Succesfully');
  await expect(row(page, '100100')).toContainText('2');
  expect(demo.requests('/esim/saveEsimProduction')[0].body).toEqual({
    companyid: 'qenta',
    branchid: 'qenta',
    serialno: 100100,
    quantity: 2,
    createdby: 'qenta-sa',
    salesdetail: [
      { iccidno: firstCard.iccidNo, imei: '860000000000001', vltdsno: 'VL1' },
      { iccidno: secondCard.iccidNo, imei: '860000000000002', vltdsno: 'VL2' },
    ],
    devicemodel: 'NV20',
  });

  await openPage(page, 'eSIM deliveries');
  await clickButton(page, 'Add delivery');
  await chooseOptions(page, 'Distributor', 'north');
  await chooseOptions(page, 'Invoice', 'QI-1011');
  await field(page, 'Sales quantity').fill('2');
  for (const [boxNo, refusal] of [
    ['', 'Enter the Box Number'],
    ['7', 'Invalid Box No'],
    ['100001', 'Box No Already Exists'],
  ]) {
    await field(page, 'Box Number').fill(boxNo);
    await clickButton(page, 'Add');
    await closeMessage(page, refusal);
  }
  await field(page, 'Box Number').fill('100100');
  await doubleClick(page.getByRole('button', { name: 'Add', exact: true }));
  // A space isn't another box that the user still has to add.
  await field(page, 'Box Number').fill(' ');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sales Details Added Succesfully');
  expect(demo.requests('/esim/saveEsimSales')[0].body).not.toHaveProperty('provider');

  await field(page, 'IMEI').fill('1');
  await clickButton(page, 'Search');
  await closeMessage(page, 'Invalid IMEI Number');
  await expect(row(page, 'QI-2001').first()).toBeVisible();
  await field(page, 'IMEI').fill('860000000000002');
  await clickButton(page, 'Search');
  await expect(row(page, 'QI-2001')).toHaveCount(0);

  await row(page, 'QI-1011').getByRole('button', { name: 'Print' }).click();
  demo.fail('/esim/getEsimProductionDetail', 503, 1);
  await row(page, '100100').getByRole('button', { name: 'Print' }).click();
  await closeMessage(page, 'Nothing was printed');
  expect(page.context().pages()).toHaveLength(1);
  const stickerWindow = await openPrintWindow(page, () => clickButton(row(page, '100100'), 'Print'));
  await expect(stickerWindow.locator('body[printed]')).toContainText('Quantity 2');
  await expect(stickerWindow.getByRole('listitem')).toHaveText(['860000000000001 VL1', '860000000000002 VL2']);
  expect(await readQrCode(stickerWindow.locator('header'))).toBe('100100');
  await stickerWindow.close();

  const devicesOfFullBox = Array.from({ length: 90 }, (_, i) => ({
    imei: `${860000000000100 + i}`,
    vltdsno: `VLTDS00000${i}`,
  }));
  demo.respondWith('/esim/getEsimProductionDetail', devicesOfFullBox, 1);
  const fullStickerWindow = await openPrintWindow(page, () => clickButton(row(page, '100100'), 'Print'));
  await expect(fullStickerWindow.getByRole('listitem')).toHaveCount(90);
  const { totalPages } = await extractText(new Uint8Array(await fullStickerWindow.pdf({ preferCSSPageSize: true })));
  expect(totalPages).toBe(1);
  await fullStickerWindow.close();
  await clickButton(page, 'Close');

  await openPage(page, 'eSIM sales invoices');
  await row(page, 'QI-1011').getByRole('button', { name: 'Payment Amt' }).click();
  await expect(page.getByText('Received so far')).toBeVisible();
  await field(page, 'Received amount').fill('86001');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Your Amount is greater than invoice amount');
  await field(page, 'Received amount').fill('86000');
  demo.respondWith('/esim/saveEsimSalesInvoiceDetails', 'Database is busy', 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'check Details to see whether the payment was saved');
  // Many users type only the last two digits of the year.
  const year = String(new Date().getFullYear());
  await field(page, 'Received date').focus();
  await page.keyboard.type(`0101${year.slice(2)}`, { delay: 100 });
  await clickButton(page, 'Save');
  await confirm(page, 'The previous payment may already have been saved', 'Send payment');
  await closeMessage(page, 'Sales Invoice Detail Saved Successfully');
  expect(demo.requests('/esim/saveEsimSalesInvoiceDetails')[2].body).toMatchObject({
    receiveddate: `${year}-01-01 00:00:00`,
    receivedamount: '86000',
    suppliedunits: '',
  });
  await row(page, 'QI-1011').getByRole('button', { name: 'Details' }).click();
  await expect(row(page, '86,000.00')).toContainText('qenta-sa');
});

test('no box is missed if the user scans faster than the server responds', async ({ page, demo, world }) => {
  const boxes = world.boxes.filter(({ invoiceNo }) => !invoiceNo).map(({ boxNo }) => boxNo);
  const scanNumber = async (number: string) => {
    await page.keyboard.type(number, { delay: 10 });
    await page.keyboard.press('Enter');
    await page.waitForTimeout(300);
  };
  const message = page.locator('ion-alert');
  await openBackOfficePage(page, 'eSIM deliveries');
  await clickButton(page, 'Add delivery');
  await chooseOptions(page, 'Distributor', 'north');
  await chooseOptions(page, 'Invoice', 'QI-1011');
  await field(page, 'Sales quantity').fill('2');
  demo.delay('/esim/getEsimSerialNoValidation', 1500);
  await field(page, 'Box Number').focus();
  // An error about one number doesn't interrupt the user while they're typing the next one.
  await scanNumber('8');
  const digits = '0123456789'.repeat(20);
  await page.keyboard.type(digits, { delay: 5 });
  await expect(message).toContainText('8');
  await expect(field(page, 'Box Number')).toHaveValue(digits);
  await clickButton(message, 'Ok');
  await field(page, 'Box Number').fill('');

  const release = await holdRequest(page, '/esim/getEsimSerialNoValidation');
  for (const number of [boxes[0], '7', boxes[1]]) await scanNumber(number);
  release();
  await expect(message).toContainText('Invalid Box No');
  await expect(message).toContainText('7');
  // The rejected number is put back in the field. The next scan replaces it, even while the error message is still
  // open.
  await expect(field(page, 'Box Number')).toHaveValue('7');
  await expect(field(page, 'Box Number')).toBeFocused();
  await scanNumber(boxes[2]);
  await clickButton(message, 'Ok');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sales Details Added Succesfully');
  expect(demo.requests('/esim/saveEsimSales')[0].body).toMatchObject({
    salesdetail: boxes.slice(0, 3).map(serialno => ({ serialno })),
  });
});

test('SIM numbers can be downloaded for a list of ICCIDs', async ({ page, world }) => {
  const [card, other] = findFreeSims(world);
  await openBackOfficePage(page, 'eSIM cards');
  await clickButton(page, 'MSISDN');
  await chooseSpreadsheet(page, [['iccidno'], ['1']]);
  await clickButton(page, 'Download');
  await closeMessage(page, 'Invalid ICCID Number');
  await chooseSpreadsheet(page, [['iccidno'], [card.iccidNo], ['1'], [other.iccidNo]]);
  const { name, table } = await downloadSpreadsheet(
    page,
    page.getByRole('button', { name: 'Download', exact: true }).last(),
  );
  expect(name).toBe('Esim Download MSISDN.xlsx');
  const text = JSON.stringify(table);
  expect(text).toContain(other.simNo1);
  expect(text).not.toContain('vltdsno');
  await expect(page.getByRole('heading', { name: 'MSISDN download' })).toBeHidden();
});

test('SIM cards with two profiles are saved without a third one', async ({ page, demo }) => {
  const columns = ['iccidno1', 'sim1', 'provider1', 'imsi1', 'iccidno2', 'sim2', 'provider2', 'imsi2', 'iccidno3'];
  await openBackOfficePage(page, 'eSIM 2-profile cards');
  await chooseOptions(page, 'Purchase order', 'PO-3001');
  await field(page, 'Order quantity').fill('1');
  await chooseSpreadsheet(page, [columns, columns]);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sim Detail Saved Successfully');
  expect(demo.requests('/esim/saveEsimPurchase')[0].body).toEqual([
    {
      ...Object.fromEntries(columns.slice(0, 8).map(column => [column, column])),
      createdby: 'qenta-sa',
      createddate: null,
      updatedby: null,
      updateddate: null,
    },
  ]);
});
