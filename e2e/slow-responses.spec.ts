import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  confirmRetry,
  expect,
  field,
  holdRequest,
  logIn,
  logInBackOffice,
  logOut,
  loseResponse,
  openBackOfficePage,
  openEditForm,
  openPage,
  row,
  test,
  toast,
  waitOutDoubleClick,
} from './fixtures.ts';

// Keystroke delay that simulates a user who keeps typing while a response is pending.
const typingSpeed = { delay: 100 };

test('a form is locked while it saves, and keeps the focus after a refusal', async ({ page }) => {
  const path = '/esim/saveEsimTrasnsportDetails';
  await openBackOfficePage(page, 'eSIM transports');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Dealer', 'brenk-sa');
  await chooseOptions(page, 'Invoice', 'QI-2002');
  await field(page, 'Transport number').fill('RL7701');
  const amount = field(page, 'Amount');
  await amount.fill('100');
  for (const saveForm of [() => clickButton(page, 'Save'), () => amount.press('Enter')]) {
    const release = await holdRequest(page, path);
    await saveForm();
    await page.waitForTimeout(typingSpeed.delay);
    await page.keyboard.type('0', typingSpeed);
    await amount.click({ force: true });
    await page.keyboard.type('0', typingSpeed);
    await expect(amount).toHaveValue('100');
    // Escape is ignored while the popup is saving, so the popup is still open after the refusal.
    await page.keyboard.press('Escape');
    release();
    await closeMessage(page, 'Transport Detail already persiste');
    await expect(amount).toBeFocused();
  }
  await page.mouse.click(20, 20);
  await expect(alert(page)).toContainText('Leave without saving?');
  await clickButton(page, 'Stay');
  await expect(amount).toBeFocused();
  await amount.press('End');
  await page.keyboard.type('0', typingSpeed);
  await field(page, 'Transport number').fill('RL9000');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Transport Detail Saved Successfully');
  await expect(row(page, 'RL9000')).toContainText('1,000.00');
});

test("the same entries can't be sent from another popup while the first request is pending", async ({ page, demo }) => {
  const path = '/esim/saveEsimTrasnsportDetails';
  await openBackOfficePage(page, 'eSIM transports');
  const release = await holdRequest(page, path);
  for (const closesPopup of [true, false]) {
    await clickButton(page, 'Add');
    await chooseOptions(page, 'Dealer', 'brenk-sa');
    await chooseOptions(page, 'Invoice', 'QI-2002');
    await field(page, 'Transport number').fill('RL9000');
    await clickButton(page, 'Save');
    if (closesPopup) await clickButton(page, 'Cancel');
  }
  await closeMessage(page, 'The same entries were sent a moment ago');
  release();
  await closeMessage(page, 'Transport Detail Saved Successfully');
  expect(demo.requests(path)).toHaveLength(1);
});

test("a late response isn't shown to the next user, who can send the same entries", async ({ page, demo }) => {
  const path = '/esim/saveEsimTrasnsportDetails';
  const fillAndSave = async () => {
    await openPage(page, 'eSIM transports');
    await clickButton(page, 'Add');
    await chooseOptions(page, 'Dealer', 'brenk-sa');
    await chooseOptions(page, 'Invoice', 'QI-2002');
    await field(page, 'Transport number').fill('RL9000');
    await clickButton(page, 'Save');
  };
  await logInBackOffice(page);
  const release = await holdRequest(page, path);
  await fillAndSave();
  await clickButton(page, 'Cancel');
  await logOut(page);
  await logInBackOffice(page);
  const lateResponse = page.waitForResponse(`**${path}`);
  release();
  await (await lateResponse).finished();
  await page.waitForTimeout(1000);
  await expect(alert(page)).toBeHidden();
  await fillAndSave();
  await confirmRetry(page);
  await closeMessage(page, 'Transport Detail already persiste');
  expect(demo.requests(path)).toHaveLength(2);
});

test('a form asks before it repeats a request that got no response', async ({ page, demo, world }) => {
  const path = '/device/maintenance';
  const getSaveRequests = () =>
    demo.requests(path).filter(({ body }) => (body as { methodOf?: string } | null)?.methodOf);
  await logIn(page);
  await page.goto('/#/maintanence');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Vehicle', world.fleet('acme')[0].record.plateNo);
  await chooseOptions(page, 'Alert type', 'Tyre Change');
  await page.route(`**${path}?*`, loseResponse, { times: 1 });
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please check the list');
  await clickButton(page, 'Save');
  await closeMessage(page, 'may already have been done', 'Cancel');
  expect(getSaveRequests()).toHaveLength(1);
  await clickButton(page, 'Save');
  await confirmRetry(page);
  await expect(toast(page).filter({ hasText: 'Added successfully' })).toBeVisible();
  expect(getSaveRequests()).toHaveLength(2);
});

test('a form on a page is locked while it saves, and cleared after a success', async ({ page }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  await row(page, 'QI-2002').getByRole('button', { name: 'Edit' }).click();
  const amount = field(page, 'Amount');
  await amount.fill('900000');
  const release = await holdRequest(page, '/esim/saveEsimSalesInvoiceHeader');
  await clickButton(page, 'Save');
  await amount.click({ force: true });
  await page.keyboard.type('0', typingSpeed);
  await expect(amount).toHaveValue('900000');
  release();
  await closeMessage(page, 'Sales Invoice Saved Successfully');
  await expect(amount).toHaveValue('');
  await expect(row(page, 'QI-2002')).toContainText('900,000.00');
});

test('a late response updates the list, even if the user has left and reopened the page', async ({ page }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  const invoice = row(page, 'QI-2002');
  const editButton = invoice.getByRole('button', { name: 'Edit' });
  await editButton.click();
  await field(page, 'Amount').fill('904321');
  const release = await holdRequest(page, '/esim/saveEsimSalesInvoiceHeader');
  await clickButton(page, 'Save');
  await openPage(page, 'eSIM transports');
  await openPage(page, 'eSIM sales invoices');
  await expect(invoice).toBeVisible();
  await editButton.click({ force: true });
  await expect(field(page, 'Invoice number')).toHaveValue('');
  release();
  await closeMessage(page, 'Sales Invoice Saved Successfully');
  await expect(invoice).toContainText('904,321.00');
  await editButton.click();
  await expect(field(page, 'Amount')).toHaveValue('904321');
});

test("a lost response doesn't deselect rows on another page", async ({ page }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  await row(page, 'QI-2002').getByRole('button', { name: 'Edit' }).click();
  let release = () => {};
  const isReleased = new Promise<void>(resolve => (release = resolve));
  await page.route('**/esim/saveEsimSalesInvoiceHeader*', route => isReleased.then(() => loseResponse(route)), {
    times: 1,
  });
  await clickButton(page, 'Save');
  await openPage(page, 'Stocks');
  await page.getByRole('row').getByRole('checkbox').nth(1).click();
  release();
  await closeMessage(page, 'The server did not answer.');
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(1);
});

test('the next record can be selected while the list reloads after a save', async ({ page }) => {
  await logIn(page);
  await openPage(page, 'Operators');
  await openEditForm(page, row(page, 'Suresh Gowda'));
  const release = await holdRequest(page, '/operator/operatorinfo');
  await clickButton(page, 'Save');
  await row(page, 'Farida Khan').getByRole('gridcell').first().click();
  release();
  await clickButton(page, 'Edit');
  await expect(page.getByRole('heading', { name: 'Edit operator: Farida Khan' })).toBeVisible();
});

test("rows can't be ticked while their list reloads, because the ticks would be lost", async ({ page, world }) => {
  const pendingTopups = world.deviceServices.filter(
    ({ request, activationDate }) => request.kind === 'topup' && !activationDate,
  );
  const [finishedRow, nextRow] = pendingTopups.map(({ imeiNo }) => row(page, imeiNo));
  await openBackOfficePage(page, 'Top-up status');
  await clickButton(finishedRow, 'Status Update');
  await field(page, 'Comment').fill('Topped up');
  const release = await holdRequest(page, '/esim/getDealerTopupRequestAll');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Topup Status Updated Successfully');
  await nextRow.getByRole('checkbox').click({ force: true });
  await expect(nextRow.getByRole('checkbox')).not.toBeChecked();
  release();
  await nextRow.getByRole('checkbox').click();
  await expect(page.getByRole('button', { name: 'Update statuses' })).toBeEnabled();
});

test('the focus returns to the form or list after a record was edited with the keyboard', async ({
  page,
  demo,
  world,
}) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  await row(page, 'QI-2002').getByRole('button', { name: 'Edit' }).click();
  await field(page, 'Amount').press('Enter');
  await expect(alert(page)).toContainText('Sales Invoice Saved Successfully');
  await waitOutDoubleClick(page);
  await page.keyboard.press('Enter');
  await expect(page.locator('app-record-form').getByRole('combobox').first()).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await waitOutDoubleClick(page);
  await expect(page.getByText('Please fill this in')).toBeHidden();

  await logIn(page, 'lotus');
  await openPage(page, 'Gates');
  await page.getByRole('gridcell').first().click();
  const editButton = page.getByRole('button', { name: 'Edit', exact: true });
  await editButton.press('Enter');
  await waitOutDoubleClick(page);
  await field(page, 'Location').press('Enter');
  await expect(alert(page)).toContainText('Gate Details Updated Successfully');
  await waitOutDoubleClick(page);
  await page.keyboard.press('Enter');
  await expect(editButton).toBeFocused();

  const pendingServices = world.deviceServices.filter(({ activationDate }) => !activationDate);
  const pendingTopup = pendingServices.find(({ request }) => request.kind === 'topup')!;
  await openBackOfficePage(page, 'Top-up status');
  const serviceRow = row(page, pendingTopup.imeiNo);
  await serviceRow.getByRole('gridcell', { name: 'Status Update' }).press('Enter');
  demo.fail('/esim/saveEsimTopupStatus', 500, 1);
  await field(page, 'Comment').fill('Topped up');
  await clickButton(page, 'Save');
  await closeMessage(page, 'The server did not answer');
  // The list has reloaded behind the popup, but the focus still returns to the same row.
  await clickButton(page, 'Cancel');
  await expect(serviceRow.locator(':focus')).toBeVisible();
  await serviceRow.getByRole('gridcell', { name: 'Status Update' }).press('Enter');
  await field(page, 'Comment').fill('Topped up');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Topup Status Updated Successfully');
  await expect(serviceRow.locator(':focus')).toBeVisible();

  // Closing the popup deselects the row. This disables the "Update status" button, so the focus returns to the row
  // instead.
  const pendingActivation = pendingServices.findLast(({ request }) => request.kind === 'activation')!;
  await openPage(page, 'eSIM card status');
  await chooseOptions(page, 'CA request', pendingActivation.request.id);
  const device = row(page, pendingActivation.imeiNo);
  await device.getByText(pendingActivation.imeiNo).click();
  await page.getByRole('button', { name: 'Update status', exact: true }).press('Enter');
  await clickButton(page, 'Cancel');
  await expect(device.locator(':focus')).toBeVisible();
});

test('the next edit has to wait until the list has reloaded, even after a failure', async ({ page, demo, world }) => {
  const [{ record }] = world.fleet('globex');
  await openBackOfficePage(page, 'Odometer changes');
  await field(page, 'Company id').fill('globex');
  await clickButton(page, 'Search');
  await row(page, record.plateNo).click();
  const editButton = page.getByRole('button', { name: 'Edit', exact: true });
  await editButton.click();
  await field(page, 'Odometer (km)').fill('4321');
  demo.fail(serverPaths.odometerDetails, 503, 1);
  const release = await holdRequest(page, serverPaths.odometerDetails);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Odometer Changed Successfully');
  await expect(editButton).toBeDisabled();
  release();
  await expect(page.getByText('The list could not be loaded.')).toBeVisible();
  await expect(editButton).toBeDisabled();
  await clickButton(page, 'Try again');
  await editButton.click();
  await expect(field(page, 'Odometer (km)')).toHaveValue('4321');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test("a card can't be opened until the list has reloaded after a change", async ({ page }) => {
    await logIn(page);
    await page.goto('/#/maintanence');
    const card = page.locator('app-card', { hasText: 'Insurance' });
    const validTill = page.locator('ion-modal').getByLabel('Valid till');
    await card.click();
    await validTill.fill('2040-01-31');
    const release = await holdRequest(page, '/assets/maintenance/');
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText('Updated successfully');
    await expect(validTill).toBeHidden();
    await card.click();
    await page.waitForTimeout(300);
    await expect(validTill).toBeHidden();
    release();
    await expect(card).toContainText('2040-01-31');
    await card.click();
    await expect(validTill).toHaveValue('2040-01-31');
  });
});
