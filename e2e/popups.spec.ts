import {
  alert,
  columnFilter,
  doubleClick,
  expect,
  logIn,
  logInDealer,
  openBackOfficePage,
  openPage,
  row,
  test,
  waitOutDoubleClick,
} from './fixtures.ts';

// Leave animations on, because users click while popups are still fading in.
test.use({ contextOptions: { reducedMotion: 'no-preference' } });

test('a popup asks before it discards entries', async ({ page }) => {
  await logIn(page);
  await page.getByRole('button', { name: 'Grid view' }).click();
  await page.getByRole('button', { name: 'Add vehicle' }).click();
  const popup = page.getByRole('dialog', { name: 'New vehicle' });
  const question = page.getByRole('alertdialog', { name: 'Leave without saving?' });
  const waysToLeave = {
    Escape: () => page.keyboard.press('Escape'),
    'the back button': () => page.goBack(),
    'a click outside': () => page.mouse.click(20, 20),
    'a URL': () => page.evaluate(() => (location.hash = '/settings/All')),
  };
  await page.getByLabel('Plate number').fill('KA09NEW1');
  for (const [name, leave] of Object.entries(waysToLeave)) {
    await leave();
    await test.step(name, () => expect(question).toBeVisible());
    await question.getByRole('button', { name: 'Stay' }).click();
    await expect(question).toBeHidden();
    await expect(page.getByLabel('Plate number')).toHaveValue('KA09NEW1');
  }
  await page.keyboard.press('Escape');
  await expect(question).toBeVisible();
  await waitOutDoubleClick(page);
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await expect(popup).toBeVisible();
  const browserQuestion = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  await (await browserQuestion).dismiss();

  await page.getByRole('button', { name: 'Add an operator' }).click();
  await expect(page.getByRole('dialog', { name: 'New operator' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog', { name: 'New operator' })).toBeHidden();
  await expect(popup).toBeVisible();

  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(popup).toBeHidden();
  await expect(page).toHaveURL(/gridview/);
});

test("a double-click doesn't close the popup or message that it has opened", async ({ page, world }) => {
  await logInDealer(page);
  await openPage(page, 'eSIM customers');
  const isWaiting = ({ imeiNo }: { imeiNo: string }) =>
    !world.deviceServices.filterBy('imeiNo', imeiNo).some(service => service.activationDate);
  const { imeiNo } = world.devices.filterBy('dealerId', 'north').find(isWaiting)!;
  const popup = page.locator('app-popup');
  const clickOutside = () => page.mouse.click(20, 400);

  await columnFilter(page, 'IMEI No').fill(imeiNo);
  // Simulate a click outside the message just as it appears. The message must stay open.
  await page.evaluate(() => {
    const clickOutside = ({ target }: Event) => (target as Element).querySelector('ion-backdrop')!.click();
    addEventListener('ionAlertDidPresent', clickOutside, { once: true });
  });
  await doubleClick(row(page, imeiNo).getByRole('gridcell').first());
  await page.waitForTimeout(500);
  await expect(alert(page)).toContainText('only available after the ICCID has been activated');
  await clickOutside();
  await expect(alert(page)).toHaveCount(0);

  await row(page, imeiNo).getByText(imeiNo).click();
  await doubleClick(page.getByRole('button', { name: 'Status', exact: true }));
  await page.waitForTimeout(500);
  await expect(popup).toBeVisible();
  await clickOutside();
  await expect(popup).toHaveCount(0);
});

test('a popup focuses its first field, even if its record loads slowly', async ({ page, demo }) => {
  await openBackOfficePage(page, 'Invoice top-ups');
  demo.delay('/esim/getedittopupzohobookproductdetails', 1500, 1);
  await row(page, 'SI-').first().getByRole('button', { name: 'Edit' }).click();
  await expect(page.getByLabel('User ID')).toBeFocused();
  // The app focused this field, not the user, so tabbing out of it while it's empty doesn't show an error.
  await page.keyboard.press('Tab');
  await waitOutDoubleClick(page);
  await expect(page.getByText('Please fill this in')).toBeHidden();
});

test("a late response doesn't close another popup", async ({ page }) => {
  let release = () => {};
  const isReleased = new Promise<void>(resolve => (release = resolve));
  await page.route(/forgetpassword/, async route => {
    await isReleased;
    await route.fulfill({ body: 'Your Login Details are Sended to your Email Id' });
  });
  await page.goto('/#/tabs-login/members/login');
  const openPopup = () => page.getByRole('button', { name: 'Forgot password?' }).click();
  const popup = page.getByRole('dialog', { name: 'Forgot password' });
  await openPopup();
  const content = page.locator('app-popup');
  await content.getByLabel('User id').fill('u1');
  await content.getByLabel('Company id').fill('acme');
  await content.getByLabel('E-mail').fill('u1@example.com');
  await content.getByRole('button', { name: 'Send' }).click();
  await content.getByRole('button', { name: 'Cancel' }).click();
  await expect(popup).toBeHidden();
  await openPopup();
  release();
  await expect(page.locator('ion-toast')).toContainText('Sended to your Email');
  await expect(popup).toBeVisible();
});
