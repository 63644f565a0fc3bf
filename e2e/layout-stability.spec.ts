import { clickButton, expect, field, logIn, logInDealer, openBackOfficePage, openPage, row, test } from './fixtures.ts';

declare global {
  /** The page's total layout shift so far, as measured by the browser. */
  var layoutShift: number;
}

test("the layout doesn't shift while a page opens", async ({ page }) => {
  await page.addInitScript(() => {
    Object.assign(globalThis, { layoutShift: 0 });
    new PerformanceObserver(list => {
      for (const shift of list.getEntries())
        globalThis.layoutShift += (shift as PerformanceEntry & { value: number }).value;
    }).observe({ type: 'layout-shift', buffered: true });
  });
  // Browsers report a layout shift shortly after the frame in which it happened, so wait a moment.
  const getLayoutShift = () =>
    page.evaluate(() => new Promise<number>(resolve => setTimeout(() => resolve(globalThis.layoutShift), 300)));

  await logIn(page);
  for (const openDashboard of [() => undefined, () => page.reload()]) {
    await openDashboard();
    await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible();
    expect(await getLayoutShift()).toBeLessThan(0.1);
  }

  await logInDealer(page);
  const shiftBefore = await getLayoutShift();
  await openPage(page, 'Dealer creation');
  await expect(page.getByRole('group', { name: 'Address' })).toBeVisible();
  expect((await getLayoutShift()) - shiftBefore).toBeLessThan(0.1);
});

test('a form focuses its first field, and can be cancelled with a single click', async ({ page }) => {
  await logIn(page);
  await openPage(page, 'Vehicles');
  await clickButton(page, 'Add');
  const popup = page.getByRole('dialog', { name: 'New vehicle' });
  await expect(field(page, 'IMEI of the device')).toBeFocused();
  await page.keyboard.type('1');
  await page.keyboard.press('Backspace');
  // Pressing the mouse button moves the focus out of an empty required field. If its error appeared immediately,
  // "Cancel" would move away before the click is complete.
  await page.getByRole('button', { name: 'Cancel' }).click({ delay: 200, position: { x: 20, y: 2 } });
  await expect(popup).toBeHidden();
});

test("a stored password can't be shown, but a newly typed one can", async ({ page }) => {
  await openBackOfficePage(page, 'Backend servers');
  await row(page, 'City transport').getByRole('button', { name: 'Edit' }).click();
  const password = field(page, 'Password');
  const showButton = page.getByRole('button', { name: 'Show password' });
  await password.press('End');
  await password.pressSequentially('x');
  await expect(password).toHaveValue(/^outside.+x$/);
  await expect(showButton).toBeHidden();
  await password.fill('my own');
  await expect(showButton).toBeVisible();
  await password.press('Control+z');
  await expect(password).toHaveValue(/^outside/);
  await expect(showButton).toBeHidden();
  await password.fill('my own');
  await showButton.click();
  await expect(password).toHaveAttribute('type', 'text');
});
