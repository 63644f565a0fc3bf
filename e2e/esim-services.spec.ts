import { expect, field, logInDealer, openPage, press, read, row, test, written } from './fixtures';

test('a dealer finds his requests, and takes one device out, or the whole request back', async ({
  page,
  demo,
  world,
}) => {
  const own = world.requests.of('kind', 'extendoneyear').filter(({ dealerId }) => dealerId === 'north');
  const waiting = own.find(({ id }) => world.services.of('requestId', id).every(({ activated }) => !activated))!;
  const [first, second] = world.services.of('requestId', waiting.id);
  await logInDealer(page);

  await openPage(page, 'Extensions by device');
  const { name, table } = await written(page, page.getByRole('button', { name: 'Export' }));
  expect([name, table.length]).toEqual([
    'Extend One Year Request.xlsx',
    own.flatMap(({ id }) => world.services.of('requestId', id)).length + 1,
  ]);
  await press(row(page, first.imeiNo), 'Remove');
  await read(page, 'Are you sure want to Remove?');
  await read(page, 'Extend One Year Request Removed Successfully');
  await expect(row(page, first.imeiNo)).toHaveCount(0);
  expect(demo.requests('/esim/getDealerExtendOneYearAll')[0].query).toEqual({ companyid: 'qenta', dealer: 'north' });

  await page.goto('/#/tabs-login/device-extend-one-year-request/view');
  await page.waitForURL(/request$/);
  await expect(row(page, waiting.id)).toContainText('north');
  await expect(row(page, 'brenk-sa')).toHaveCount(0);
  await press(row(page, waiting.id), 'View');
  await expect(row(page, second.imeiNo)).toBeVisible();
  await expect(row(page, first.imeiNo)).toHaveCount(0);
  await press(page, 'Close');
  await press(row(page, waiting.id), 'Remove');
  await read(page, 'Are you sure you want to delete?');
  await read(page, 'Extend One Year Request Removed Successfully');
  expect(world.requests).not.toContain(waiting);
});

test('the back office records which top-ups and extensions have been carried out', async ({ page, demo, world }) => {
  const of = (kind: string, isDone: boolean) =>
    world.services.filter(({ request, activated }) => request.kind === kind && !!activated === isDone);
  const [[done], waiting] = [of('topup', true), of('topup', false)];
  await logInDealer(page, 'qenta-sa');
  await openPage(page, 'Top-up status');

  await row(page, done.imeiNo).getByRole('checkbox').click({ force: true });
  await read(page, 'Already Activated This IMEI No');
  await expect(page.getByRole('button', { name: 'Update statuses' })).toHaveCount(0);
  await press(row(page, done.imeiNo), 'Status Update');
  await read(page, 'Already Activated This IMEI No');

  await press(row(page, waiting[0].imeiNo), 'Status Update');
  await expect(field(page, 'Topup Requested')).toHaveValue('3 Month');
  await field(page, 'Comment').fill('Topped up');
  demo.answer('/esim/saveEsimTopupStatus', { message: 'Network is busy' }, 1);
  await press(page, 'Save');
  await read(page, 'Network is busy');
  await press(page, 'Save');
  await read(page, 'Topup Status Updated Successfully');
  expect(waiting[0].status).toBe('Active');
  expect(demo.requests('/esim/saveEsimTopupStatus')[1].body).toEqual({
    topuprequestid: waiting[0].request.id,
    iccidno: world.device(waiting[0].imeiNo)!.iccidNo,
    topupvaliditymonth: '3 Month',
    comment: 'Topped up',
    createdby: 'qenta-sa',
  });

  await press(row(page, waiting[0].imeiNo), 'Status Update');
  await read(page, 'Already Activated This IMEI No');
  await page.getByRole('columnheader').getByRole('checkbox').click();
  await press(page, 'Update statuses');
  await field(page, 'Comment').fill('All of them');
  await press(page, 'Save');
  await read(page, 'Topup Status Updated Successfully');
  expect(of('topup', false)).toEqual([]);
  const { body } = demo.requests('/esim/saveEsimBulkTopupStatus')[0];
  expect(body).toHaveLength(waiting.length - 1);
  expect(body).toContainEqual(expect.objectContaining({ imei: waiting[1].imeiNo, createdby: waiting[1].by }));

  const [replaced, extended] = of('extendoneyear', false);
  world.device(replaced.imeiNo)!.replacedBy = extended.imeiNo;
  await openPage(page, 'Extension status');
  await expect(page.getByRole('columnheader').getByRole('checkbox')).toHaveCount(0);
  await press(row(page, replaced.imeiNo), 'Status Update');
  await read(page, 'Device Already Replaced');
  await press(row(page, extended.imeiNo), 'Status Update');
  await field(page, 'Comment').fill('A year more');
  await press(page, 'Save');
  await read(page, 'Extend One Year Status Updated Successfully');
  expect(extended.status).toBe('Active');
});
