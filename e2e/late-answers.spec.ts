import { alert, choose, expect, field, hold, openOffice, press, read, row, test } from './fixtures.ts';

// What people type and press while an answer is still on its way, at their own pace.
const pause = { delay: 100 };

test('a form that is being saved rests, and after a refusal the cursor is where it was', async ({ page }) => {
  const path = '/esim/saveEsimTrasnsportDetails';
  await openOffice(page, 'eSIM transports');
  await press(page, 'Add');
  await choose(page, 'Dealer', 'brenk-sa');
  await choose(page, 'Invoice', 'QI-2002');
  await field(page, 'Transport number').fill('RL7701');
  const amount = field(page, 'Amount');
  await amount.fill('100');
  for (const send of [() => press(page, 'Save'), () => amount.press('Enter')]) {
    const letGo = await hold(page, path);
    await send();
    await page.keyboard.type('0', pause);
    await amount.click({ force: true });
    await page.keyboard.type('0', pause);
    await expect(amount).toHaveValue('100');
    letGo();
    await read(page, 'Transport Detail already persiste');
    await expect(amount).toBeFocused();
  }
  await page.mouse.click(20, 20);
  await expect(alert(page)).toContainText('Leave without saving?');
  await press(page, 'Stay');
  await amount.press('End');
  await page.keyboard.type('0', pause);
  await field(page, 'Transport number').fill('RL9000');
  await press(page, 'Save');
  await read(page, 'Transport Detail Saved Successfully');
  await expect(row(page, 'RL9000')).toContainText('1,000.00');
});

test('a form on a page is emptied by its own answer alone', async ({ page }) => {
  await openOffice(page, 'eSIM sales invoices');
  await row(page, 'QI-2002').getByRole('button', { name: 'Edit' }).click();
  const amount = field(page, 'Amount');
  await amount.fill('100');
  const letGo = await hold(page, '/esim/saveEsimSalesInvoiceHeader');
  await press(page, 'Save');
  await amount.click({ force: true });
  await page.keyboard.type('0', pause);
  await expect(amount).toHaveValue('100');
  letGo();
  await read(page, 'Sales Invoice Saved Successfully');
  await expect(amount).toHaveValue('');
  await expect(row(page, 'QI-2002')).toContainText('100.00');
});
