import type { Locator, Page } from '@playwright/test';
import {
  alert,
  chooseOptions,
  chooseReport,
  chooseSpreadsheet,
  clickButton,
  expect,
  field,
  logIn,
  logInBackOffice,
  logInDealer,
  logOut,
  openPage,
  row,
  test,
  toast,
  waitOutDoubleClick,
} from './fixtures.ts';

// Tests for users who work without a mouse, or with a screen reader.

/** Presses Tab until the control has the focus. Fails if that takes more than `maxSteps` presses. */
async function pressTabUntilFocused(control: Locator, maxSteps = 12) {
  await control.waitFor();
  for (let step = 0; step < maxSteps; step++) {
    await control.page().keyboard.press('Tab');
    if (await control.evaluate(element => element.matches(':focus, :focus-within'))) return;
  }
  throw new Error(`More than ${maxSteps} steps lead to ${String(control)}`);
}

const button = (container: Page | Locator, name: string) => container.getByRole('button', { name, exact: true });
const menuSearch = (page: Page) => page.getByLabel('Search the menu');

test('a form can be opened, filled in and submitted with the keyboard alone', async ({ page, demo }) => {
  const { keyboard } = page;
  await logInBackOffice(page);
  await menuSearch(page).focus();
  await keyboard.type('esim sales invoices');
  await keyboard.press('Enter');
  await pressTabUntilFocused(page.getByRole('combobox', { name: 'Dealer' }));
  await keyboard.type('north');
  await waitOutDoubleClick(page);
  await keyboard.press('Enter');
  const getSaveRequests = () => demo.requests('/esim/saveEsimSalesInvoiceHeader');
  for (const [label, text] of [
    ['Invoice number', 'QI-3000'],
    ['Amount', '500'],
    ['Units', '2'],
  ]) {
    await pressTabUntilFocused(field(page, label));
    await keyboard.type(text);
  }
  await pressTabUntilFocused(page.getByRole('combobox', { name: 'Product' }));
  await keyboard.type('NV20');
  // Simulate a user who accidentally presses Enter twice.
  await keyboard.press('Enter');
  await page.waitForTimeout(250);
  await keyboard.press('Enter');
  await waitOutDoubleClick(page);
  expect(getSaveRequests()).toEqual([]);
  await keyboard.press('Enter');
  await expect(page.locator('ion-alert')).toContainText('Sales Invoice Saved Successfully');
  await waitOutDoubleClick(page);
  await keyboard.press('Enter');
  await expect(row(page, 'QI-3000')).toContainText('north');
  expect(getSaveRequests()).toHaveLength(1);
});

test('a bus stop can be placed on the map with the keyboard alone', async ({ page, world }) => {
  const { keyboard } = page;
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Routes and trips');
  await clickButton(row(page, 'BUS-Z').first(), 'Show Bus Stop');
  await clickButton(page.locator('app-bus-stop'), 'Add');
  const form = page.locator('app-route-addtional');
  await expect(field(form, 'Bus stop')).toBeFocused();
  await keyboard.type('Mill Lane');
  await pressTabUntilFocused(field(form, 'Arrival time'));
  await keyboard.type('0745AM');
  await pressTabUntilFocused(button(form, 'Choose on the map'));
  await keyboard.press('Enter');

  const picker = page.locator('app-lat-long-map-picker');
  const map = picker.getByRole('application', { name: 'Map' });
  await expect(button(picker, 'Satellite')).toBeVisible();
  await pressTabUntilFocused(map);
  const chosenPlace = picker.locator('p span');
  const pickedPlaces: string[] = [];
  for (const key of ['ArrowRight', 'ArrowUp']) {
    await waitOutDoubleClick(page);
    await keyboard.press(key, { delay: 50 });
    await page.waitForTimeout(300);
    await keyboard.press('Enter');
    await expect(button(picker, 'Use this place')).toBeVisible();
    pickedPlaces.push(await page.evaluate(() => localStorage.getItem('mapLocationPicker')!));
  }
  await expect(chosenPlace).toBeVisible();
  const [[south, west], [north, east]] = pickedPlaces.map(text => text.replaceAll('"', '').split(',').map(Number));
  expect(north).toBeGreaterThan(south);
  expect(east).toBeCloseTo(west, 5);

  await pressTabUntilFocused(button(picker, 'Use this place'));
  await keyboard.press('Enter');
  await expect(picker).toHaveCount(0);
  await pressTabUntilFocused(button(form, 'Save'));
  await waitOutDoubleClick(page);
  await keyboard.press('Enter');
  await expect(toast(page)).toContainText('Bus Stop Details Added successfully.');
  const stop = world.school.stops.find(({ stopName }) => stopName === 'Mill Lane')!;
  expect(stop.editlatlng).toContain(`${north},${east}|`);
});

test('the focus moves to a nearby element if the focused one disappears', async ({ page, demo, world }) => {
  const { keyboard } = page;
  await test.step('after another page opens', async () => {
    await logInDealer(page);
    await page.getByRole('link', { name: 'Companies', exact: true }).press('Enter');
    await expect(page.getByRole('main', { name: 'Companies' })).toBeFocused();
    await pressTabUntilFocused(button(page.getByRole('main'), 'Add'), 1);
  });

  await test.step('after a spreadsheet was uploaded', async () => {
    await openPage(page, 'Stock upload');
    await chooseSpreadsheet(page, [
      ['IMEI_NO', 'SIM_NO', 'PROVIDER', 'MANUFACTURE', 'MODEL'],
      [world.devices[0].imeiNo, '5754100012345', 'Airlink', 'Teka', 'TK003'],
    ]);
    demo.respondWith('/global/comp/inventory', { message: 'Not now' }, 1);
    for (const focusedButton of ['Upload', 'Choose file']) {
      await waitOutDoubleClick(page);
      await button(page, 'Upload').press('Enter');
      await expect(alert(page)).toBeVisible();
      await waitOutDoubleClick(page);
      await keyboard.press('Enter');
      await expect(button(page, focusedButton)).toBeFocused();
    }
  });

  await test.step('after going back', async () => {
    await logOut(page);
    await logIn(page);
    await openPage(page, 'Users');
    await openPage(page, 'Vehicles');
    await expect(page.getByRole('main', { name: 'Vehicles' })).toBeFocused();
    await pressTabUntilFocused(button(page.getByRole('main'), 'Add'), 1);
    await page.goBack();
    await expect(page.getByRole('main', { name: 'Users' })).toBeFocused();
  });

  await test.step('after a vehicle was added to a zone', async () => {
    await page.goto('/#/tabs/gridview/All');
    await page.getByText('KA01TX7790', { exact: true }).first().click();
    await page.goto('/#/geofence/vin/null');
    const zone = page.getByRole('listitem').filter({ hasText: 'Quarry' });
    await button(zone, 'Associate Quarry').press('Enter');
    await expect(zone).toBeFocused();
    await pressTabUntilFocused(button(zone, 'Disassociate Quarry'), 4);
  });

  await test.step('after a reply was sent', async () => {
    await openPage(page, 'Tickets');
    await clickButton(page, 'Invoice for March');
    const reply = page.getByLabel('Reply');
    await reply.fill('It is paid');
    await pressTabUntilFocused(button(page, 'Send'), 3);
    await keyboard.press('Enter');
    await expect(toast(page)).toContainText('Sent successfully');
    await expect(reply).toBeFocused();
    await expect(reply).toHaveValue('');
  });
});

test('the menu search opens the entry whose full name was typed', async ({ page }) => {
  await logInBackOffice(page);
  await menuSearch(page).fill('device activation');
  await expect(page.getByRole('navigation').getByRole('button', { name: 'activation' })).not.toHaveCount(1);
  await menuSearch(page).press('Enter');
  await expect(page).toHaveTitle(/^Device activation · /);
});

test('screen readers announce how many rows a list or report has', async ({ page }) => {
  const announcement = page.getByRole('status').filter({ hasText: 'listed' });
  await logIn(page);
  await openPage(page, 'Users');
  await expect(announcement).toHaveText(/^\d+ rows listed$/);
  await openPage(page, 'Reports');
  await expect(announcement).toHaveCount(0);
  await chooseReport(page, 'Status summary report');
  await chooseOptions(page, 'Vehicle', 'KA01TX7790');
  await field(page, 'Range').selectOption('Last 7 days');
  await clickButton(page, 'Show');
  await expect(announcement).toHaveText(/^\d+ rows listed$/);
});
