import type { Page } from '@playwright/test';
import { alert, expect, logInDealer, press, row, sheet, test } from './fixtures';

const field = (page: Page, label: string) => page.getByLabel(label, { exact: true });
/** Reads a message, and puts it away. */
async function read(page: Page, text: string, button = 'Ok') {
  await expect(alert(page)).toContainText(text);
  await press(page, button);
  await expect(page.locator('ion-alert', { hasText: text })).toHaveCount(0);
}

test('the back office follows a card from stage to stage, and corrects it', async ({ page, demo, world }) => {
  const waiting = world.services.find(({ activated, stage }) => !activated && !stage)!;
  const { imeiNo, request } = waiting;
  const { iccidNo } = world.device(imeiNo)!;
  await logInDealer(page, 'qenta-sa');
  await press(page, 'Card status');
  await field(page, 'IMEI').fill('1');
  await press(page, 'Search');
  await read(page, 'Invalid IMEI No');

  await field(page, 'IMEI').fill(imeiNo);
  await press(page, 'Search');
  await row(page, iccidNo).click();
  await press(page, 'Update status');
  await field(page, 'Comment').fill('Papers complete');
  await press(page, 'Save');
  await read(page, 'Esim CA Status Saved Successfully');
  expect(demo.requests('/esim/saveEsimCAStatus')[0].body).toMatchObject({ iccidno: iccidNo, cardenddate: '' });
  await expect(row(page, iccidNo)).toContainText(waiting.ends);

  await press(page, 'Comments');
  await expect(row(page, 'Papers complete')).toBeVisible();
  await page.getByRole('textbox', { name: 'Comment' }).fill('Called back');
  await press(page, 'Save');
  await read(page, 'Esim CA Comment Saved Successfully');

  // Another stage is searched by itself; what it refuses leaves no rows that a change could hit.
  await field(page, 'Stage').selectOption('Renewal 2');
  await read(page, 'This IMEI has no renewal 2 request');
  await expect(page.getByRole('button', { name: 'Remove IMEI' })).toHaveCount(0);

  await field(page, 'Stage').selectOption('CA');
  await press(page, 'Remove IMEI');
  await read(page, 'Do you want to Remove this IMEI?', 'yes');
  await field(page, 'Password').fill('wrong');
  await press(page, 'Remove');
  await read(page, 'Invalid Password.');
  expect(demo.requests('/esim/deleteEsimCARequestimei')).toEqual([]);
  await field(page, 'Password').fill('card-demo');
  await press(page, 'Remove');
  await read(page, 'CA Requested IMEI Removed Successfully');
  expect(world.services.of('requestId', request.id).some(service => service.imeiNo === imeiNo)).toBe(false);
});

test('statuses of many cards come from a spreadsheet, for the stage in sight', async ({ page, demo, world }) => {
  const { imeiNo } = world.services.find(({ activated, stage }) => !activated && stage === 1)!;
  await logInDealer(page, 'qenta-sa');
  await press(page, 'Card status');
  await field(page, 'Stage').selectOption('Renewal 1');
  const columns = ['imeino', 'cardactivationdate', 'cardenddate', 'cardstatus', 'comment'];
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles(await sheet('list.xlsx', [columns, [imeiNo, '2026-01-02', null, 'Active', 'Paid']]));
  await press(page, 'Upload');
  await read(page, 'Esim Renewal Status Saved Successfully');
  const [{ query, body }] = demo.requests('/esim/saveEsimRenewalStatusUpdate');
  expect(query).toMatchObject({ renewalno: '1' });
  expect(body).toEqual([{ imeino: imeiNo, cardactivationdate: '2026-01-02', cardstatus: 'Active', comment: 'Paid' }]);
});
