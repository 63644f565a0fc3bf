import type { Page } from '@playwright/test';
import type { Demo } from '../demo-server/control.ts';
import {
  chooseOptions,
  closeMessage,
  confirm,
  expect,
  holdRequest,
  logIn,
  makeListsStale,
  setSessionValues,
  test,
} from './fixtures.ts';

const plateNo = 'KA01TX7790';

async function openSettings(page: Page, section?: string) {
  await page.goto('/#/settings/Vin');
  const endOfPlateNo = plateNo.slice(4);
  await page.getByRole('combobox', { name: 'Vehicle', exact: true }).fill(endOfPlateNo);
  await page.getByRole('option', { name: plateNo }).click();
  if (section) await openSection(page, section);
}

const openSection = (page: Page, name: string) =>
  page.getByLabel('Settings categories').getByRole('tab', { name }).click();

const toggle = (page: Page, name: string) => page.getByRole('switch', { name, exact: true });

const getSavedAlerts = (demo: Demo) => demo.requests('/alert/automate/alertconfig').map(({ body }) => body);

const saveButton = (page: Page) => page.getByRole('button', { name: 'Save', exact: true });

const clickConfirm = (page: Page) => page.getByRole('button', { name: 'Confirm' }).click();

test('the alert types of the watch mode are saved one after another', async ({ page, demo }) => {
  const path = '/company/assets/update/watchmode';
  demo.changeLiveRecord(plateNo, { watchmode: 0 });
  demo.delay(path, 400, 1);
  await logIn(page);
  await openSettings(page);
  await page.getByRole('checkbox', { name: 'Power cut' }).click();
  // The checkbox stays ticked while the user looks at another section.
  await openSection(page, 'Alerts');
  await openSection(page, 'General');
  await page.getByRole('checkbox', { name: 'SOS' }).click();
  await expect.poll(() => demo.requests(path).map(({ body }) => (body as { value: unknown }).value)).toEqual([1, 13]);

  await page.goto('/#/diagnosis-user');
  await openSettings(page);
  await expect(toggle(page, 'Watch this vehicle')).toBeChecked();
  await expect(page.getByRole('checkbox', { name: 'SOS' })).toBeChecked();
  await expect(page.getByRole('checkbox', { name: 'Engine status' })).not.toBeChecked();

  // A colleague changes the watch mode.
  demo.changeLiveRecord(plateNo, { watchmode: '2' });
  await expect(page.getByRole('checkbox', { name: 'Engine status' })).toBeChecked();
  await expect(page.getByRole('checkbox', { name: 'SOS' })).not.toBeChecked();

  demo.respondWith(path, '0');
  await toggle(page, 'Watch this vehicle').click();
  await expect(page.getByText('Invalid credential')).toBeVisible();
  await expect(toggle(page, 'Watch this vehicle')).toBeChecked();
  demo.recover();
  demo.fail(path);
  await toggle(page, 'Watch this vehicle').click();
  await expect(page.getByText('The server did not answer')).toBeVisible();
  await expect(toggle(page, 'Watch this vehicle')).toBeChecked();
});

test('an alert is saved with its duration and the e-mail address', async ({ page, demo }) => {
  await logIn(page);
  await openSettings(page, 'Alerts');
  await toggle(page, 'Long idling').click();
  await expect(page.getByText('Please enter the time')).toBeVisible();
  await page.getByLabel('Long idling, minutes').fill('7.5');
  // Scrolling over the field doesn't change its value.
  await page.getByLabel('Long idling, minutes').hover();
  await page.mouse.wheel(0, -100);
  await toggle(page, 'Long idling').click();
  await page.getByText('Email notification').click();
  await clickConfirm(page);
  await expect(page.getByText('Settings changed successfully')).toBeVisible();
  expect(getSavedAlerts(demo)).toMatchObject([
    { alerttype: 'IDLE', status: '1', interval: '7#Minutes', throughEmail: '1', email: 'u1@acme.example' },
  ]);

  for (const status of ['0', '1']) {
    await openSection(page, 'General');
    await openSection(page, 'Alerts');
    await toggle(page, 'Long idling').click();
    await clickConfirm(page);
    await expect.poll(() => getSavedAlerts(demo).at(-1)).toMatchObject({ status, interval: '7#Minutes' });
    await expect(toggle(page, 'Long idling')).toBeChecked({ checked: status === '1' });
  }
});

test('the warning about a missing e-mail address stays visible before the success message', async ({ page, demo }) => {
  demo.respondWith('/user/getUserDetails', null);
  await logIn(page);
  await openSettings(page, 'Alerts');
  await toggle(page, 'Towed').click();
  await page.getByText('Email notification').click();
  await clickConfirm(page);
  await expect(page.getByText('Email Id not known add your email in your profile')).toBeVisible();
  const shownAt = Date.now();
  await expect.poll(() => demo.requests('/api/alerts/config').length).toBe(1);
  await expect(page.getByText('Settings changed successfully')).toBeVisible();
  expect(Date.now() - shownAt).toBeGreaterThan(2000);
});

test('SOS without a phone number sends no SMS', async ({ page, demo }) => {
  demo.fail('/device/bikeappalerts');
  await logIn(page);
  await openSettings(page, 'Alerts');
  await expect(page.getByText('The current settings could not be loaded.')).toBeVisible();
  await toggle(page, 'SOS').click();
  await expect(page.getByPlaceholder('Enter Phone number to get SMS')).toBeVisible();
  await clickConfirm(page);
  await expect(page.getByText('Settings changed successfully')).toBeVisible();
  const [alert] = getSavedAlerts(demo);
  expect(alert).toMatchObject({ alerttype: 'SOS', throughSMS: '0', vehicleDatas: [{ plateNo }] });
  expect(alert).not.toHaveProperty('mobile');
});

test("an alert switches back if it wasn't saved", async ({ page, demo }) => {
  await logIn(page);
  await openSettings(page, 'Alerts');
  const expectRefusal = async (message: string) => {
    await toggle(page, 'Towed').click();
    await clickConfirm(page);
    await expect(page.getByText(message)).toBeVisible();
    await expect(toggle(page, 'Towed')).not.toBeChecked();
  };
  demo.fail('/alert/automate/alertconfig', 500, 1);
  await expectRefusal('The alert may not have been changed');
  demo.respondWith('/alert/automate/alertconfig', { message: 'Not allowed' }, 1);
  await expectRefusal('Not allowed');
  expect(demo.requests('/api/alerts/config')).toHaveLength(0);
  // The first request saves the setting, but the second one, which makes the server apply it, fails.
  demo.fail('/api/alerts/config', 500, 1);
  await expectRefusal('The alert may not have been changed');
});

test("an alert isn't shown as on for the next vehicle", async ({ page }) => {
  await logIn(page);
  await openSettings(page, 'Alerts');
  const release = await holdRequest(page, '/api/alerts/config');
  await toggle(page, 'Towed').click();
  await clickConfirm(page);
  const nextSettings = page.waitForResponse('**/device/bikeappalerts*');
  await page.getByRole('combobox', { name: 'Vehicle', exact: true }).click();
  await page.getByRole('option').filter({ hasNotText: plateNo }).first().click();
  await (await nextSettings).finished();
  release();
  await expect(page.getByText('Settings changed successfully')).toBeVisible();
  await expect(toggle(page, 'Towed')).not.toBeChecked();
});

test('alerts for the company apply to every vehicle, and show the settings of the first one', async ({
  page,
  demo,
  world,
}) => {
  const vehicles = world.fleet('acme').map(({ record }) => record);
  await logIn(page);
  await page.goto('/#/settings/All');
  await openSection(page, 'Alerts');
  await expect(toggle(page, 'SOS')).toBeChecked();
  expect(demo.requests('/device/bikeappalerts')).toMatchObject([{ query: { vin: vehicles[0].vin } }]);
  const speedLimit = page.getByLabel('Overspeed, km/h');
  await speedLimit.fill('66');
  const reversedVehicles = vehicles.toReversed().map(vehicle => [vehicle.vin, vehicle]);
  demo.pushMessage({ liveDatas: Object.fromEntries(reversedVehicles), statusCount: {} });
  await toggle(page, 'Towed').click();
  await expect(page.getByText('This changes affect the whole vehicle belong to this company!')).toBeVisible();
  await clickConfirm(page);
  await expect(page.getByText('Settings changed successfully')).toBeVisible();
  expect((getSavedAlerts(demo)[0] as { vehicleDatas: unknown[] }).vehicleDatas).toHaveLength(40);
  await expect(speedLimit).toHaveValue('66');

  // The unsaved speed limit is for the whole company, so the app asks before it shows a single vehicle's settings.
  await setSessionValues(page, { selectedVin: JSON.stringify(vehicles[0]) });
  await page.getByRole('radio', { name: 'One vehicle' }).click();
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await expect(page.getByRole('radio', { name: 'All vehicles' })).toBeChecked();
  await page.getByRole('radio', { name: 'One vehicle' }).click();
  await confirm(page, 'Leave without saving?', 'Leave');
  await expect(speedLimit).toHaveValue('80');
});

test("a temperature sensor can't be saved without a device or with an invalid name", async ({ page, demo }) => {
  await logIn(page);
  await openSettings(page, 'Temperature sensors');
  await toggle(page, 'Enabled').click();
  await page.getByLabel('Zone').fill('Milk, fresh');
  await page.getByLabel('Zone').blur();
  await expect(page.getByText('Please leave out "," and "|"')).toBeVisible();
  await saveButton(page).click();
  await expect(page.getByLabel('Zone')).toBeFocused();

  await openSection(page, 'Alerts');
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await expect(page.getByRole('tab', { name: 'Temperature sensors' })).toHaveAttribute('aria-selected', 'true');
  await page.getByLabel('Zone').fill('Milk');
  await saveButton(page).click();
  await clickConfirm(page);
  await expect(page.getByText('Add device id in Milk')).toBeVisible();
  expect(demo.requests('/simcard/updatetemp')).toHaveLength(0);
});

test("temperature sensors can't be saved before their settings have loaded", async ({ page, demo }) => {
  demo.fail('/device/vehicletemp', 500, 1);
  await logIn(page);
  await openSettings(page, 'Temperature sensors');
  await expect(saveButton(page)).toBeDisabled();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(saveButton(page)).toBeEnabled();
});

test('a temperature sensor keeps its zone if its device is replaced', async ({ page, demo }) => {
  demo.respondWith('/device/vehicletemp', null, 1);
  await logIn(page);
  await openSettings(page, 'Temperature sensors');
  await toggle(page, 'Enabled').click();
  await openSection(page, 'General');
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await page.getByLabel('Zone').fill('Milk');
  await page.getByLabel('Highest °C').fill('8');
  await page.getByRole('button', { name: 'Choose' }).click();
  await chooseOptions(page, 'Sensor device', 'TS000902');
  await saveButton(page).click();
  await clickConfirm(page);
  await expect(page.getByText('Changes saved')).toBeVisible();

  await openSection(page, 'General');
  await openSection(page, 'Temperature sensors');
  await expect(toggle(page, 'Enabled')).toBeChecked();
  await page.getByRole('button', { name: 'Remove' }).click();
  await clickConfirm(page);
  await expect(page.getByText('Device removed successfully')).toBeVisible();
  await expect(toggle(page, 'Enabled')).not.toBeChecked();

  await toggle(page, 'Enabled').click();
  await page.getByRole('button', { name: 'Choose' }).click();
  await chooseOptions(page, 'Sensor device', 'TS000903');
  await makeListsStale(page);
  await saveButton(page).click();
  await clickConfirm(page);
  await expect.poll(() => demo.requests('/simcard/updatetemp')).toHaveLength(2);
  const sensor = { name: 'Milk', max: '8', imei: 'TS000903', status: 1 };
  expect(demo.requests('/simcard/updatetemp')[1].body).toMatchObject({ tempVal: [sensor] });
});

test('a temperature sensor keeps edited limits after its device was removed', async ({ page, demo }) => {
  const createSetup = (device: string) => `0|TEMPERATURESENSOR1|-10|5|0|1|Milk|${device}|12.97_77.59,`;
  const removeDevice = async () => {
    await page.getByRole('button', { name: 'Remove' }).click();
    await clickConfirm(page);
    await expect(page.getByText('Device removed successfully').last()).toBeVisible();
  };
  demo.respondWith('/device/vehicletemp', createSetup('TS000901'));
  demo.respondWith('/simcard/remove/io', { message: 'Success' });
  await logIn(page);
  await openSettings(page, 'Temperature sensors');
  await toggle(page, 'Enabled').click();
  await page.getByRole('button', { name: 'Change' }).click();
  await removeDevice();
  // Removing the device leaves no unsaved changes, so the app doesn't ask before it switches sections.
  await openSection(page, 'General');
  await openSection(page, 'Temperature sensors');
  await expect(page.getByLabel('Lowest °C')).toHaveValue('-10');

  await removeDevice();
  // Some servers only remove the device and keep the sensor.
  demo.respondWith('/device/vehicletemp', createSetup(''));
  // These are the default limits, but entering them still counts as a change.
  await page.getByLabel('Lowest °C').fill('-20');
  await page.getByLabel('Highest °C').fill('40');
  await openSection(page, 'General');
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await toggle(page, 'Enabled').click();
  await page.getByRole('button', { name: 'Choose' }).click();
  await chooseOptions(page, 'Sensor device', 'TS000903');
  await makeListsStale(page);
  await saveButton(page).click();
  await clickConfirm(page);
  await expect.poll(() => demo.requests('/simcard/updatetemp')).toHaveLength(1);
  const sensor = { name: 'Milk', min: '-20', max: '40', imei: 'TS000903', latLng: '12.97,77.59', status: 1 };
  expect(demo.requests('/simcard/updatetemp')[0].body).toMatchObject({ tempVal: [sensor] });
});

test('a temperature sensor can be removed even if it has no device', async ({ page, demo }) => {
  // Neither sensor has a device.
  const setup = '0|TEMPERATURESENSOR1|-20|40|0|1|Zone1||0_0,0|TEMPERATURESENSOR2|null|null|0|0|Zone2|null|null_null,';
  demo.respondWith('/device/vehicletemp', setup, 1);
  demo.respondWith('/simcard/remove/io', { message: 'Success' }, 1);
  await logIn(page);
  await openSettings(page, 'Temperature sensors');
  await saveButton(page).click();
  await clickConfirm(page);
  await closeMessage(page, 'Add device id in Zone1', 'OK');
  const removeButtons = page.getByRole('button', { name: 'Remove' });
  await page.getByLabel('Zone').last().fill('Fruit');
  await removeButtons.first().click();
  await clickConfirm(page);
  await expect(page.getByText('Device removed successfully')).toBeVisible();
  await expect(toggle(page, 'Enabled').first()).not.toBeChecked();
  await expect(removeButtons).toHaveCount(1);
  await openSection(page, 'General');
  await closeMessage(page, 'Leave without saving?', 'Stay');
});

test('the sensor of a device input can be saved and cleared', async ({ page, demo }) => {
  await logIn(page);
  await openSettings(page);
  await expect(toggle(page, 'Watch this vehicle')).toBeVisible();
  const inputs = [1, 4].map(itemvalue => ({
    list: 'SensorInputs',
    itemvalue,
    inputName: `Digital input ${itemvalue}`,
  }));
  demo.respondWith('/login/getPreferences', inputs);
  await openSection(page, 'Device inputs');
  await expect(saveButton(page).first()).toBeEnabled();
  await chooseOptions(page, 'Digital input 4', 'Door Sensor');
  const vehicle = page.getByRole('combobox', { name: 'Vehicle', exact: true });
  await vehicle.click();
  await page.getByRole('option').filter({ hasNotText: plateNo }).first().click();
  await closeMessage(page, 'Leave without saving?', 'Stay');
  await expect(vehicle).toHaveValue(plateNo);
  await saveButton(page).last().click();
  await expect(page.getByText('Sensor saved successfully')).toBeVisible();
  expect(demo.requests('/sensor/addsensors')).toMatchObject([{ body: { io: 4, ioname: 'Door Sensor', unit: '0' } }]);

  await page.getByLabel('Digital input 4').fill('');
  await saveButton(page).last().click();
  await expect.poll(() => demo.requests('/sensor/addsensors')).toHaveLength(2);
  expect(demo.requests('/sensor/addsensors')[1].body).not.toHaveProperty('ioname');
});

test('the live page shows a sensor as soon as it has moved to another input', async ({ page, demo }) => {
  demo.changeLiveRecord(plateNo, { digitalInput2: 'OFF', digitalInput4: 'ON' });
  await logIn(page);
  await openSettings(page, 'Device inputs');
  await chooseOptions(page, 'Digital input 4', 'Door Sensor');
  await saveButton(page).last().click();
  await expect(page.getByText('Sensor saved successfully')).toBeVisible();
  await page.goto('/#/livetrack/vin');
  await expect(page.getByRole('listitem').filter({ hasText: 'Door' }).getByAltText('On')).toBeVisible();
});

test("changing the map of the account ends the session, unless the server doesn't respond", async ({ page, demo }) => {
  demo.fail('/login/change/mapview', 500, 1);
  await logIn(page);
  await page.goto('/#/settings/All');
  await openSection(page, 'My account');
  await toggle(page, 'Commercial web map').click();
  await clickConfirm(page);
  await expect(page.getByText('contact support team')).toBeVisible();
  await expect(toggle(page, 'Commercial web map')).not.toBeChecked();

  await toggle(page, 'Commercial web map').click();
  await clickConfirm(page);
  await expect(page.getByLabel('Company id')).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('corpId'))).toBeNull();
  await logIn(page);
  expect(await page.evaluate(() => localStorage.getItem('map'))).toBe('GoogleMap');
});

test('clearing the current start page selects the other one', async ({ page, demo }) => {
  demo.respondWith('/login/getPreferences', '""');
  await logIn(page);
  await page.goto('/#/settings/All');
  await openSection(page, 'My account');
  await page.getByRole('checkbox', { name: 'Dashboard' }).click();
  await expect(page.getByRole('checkbox', { name: 'Grid view' })).toBeChecked();
  await expect(page.getByRole('checkbox', { name: 'Dashboard' })).not.toBeChecked();
  // The server sends an empty text for the map setting, which hides its switch.
  await expect(toggle(page, 'Commercial web map')).toBeHidden();
});

test('hauliers can go back to their own start page', async ({ page }) => {
  await logIn(page, 'haulage');
  await page.goto('/#/settings/All');
  const ownStartPage = page.getByRole('checkbox', { name: 'Income and expense' });
  await expect(ownStartPage).toBeChecked();
  await page.getByRole('checkbox', { name: 'Grid view' }).click();
  await expect(ownStartPage).not.toBeChecked();
  await ownStartPage.click();
  await page.goto('/');
  await expect(page).toHaveURL(/fms-dashboard/);
  await page.goto('/#/settings/All');
  await page.getByRole('checkbox', { name: 'Dashboard' }).click();
  await expect(ownStartPage).not.toBeChecked();
  await page.goto('/');
  await expect(page).toHaveURL(/members\/dashboard/);
});

test('the start page of this device stays the same for the session', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/settings/All');
  await expect(toggle(page, 'Push notifications')).toBeChecked();
  await page.getByRole('checkbox', { name: 'Grid view' }).click();
  await openSection(page, 'My account');
  await expect(toggle(page, 'Push notifications')).not.toBeChecked();
  for (const _ of ['once', 'and again']) {
    await page.goto('/');
    await expect(page).toHaveURL(/gridview/);
    await page.waitForLoadState('networkidle');
  }
  await page.goto('/#/settings/All');
  await expect(page.getByRole('checkbox', { name: 'Grid view' })).toBeChecked();
  await setSessionValues(page, { inItPage: 'livetrack' });
  await expect(page.getByRole('checkbox', { name: 'Grid view' })).not.toBeChecked();
  await expect(page.getByRole('checkbox', { name: 'Dashboard' })).not.toBeChecked();
});

test("changing the map of this device doesn't require a new login", async ({ page }) => {
  await logIn(page);
  await page.goto('/#/settings/All');
  await toggle(page, 'Commercial web map').click();
  await clickConfirm(page);
  await page.waitForURL(/members\/dashboard/);
  await page.goto('/#/settings/All');
  await expect(toggle(page, 'Commercial web map')).toBeChecked();
});

test("changing the map doesn't log out a user whose session can't be stored", async ({ page }) => {
  await page.addInitScript(() => {
    indexedDB.open = () => {
      throw new DOMException('Refused', 'SecurityError');
    };
  });
  await logIn(page);
  await page.goto('/#/settings/All');
  await toggle(page, 'Commercial web map').click();
  await clickConfirm(page);
  await expect(toggle(page, 'Commercial web map')).toBeChecked();
});
