import {
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  expect,
  field,
  logInBackOffice,
  logInDealer,
  row,
  test,
} from './fixtures';

test("the provider's cards are bought, built into devices, packed and sold", async ({ page, demo }) => {
  const cards = ['89910000000000000001', '89910000000000000002'];
  const imeis = ['860000000000001', '860000000000002'];
  await page.clock.setFixedTime('2026-03-07T09:05:00');
  await logInBackOffice(page);
  await clickButton(page, 'Provider purchases');
  await expect(field(page, 'Order time')).toHaveValue('9:5');
  await field(page, 'Order number').fill('SN/1');
  await field(page, 'Order quantity').fill('10');
  await clickButton(page, 'Save');
  await closeMessage(page, "check your excell file,don't enter blank spaces");
  await chooseSpreadsheet(page, [['iccidno'], ...cards.map(card => [card])]);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Purchase Saved Successfully');
  const [purchase] = demo.requests('/sensorise/saveSensorisePurchase');
  expect(purchase.query).toMatchObject({ orderno: 'SN/1', orderdate: '2026-03-07', ordertime: '9:5' });
  expect(purchase.body).toMatchObject([{ iccidno1: cards[0], createdby: 'qenta-sa', updatedby: null }, {}]);
  for (const [password, message] of [
    ['guess', 'Incorrect Password'],
    ['sr-demo', 'SR Status Saved Successfully'],
  ]) {
    await clickButton(page, 'Update SR status');
    await page.getByPlaceholder('Enter the Password').fill(password);
    await clickButton(page, 'Ok');
    await closeMessage(page, message);
  }
  expect(demo.requests('/sensorise/updateSensoriseSRStatus')).toHaveLength(1);

  await clickButton(page, 'Manufacture');
  await chooseOptions(page, 'Purchase order', 'SN/1');
  await field(page, 'Quantity').fill('2');
  await chooseOptions(page, 'Manufacturing unit', 'Plant b');
  await chooseSpreadsheet(page, [['iccidno', 'imei'], ...cards.map((card, i) => [card, imeis[i]])]);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Manufacture Saved Sucessfully');
  expect(demo.requests('/sensorise/saveSensoriseManufacture')[0].query).toMatchObject({ mfgunit: 'PLANT B' });

  await clickButton(page, 'Provider boxes');
  await clickButton(page, 'Add box');
  await chooseOptions(page, 'Device model', 'NV20');
  for (const [imei, refusal] of [
    ['', 'Enter the Imei Number'],
    ['1', 'Invalid IMEI'],
    [imeis[0], ''],
    [imeis[0], 'Imei No Already Assigned'],
    [imeis[1], ''],
  ]) {
    await field(page, 'Imei Number').fill(imei);
    await clickButton(page, 'Add');
    if (refusal) await closeMessage(page, refusal);
    else await expect(field(page, 'Imei Number')).toHaveValue('');
  }
  await clickButton(page, 'Save');
  await closeMessage(page, 'Production Added Succesfully');
  expect(demo.requests('/sensorise/saveSensoriseProduction')[0].body).toMatchObject({
    serialno: 200100,
    quantity: 2,
    createddate: null,
    updatedby: 'qenta-sa',
    salesdetail: cards.map((iccidno, i) => ({ imei: imeis[i], iccidno, vltdsno: expect.stringMatching(/^VL/) })),
  });
  await row(page, '200100').getByRole('button', { name: 'View Detail' }).click();
  await expect(row(page, imeis[1])).toContainText(cards[1]);
  await clickButton(page, 'Close');

  await clickButton(page, 'Provider box sales');
  await clickButton(page, 'Add sale');
  await chooseOptions(page, 'Distributor', 'north');
  await field(page, 'Sales quantity').fill('2');
  await field(page, 'Invoice number').fill('SI/1');
  await page.keyboard.press('Enter');
  await field(page, 'Serial Number').fill('100001');
  await clickButton(page, 'Add');
  await closeMessage(page, 'Serial No Already Exists');
  await field(page, 'Serial Number').fill('200100');
  demo.fail('/sensorise/getSensoriseSerialNoValidation', 500, 1);
  await clickButton(page, 'Add');
  await closeMessage(page, 'The server did not answer');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please press “Add” to include the line you have typed');
  await clickButton(page, 'Add');
  await expect(row(page, '200100')).toBeVisible();
  await field(page, 'Serial Number').fill('100001');
  await clickButton(page, 'Add');
  await closeMessage(page, 'Serial No Already Exists');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Sales Details Added Succesfully');
  expect(demo.requests('/sensorise/saveSensoriseSales')[0].body).toMatchObject({
    createdby: null,
    updatedby: 'null',
    salesdetail: [{ serialno: '200100' }],
  });
  await row(page, 'SI/1').getByRole('button', { name: 'View Detail' }).click();
  await row(page, '200100').getByRole('button', { name: 'View Detail' }).click();
  await expect(row(page, cards[0])).toContainText(imeis[0]);

  await logInDealer(page, 'north');
  await clickButton(page, 'CA request');
  await chooseOptions(page, 'Invoice', 'SI/1');
  for (const imei of imeis) await row(page, imei).getByRole('checkbox').check();
  await clickButton(page, 'Request activation');
  await closeMessage(page, 'CA Request Saved Successfully');
});

test('a dealer requests the activation of some devices from a box', async ({ page, demo, world }) => {
  const [firstBox, , secondBox] = world.boxes.filterBy('invoiceNo', 'QI-1011');
  const [requestedDevice] = world.devices.filterBy('boxNo', secondBox.boxNo);
  await logInDealer(page, 'north');
  await clickButton(page, 'CA request');
  await chooseOptions(page, 'Invoice', 'QI-1011');
  await expect(row(page, world.devices.filterBy('boxNo', firstBox.boxNo)[0].imeiNo)).toBeVisible();
  await chooseOptions(page, 'Box', secondBox.boxNo);
  await expect(row(page, world.devices.filterBy('boxNo', firstBox.boxNo)[0].imeiNo)).toHaveCount(0);
  await row(page, requestedDevice.imeiNo).getByRole('checkbox').check();

  demo.respondWith('/sensorise/saveSensoriseCARequest', { message: 'No' }, 1);
  await clickButton(page, 'Request activation');
  await closeMessage(page, 'Please Contact Support Team');
  await clickButton(page, 'Request activation');
  await closeMessage(page, 'CA Request Saved Successfully');
  await expect(page.getByText('Choose an invoice')).toBeVisible();
  expect(demo.requests('/sensorise/saveSensoriseCARequest')[1].body).toEqual([
    {
      carequestid: '',
      iccidno: requestedDevice.iccidNo,
      vltdsno: requestedDevice.vltdNo,
      imei: requestedDevice.imeiNo,
      carequestdate: null,
      createdby: 'north',
      createddate: null,
      updatedby: 'north',
      updateddate: null,
    },
  ]);
});
