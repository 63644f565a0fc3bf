import { choose, expect, logInDealer, press, row, test } from './fixtures';

test('a dealer asks for the activation of some devices of a box', async ({ page, demo, world }) => {
  const [first, , second] = world.boxes.of('invoiceNo', 'QI-1011');
  const [asked] = world.devices.of('boxNo', second.no);
  await logInDealer(page, 'north');
  await press(page, 'CA request');
  await choose(page, 'Invoice', 'QI-1011');
  await expect(row(page, world.devices.of('boxNo', first.no)[0].imeiNo)).toBeVisible();
  await choose(page, 'Box', second.no);
  await expect(row(page, world.devices.of('boxNo', first.no)[0].imeiNo)).toHaveCount(0);
  await row(page, asked.imeiNo).getByRole('checkbox').check();

  demo.answer('/sensorise/saveSensoriseCARequest', { message: 'No' }, 1);
  await press(page, 'Request activation');
  await expect(page.getByText('Please Contact Support Team')).toBeVisible();
  await press(page, 'Ok');
  await press(page, 'Request activation');
  await expect(page.getByText('CA Request Saved Successfully')).toBeVisible();
  await expect(page.getByText('Choose an invoice')).toBeVisible();
  expect(demo.requests('/sensorise/saveSensoriseCARequest')[1].body).toEqual([
    {
      carequestid: '',
      iccidno: asked.iccidNo,
      vltdsno: asked.vltdNo,
      imei: asked.imeiNo,
      carequestdate: null,
      createdby: 'north',
      createddate: null,
      updatedby: 'north',
      updateddate: null,
    },
  ]);
});
