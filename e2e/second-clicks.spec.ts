import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  clickButton,
  closeMessage,
  doubleClick,
  expect,
  field,
  logIn,
  loseResponse,
  makeListsStale,
  openBackOfficePage,
  openPage,
  pressMouse,
  row,
  test,
  waitOutDoubleClick,
} from './fixtures.ts';

// Tests for users who double-click everything.

test("a double-click doesn't press a button that has just moved under the pointer", async ({ page }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  await page.getByRole('heading', { name: 'New invoice' }).click();
  await expect(field(page, 'Invoice number')).toBeHidden();
  // The form opens above the list and pushes it down, so the second click lands on something else.
  await doubleClick(row(page, 'QI-1010').getByRole('button', { name: 'Edit' }));
  await waitOutDoubleClick(page);
  await expect(field(page, 'Invoice number')).toHaveValue('QI-1010');
});

test('double-clicking “Remove” removes only one file', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/ticket');
  await page.getByRole('button', { name: 'Invoice for March' }).click();
  const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });
  await page.getByLabel('Attach files').setInputFiles(['one.txt', 'two.txt', 'three.txt'].map(file));
  await doubleClick(page.getByRole('button', { name: 'Remove one.txt' }));
  await page.waitForTimeout(300);
  await expect(page.getByLabel('Files to send').getByRole('listitem')).toHaveText(['two.txt', 'three.txt']);
});

test('double-clicking a switch sends only one change, and so does pressing Space twice', async ({ page, demo }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.getByText('KA01TX7790').first().click();
  await clickButton(page, 'Watch mode');
  const watchSwitch = page.getByRole('switch', { name: 'Watch this vehicle' });
  await waitOutDoubleClick(page);
  // The server responds between the two clicks, so it isn't enough to lock the switch during the request.
  await doubleClick(watchSwitch);
  await waitOutDoubleClick(page);
  await expect(watchSwitch).toBeChecked();
  expect(demo.requests('/device/updatewatchmode')).toHaveLength(1);
  for (let i = 0; i < 2; i++) {
    await page.keyboard.press('Space');
    await page.waitForTimeout(200);
  }
  await waitOutDoubleClick(page);
  await expect(watchSwitch).not.toBeChecked();
  expect(demo.requests('/device/updatewatchmode')).toHaveLength(2);
});

test('double-clicking an option selects it only once', async ({ page }) => {
  await logIn(page);
  await openPage(page, 'Vehicles');
  await clickButton(page, 'Add');
  const managerField = page.getByRole('combobox', { name: 'Fleet manager' });
  await managerField.fill('rav');
  await doubleClick(page.getByRole('option', { name: 'ravi' }));
  await page.waitForTimeout(300);
  await expect(page.getByRole('option', { selected: true })).toHaveText(['ravi']);
});

test('four permissions can be cleared in quick succession', async ({ page }) => {
  await logIn(page);
  await openPage(page, 'Users');
  await row(page, 'meera').getByText('meera', { exact: true }).click();
  await clickButton(page, 'Features');
  const permissions = page.locator('app-add-feature li li label');
  // Click near the bottom of one line, then near the top of the next. The clicks are as close together as a
  // double-click, but each one must count.
  for (const [index, offset] of [11, -11, 11, -11].entries()) {
    const { x, y, height } = (await permissions.nth(index).boundingBox())!;
    await page.mouse.click(x + 8, y + height / 2 + offset);
    await page.waitForTimeout(250);
  }
  for (const index of [0, 1, 2, 3]) await expect(permissions.nth(index).getByRole('checkbox')).not.toBeChecked();
});

test('a second click on a column heading reverses the order, even on the sort arrow', async ({ page }) => {
  await openBackOfficePage(page, 'eSIM sales invoices');
  const heading = page.getByRole('columnheader', { name: 'Invoice No' });
  const { x, y, width, height } = (await heading.getByText('Invoice No').boundingBox())!;
  await page.mouse.move(x + width + 10, y + height / 2);
  for (const [index, order] of ['ascending', 'descending'].entries()) {
    await pressMouse(page, index + 1);
    await expect(heading).toHaveAttribute('aria-sort', order);
  }
});

test('the checkbox for all rows can be clicked right after a click that missed it', async ({ page }) => {
  await openBackOfficePage(page, 'Top-up status');
  const selectAllBox = page.getByRole('columnheader').getByRole('checkbox');
  const { x, y } = (await selectAllBox.boundingBox())!;
  await page.mouse.click(x - 6, y + 8);
  await page.waitForTimeout(250);
  await page.mouse.move(x + 1, y + 8);
  await pressMouse(page, 2);
  await expect(selectAllBox).toBeChecked();
});

test('double-clicking “Choose on the map” chooses no place, but a separate click does', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.getByText('KA01TX7790').first().click();
  await clickButton(page, 'Edit vehicle');
  const openButton = page.getByRole('button', { name: 'Choose on the map' });
  const useButton = page.getByRole('button', { name: 'Use this place' });
  await openButton.click();
  // This button appears once the map has loaded.
  await expect(page.locator('ion-modal').getByRole('button', { name: 'Satellite' })).toBeVisible();
  // The map has opened right under the pointer, so this click chooses a place.
  await pressMouse(page, 1);
  await useButton.click();
  await doubleClick(openButton);
  await page.waitForTimeout(500);
  await expect(page.getByRole('button', { name: 'Back', exact: true })).toBeVisible();
  await expect(useButton).toBeHidden();
});

test.describe('with animations', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('double-clicking a zone opens it with the focus on its name', async ({ page }) => {
    await logIn(page);
    await openPage(page, 'Zones');
    const depot = page.getByRole('listitem').filter({ hasText: 'Depot' }).getByRole('button').first();
    await expect(depot).toBeVisible();
    await makeListsStale(page);
    // The loading indicator is usually gone by the time of the second click.
    await doubleClick(depot);
    await expect(field(page, 'Name')).toBeFocused();
  });
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('double-tapping a vehicle opens its actions without choosing one', async ({ page }) => {
    await logIn(page);
    await page.goto('/#/tabs/gridview/All');
    // The actions appear on top of this card, so the second tap lands on one of them.
    await doubleClick(page.locator('app-gridview-card').nth(6).getByRole('strong'));
    await page.waitForTimeout(300);
    await expect(page.getByRole('dialog').getByRole('button', { name: 'Live Track' })).toBeVisible();
    await expect(page).toHaveURL(/gridview/);
  });
});

test.describe('on a tablet', () => {
  test.use({ viewport: { width: 1024, height: 768 }, hasTouch: true });

  test('double-tapping a choice field opens its list without choosing an option', async ({ page }) => {
    await logIn(page);
    await openPage(page, 'Vehicles');
    await clickButton(page, 'Add');
    const type = page.getByRole('combobox', { name: 'Vehicle type' });
    await waitOutDoubleClick(page);
    const { x, y, height } = (await type.boundingBox())!;
    const browser = await page.context().newCDPSession(page);
    // A fingertip can cover several elements, and the browser decides which one the user meant.
    const tap = async (y: number, timestamp: number) => {
      const finger = { x: x + 60, y, radiusY: 16 };
      await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [finger], timestamp });
      await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
    };
    const now = Date.now() / 1000;
    await tap(y + height, now);
    await expect(page.getByRole('listbox')).toBeVisible();
    await tap(y + height + 6, now + 0.25);
    await expect(page.getByRole('listbox')).toBeVisible();
    await expect(type).toHaveValue('');
  });
});

test("pressing Enter twice doesn't send a form again", async ({ page, demo }) => {
  await logIn(page, 'lotus');
  await openPage(page, 'Gates');
  await clickButton(page, 'Add');
  await field(page, 'Name').fill('North gate');
  await field(page, 'Device IMEI').fill('860000000000123');
  await page.route(`**${serverPaths.gateAddition}*`, loseResponse, { times: 1 });
  await field(page, 'Device IMEI').press('Enter');
  await expect(alert(page)).toContainText('The server did not answer.');
  await waitOutDoubleClick(page);
  const firstPress = page.keyboard.press('Enter');
  await page.waitForTimeout(200);
  await Promise.all([firstPress, page.keyboard.press('Enter')]);
  await expect(alert(page)).toHaveCount(0);
  await expect(field(page, 'Device IMEI')).toBeFocused();
  expect(demo.requests(serverPaths.gateAddition)).toHaveLength(1);
  await waitOutDoubleClick(page);
  await page.keyboard.press('Enter');
  await closeMessage(page, 'may already have been done', 'Cancel');
  expect(demo.requests(serverPaths.gateAddition)).toHaveLength(1);
});
