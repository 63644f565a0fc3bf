import {
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  downloadSpreadsheet,
  expect,
  field,
  logIn,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

test.use({ edition: 'FMS' });

test('the inventory is filled from a spreadsheet, and job cards use its spare parts', async ({ page, demo, world }) => {
  const { plateNo } = world.fleet('haulage')[0].record;
  await logIn(page, 'haulage');
  await openPage(page, 'Inventory');
  await chooseSpreadsheet(page, [
    ['itemno', 'description', 'actualamount'],
    ['SP-2001', 'Wiper blade', 12.75],
    ['SP-2002', 'Washer', null],
    ['SP-2003', 'Washer', 4],
  ]);
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Inventory Upload Sucessfully');
  await expect(row(page, 'Wiper blade')).toContainText('---');
  expect(demo.requests('/inventorymaster/fmsSaveInventoryMaster')[0].body).toEqual([
    expect.objectContaining({
      companyid: 'haulage',
      itemno: 'SP-2001',
      actualamount: '12.75',
      remarks: 'undefined',
      facode: '',
      status: true,
      createdby: 'haulage',
    }),
    expect.objectContaining({ itemno: 'SP-2002', actualamount: 'undefined' }),
    expect.objectContaining({ itemno: 'SP-2003' }),
  ]);
  await chooseSpreadsheet(page, [
    ['itemno', 'quantity'],
    ['SP-2004', 7],
    [null, 7],
  ]);
  await expect(toast(page)).toContainText('Row 3 has no item');
  await chooseSpreadsheet(page, [
    ['facode', 'assetdescrption'],
    ['FA-11', null],
    [null, 'Tyre press'],
  ]);
  await clickButton(page, 'Send');
  await expect(row(page, 'Tyre press')).toBeVisible();

  await openPage(page, 'Job cards');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Vehicle', plateNo);
  for (const [label, text] of Object.entries({
    'Work location': 'Yard',
    'Received by': 'Farida',
    'Terms of service': 'Own fleet',
    'Work description': 'Wipers changed',
    'Customer name': 'Mill Lane',
    'Customer phone': '9000000100',
    'Customer e-mail': 'yard@haulage.example',
    'Service person': 'Joseph',
    'Service person’s phone': '9000000203',
    'Completed by': 'Joseph',
    'Labour cost': '450',
    Ordered: '2024-03-05T14:30',
    'Expected start': '2024-03-05T15:00',
    'Expected end': '2024-03-05T16:00',
    Completed: '2024-03-05T16:10',
  }))
    await field(page, label).fill(text);
  await chooseOptions(page, 'Spare part', 'Wiper blade');
  await expect(field(page, 'Rate')).toHaveValue('12.75');
  await chooseOptions(page, 'Spare part', 'Washer, SP-2002');
  await expect(field(page, 'Rate')).toHaveValue('');
  await chooseOptions(page, 'Spare part', 'Wiper blade');
  const sparePart = page.getByRole('combobox', { name: 'Spare part' });
  await sparePart.click();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('listbox')).toHaveCount(0);
  await expect(sparePart).toHaveValue('Wiper blade');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Please press “Add” to include the line you have typed');
  await field(page, 'Quantity').fill('2');
  await field(page, 'Quantity').press('Enter');
  // Several parts match this text. The app must not add a line without a name.
  await sparePart.fill('Washer');
  await field(page, 'Rate').fill('4');
  await field(page, 'Quantity').fill('3');
  await clickButton(page.locator('app-spare-parts'), 'Add');
  await expect(page.getByText('Please choose from the list')).toBeVisible();
  await field(page, 'Quantity').fill('');
  await chooseOptions(page, 'Spare part', 'Washer, SP-2003');
  await expect(field(page, 'Rate')).toHaveValue('4');
  await field(page, 'Rate').fill('');
  await field(page, 'Rate').pressSequentially('1,250,000');
  await clickButton(page.locator('app-spare-parts'), 'Add');
  await expect(toast(page)).toContainText('Please Enter the Fields');
  await field(page, 'Quantity').fill('3');
  await clickButton(page.locator('app-spare-parts'), 'Add');
  await expect(row(page, 'Total')).toContainText('3,750,024');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Job Card Saved Successfully');

  const card = row(page, 'Own fleet').first();
  await expect(card).toContainText(plateNo);
  await card.getByText(plateNo).click();
  await clickButton(page, 'Edit');
  await field(page, 'Rate').fill('5');
  await page.keyboard.press('Escape');
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  await field(page, 'Rate').fill('');
  await clickButton(row(page, 'Wiper blade').last(), 'Delete');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Job Card Updated Successfully');
  const [addedCard, changedCard] = demo.requests('/jobcard/fmsSaveJobCard').map(({ body }) => body);
  expect(addedCard).toMatchObject({ jobno: '', jobdatetime: '2024-03-05 14:30', totalcost: 3750024, updatedby: null });
  expect(changedCard).toMatchObject({
    totalcost: 3750000,
    jobdatetime: '2024-03-05 14:30',
    createdby: null,
    fmsJobInventory: [
      {
        vin: plateNo,
        spareparts: 'Washer, SP-2003',
        rate: '1250000',
        quantity: '3',
        createdby: null,
        updatedby: 'haulage',
      },
    ],
  });

  const { table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(table[0].slice(-2)).toEqual(['Labour Cost', 'Total Cost']);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });

  test("a spare part doesn't stay in its field after a tap on “Add”", async ({ page }) => {
    await logIn(page, 'haulage');
    await page.goto('/#/job-card-details');
    await clickButton(page, 'Add');
    await field(page, 'Quantity').fill('2');
    await field(page, 'Spare part').fill('Engine');
    await page.locator('app-spare-parts').getByRole('button', { name: 'Add' }).tap();
    await expect(page.getByRole('gridcell', { name: 'Engine oil, 5 l' })).toBeVisible();
    await expect(field(page, 'Spare part')).toHaveValue('');
  });
});
