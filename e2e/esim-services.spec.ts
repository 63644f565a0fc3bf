import { expect, logInDealer, openPage, press, read, row, test, written } from './fixtures';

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
