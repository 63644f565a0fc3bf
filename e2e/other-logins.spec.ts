import type { Page } from '@playwright/test';
import type { World } from '../demo-server/world.ts';
import {
  chooseOptions,
  clickButton,
  closeMessage,
  confirm,
  expect,
  field,
  holdRequest,
  logInDealer,
  loseResponse,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

const loginPage = '/#/tabs-login/members/login';
const getSentCode = ({ sms }: World) => sms[0].text.match(/\d{4}$/)![0];
const getWrongCode = (world: World) => (getSentCode(world) === '1000' ? '1001' : '1000');
const getStoredValue = (page: Page, key: string) => page.evaluate(key => localStorage.getItem(key), key);

test('the login names the product, unless users know it by another name', async ({ page, demo }) => {
  for (const [appName, heading] of [
    ['Zeb Live', 'Log in to Zeb Live'],
    ['Fennick-yrw', 'Log in to Fennick'],
    ['FMS', 'Log in'],
  ]) {
    demo.settings({ app: { appName } });
    await page.goto(loginPage);
    await page.reload();
    await expect(page.getByRole('heading', { level: 1 })).toHaveText(heading);
  }
});

test.describe('phone login', () => {
  test.use({ edition: 'Tesqal' });

  async function requestCode(page: Page, phoneNumber: string) {
    await page.getByLabel('Phone number').fill(phoneNumber);
    await page.getByRole('button', { name: 'Send code' }).click();
    await expect(page.getByLabel('Code')).toBeFocused();
  }

  async function enterCode(page: Page, code: string) {
    await page.getByLabel('Code').fill(code);
    await page.getByRole('button', { name: 'Log in' }).click();
  }

  test('a code opens the account that currently has the phone number', async ({ page, demo, world }) => {
    const company = world.company('9000000013')!;
    const id = 'City Refuse';
    // Fleet users of this edition always start on the grid view, whatever their menu contains.
    Object.assign(company.users[0], { id, password: id, features: ['Reports'] });
    world.companies.update(company, { id });
    demo.delay('/login/getPreferences', 1000);
    await page.goto(loginPage);
    await requestCode(page, '9000000012');
    expect(world.sms[0].to).toBe('9000000012');
    await enterCode(page, getWrongCode(world));
    await expect(page.getByRole('alertdialog')).toContainText('Invalid OTP');
    await page.getByRole('button', { name: 'OK' }).click();

    await enterCode(page, getSentCode(world));
    await page.waitForURL(/gridview\/All/);
    await expect(page.locator('app-tab-bar')).toHaveText(/^\s*Grid view\s*Alerts\s*$/);
    expect(await getStoredValue(page, 'corpId')).toBe(id);
    expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain('smsAPI');
  });

  test('a code works only for its own number, and expires after five wrong attempts', async ({ page, demo, world }) => {
    await page.goto(loginPage);
    await requestCode(page, '9000000012');
    await page.getByLabel('Phone number').fill('9000000011');
    await expect(page.getByLabel('Code')).toBeHidden();
    await page.getByLabel('Phone number').fill('9000000012');
    await expect(page.getByRole('button', { name: 'Send code' })).toBeVisible();

    await requestCode(page, '9000000011');
    for (let attempt = 1; attempt <= 5; attempt++) {
      await enterCode(page, getWrongCode(world));
      await page.getByRole('button', { name: 'OK' }).click();
    }
    await expect(page.getByRole('button', { name: 'Send code' })).toBeVisible();
    expect(demo.requests('/login/checkcompany')).toHaveLength(0);
  });

  test('no code is sent if the country has no SMS gateway', async ({ page, demo, world }) => {
    const smsAPI = '/sms/send?to=smsAPIMobileNumber&text=smsAPIMessageContent';
    demo.respondWith('/login/getPreferences', {
      India: { entryPoint: 'VTS' },
      Singapore: { smsAPI, OTPmessage: null },
    });
    await page.goto(loginPage);
    await page.getByLabel('Phone number').fill('9000000012');
    await page.getByRole('button', { name: 'Send code' }).click();
    await expect(page.getByRole('alert')).toContainText('No codes can be sent in this country yet.');
    await chooseOptions(page, 'Country', 'Singapore');
    await requestCode(page, '9000000012');
    expect(world.sms[0].text).toMatch(/^\d{4}$/);
  });

  test("users aren't sent to the sign-up if the server doesn't respond", async ({ page, demo, world }) => {
    // Fail two requests: the one for the countries, and the one for the latest version number.
    demo.fail('/login/getPreferences', 500, 2);
    demo.fail('/login/company/login', 500, 1);
    await page.goto(loginPage);
    await requestCode(page, '9000000011');
    await enterCode(page, getSentCode(world));
    await expect(page.getByRole('alert')).toContainText('did not answer');

    demo.respondWith('/login/checkcompany', 'java.lang.NullPointerException', 1);
    await page.getByRole('button', { name: 'Log in' }).click();
    await expect.poll(() => demo.requests('/login/checkcompany')).toHaveLength(2);
    await expect(page.getByRole('alert')).toContainText('did not answer');
    expect(await getStoredValue(page, 'PhoneNumber')).toBeNull();

    await page.getByRole('button', { name: 'Log in' }).click();
    await page.waitForURL(/gridview\/All/);
  });

  test('a new phone number leads to the sign-up, and can then log in', async ({ page, demo, world }) => {
    // The server creates the fleet manager, but the response is lost.
    await page.route('**/global/newFleetCreation', loseResponse, { times: 1 });
    await page.goto(loginPage);
    await requestCode(page, '9000000055');
    await enterCode(page, getSentCode(world));
    await expect(page.getByLabel('Contact number')).toHaveValue('9000000055');

    await page.getByLabel('First name').fill('Meera');
    await page.getByLabel('Last name').fill('Rao');
    await page.getByLabel('Date').fill('1990-05-01');
    await page.getByLabel('Address').fill('4 Lake Road');
    await page.getByLabel('City').fill('Bengaluru');
    await chooseOptions(page, 'Country', 'India');
    await page.getByLabel('Contact number').fill('9000000012');
    await page.getByRole('button', { name: 'Sign up' }).click();
    await closeMessage(page, 'a company has this number');
    await page.getByLabel('Contact number').fill('9000000055');
    await page.getByRole('button', { name: 'Sign up' }).click();
    await expect(page.getByText('The server did not answer')).toBeVisible();
    expect(demo.requests('/global/companyCreation')).toHaveLength(0);

    await page.getByRole('button', { name: 'Sign up' }).click();
    await requestCode(page, '9000000055');
    await enterCode(page, getSentCode(world));
    await page.waitForURL(/gridview\/All/);
  });

  test("the sign-up doesn't show the menu of a dealer in another tab", async ({ page, context, world }) => {
    await logInDealer(page);
    const other = await context.newPage();
    await other.goto(loginPage);
    await requestCode(other, '9000000055');
    await enterCode(other, getSentCode(world));
    await expect(other.getByLabel('Contact number')).toHaveValue('9000000055');
    await expect(other.getByRole('navigation')).toHaveCount(0);
    await expect(page.getByRole('navigation', { name: 'Main menu' })).toBeVisible();
  });

  test('users can still log in after changing their details', async ({ page, demo, world }) => {
    const logInWithCode = async (phoneNumber: string) => {
      await requestCode(page, phoneNumber);
      await enterCode(page, getSentCode(world));
      await page.waitForURL(/gridview\/All/);
    };
    await page.goto(loginPage);
    await logInWithCode('+91 90000 00012');
    await openPage(page, 'Company profile');
    await page.getByLabel('City').fill('Mysuru');
    await expect(page.getByLabel('Password')).toBeHidden();
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText('successfully Updated');

    // The account is also listed as its own fleet manager.
    const account = {
      emailAddress: '9000000013',
      userName: 'Asha',
      addressLine1: '14 Market Road',
      contact: '9000000012',
    };
    const address = {
      addressLine2: 'Tulsihalli',
      addressCity: 'Mysuru',
      countryName: 'India',
      fax: 'asha@home.example',
    };
    demo.respondWith('/user/branch/user', [
      { ...account, ...address, companyId: '9000000013', branchId: '9000000013' },
    ]);
    await openPage(page, 'Users');
    await row(page, 'Asha').getByText('Asha', { exact: true }).click();
    await clickButton(page, 'Edit');
    await page.getByLabel('First name').fill('Meera');
    await expect(page.getByLabel('Password')).toBeHidden();
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText('successfully updated');

    await clickButton(page, 'Log out');
    await confirm(page, 'Are you sure you want to logout');
    await logInWithCode('090000 00012');
  });

  test('a customer whom a dealer has registered with a vehicle can log in with a code', async ({ page, world }) => {
    await logInDealer(page);
    await openPage(page, 'Vehicle creation');
    await page.getByLabel('Company name').fill('Delta Cabs');
    await page.getByLabel('Contact number').click();
    await closeMessage(page, 'Company Does Not Exits', 'OK');
    for (const [label, text] of [
      ['Contact number', '9000000077'],
      ['E-mail', 'office@delta.example'],
      ['Address', '4 Mill Lane'],
      ['City', 'Bengaluru'],
      ['IMEI', '358899051239999'],
      ['Plate number', 'KA05ZZ0077'],
      ['Odometer', '1200'],
    ]) {
      await field(page, label).fill(text);
    }
    await page.getByRole('textbox', { name: /^SIM number/ }).fill('5754100099999');
    await chooseOptions(page, 'Country', 'India');
    await chooseOptions(page, 'Asset category', 'Car');
    await expect(page.getByLabel('Password')).toBeHidden();
    await clickButton(page, 'Submit');
    await clickButton(page, 'Assign');
    await expect(page).toHaveURL(/new-dashboard/);

    await page.goto(loginPage);
    await requestCode(page, '9000000077');
    await enterCode(page, getSentCode(world));
    await expect(page.getByRole('button', { name: /^KA05ZZ0077/ })).toBeVisible();
  });

  test('dealers can log in here too, and edit an account whose number has changed', async ({ page, demo, world }) => {
    await page.goto(loginPage);
    await page.getByRole('link', { name: 'Dealer login' }).click();
    await page.getByLabel('User id').fill('north');
    await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
    await clickButton(page, 'Log in');
    await openPage(page, 'Companies');
    await row(page, '9000000012').getByText('9000000012').click();
    await clickButton(page, 'Edit');
    await page.getByLabel('E-mail').fill('meera@home.example');
    await clickButton(page, 'Save');
    await closeMessage(page, 'Updated Successfully');
    expect(demo.requests('/user/provider/editcompany')[0].body).not.toHaveProperty('firstName');
    expect(world.company('9000000013')).toMatchObject({ name: 'Account 9000000013', phone: '9000000012' });
    await expect(row(page, '9000000012')).toContainText('meera@home.example');
  });

  test('a changed phone number logs in to the same account, and can be changed again', async ({ page, world }) => {
    test.slow();
    const changeNumber = async (oldNumber: string, newNumber: string) => {
      await page.goto('/#/change-number');
      await page.getByLabel('Old phone number').fill(oldNumber);
      await page.getByLabel('New phone number').fill(newNumber);
      await page.getByRole('main').getByRole('button', { name: 'Change number' }).click();
    };
    const logInWith = async (phoneNumber: string) => {
      await requestCode(page, phoneNumber);
      await enterCode(page, getSentCode(world));
      await page.waitForURL(/gridview\/All/);
    };

    await page.goto(loginPage);
    await logInWith('9000000011');
    await changeNumber('9000000099', '9000000021');
    await expect(page.getByRole('alertdialog')).toContainText('Please enter valid old phone number');
    await page.getByRole('button', { name: 'OK' }).click();

    for (const [newNumber, error] of [
      ['abc', 'Please enter new phone number'],
      ['+919000000021', 'Please enter the new phone number without the country code'],
    ]) {
      await changeNumber('9000000011', newNumber);
      await expect(page.getByRole('alertdialog')).toContainText(error);
      await page.getByRole('button', { name: 'OK' }).click();
    }

    await changeNumber('9000000011', '090000 00021');
    await page.getByRole('button', { name: 'Okay' }).click();
    await expect(page.getByRole('alertdialog')).toContainText('Your Number is updated successfully');
    await page.getByRole('button', { name: 'OK' }).click();

    await logInWith('91-90000 00021');
    expect(await getStoredValue(page, 'corpId')).toBe('9000000011');
    await changeNumber('91 90000 00021', '9000000022');
    await expect(page.getByRole('alertdialog')).toContainText('Are you sure?');
  });
});

test.describe('parent login', () => {
  test.use({ edition: 'ParentApp' });

  async function requestCode(page: Page, phoneNumber: string) {
    await page.getByLabel('Mobile number').fill(phoneNumber);
    await page.getByRole('button', { name: 'Send OTP' }).click();
  }

  test('only phone numbers that the school knows get a code', async ({ page, world }) => {
    await page.goto(loginPage);
    await requestCode(page, '900000000');
    await expect(page.getByText('Enter 10 digits PhoneNumber')).toBeVisible();
    await requestCode(page, '9000000099');
    await expect(page.getByText('Enter a Valid PhoneNumber')).toBeVisible();
    expect(world.sms).toHaveLength(0);
  });

  test("a parent can log in with a code, after a retry if the server doesn't respond", async ({
    page,
    demo,
    world,
  }) => {
    demo.respondWith('/parentapp/login', [{ mainmenu: null, companyId: world.school.companyId }]);
    demo.fail('/parentapp/login', 500, 1);
    await page.goto(loginPage);
    await requestCode(page, '9000000001');
    await expect(page.getByLabel('Code')).toBeVisible();
    await page.getByLabel('Code').fill(getWrongCode(world));
    await page.getByRole('button', { name: 'Verify' }).click();
    await expect(page.getByText('Otp is wrong, try again')).toBeVisible();

    const releaseCode = await holdRequest(page, '/parentapp/otp');
    await page.getByRole('button', { name: 'Send a new code' }).click();
    await expect(page.getByText('Please Wait!')).toBeVisible();
    releaseCode();
    await expect(page.getByLabel('Code')).toBeFocused();
    await page.getByLabel('Code').fill(getSentCode(world));
    await page.getByRole('button', { name: 'Verify' }).click();
    await expect(page.getByRole('alert')).toContainText('did not answer');
    expect(await getStoredValue(page, 'login')).toBeNull();

    await page.getByRole('button', { name: 'Verify' }).click();
    await expect(page.getByRole('listitem')).toHaveText([/Asha/, /Ravi/]);
    await page.reload();
    await expect(page.getByRole('listitem')).toHaveCount(2);
    await expect(page.getByRole('button', { name: 'Log out' })).toBeVisible();
  });
});

test('a forgotten password is sent by e-mail', async ({ page }) => {
  await page.goto(loginPage);
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  const popup = page.locator('app-forgotpass-modal');
  await popup.getByLabel('User id').fill('u1');
  await popup.getByLabel('Company id').fill('acme');
  await popup.getByLabel('E-mail').fill('someone@else.example');
  await popup.getByRole('button', { name: 'Send' }).click();
  await expect(page.getByText('No user has this id')).toBeVisible();

  await popup.getByLabel('E-mail').fill('u1@acme.example');
  await popup.getByRole('button', { name: 'Send' }).click();
  await expect(page.getByText('Your Login Details are Sended to your Email Id')).toBeVisible();
  await expect(popup).toBeHidden();
});
