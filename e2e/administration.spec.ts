/*
 * Drives the app's pages for vehicles, users, operators, reminders and the company profile in a
 * browser against a demo server. Each test opens its first page with `openByUrl`, then works
 * through the forms and checks what the page shows and, in many places, the request body that the
 * server received. Tests change `world` directly to prepare records, while `demo` lists the
 * received requests and can replace, delay or fail responses. The steps within a test build on
 * each other, so a record that's added or edited early on is often needed again further down.
 */
import type { Page } from '@playwright/test';
import {
  alert,
  chooseOptions,
  clickButton,
  expect,
  holdRequest,
  logIn,
  logOut,
  row,
  setSessionValues,
  test,
  toast,
} from './fixtures';

/**
 * Logs in first, then waits for the exact heading, so that a test's next step doesn't act on the
 * page that was shown after the login.
 */
async function openByUrl(page: Page, route: string, heading: string) {
  await logIn(page);
  await page.goto(`/#/${route}`);
  await expect(page.getByRole('heading', { name: heading, exact: true })).toBeVisible();
}

test('vehicles can be edited in a grid, and deleted if they have no operator', async ({ page, demo, world }) => {
  // Picks the first and the sixth vehicle. The test relies on the first one having no operator and
  // the sixth one having one, so the order of the demo fleet matters here.
  const [vehicleWithoutOperator, , , , , vehicleWithOperator] = world.fleet('acme').map(({ record }) => record);
  // Zero is falsy, so a form that confuses it with a missing reading would show an empty field.
  // The odometer check below expects "0".
  vehicleWithoutOperator.odometer = 0;
  await openByUrl(page, 'settings/Vin', 'Settings');
  await chooseOptions(page, 'Vehicle', vehicleWithoutOperator.plateNo);
  await page.goto('/#/manage-fleet/vehicles');
  await expect(row(page, vehicleWithoutOperator.plateNo)).toContainText('----No Data----');
  // Nothing has been selected since the page was opened, so the button must only show a hint.
  await clickButton(page, 'Delete');
  await expect(toast(page)).toContainText('Please select a row to Delete');

  await row(page, vehicleWithoutOperator.plateNo).getByText(vehicleWithoutOperator.plateNo).click();
  await clickButton(page, 'Edit');
  await expect(page.getByRole('textbox', { name: 'Odometer (km)' })).toHaveValue('0');
  await clickButton(page, 'Close');

  // Both vehicles get the same confirmation, and only the message after it differs. The refused
  // vehicle comes first, and the second pass shows that a deletion still works after a refusal.
  for (const [{ plateNo }, message] of [
    [vehicleWithOperator, 'Associated operator cannot be deleted'],
    [vehicleWithoutOperator, 'Deleted successfully'],
  ] as const) {
    await row(page, plateNo).getByText(plateNo).click();
    await clickButton(page, 'Delete');
    await expect(alert(page)).toContainText('You want to delete!');
    await clickButton(page, 'Ok');
    await expect(toast(page)).toContainText(message);
  }
  await expect(row(page, vehicleWithoutOperator.plateNo)).toBeHidden();
  expect(demo.requests('/site/delete/vehicle').at(-1)!.body).toMatchObject({
    vin: vehicleWithoutOperator.vin,
    effFrom: 'AM',
  });
  // The deleted row was the selected one. The selection must disappear with it, or this button
  // would open a form for a vehicle that's gone.
  await clickButton(page, 'Edit');
  await expect(toast(page)).toContainText('Please select a row to edit');
  // The vehicle chosen in the settings at the start of the test has been deleted, so the page must
  // ask for a choice again instead of showing outdated settings.
  await page.goto('/#/settings/Vin');
  await expect(page.getByText('Choose a vehicle to see its settings.')).toBeVisible();
  await clickButton(page, 'Grid view');
  await expect(page.getByRole('button', { name: 'Total 39' })).toBeVisible();
});

test('users are added with their permissions, edited and deleted', async ({ page, demo }) => {
  await openByUrl(page, 'manage-fleet/users', 'Users');
  await clickButton(page, 'Features');
  await expect(toast(page)).toContainText('Please select a row');

  await clickButton(page, 'Add');
  // The keys are the labels of the form's fields. The user name is one that's already taken, so
  // the first attempt to save is turned down.
  const entries = {
    'User name': 'ravi',
    'First name': 'Lata',
    'E-mail': 'lata@acme.example',
    'Contact number': '9000000401',
    'Address line 1': '4 Copper Road',
    'Address line 2': 'Old Town',
    City: 'Tulsihalli',
  };
  const popup = page.locator('ion-modal');
  for (const [label, text] of Object.entries(entries)) await popup.getByLabel(label).fill(text);
  await popup.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await chooseOptions(page, 'Country', 'India');
  await clickButton(page, 'Save');
  await expect(alert(page)).toContainText('User already exists');
  await clickButton(page, 'Ok');
  // A name with a comma is rejected inside the popup, unlike the duplicate name, which led to an
  // alert. The other entries stay in the form, so only the name has to be corrected each time.
  await popup.getByLabel('User name').fill('lata, rao');
  await clickButton(page, 'Save');
  await expect(popup).toContainText('Please leave out commas');
  await popup.getByLabel('User name').fill('lata');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('User added succesfully');
  expect(demo.requests('/global/newFleetCreation').at(-1)!.body).toMatchObject({
    userName: 'lata',
    userCountry: 'IN',
    applicationType: 'false',
  });

  await row(page, 'lata').getByText('9000000401').click();
  await clickButton(page, 'Edit');
  // The form doesn't show a stored password, so the test enters one again before saving.
  await expect(popup.getByLabel('Password', { exact: true })).toHaveValue('');
  await popup.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await popup.getByLabel('City').fill('Harbour Town');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('successfully updated');
  // Finding the row by its new city also proves that the list shows the edited values without a
  // reload.
  await row(page, 'Harbour Town').getByText('9000000401').click();
  // If the features fail to load, the form can't be saved.
  demo.fail('/user/features', 500, 1);
  await clickButton(page, 'Features');
  await expect(popup).toContainText('Not everything could be loaded.');
  await expect(popup.getByRole('button', { name: 'Save' })).toBeDisabled();
  // Only one request was set to fail, so the second attempt loads the features and fills in the
  // checkboxes.
  await clickButton(popup, 'Try again');
  await expect(popup.getByLabel('Overall summary report')).toBeChecked();
  // This checkbox belongs to the feature `Delete`, as the replaced response further down shows.
  // Without it, the new user must not see a Delete button at the end of the test.
  await popup.getByLabel('Rights').uncheck();
  for (const name of ['Vehicles', 'Dashboard', 'AIS dashboard', 'Grid view', 'Alerts'])
    await popup.getByLabel(name, { exact: true }).uncheck();
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Features saved');
  // Some servers wrap the list of features in an object.
  demo.respondWith('/user/features', { userName: 'meera', features: ['Delete'] }, 1);
  await row(page, 'meera').getByText('meera', { exact: true }).click();
  await clickButton(page, 'Features');
  await expect(popup.getByLabel('Rights')).toBeChecked();
  await expect(popup.getByLabel('Overall summary report')).not.toBeChecked();
  await clickButton(popup, 'Close');
  // A missing list must count as no features at all, and the form must still open.
  demo.respondWith('/user/features', { userName: 'meera', features: null }, 1);
  await row(page, 'meera').getByText('meera', { exact: true }).click();
  await clickButton(page, 'Features');
  await expect(popup.getByLabel('Rights')).not.toBeChecked();
  await clickButton(popup, 'Close');

  await row(page, 'meera').getByText('meera', { exact: true }).click();
  await clickButton(page, 'Delete');
  await clickButton(page, 'Ok');
  await expect(toast(page)).toContainText('Deleted successfully');
  await expect(row(page, 'meera')).toBeHidden();

  // Logs in as the user who was created above, to see the saved features take effect.
  await logIn(page, 'acme', 'lata');
  await expect(page).toHaveURL(/mapview/);
  await page.setViewportSize({ width: 390, height: 844 });
  // The tab bar is checked at phone width. The pattern is anchored at both ends, so an additional
  // tab would make it fail.
  await expect(page.getByRole('navigation', { name: 'Tabs' })).toHaveText(/^\s*Map view\s*Alerts\s*$/);
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.goto('/#/manage-fleet/operators');
  await expect(page.getByRole('button', { name: 'Add' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Delete' })).toBeHidden();
});

test('forms can be saved if the server sends no options for their fields', async ({ page, demo, world }) => {
  const [vehicle] = world.fleet('acme');
  // With a single fleet manager, deselecting that one later leaves the vehicle with none.
  vehicle.managerIds = ['asha'];
  // The options can be missing in different ways: as a text here, as an empty list in the next
  // line, and as `null` further down. The forms have to cope with each of them.
  demo.respondWith('/login/getPreferences', 'No Data');
  demo.respondWith('/user/fleetmanager', []);
  await openByUrl(page, 'manage-fleet/profile', 'Company profile');
  await expect(page.getByRole('combobox', { name: 'Country' })).toHaveValue('India');

  await page.goto('/#/manage-fleet/users');
  await row(page, 'meera').getByText('meera', { exact: true }).click();
  await clickButton(page, 'Edit');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('successfully updated');

  demo.respondWith('/login/getPreferences', null);
  await page.goto('/#/manage-fleet/operators');
  await clickButton(page, 'Add');
  // The same digits go into all five fields, because they pass both as a phone number and as plain
  // text.
  for (const label of ['Operator name', 'Contact number', 'Address', 'City', 'Licence number'])
    await page.getByLabel(label, { exact: true }).fill('9000000777');
  await page.getByLabel('Licence expiry').fill('2040-01-31');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Operator added succesfully');
  // Without options there's no country to choose, so the field is left out of the request rather
  // than sent empty.
  expect(demo.requests('/operator/addOperatorInfo')[0].body).not.toHaveProperty('country');

  const { plateNo } = vehicle.record;
  await page.goto('/#/manage-fleet/vehicles');
  await row(page, plateNo).getByText(plateNo).click();
  await clickButton(page, 'Edit');
  // Deselect the vehicle's only fleet manager. The form can still be saved.
  await chooseOptions(page, 'Fleet manager', 'asha ✓');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Vehicle updated successfully!');
  // The request lists selected and deselected managers separately. Deselecting the only one gives
  // an empty `checkedUser` and names that manager in `uncheckedUser`.
  expect(demo.requests('/site/update/vehicleinfo')[0].body).toMatchObject({ checkedUser: '', uncheckedUser: 'asha' });
});

test('reminders are added, edited and deleted, and keep a vehicle whose device is disabled', async ({
  page,
  demo,
  world,
}) => {
  const [{ record }, , , , disabledVehicle] = world.fleet('acme');
  await openByUrl(page, 'maintanence', 'Maintenance');
  await expect(row(page, disabledVehicle.record.plateNo)).toContainText('---');
  // Blocks the device only after the reminder was seen in the list. The reload then makes the app
  // fetch its data again.
  disabledVehicle.blocked = { date: '2026-03-05', by: 'north' };
  await page.reload();
  // The reload leads to a tab page. Wait for that first, because a late redirect could replace the
  // page opened next.
  await page.waitForURL(/#\/tabs\//);
  await page.goto('/#/maintanence');

  // Holds back the notification channels, so that the form can be filled in while they're still
  // loading. The e-mail address typed in the meantime must survive their arrival, which the
  // request body confirms below.
  const releaseChannels = await holdRequest(page, '/login/getPreferences?key=Notification1');
  await clickButton(page, 'Add');
  const popup = page.locator('ion-modal');
  await chooseOptions(page, 'Vehicle', record.plateNo);
  await chooseOptions(page, 'Alert type', 'National Permit');
  await popup.getByLabel('Second e-mail').fill('desk@acme.example');
  await expect(popup.getByLabel('Notify by e-mail too')).toBeHidden();
  releaseChannels();
  await expect(popup.getByLabel('Notify by e-mail too')).toBeChecked();
  // Replaces one response with a plain text that the app doesn't accept as a successful save. The
  // popup keeps its entries, so the second click sends them again and reaches the demo server's
  // own handler.
  demo.respondWith('/device/maintenance', 'Success', 1);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Check the values');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Added successfully');
  const { query, body } = demo.requests('/device/maintenance').at(-1)!;
  expect(query).toMatchObject({ type: 'service' });
  // The two e-mail addresses are joined by a comma. The test never fills in the first one, which
  // is sent as `--`. The channels are joined by `#`.
  expect(body).toMatchObject({
    vin: record.vin,
    alertBy: '7',
    emailId: '--,desk@acme.example',
    noficationBy: 'push#email',
    branchID: 'u1',
  });

  await row(page, 'Insurance').getByText('Insurance').click();
  await clickButton(page, 'Edit');
  await expect(popup.getByLabel('Notify by e-mail too')).toBeChecked();
  // Backspace clears one part of the date, which leaves the entry incomplete, so saving must be
  // stopped.
  await popup.getByLabel('Valid till').press('Backspace');
  await clickButton(page, 'Save');
  await expect(popup.getByText('Please complete this entry')).toBeVisible();
  await popup.getByLabel('Valid till').fill('2040-01-31');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Updated successfully');
  await expect(row(page, 'Insurance')).toContainText('2040-01-31');

  // This reminder's vehicle is missing from the fleet, because its device is disabled. Saving the reminder must not
  // remove the vehicle from it.
  await row(page, disabledVehicle.record.plateNo).getByText('RC').click();
  await clickButton(page, 'Edit');
  await clickButton(page, 'Save');
  await expect(popup).toBeHidden();
  expect(demo.requests('/device/maintenance').at(-1)!.body).toMatchObject({
    type: 'RC',
    vin: disabledVehicle.record.vin,
  });

  await row(page, 'National Permit').getByText('National Permit').click();
  await clickButton(page, 'Delete');
  await clickButton(page, 'Ok');
  await expect(toast(page)).toContainText('Deleted successfully');
  await expect(row(page, 'National Permit')).toBeHidden();
});

test('the company profile is saved with a password, and a new logo appears after the next login', async ({
  page,
  demo,
  world,
}) => {
  // Administrators created by dealers don't always have an e-mail address or a second address line. They must still be
  // able to save the profile.
  const owner = world.company('acme')!.users.find(({ id }) => id === 'u1')!;
  Object.assign(owner, { email: '', details: { ...owner.details, addressLine2: '' } });
  await openByUrl(page, 'manage-fleet/profile', 'Company profile');
  await expect(page.getByRole('combobox', { name: 'Country' })).toHaveValue('India');
  const password = page.getByLabel('Password', { exact: true });
  await expect(password).toHaveValue('');
  await password.fill('fleet-demo');
  await page.getByLabel('City').fill('Harbour Town');
  // The content isn't a real picture, so whether a file is accepted can only depend on its name or
  // type.
  const createPicture = (name: string, mimeType: string) => ({ name, mimeType, buffer: Buffer.from('picture') });
  await page.getByLabel('New logo', { exact: true }).setInputFiles(createPicture('logo.svg', 'image/svg+xml'));
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('PNG or JPEG');
  // The rejected logo must stop the whole save, so that the profile isn't stored without it.
  expect(demo.requests('/user/set/userdetail')).toEqual([]);

  await page.getByLabel('New logo', { exact: true }).setInputFiles(createPicture('logo.png', 'image/png'));
  // Delays the reload of the profile after saving, so that there's time to type into the form
  // before the response arrives.
  demo.delay('/user/getUserDetails', 1000, 1);
  // Start waiting before the click, or the response could be missed.
  const profileResponse = page.waitForResponse(/getUserDetails/);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Logo Uploaded successfully!');
  await expect(password).toHaveValue('');
  // Typed while the reload is still pending. The late response must not overwrite it, which the
  // last check of this field confirms.
  await page.getByLabel('Last name').fill('Iyer');
  await profileResponse;
  await expect(page.getByLabel('City')).toHaveValue('Harbour Town');
  expect(demo.requests('/user/set/userdetail').at(-1)!.body).toMatchObject({
    userName: 'u1',
    userPassword: 'fleet-demo',
    countryCode: 'IN',
    addressId: '1',
  });
  // The logo is sent in a request of its own, so poll until it arrives. The single entry also
  // shows that the rejected file was never submitted.
  await expect
    .poll(() => demo.requests('/global/updatesuperAdminlogo').map(({ body }) => body))
    .toEqual([{ logoUrl: 'logo.png' }]);
  await expect(page.getByLabel('Last name')).toHaveValue('Iyer');
  // The menu is checked after a new login, which is when the uploaded logo replaces the previous
  // one.
  await logOut(page);
  await logIn(page);
  await page.goto('/#/manage-fleet/profile');
  await expect(page.getByRole('navigation', { name: 'Main menu' }).locator('img')).toHaveAttribute('src', /documents/);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('reminders are shown as cards, and maintenance can be scheduled for a vehicle', async ({
    page,
    demo,
    world,
  }) => {
    await openByUrl(page, 'maintanence', 'Maintenance');
    const card = page.locator('app-card', { hasText: 'RC' });
    await expect(card).toContainText('-NA-');
    await card.click();
    // The card shows `-NA-` for a missing value, but the form must leave the field empty, or the
    // placeholder could be saved as a provider.
    await expect(page.getByLabel('Provider')).toHaveValue('');
    await clickButton(page, 'Delete');
    await clickButton(page, 'Ok');
    await expect(card).toBeHidden();

    // The detail page takes its vehicle from the session values rather than from the URL, so the
    // whole record has to be stored before the page is opened.
    await setSessionValues(page, { selectedVin: JSON.stringify(world.fleet('acme')[0].record) });
    // Starts with an empty schedule for one request, so that the entry shown at the end comes from
    // a later response.
    demo.respondWith('/site/get/Schedulemaintenance', [], 1);
    await page.goto('/#/detail-view');
    await clickButton(page, 'Schedule maintenance');
    await expect(toast(page)).toContainText('Maintenance added successfully.');
    await expect(page.locator('app-schedule-maintenance')).toContainText('3000');
  });
});
