/*
 * Covers the pages for dealers and the back office: login and its failures, the end of a session,
 * the home page with its counters, deleting a device, access rules and forgotten passwords.
 * Expected numbers are computed from the devices in `world` that belong to the dealer `north`, so
 * they follow the data instead of being fixed. Where an odd answer is needed, it is prepared or
 * altered before the action that requests it. Most checks wait for a message or an address, which
 * also keeps the next step from starting too early.
 */
import {
  chooseOptions,
  clickButton,
  closeMessage,
  expect,
  logIn,
  logInBackOffice,
  logInDealer,
  openPage,
  row,
  test,
} from './fixtures';

test('the dealer login shows why it fails', async ({ page, demo }) => {
  await page.goto('/#/tabs-login/dealarlogin/login');
  const logInButton = page.getByRole('button', { name: 'Log in', exact: true });
  // Several toasts can be in the page at once. The locator is evaluated at each check, so it finds
  // the newest one each time.
  const toast = page.locator('ion-toast').last();
  await logInButton.click();
  await expect(toast).toContainText('User id and password is empty');

  await page.getByLabel('User id').fill('north');
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  // Without a body, the server itself answers the wrong password. The other rows replace one
  // answer each: {} is sent too, as an empty object is truthy, and an answer with a user id is
  // still refused if its message says so.
  for (const [responseBody, text] of [
    [undefined, 'Invalid User name and password'],
    ['Update', 'Get Lastest Application'],
    [{}, 'Please check your internet connection!'],
    [{ message: 'Invalid User', userId: 'north' }, 'Invalid User name and password'],
  ] as const) {
    if (responseBody) demo.respondWith('/global/checkAuthenticateDealer', responseBody, 1);
    await logInButton.click();
    await expect(toast).toContainText(text);
  }
  // None of the five attempts, including the one with a user id in its answer, may leave anything
  // in the storage.
  expect(await page.evaluate(() => localStorage.length)).toBe(0);
});

test('a reload ends the session of a dealer, and keeps only the user id', async ({ page, world }) => {
  await logInDealer(page);
  // Both storages are joined into one text, so the password is found under whatever key it might
  // be kept. As it isn't kept, a reload can't restore the session and the dealer has to log in
  // again.
  const storedValues = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  expect(storedValues).not.toContain('dealer-demo');
  await page.reload();
  await expect(page).toHaveURL(/dealarlogin\/login/);
  await expect(page.getByText('Reloading the page has ended your session.')).toBeVisible();
  await expect(page.getByLabel('User id')).toHaveValue('north');
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('');

  const logInAgain = async () => {
    await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
    await clickButton(page, 'Log in');
    await expect(page).toHaveURL(/new-dashboard/);
  };
  const device = row(page, world.fleet('acme')[0].record.imeiNo);
  await logInAgain();
  await openPage(page, 'Data last received');
  await chooseOptions(page, 'Company', 'acme');
  await expect(device).toBeVisible();
  await openPage(page, 'Check IMEI');
  await page.reload();
  await logInAgain();
  await page.goBack();
  // The reload has also dropped the chosen company, so going back shows the request to choose one
  // instead of the earlier list.
  await expect(page.getByText('Choose a company to see')).toBeVisible();
  // Once the dealer has chosen a company again, its list is restored when they come back from another page.
  await chooseOptions(page, 'Company', 'acme');
  await expect(device).toBeVisible();
  await openPage(page, 'Check IMEI');
  await clickButton(page, 'Back');
  await expect(device).toBeVisible();
});

test("the dealer's home page counts the devices by status and opens their lists", async ({ page, world }) => {
  // The handler has to be in place before the login, whose answer it alters. The real answer is
  // fetched and sent on with two gaps: the first device has no time, shown as "Last data---", and
  // the missing Expiry list must count as 0.
  await page.route('**/global/checkAuthenticateDealer', async route => {
    const response = await route.fetch();
    const login = (await response.json()) as { assets: Record<string, { serverTimeStamp: string | null }[] | null> };
    login.assets['All']![0].serverTimeStamp = null;
    login.assets['Expiry'] = null;
    await route.fulfill({ response, json: login });
  });
  await logInDealer(page);
  const ownDevices = world.devices.filter(({ dealerId }) => dealerId === 'north');
  // A list of texts requires exactly these links in this order, so a new or moved entry fails
  // here.
  await expect(page.getByRole('navigation', { name: 'Daily work' }).getByRole('link')).toHaveText([
    'Companies',
    'Subscription',
    'Sales report',
    'Company creation',
    'Dealer creation',
    'Vehicle creation',
    'Device activation',
  ]);
  // A device without a `vin` counts as stock.
  await expect(page.getByRole('link', { name: `${ownDevices.filter(({ vin }) => !vin).length} Stocks` })).toBeVisible();
  await expect(page.getByRole('link', { name: '0 Expiry' })).toBeVisible();

  await page.getByRole('link', { name: `${ownDevices.length} Total` }).click();
  await expect(page).toHaveURL(/assert-status-list\/All/);
  const cards = page.locator('app-assert-list-card');
  await expect(cards.first()).toContainText(ownDevices[0].imeiNo);
  await expect(cards.first()).toContainText('Last data---');
  // The list doesn't have to hold all cards at first; reaching its end adds the rest, until there
  // is one for each of the dealer's devices.
  await page.locator('app-scroll-end').scrollIntoViewIfNeeded();
  await expect(cards).toHaveCount(ownDevices.length);

  await page.getByLabel('Search devices').fill('<img');
  await expect(cards).toHaveCount(1);
  // The name has to appear as literal text. If it were inserted as HTML, the tag would become an
  // element and be missing from the card's text.
  await expect(cards).toContainText('Generator <img src=x onerror=alert(1)>');
  await cards.getByRole('link', { name: 'Details' }).click();
  await expect(page.getByRole('definition').filter({ hasText: 'North Telematics' })).toBeVisible();
  // The first Back returns from the details to the list, the second from the list to the home
  // page.
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(cards.first()).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/new-dashboard/);
});

test("the back office's home page has the eSIM menus, and fewer counters on a phone", async ({ page }) => {
  await page.setViewportSize({ width: 600, height: 960 });
  await logInBackOffice(page);
  await expect(page.getByRole('navigation', { name: 'Daily work' }).getByRole('link').last()).toHaveText('Esim Menus');
  await expect(page.locator('app-gauge')).toHaveCount(5);
  // The width changes while another page is shown, so the home page has to choose its number of
  // counters again on return: 5 at 600 pixels, 3 at 390.
  await page.getByRole('link', { name: 'Profile' }).click();
  await page.setViewportSize({ width: 390, height: 844 });
  await clickButton(page, 'Back');
  await expect(page.locator('app-gauge')).toHaveCount(3);
});

test('deleting a device requires the passwords of the dealer and the user', async ({ page, demo, world }) => {
  await logInDealer(page);
  await page.getByRole('link', { name: /Online/ }).click();
  // The number is taken before anything is deleted, since the first device in `world` may be
  // another one afterwards.
  const { imeiNo } = world.devices[0];
  const toast = page.locator('ion-toast').last();
  const deleteWithPasswords = async (dealerPassword: string, userPassword: string) => {
    await page.getByRole('button', { name: `Delete ${imeiNo}` }).click();
    await page.getByPlaceholder('Enter dealer password').fill(dealerPassword);
    await page.getByPlaceholder('Enter user pasword').fill(userPassword);
    await page.getByRole('button', { name: 'Ok' }).click();
  };

  // The dealer password differs only in its capitals and must be refused, without any request to
  // validate a password. Once it is right, a wrong user password must still stop the process
  // before the request to delete.
  await deleteWithPasswords('Dealer-Demo', 'fleet-demo');
  await expect(toast).toContainText('Please check dealer password');
  expect(demo.requests('/global/validate/pass')).toHaveLength(0);

  await deleteWithPasswords('dealer-demo', 'wrong');
  await expect(toast).toContainText('Please check user password');
  expect(demo.requests('/global/delete/imei')).toHaveLength(0);

  // After a failed request the page can't tell whether the device was deleted, so the message
  // sends the user to Check IMEI. The failure applies once, and the same passwords then succeed.
  demo.fail('/global/delete/imei', 500, 1);
  await deleteWithPasswords('dealer-demo', 'fleet-demo');
  await closeMessage(page, 'Please use Check IMEI to see whether it was deleted');

  await deleteWithPasswords('dealer-demo', 'fleet-demo');
  await expect(toast).toContainText('Successfully deleted');
  await expect(page).toHaveURL(/new-dashboard/);
  // The devices are filtered again after the deletion, so the total on the home page is compared
  // with what is left.
  const remainingDevices = world.devices.filter(({ dealerId }) => dealerId === 'north');
  expect(remainingDevices.map(device => device.imeiNo)).not.toContain(imeiNo);
  await expect(page.getByRole('link', { name: `${remainingDevices.length} Total` })).toBeVisible();
});

test('each kind of user has a start page, and dealer pages require a dealer login', async ({ page }) => {
  await logIn(page);
  // The same address leads to a different start page depending on who is logged in. The dealer's
  // profile, by contrast, leads to the dealer login both for a fleet user and after the dealer has
  // logged out.
  await page.goto('/#/dashboard');
  await expect(page).toHaveURL(/tabs\/members\/dashboard/);
  await logIn(page, 'haulage');
  await page.goto('/#/dashboard');
  await expect(page).toHaveURL(/fms-dashboard/);
  await page.goto('/#/profile-detail');
  await expect(page).toHaveURL(/dealarlogin\/login/);

  await logInDealer(page);
  await page.goto('/#/dashboard');
  await expect(page).toHaveURL(/new-dashboard/);
  await page.getByRole('link', { name: 'Profile' }).click();
  await expect(page.getByText('north@dealers.example')).toBeVisible();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(page).toHaveURL(/members\/login/);
  await page.goto('/#/profile-detail');
  await expect(page).toHaveURL(/dealarlogin\/login/);
});

test("a forgotten dealer password is sent only to the dealer's own e-mail address", async ({ page }) => {
  await page.goto('/#/tabs-login/dealarlogin/login');
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  const popup = page.locator('app-forgotpassdealer');
  await popup.getByLabel('User id').fill('north');
  // The id exists, but the address belongs to somebody else, so nothing may be sent. The popup
  // stays open for a correction and closes after the matching address is accepted.
  await popup.getByLabel('E-mail address').fill('else@dealers.example');
  await popup.getByRole('button', { name: 'Send' }).click();
  await expect(page.locator('ion-toast').last()).toContainText('No dealer has this id and e-mail address');
  await popup.getByLabel('E-mail address').fill('north@dealers.example');
  await popup.getByRole('button', { name: 'Send' }).click();
  await expect(page.locator('ion-toast').last()).toContainText('Your Login Details are Sended to your Email Id');
  await expect(popup).toBeHidden();
});

test.describe('in the edition "Zeb Live"', () => {
  test.use({ edition: 'Zeb Live' });

  test('the dealer menu hides the entries that the server lists', async ({ page }) => {
    await logInDealer(page);
    const menu = page.getByRole('navigation', { name: 'Main menu' });
    // Seeing one entry first proves that the menu has been drawn; only then does the absence of
    // the other one mean that it is hidden.
    await expect(menu.getByRole('button', { name: 'Sales report' })).toBeVisible();
    await expect(menu.getByRole('button', { name: 'Subscription' })).toHaveCount(0);
  });
});
