import type { Page } from '@playwright/test';
import {
  alert,
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  columnFilter,
  confirm,
  confirmRetry,
  createSpreadsheet,
  downloadSpreadsheet,
  expect,
  field,
  logInDealer,
  logInToAccounts,
  openBackOfficePage,
  openPage,
  row,
  selectRows,
  test,
  toast,
} from './fixtures';

/** Waits until the list shows at least three ICCIDs, and returns all that have been rendered. */
async function readIccids(page: Page) {
  const iccidCells = page.getByRole('gridcell').filter({ hasText: /^\s*\d{20}\s*$/ });
  await expect(iccidCells.nth(2)).toBeVisible();
  return (await iccidCells.allTextContents()).map(text => text.trim());
}

test('a dealer requests the renewal of cards, and the back office renews them at the provider', async ({
  page,
  demo,
  world,
}) => {
  const requestPath = '/sensorise/saveSensoriseRSURequest';
  await logInDealer(page);
  await openPage(page, 'Provider card renewal');
  await expect(page.getByRole('combobox', { name: 'Distributor' })).toHaveCount(0);
  const cards = await readIccids(page);
  const [firstDevice, secondDevice, thirdDevice] = cards.map(iccid => world.devices.findBy('iccidNo', iccid)!);
  const endDate = world.sim(secondDevice.iccidNo)!.validUntil;

  await selectRows(page, 'Iccid Number', firstDevice.iccidNo);
  // The server sends a message instead of the record. Saving an empty form could overwrite a stored record, so the app
  // has to ask first.
  demo.respondWith('/sensorise/getSensoriseICCIDDetail', { responseMessage: 'Busy' }, 1);
  demo.respondWith('/sensorise/getDocument', [], 1);
  await clickButton(row(page, secondDevice.iccidNo), 'Detail');
  await confirm(page, 'The server sent no record', 'Create new record');
  const customerForm = page.locator('app-renewal-details');
  await expect(field(customerForm, 'ICCID')).toHaveValue('');
  for (const [name, text] of Object.entries({
    ICCID: firstDevice.iccidNo,
    IMEI: secondDevice.imeiNo,
    'SR number': 'SR1',
    'Engine number': 'EN1',
    'Registration number': 'KA01',
    Name: 'Asha Rao',
    'Mobile number': '9000000321',
  }))
    await field(customerForm, name).fill(text);
  await clickButton(page, 'Save');
  await closeMessage(page, `The ICCID of this card is ${secondDevice.iccidNo}`, 'Cancel');
  await field(customerForm, 'ICCID').fill(secondDevice.iccidNo);
  await clickButton(page, 'Save');
  await closeMessage(page, 'ICCID Detail Saved Successfully');
  // This time, there are proofs of identity to choose from, so the field is required.
  await clickButton(row(page, secondDevice.iccidNo), 'Detail');
  await expect(field(customerForm, 'ICCID')).toHaveValue(secondDevice.iccidNo);
  await clickButton(page, 'Save');
  await expect(customerForm.getByText('Please fill this in')).toBeVisible();
  await chooseOptions(page, 'Proof of identity', 'Passport');
  await clickButton(page, 'Save');
  await closeMessage(page, 'ICCID Detail Saved Successfully');
  expect(demo.requests('/sensorise/SensoriseICCIDDetailSave')[0].body).toMatchObject({
    companyid: world.dealerById('north')!.companyId,
    userid: '',
    iccid: secondDevice.iccidNo,
    chassisno: '',
    createdby: 'north',
    createddate: null,
  });
  await expect(page.getByText('1 ticked')).toHaveCount(0);

  await selectRows(page, 'Iccid Number', secondDevice.iccidNo, thirdDevice.iccidNo);
  demo.respondWith(requestPath, { message: 'Busy' }, 1);
  await clickButton(page, 'Request renewal');
  await closeMessage(page, 'Please Contact Support Team');
  await clickButton(page, 'Request renewal');
  await closeMessage(page, 'RSU Request Saved Successfully');
  await expect(page.getByText('Search to see the cards')).toBeVisible();
  const [, { query, body }] = demo.requests(requestPath);
  expect(query).toEqual({ companyid: 'qenta', branchid: 'qenta', dealer: 'north', rsustatus: '' });
  expect(body).toMatchObject([
    { rsurequestid: '', iccidno: secondDevice.iccidNo, imei: secondDevice.imeiNo, createdby: 'north' },
    { rsurequestid: '', iccidno: thirdDevice.iccidNo },
  ]);
  await field(page, 'ICCID').fill(secondDevice.iccidNo);
  await clickButton(page, 'Search');
  await closeMessage(page, 'Rsu Detail not available');

  await openBackOfficePage(page, 'Provider renewal requests');
  await chooseOptions(page, 'Request', world.serviceRequests.at(-1)!.id);
  await clickButton(page, 'Search');
  await row(page, secondDevice.iccidNo).getByRole('checkbox').check();
  await clickButton(page, 'APPROVED');
  await closeMessage(page, 'RSU Request Saved Successfully');
  await clickButton(page, 'Search');
  await expect(row(page, secondDevice.iccidNo)).toContainText('APPROVED');
  await row(page, thirdDevice.iccidNo).getByRole('checkbox').check();
  await clickButton(page, 'REJECTED');
  await closeMessage(page, 'RSU Request Saved Successfully');
  await clickButton(page, 'Search');
  await expect(row(page, thirdDevice.iccidNo)).toContainText('REJECTED');
  await row(page, secondDevice.iccidNo).getByRole('checkbox').check();
  await row(page, thirdDevice.iccidNo).getByRole('checkbox').check();
  await clickButton(page, 'RENEWAL');
  await expect(alert(page)).toContainText(`${thirdDevice.iccidNo}: rejected`);
  await expect(alert(page)).not.toContainText(secondDevice.iccidNo);
  await clickButton(page, 'Cancel');
  await row(page, thirdDevice.iccidNo).getByRole('checkbox').uncheck();
  demo.respondWith('/sensorise/getSensoriseRSU', { message: 'RSU Request Saved Successfully' }, 1);
  await clickButton(page, 'RENEWAL');
  await closeMessage(page, 'RSU Request Saved Successfully');
  await clickButton(page, 'Search');
  await row(page, secondDevice.iccidNo).getByRole('checkbox').check();
  await clickButton(page, 'RENEWAL');
  await closeMessage(page, 'Renewal Saved Successfully');
  expect(demo.requests('/sensorise/getSensoriseRSU').findLast(({ method }) => method === 'POST')).toMatchObject({
    query: { companyid: 'qenta', branchid: 'qenta', updatedby: 'qenta-sa' },
    body: [{ iccid: secondDevice.iccidNo }],
  });

  await openPage(page, 'Renewal batches');
  await clickButton(row(page, '903'), 'View Details');
  await expect(row(page, secondDevice.iccidNo)).toContainText('Open');
  await clickButton(page, 'Close');
  await clickButton(page, 'Update SR status');
  await closeMessage(page, 'SR Status Updated Successfully');
  const download = row(page, '903').getByRole('button', { name: 'Download' });
  const { name, table } = await downloadSpreadsheet(page, download);
  expect([name, table[0][1], table[1][1], table[1][8]]).toEqual([
    'ICCID Details.xlsx',
    'Iccid No',
    secondDevice.iccidNo,
    'Completed',
  ]);
  expect(world.sim(secondDevice.iccidNo)!.validUntil > endDate).toBe(true);

  await openPage(page, 'Renewal report');
  await clickButton(page, 'Search');
  await expect(row(page, secondDevice.iccidNo)).toContainText('Completed');
  await openPage(page, 'ICCID status');
  await field(page, 'ICCID').fill(secondDevice.iccidNo.slice(1));
  await clickButton(page, 'Search');
  await expect(alert(page)).toContainText('Alert!');
  await closeMessage(page, 'Please Check the Iccid Number');
  await field(page, 'ICCID').fill(secondDevice.iccidNo);
  await clickButton(page, 'Search');
  await expect(page.getByText(world.sim(secondDevice.iccidNo)!.validUntil)).toBeVisible();
  await field(page, 'ICCID').fill('89910000000000000000');
  await clickButton(page, 'Search');
  await closeMessage(page, 'Invalid Iccid Number');
  demo.respondWith('/sensorise/getSensoriseICCIDStatus', null, 1);
  await clickButton(page, 'Search');
  await closeMessage(page, 'Invalid Iccid Number');
  await expect(page.getByText(world.sim(secondDevice.iccidNo)!.validUntil)).toHaveCount(0);
});

test('renewal batches can be created from selected cards or a spreadsheet', async ({ page, demo }) => {
  const savePath = '/sensorise/saveSensoriseRSU';
  await openBackOfficePage(page, 'Cards to renew');
  const [firstIccid, secondIccid, thirdIccid] = await readIccids(page);
  await expect(page.getByRole('button', { name: 'Send for renewal' })).toBeDisabled();
  await selectRows(page, 'ICCID NO', secondIccid, firstIccid);
  demo.fail(savePath, 500, 1);
  await clickButton(page, 'Send for renewal');
  await closeMessage(page, 'Please check Renewal batches to see whether the batch was saved');
  // The list has reloaded, so select the rows again.
  await selectRows(page, 'ICCID NO', secondIccid, firstIccid);
  await clickButton(page, 'Send for renewal');
  await confirmRetry(page);
  await closeMessage(page, 'Renewal Saved Successfully');
  expect(demo.requests(savePath)[1]).toMatchObject({
    query: { createdby: 'qenta' },
    body: [{ iccid: secondIccid }, { iccid: firstIccid }],
  });
  await columnFilter(page, 'ICCID NO').fill(firstIccid);
  await expect(row(page, firstIccid)).toHaveCount(0);

  await openPage(page, 'Renewal batches');
  await chooseSpreadsheet(page, [['iccid'], [thirdIccid], [null], [firstIccid]]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Invalid ICCID Number');
  await clickButton(page, 'Remove the file');
  await chooseSpreadsheet(page, [['iccid'], [thirdIccid], [thirdIccid]]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Renewal Saved Successfully');
  expect(demo.requests(savePath).at(-1)!.body).toEqual([{ iccid: thirdIccid }]);
  await expect(row(page, '904')).toContainText('1');
  await expect(page.getByRole('button', { name: 'Upload', exact: true })).toHaveCount(0);

  await openPage(page, 'Renewal card upload');
  await chooseSpreadsheet(page, [
    ['iccidno', 'imeino', 'note'],
    ['1', '2', 7],
  ]);
  await clickButton(page, 'Upload');
  await expect(toast(page)).toContainText('Invalid ICCID Number 1');
  await expect(page.getByText('list.xlsx')).toBeVisible();
  expect(demo.requests('/sensorise/saveSensoriseRSUICCID')[0].body).toEqual([{ iccidno: '1', imeino: '2', note: 7 }]);
});

test("popups of the provider's pages have URLs", async ({ page, demo }) => {
  await openBackOfficePage(page, 'Cards to renew');
  const [firstIccid] = await readIccids(page);
  for (const popup of [
    'senorise-rsu/details',
    'sensorise-rsu-status/rsu-history',
    'sensorice-advance-payment/add-popup',
  ]) {
    await page.goto(`/#/tabs-login/${popup}`);
    await page.waitForURL(url => url.hash === `#/tabs-login/${popup.split('/')[0]}`);
  }
  await page.goto('/#/tabs-login/senorise-rsu/sensorise-renewal');
  await chooseSpreadsheet(page, [['iccid'], [firstIccid]]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Renewal Saved Successfully');
  await expect(row(page.locator('app-sensorise-list'), firstIccid)).toBeVisible();
  await clickButton(page, 'Close');

  await page.goto('/#/tabs-login/rsu-details/renewal-details');
  await field(page, 'ICCID').fill(firstIccid);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please Fill the correct Details');
  expect(demo.requests('/sensorise/SensoriseICCIDDetailSave')).toEqual([]);
});

test('a batch of 20,000 cards can be uploaded, listed and downloaded', async ({ page, demo }) => {
  test.slow();
  const cards = Array.from({ length: 20_000 }, (_, i) => `8991${1e15 + i}0`);
  demo.respondWith('/sensorise/saveSensoriseRSU', { Message: 'Renewal Saved Successfully' });
  await openBackOfficePage(page, 'Renewal batches');
  await chooseSpreadsheet(page, [['iccid'], ...cards.map(card => [card])]);
  await expect(page.getByText('20,000 rows')).toBeVisible({ timeout: 30_000 });
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Renewal Saved Successfully');
  expect(demo.requests('/sensorise/saveSensoriseRSU')[0].body).toHaveLength(20_000);

  demo.respondWith(
    '/sensorise/getSensoriseRSU',
    cards.map((iccidno1, i) => ({ vltd: `VL${i}`, iccidno1, sim1: '', sim2: ',', imei: `${86e13 + i}`, srno: 'SR1' })),
  );
  await clickButton(row(page, '902'), 'View Details');
  await expect(row(page, cards[0])).toBeVisible();
  await clickButton(page, 'Close');
  const { table } = await downloadSpreadsheet(page, row(page, '902').getByRole('button', { name: 'Download' }));
  expect(table).toHaveLength(20_001);
});

test("the provider's products are invoiced, billed and paid, also from an advance payment", async ({
  page,
  demo,
  world,
}) => {
  const iccid = world.devices.findBy('dealerId', 'north')!.iccidNo;
  await openBackOfficePage(page, 'Provider products');
  await field(page, 'Action').fill('Top-up');
  await field(page, 'Product name').fill('Data 1 GB');
  await chooseOptions(page, 'Product in the accounts', 'eSIM renewal 1 year');
  await expect(field(page, 'Price')).toHaveValue('175.5');
  await field(page, 'Price').fill('90');
  await field(page, 'Late fee').fill('five');
  await clickButton(page, 'Save');
  await expect(page.getByText('Please enter a number')).toBeVisible();
  await field(page, 'Late fee').fill('5');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sensorise Product Saved Successfully');
  await clickButton(row(page, 'Data 1 GB'), 'Edit');
  await row(page, 'M2M 2 Year').click();
  await field(page, 'Price').fill('95');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sensorise Product Saved Successfully');
  await expect(row(page, 'Data 1 GB')).toContainText('95');
  await expect(row(page, 'M2M 2 Year')).toContainText('340');

  await openPage(page, 'Provider invoices');
  await clickButton(row(page, 'PV-402'), 'Invoice');
  await closeMessage(page, 'Invoice Document Not Uploaded');
  await field(page, 'Invoice number').fill('PV-500');
  await field(page, 'Amount').fill('950');
  await field(page, 'Units').fill('10');
  await chooseOptions(page, 'Action', 'Suspension');
  await expect(page.getByText('This action has no products')).toBeVisible();
  await chooseOptions(page, 'Action', 'Top-up');
  await chooseOptions(page, 'Product', 'Data 1 GB');
  const scannedDocument = { name: 'scan.txt', mimeType: 'text/plain', buffer: Buffer.from('What was billed') };
  await field(page, 'Invoice document').setInputFiles(scannedDocument);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sensorise Invoice Saved Successfully');
  const documentWindow = page.waitForEvent('popup');
  await clickButton(row(page, 'PV-500'), 'Invoice');
  await expect((await documentWindow).getByText('What was billed')).toBeVisible();
  await clickButton(row(page, 'PV-500'), 'Edit');
  await expect(field(page, 'Amount')).toHaveValue('950');
  await field(page, 'Amount').fill('900');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sensorise Invoice Saved Successfully');
  const sentInvoices = demo
    .requests('/sensorise/saveSensoriseInvoiceDetails')
    .map(({ body }) => (body as { data: object }).data);
  expect(sentInvoices).toMatchObject([
    { headerid: '' },
    { headerid: '3', invoiceamount: '900', productname: 'Data 1 GB' },
  ]);

  demo.respondWith('/sensorise/getSensoriseActionDetails', ['Top-up'], 1);
  await openPage(page, 'Provider bills');
  const pendingButton = (count: number) => page.getByRole('button', { name: `Pending ${count}` });
  await expect(pendingButton(2)).toBeVisible();
  await field(page, 'Bill number').fill('SB/9');
  await chooseOptions(page, 'Action', 'Top-up');
  await chooseOptions(page, 'Product', 'Data 1 GB');
  await field(page, 'Units').fill('1,000');
  for (const [password, message] of [
    ['guess', 'Invalid User Id or Password'],
    ['dealer-demo', 'Sensorise Invoice Saved Successfully'],
  ]) {
    await clickButton(page, 'Approve');
    await logInToAccounts(page, password);
    await closeMessage(page, message);
  }
  expect(demo.requests('/sensorise/saveSensoriseBillsApproved')[1]).toMatchObject({
    query: { billno: 'SB/9', username: 'qenta-sa', password: 'dealer-demo' },
    body: { quantity: '1000', actionname: 'Top-up', productname: 'Data 1 GB' },
  });
  await pendingButton(3).click();
  await clickButton(row(page, 'SB/9'), 'Generate invoice');
  await logInToAccounts(page);
  await closeMessage(page, 'Sensorise Invoice Saved Successfully');
  await expect(row(page, 'SB/9')).toHaveCount(0);

  demo.respondWith('/sensorise/getSensoriseAdvanceBalanceAmount', null, 1);
  await openPage(page, 'Advance payments');
  await expect(page.getByText('Balance 0.00')).toBeVisible();
  await clickButton(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to Edit');
  await page.getByRole('tab', { name: 'Renewals' }).click();
  await clickButton(page, 'Add');
  await expect(field(page, 'Date')).toBeFocused();
  const today = await field(page, 'Date').inputValue();
  await page.keyboard.press('Backspace');
  await field(page, 'UTR number').fill('UTR7');
  await field(page, 'Remarks').fill('For March');
  await field(page, 'Amount').fill('1,000');
  await expect(page.getByText('Please complete this entry')).toBeVisible();
  await field(page, 'Date').fill(today);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Saved Successfully');
  await expect(page.getByText('Balance 21,000.00')).toBeVisible();

  await openPage(page, 'Provider payments');
  await expect(page.getByRole('button', { name: 'Delete payments' })).toHaveCount(0);
  await field(page, 'SR number').fill('SR7007');
  const columns = ['IccID', 'UTR No', 'Invoice_No', 'Request_DATE\r\n(DDMMYY)', 'Price', 'Other'];
  const rows = [
    ['Payments'],
    columns,
    [iccid, 'UTR7', 'PV-500', 46082, 95, 1],
    [iccid, 'UTR7', 'PV-501', 50326, '1,800.00', null],
    [null, 'UTR7', null, null, 0, null],
  ];
  const fileInput = page.locator('input[type=file]');
  await fileInput.setInputFiles(
    await createSpreadsheet('payments.xlsx', [...rows, [null, null, null, null, 1895]], 'SRXXXXXX'),
  );
  await closeMessage(page, 'Row 6 has nothing but a price');
  const payments = await createSpreadsheet('payments.xlsx', rows, 'SRXXXXXX');
  await fileInput.setInputFiles(payments);
  await expect(page.getByText('3 rows')).toBeVisible();
  await clickButton(page, 'Clear');
  await expect(page.getByText('3 rows')).toHaveCount(0);
  await field(page, 'SR number').fill('SR7007');
  await fileInput.setInputFiles(payments);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Record Saved Successfully');
  expect(demo.requests('/sensorise/saveSensoriseRSUPayment')[0]).toMatchObject({
    query: { srno: 'SR7007', createdby: 'qenta' },
    body: [
      { UTR_No: 'UTR7', Invoice_No: 'PV-500', IccID: iccid, Request_DATE: 46082, Price: '95' },
      { Invoice_No: 'PV-501', Request_DATE: 50326, Price: '1800.00' },
      { UTR_No: 'UTR7', Price: '0' },
    ],
  });
  await expect(row(page, 'PV-500')).toContainText('2026-03-01');
  await expect(row(page, 'PV-501')).toContainText('2026-03-05');

  // Some servers leave out the purpose when they list payments by purpose, and add a time to the date.
  await page.route('**/getSensoriseAdvancePaymentDetailsByPurpose*', async route => {
    const response = await route.fetch();
    const payments = (await response.json()) as object[];
    await route.fulfill({
      response,
      json: payments.map(payment => ({ ...payment, utrdate: `${today} 00:00:00`, utrpurpose: undefined })),
    });
  });
  await openPage(page, 'Advance payments');
  await page.getByRole('tab', { name: 'Renewals' }).click();
  await expect(row(page, 'UTR7')).toContainText('-895.00');
  await row(page, 'UTR7').click();
  await clickButton(page, 'Edit');
  await field(page, 'Amount').fill('1100');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Updated Successfully');
  expect(demo.requests('/sensorise/saveSensoriseAdvancePaymentDetails')[1].body).toMatchObject({
    utrdate: today,
    utrpurpose: 'renewal',
  });
  await expect(page.getByRole('tab', { name: 'New cards' })).toHaveAttribute('aria-selected', 'true');

  await openPage(page, 'Provider payments');
  await field(page, 'SR number').fill('SR7007');
  demo.respondWith('/sensorise/deleteSensoriseRSUPayment', { message: 'Record Not Deleted Successfully' }, 1);
  for (const message of ['Record Not Deleted Successfully', 'Record Deleted Successfully']) {
    await clickButton(page, 'Delete payments');
    await confirm(page, 'Are you sure you want to Delete?');
    await closeMessage(page, message);
  }
  await expect(row(page, 'PV-500')).toHaveCount(0);
});
