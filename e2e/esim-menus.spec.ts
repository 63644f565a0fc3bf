import { dealerMenu } from '../src/app/menu';
import {
  clickButton,
  closeMessage,
  expect,
  field,
  logInBackOffice,
  logInDealer,
  openPage,
  setSessionValues,
  test,
} from './fixtures';

test('the eSIM menus list the pages for the back office', async ({ page }) => {
  await logInBackOffice(page);
  const links = page.getByRole('main').getByRole('link');
  await setSessionValues(page, { esimdashboardmenu: '["EsimBillingPlan", "Bills"]' });
  await page.getByRole('link', { name: 'Esim Menus' }).click();
  await expect(links).toHaveText([dealerMenu['EsimBillingPlan'].label!]);
  await page.goBack();
  await setSessionValues(page, { esimdashboardmenu: '["Bills"]' });
  await page.getByRole('link', { name: 'Esim Menus' }).click();
  const backOfficeEntries = Object.values(dealerMenu).filter(
    ({ isBackOffice, label }) => isBackOffice && label !== 'Esim Menus',
  );
  await expect(links).toHaveText(backOfficeEntries.map(({ label }) => label!));
  await page.getByRole('navigation', { name: 'eSIM billing' }).getByRole('link', { name: 'SIM bills' }).click();
  await expect(page).toHaveTitle(/^SIM bills/);
});

test('a dealer can change the password, and the app then asks for the new one', async ({ page, demo, world }) => {
  await logInDealer(page);
  await page.goto('/#/tabs-login/esim-dashboard');
  await expect(page.getByText('Your login has no eSIM menus.')).toBeVisible();
  await openPage(page, 'eSIM password');
  await field(page, 'User name').fill('north');
  await field(page, 'Old password').fill('wrong');
  await field(page, 'New password').fill('newer & better');
  await field(page, 'Confirm new password').fill('newer');
  await field(page, 'User name').focus();
  await expect(page.getByText('The passwords do not match')).toBeVisible();
  await clickButton(page, 'Change password');
  expect(demo.requests('/esim/changepassword')).toEqual([]);
  await field(page, 'Confirm new password').fill('newer & better');
  await clickButton(page, 'Change password');
  await closeMessage(page, 'Invalid User Name or Password');
  await field(page, 'Old password').fill('dealer-demo');
  demo.fail('/esim/changepassword', 500, 1);
  await clickButton(page, 'Change password');
  await closeMessage(page, 'Your password may already have been changed.');
  await clickButton(page, 'Change password');
  await closeMessage(page, 'Password Change Successfully');
  await expect(field(page, 'New password')).toHaveValue('');
  expect(world.dealerById('north')!.password).toBe('newer & better');

  await page.goto('/#/assert-status-list/Online');
  await page.getByRole('button', { name: `Delete ${world.devices[0].imeiNo}` }).click();
  await page.getByPlaceholder('Enter dealer password').fill('newer & better');
  await page.getByPlaceholder('Enter user pasword').fill('wrong');
  await clickButton(page, 'Ok');
  await expect(page.locator('ion-toast').last()).toContainText('Please check user password');
});
