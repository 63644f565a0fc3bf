import type { Page } from '@playwright/test';
import {
  alert,
  clickButton,
  closeMessage,
  confirmRetry,
  downloadSpreadsheet,
  expect,
  holdRequest,
  logIn,
  row,
  setSessionValues,
  test,
  toast,
} from './fixtures';

async function openOperators(page: Page) {
  await logIn(page);
  await page.goto('/#/manage-fleet/operators');
  await expect(page.getByText('Suresh Gowda')).toBeVisible();
}

async function fillFields(page: Page, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await page.getByLabel(label).fill(text);
}

test('operators are added, edited and deleted in a grid', async ({ page, demo }) => {
  await openOperators(page);
  await clickButton(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to edit');

  await clickButton(page, 'Add');
  const texts = {
    'Operator name': 'Lata Nair',
    'Contact number': '9000000201',
    Address: '4 Copper Road',
    City: 'Tulsihalli',
  };
  await fillFields(page, { ...texts, 'Licence number': 'KA-77', 'Licence expiry': '2040-01-31', Country: 'India' });
  await clickButton(page, 'Save');
  await expect(alert(page)).toContainText('Operator Mobile No Already Exists');
  await clickButton(page, 'Ok');
  await fillFields(page, { 'Contact number': '9000000777' });
  demo.respondWith('/operator/addOperatorInfo', 'failed', 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'failed');
  demo.respondWith('/operator/addOperatorInfo', '', 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please check the list to see whether it was saved');
  // Some servers wrap the success message in an object.
  await page.route('**/operator/addOperatorInfo', async route => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { message: await response.text() } });
  });
  await clickButton(page, 'Save');
  await confirmRetry(page);
  await expect(toast(page)).toContainText('Operator added succesfully');
  const { body: addedOperator } = demo.requests('/operator/addOperatorInfo').at(-1)!;
  expect(addedOperator).toMatchObject({ operatorId: '', optId: false, compnyID: 'acme', country: 'India' });
  expect(Object.keys(addedOperator as object)).not.toContain('emailId');

  await row(page, 'Lata Nair').getByText('9000000777').click();
  const releaseCountries = await holdRequest(page, '/login/getPreferences?key=countries');
  await clickButton(page, 'Edit');
  await fillFields(page, { 'Contact number': '9000000778', Country: 'Malaysia' });
  // The form doesn't know this country yet, and must not send the previous one.
  await clickButton(page, 'Save');
  await expect(page.getByText('Please choose from the list')).toBeVisible();
  releaseCountries();
  await expect(page.getByText('Please choose from the list')).toBeHidden();
  await clickButton(page, 'Save');
  await expect(row(page, 'Lata Nair')).toContainText('9000000778');
  expect(demo.requests('/operator/updateOperatorInfo')[0].body).toMatchObject({
    cntctNo: '9000000778',
    country: 'Malaysia',
    faxNo: '9000000777',
    operatorId: expect.stringMatching(/^\d+$/),
  });

  for (const [name, message] of [
    ['Farida Khan', 'Associated operator cannot be deleted'],
    ['Lata Nair', 'Deleted successfully'],
  ]) {
    await row(page, name).getByText(name).click();
    await clickButton(page, 'Delete');
    await expect(alert(page)).toContainText('Are you sure you want to delete?');
    await clickButton(page, 'Ok');
    await expect(toast(page)).toContainText(message);
  }
  await expect(row(page, 'Lata Nair')).toBeHidden();
  await clickButton(page, 'Delete');
  await expect(toast(page)).toContainText('Please select a row to delete');

  await setSessionValues(page, { mainMenu: '["Operators"]' });
  await expect(page.getByRole('button', { name: 'Delete' })).toBeHidden();
});

test("exported operators include the plate number, and can't be exported if the list fails to load", async ({
  page,
  demo,
}) => {
  demo.fail('/operator/operatorinfo', 503, 1);
  await logIn(page);
  await page.goto('/#/manage-fleet/operators');
  await expect(page.getByText('The list could not be loaded.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Excel' })).toBeDisabled();
  await clickButton(page, 'Try again');
  await expect(row(page, 'Joseph Mathew').getByRole('gridcell', { name: '----' })).toHaveCount(2);

  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(name).toBe('Operator.xlsx');
  expect(table[0]).toContain('Plate No');
  expect(table.find(([name]) => name === 'Farida Khan')![4]).toBeTruthy();

  const pdfDownload = page.waitForEvent('download');
  await clickButton(page, 'PDF');
  expect((await pdfDownload).suggestedFilename()).toBe('Operator_List.pdf');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('operators are shown as cards, and a tap opens one for editing', async ({ page }) => {
    await openOperators(page);
    const card = page.locator('app-card', { hasText: 'Joseph Mathew' });
    await expect(card).toContainText('-NA-');
    await card.click();
    await expect(page.getByLabel('E-mail')).toHaveValue('');
    await clickButton(page, 'Delete');
    await clickButton(page, 'Ok');
    await expect(card).toBeHidden();
  });
});
