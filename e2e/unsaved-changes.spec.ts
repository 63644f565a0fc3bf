import type { Page } from '@playwright/test';
import {
  chooseOptions,
  clickButton,
  closeMessage,
  doubleClick,
  expect,
  field,
  logIn,
  logInDealer,
  logOut,
  openBackOfficePage,
  openPage,
  row,
  test,
  waitOutDoubleClick,
} from './fixtures.ts';

test('a page asks before it discards entries', async ({ page }) => {
  await logInDealer(page);
  await openPage(page, 'Company creation');
  await openPage(page, 'Dealer creation');
  const name = page.getByLabel('Dealer name');
  const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
  const goBack = () => page.evaluate(() => history.back());
  await name.fill('South');
  const waysToLeave = {
    'the back button': goBack,
    'the back button, pressed twice': async () => {
      await goBack();
      await page.waitForTimeout(300);
      await goBack();
    },
    'two steps back at once': () => page.evaluate(() => history.go(-2)),
    'the back arrow': () => clickButton(page, 'Back'),
    'the menu': () => page.getByRole('button', { name: 'Check IMEI', exact: true }).click(),
    "the menu's search": async () => {
      await page.getByLabel('Search the menu').fill('check imei');
      await page.keyboard.press('Enter');
    },
    'a URL': () => page.evaluate(() => (location.hash = '/stocks')),
  };
  for (const [way, leave] of Object.entries(waysToLeave)) {
    await test.step(way, async () => {
      await leave();
      await waitOutDoubleClick(page);
      await expect(question).toBeVisible();
      // The prompt has the focus, so the user can answer it with the keyboard.
      await expect(question).toBeFocused();
      await question.getByRole('button', { name: 'Stay' }).click();
      await expect(question).toBeHidden();
      await expect(page).toHaveURL(/add-delar/);
      await expect(name).toHaveValue('South');
    });
  }
  await test.step('the menu, if the next page fails to load', async () => {
    await page.route(/\.js$/, route => route.abort());
    await waysToLeave['the menu']();
    await question.getByRole('button', { name: 'Leave' }).click();
    await closeMessage(page, 'Please check your internet connection', 'Cancel');
    await page.unroute(/\.js$/);
    await waitOutDoubleClick(page);
    await goBack();
    await question.getByRole('button', { name: 'Stay' }).click();
    await expect(name).toHaveValue('South');
  });
  const browserQuestion = page.waitForEvent('dialog');
  await page.evaluate(() => setTimeout(() => location.reload()));
  await (await browserQuestion).dismiss();

  // The cancelled attempts to leave haven't changed the browser's history.
  const leaveAndDiscard = async (leave: () => Promise<unknown>) => {
    await leave();
    await question.getByRole('button', { name: 'Leave' }).click();
  };
  await leaveAndDiscard(goBack);
  await expect(page).toHaveURL(/add-company/);
  await page.goForward();
  await expect(name).toHaveValue('');
  await name.fill('South');
  await leaveAndDiscard(waysToLeave['two steps back at once']);
  await expect(page).toHaveURL(/new-dashboard/);
  await page.goForward();
  await page.goForward();
  await name.fill('South');
  await leaveAndDiscard(waysToLeave['the menu']);
  await expect(page.getByRole('heading', { name: 'Check IMEI' })).toBeVisible();
  await page.goBack();
  await expect(name).toHaveValue('');
  await page.evaluate(() => (location.hash = '/tabs-login/dashboard/add-company'));
  await page.getByLabel('Company name').fill('South');
  await goBack();
  await question.getByRole('button', { name: 'Stay' }).click();
  await expect(question).toBeHidden();
  await expect(page).toHaveURL(/add-company/);
  await leaveAndDiscard(goBack);
  await expect(name).toHaveValue('');

  await openPage(page, 'Dealer creation');
  await name.fill('South');
  const clickEntry = (entry: string) => page.getByRole('button', { name: entry, exact: true }).click();
  await test.step('after a page that loads too slowly was cancelled', async () => {
    await page.route(/\.js$/, () => undefined);
    await leaveAndDiscard(() => clickEntry('Device commands'));
    await expect(question).toBeHidden();
    await clickEntry('Dealer creation');
    await goBack();
    await question.getByRole('button', { name: 'Stay' }).click();
    await page.unroute(/\.js$/);
  });
  await page.route(/\.js$/, route => route.abort());
  const failedScript = page.waitForEvent('requestfailed', request => request.url().endsWith('.js'));
  await leaveAndDiscard(() => clickEntry('Firmware upload'));
  await failedScript;
  await page.unroute(/\.js$/);
  await closeMessage(page, 'Please check your internet connection', 'Try again');
  await expect(page.getByRole('heading', { name: 'Firmware upload' })).toBeVisible();
});

test('Back and “Stay” keep a page whose URL was typed while another page was loading', async ({ page }) => {
  const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
  await logInDealer(page);
  await openPage(page, 'Stocks');
  await page.route(/\.js$/, () => undefined);
  const script = page.waitForRequest(/\.js$/);
  await page.evaluate(() => (location.hash = '/check-imei'));
  await script;
  await page.unroute(/\.js$/);
  await page.evaluate(() => (location.hash = '/tabs-login/dashboard/add-company'));
  const name = page.getByLabel('Company name');
  await name.fill('South');
  for (const _ of [1, 2]) {
    await page.evaluate(() => history.back());
    await question.getByRole('button', { name: 'Stay' }).click();
    await expect(question).toBeHidden();
    await expect(page).toHaveURL(/add-company/);
  }
  await expect(name).toHaveValue('South');
  await page.evaluate(() => history.back());
  await question.getByRole('button', { name: 'Leave' }).click();
  await expect(page).toHaveURL(/check-imei/);
});

test('Back and “Stay” keep a page whose URL was typed before the app could open the previous one', async ({ page }) => {
  const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
  await logInDealer(page);
  await page.evaluate(() => {
    location.hash = '/check-imei';
    location.hash = '/tabs-login/dashboard/add-company';
  });
  await page.getByLabel('Company name').fill('South');
  await page.evaluate(() => history.back());
  await question.getByRole('button', { name: 'Stay' }).click();
  await expect(question).toBeHidden();
  await expect(page).toHaveURL(/add-company/);
});

test('“Edit” asks before it replaces entries in the form above the list', async ({ page, demo }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  const getEditButton = (invoice: string) => row(page, invoice).getByRole('button', { name: 'Edit' });
  const [numberField, amountField] = [field(page, 'Invoice number'), field(page, 'Amount')];
  const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
  await amountField.fill('900000');
  await doubleClick(getEditButton('QI-2002'));
  await question.getByRole('button', { name: 'Stay' }).click();
  await expect(question).toBeHidden();
  await expect(numberField).toHaveValue('');
  await expect(amountField).toHaveValue('900000');
  await getEditButton('QI-2002').click();
  await expect(question).toBeVisible();
  // The prompt stays open even if the user enters another URL in the meantime.
  await page.goto('/#/tabs-login/new-dashboard');
  await question.getByRole('button', { name: 'Leave' }).click();
  await expect(numberField).toHaveValue('QI-2002');
  await expect(amountField).not.toHaveValue('900000');
  await expect(page.locator('app-record-form').getByRole('combobox').first()).toBeFocused();

  // The user hasn't changed the open invoice, so the app replaces it without asking.
  await getEditButton('QI-1010').click();
  await expect(numberField).toHaveValue('QI-1010');
  await amountField.fill('900000');
  demo.respondWith('/esim/saveEsimSalesInvoiceHeader', 'No', 1);
  await clickButton(page, 'Save');
  await clickButton(page, 'Ok');
  await getEditButton('QI-2002').click();
  await question.getByRole('button', { name: 'Stay' }).click();
  await expect(numberField).toHaveValue('QI-1010');
  await expect(amountField).toHaveValue('900000');
});

test('going back from a device restores the search and the scroll position', async ({ page, world }) => {
  const { imeiNo } = world.fleet('acme')[0].record;
  const details = page.getByRole('heading', { name: 'IMEI details' });
  await page.setViewportSize({ width: 1024, height: 500 });
  await logInDealer(page);
  await page.getByRole('link', { name: /Total/ }).click();
  await page.getByLabel('Search devices').fill('8');
  const device = page.getByRole('link', { name: 'Details' }).nth(40);
  await device.scrollIntoViewIfNeeded();
  const getScrollTop = () => page.locator('main').evaluate(({ scrollTop }) => scrollTop);
  const scrollTopBefore = await getScrollTop();
  expect(scrollTopBefore).toBeGreaterThan(500);
  await device.click();
  await expect(details).toBeVisible();
  await page.goBack();
  await expect(page.getByLabel('Search devices')).toHaveValue('8');
  await expect.poll(getScrollTop).toBe(scrollTopBefore);

  await openPage(page, 'Check IMEI');
  await page.getByLabel('Enter the Imei Number').fill(imeiNo);
  await clickButton(page, 'Search');
  await page.getByRole('link', { name: 'Details' }).click();
  await expect(details).toBeVisible();
  await clickButton(page, 'Back');
  await expect(page.getByRole('heading', { name: imeiNo })).toBeVisible();
  // Opening the page from the menu doesn't restore the last search.
  await openPage(page, 'Dealer creation');
  await openPage(page, 'Check IMEI');
  await expect(page.getByRole('heading', { name: imeiNo })).toHaveCount(0);
});

test('each tab keeps its own vehicle after a reload', async ({ page, context, world }) => {
  const [firstPlate, secondPlate] = world.fleet('acme').map(({ record }) => record.plateNo);
  const vehicle = (tab: Page) => tab.getByRole('combobox', { name: 'Vehicle', exact: true });
  const openSettings = async (tab: Page) => {
    await openPage(tab, 'Settings');
    await tab.getByRole('radio', { name: 'One vehicle' }).click();
  };
  await logIn(page);
  const other = await context.newPage();
  await other.goto('/');
  for (const [tab, plateNo] of [
    [page, firstPlate],
    [other, secondPlate],
  ] as const) {
    await openSettings(tab);
    await chooseOptions(tab, 'Vehicle', plateNo);
    await tab.getByRole('radio', { name: 'All vehicles' }).click();
    await tab.goBack();
    await expect(tab.getByRole('heading', { name: 'Settings' })).toHaveCount(0);
  }
  for (const [tab, plateNo] of [
    [page, firstPlate],
    [other, secondPlate],
  ] as const) {
    await tab.reload();
    await openSettings(tab);
    await expect(vehicle(tab)).toHaveValue(plateNo);
  }
  await logOut(other);
  await logIn(other, 'globex');
  await openSettings(other);
  await expect(vehicle(other)).toHaveValue('');
});
