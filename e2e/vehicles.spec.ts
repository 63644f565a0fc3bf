import type { Locator, Page } from '@playwright/test';
import { assignDeviceToCompany } from '../demo-server/world/fleet.ts';
import type { World } from '../demo-server/world.ts';
import {
  chooseOptions,
  clickButton,
  closeMessage,
  expect,
  field,
  holdRequest,
  logIn,
  logOut,
  row,
  setSessionValues,
  test,
  toast,
} from './fixtures.ts';

const newImei = '861111111111119';

async function openVehicles(page: Page, status = 'All') {
  await logIn(page);
  await page.goto(`/#/tabs/gridview/${status}`);
}

async function fillVehicle(page: Page, imei: string, kind: string) {
  await page.getByRole('button', { name: 'Add vehicle' }).click();
  await page.getByLabel('IMEI of the device').fill(imei);
  await page.getByLabel('Plate number').fill('KA09NEW1');
  await chooseOptions(page, 'Vehicle type', kind);
  await chooseOptions(page, 'Fleet manager', 'asha', 'ravi');
}

async function fillDevice(page: Page) {
  await page.getByLabel('SIM number').fill('5751234567890');
  await chooseOptions(page, 'SIM provider', 'Airtel');
  await chooseOptions(page, 'Manufacturer', 'Teka');
  await chooseOptions(page, 'Model', 'TK003');
}

/** Records the message of every toast, even if it closes right away. Call this before opening the page. */
async function recordToasts(page: Page) {
  const messages: string[] = [];
  await page.exposeFunction('recordToast', (message: string) => messages.push(message));
  await page.addInitScript(() => {
    const { recordToast } = globalThis as unknown as { recordToast: (message: string) => void };
    const isToast = (node: Node): node is Node & { message: string } => node.nodeName === 'ION-TOAST';
    const observer = new MutationObserver(changes => {
      const addedNodes = changes.flatMap(change => [...change.addedNodes]);
      for (const { message } of addedNodes.filter(isToast)) recordToast(message);
    });
    observer.observe(document, { childList: true, subtree: true });
  });
  return messages;
}

const clickSave = (page: Page | Locator) => page.getByRole('button', { name: 'Save', exact: true }).click();
const findAddedVehicles = (world: World) => world.vehicles.filter(({ record }) => record.plateNo === 'KA09NEW1');

/** Saves a vehicle with a device from the inventory, and closes the form before the server responds. */
async function closeFormWhileSaving(page: Page, world: World) {
  await openVehicles(page);
  const { imeiNo } = world.devices.find(({ vin }) => !vin)!;
  const release = await holdRequest(page, '/simcard/assignimei');
  await fillVehicle(page, imeiNo, 'TRUCK');
  await expect(page.getByText('In the inventory:')).toBeVisible();
  await clickSave(page);
  await clickButton(page, 'Cancel');
  return { imeiNo, release };
}

test("a vehicle can't be added again while the first request is pending", async ({ page, world }) => {
  const { imeiNo, release } = await closeFormWhileSaving(page, world);
  await fillVehicle(page, imeiNo, 'CAR');
  await expect(page.getByText('In the inventory:')).toBeVisible();
  await clickSave(page);
  await closeMessage(page, 'The same entries were sent a moment ago');
  release();
  await expect(page.getByText('Vehicle added successfully!')).toBeVisible();
  expect(findAddedVehicles(world)).toHaveLength(1);
});

test("a pending vehicle isn't added to the next company that logs in", async ({ page, world, demo }) => {
  const { release } = await closeFormWhileSaving(page, world);
  await logOut(page);
  await logIn(page, 'globex');
  await expect(page.getByRole('link', { name: '2 Total' })).toBeVisible();

  // The held request still reaches the server, but the app must not go on to the next step.
  const lateResponse = page.waitForResponse('**/simcard/assignimei');
  release();
  await (await lateResponse).finished();
  await page.waitForTimeout(1000);
  expect(demo.requests('/device/validate/vin')).toEqual([]);
  expect(findAddedVehicles(world)).toEqual([]);
});

test("a pending vehicle isn't added to a company that logs in in another tab", async ({
  page,
  context,
  world,
  demo,
}) => {
  const { release } = await closeFormWhileSaving(page, world);
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.getByRole('button', { name: 'Log out' })).toBeVisible();
  // Opening the login page in the other tab ends the session, which makes this page reload. Leave the reload's request
  // unanswered, so that the old page keeps running.
  await page.route(
    ({ pathname }) => pathname === '/',
    () => undefined,
  );
  const navigation = page.waitForRequest(request => request.isNavigationRequest());
  await logIn(other, 'globex');
  await navigation;
  const lateResponse = page.waitForResponse('**/simcard/assignimei');
  release();
  await lateResponse;
  await page.waitForTimeout(1000);
  expect(demo.requests('/device/validate/vin')).toEqual([]);
  expect(findAddedVehicles(world)).toEqual([]);
});

test('a vehicle can be added with a device from the inventory', async ({ page, world, demo }) => {
  await openVehicles(page, 'Yet_to_transmit');
  const [{ imeiNo }, otherDevice] = world.devices.filter(({ vin }) => !vin);
  // The company has no preferences, so the app has to generate the VIN from its default range of numbers.
  demo.respondWith('/login/getPreferences', 'No Data');
  await fillVehicle(page, imeiNo, 'TRUCK');
  await expect(page.getByText('In the inventory:')).toBeVisible();
  demo.respondWith('/site/add/vehicle', 'failed', 1);
  await clickSave(page);
  await expect(page.getByText('Vehicle not added, Please check the details')).toBeVisible();
  // Simulate a colleague assigning another device in the meantime. The server gives a new vehicle the device that was
  // assigned last, so the app has to assign its own again before it retries.
  assignDeviceToCompany(world, otherDevice, 'acme');
  await clickSave(page);
  await expect(page.getByText('Vehicle added successfully!')).toBeVisible();
  await expect(page.getByText('KA09NEW1')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'New vehicle' })).toBeHidden({ timeout: 9000 });

  expect(findAddedVehicles(world).map(({ record }) => record.imeiNo)).toEqual([imeiNo]);
  const { body } = demo.requests('/site/add/vehicle').at(-1)!;
  expect(body).toMatchObject({ fleetUser: 'u1,asha,ravi', emailId: 'meera', odometer: '0', imeiNo: '' });
  expect(demo.requests('/device/branch/inventory')).toHaveLength(0);
});

/** Each step fails once: either the request never reaches the server, or only the response gets lost. */
for (const [failure, isHandled] of [
  ['every request fails at first', false],
  ['every response is lost at first', true],
] as const) {
  test(`a vehicle is added only once if ${failure}`, async ({ page, world, demo }) => {
    test.slow();
    const messages = await recordToasts(page);
    await openVehicles(page);
    const devices = world.devices.length;
    await fillVehicle(page, newImei, 'REFRIGERATOR');
    await fillDevice(page);
    await clickSave(page);
    await expect.poll(() => messages).toEqual(['Please enter assert location and address']);
    await expect(page.getByText('Please fill this in')).toHaveCount(2);
    await expect(page.getByLabel('Asset location')).toBeFocused();
    await page.getByLabel('Asset address').fill('Cold store 4');
    await page.getByRole('button', { name: 'Choose on the map' }).click();
    await page
      .locator('ion-modal')
      .getByRole('application', { name: 'Map' })
      .click({ position: { x: 80, y: 200 } });
    await page.getByRole('button', { name: 'Use this place' }).click();

    for (const [path, message] of [
      ['/device/branch/inventory', 'The server did not answer'],
      ['/simcard/assignimei', 'There was a problem to assign imei'],
      ['/device/validate/vin', 'No free vehicle id was found'],
      // If only the response is lost, the app finds out that the vehicle was added and carries on.
      ['/site/add/vehicle', isHandled ? '' : 'The server did not answer'],
      ['/device/addassetlocation', 'Device location update error'],
      ['/zone/geozone/vehicle/associate', 'Device location update error'],
    ]) {
      await page.route(
        `**${path}*`,
        async route => {
          if (isHandled) await route.fetch();
          await route.abort();
        },
        { times: 1 },
      );
      if (!message) continue;
      await clickSave(page);
      await expect.poll(() => messages.at(-1)).toContain(message);
      messages.length = 0;
      await expect(page.getByRole('progressbar')).toHaveCount(0);
    }
    await clickSave(page);
    await expect.poll(() => messages.slice(-2)).toEqual(['Device location added successfully', 'Alerts are enabled']);
    expect(findAddedVehicles(world)).toHaveLength(1);
    expect(world.devices).toHaveLength(devices + 1);
    // Retrying the zone association must not save the location again.
    if (!isHandled) expect(demo.requests('/device/addassetlocation')).toHaveLength(1);
  });
}

test('a device that is in use is refused, and the next one is checked separately', async ({ page, demo, world }) => {
  await openVehicles(page);
  const [usedImei, freeImei] = [true, false].map(isUsed => world.devices.find(({ vin }) => !!vin === isUsed)!.imeiNo);
  await fillVehicle(page, usedImei, 'CAR');
  await expect(page.getByText('Imei already exists').first()).toBeVisible();
  await expect(page.getByLabel('SIM number')).toHaveCount(0);
  await clickSave(page);
  await expect(page.getByRole('progressbar')).toHaveCount(0);
  expect(findAddedVehicles(world)).toHaveLength(0);

  demo.fail('/device/validate/imei', 500, 1);
  await page.getByLabel('IMEI of the device').fill(freeImei);
  await expect(page.getByText('The server did not answer').first()).toBeVisible();

  // Start with a device that isn't in the inventory. The form must forget that once the user enters one that is.
  await page.getByLabel('IMEI of the device').fill(newImei);
  await expect(page.getByText('Not in the inventory yet')).toBeVisible();
  await fillDevice(page);
  demo.respondWith('/device/validate/imei', { message: 'Imei Available', provider: 'Airtel' }, 1);
  await page.getByLabel('IMEI of the device').fill(freeImei);
  await expect(page.getByText('In the inventory: Airtel', { exact: true })).toBeVisible();
  await clickSave(page);
  await expect(page.getByText('Vehicle added successfully!')).toBeVisible();
});

test('a vehicle can be edited, and deleted once it has no operator', async ({ page, demo, world }) => {
  test.slow();
  await openVehicles(page);
  await page.getByText('KA01TX7790').first().click();
  await expect(page.getByRole('button', { name: 'Live Track' })).toBeVisible();
  // The vehicle's details must stay open when a colleague changes its plate number.
  demo.changeLiveRecord('KA01TX7790', { plateNo: 'KA01ELSE' });
  await expect(page.getByText('KA01ELSE').first()).toBeVisible();
  await expect(page.getByRole('button', { name: 'Live Track' })).toBeVisible();
  await page.getByRole('button', { name: 'Edit vehicle' }).click();
  await page.getByLabel('Plate number').fill('KA01EDIT');
  // While the form is open, the vehicle keeps driving, and a colleague enters its fuel consumption and address. Saving
  // the form must not overwrite any of these values.
  const { record, enteredDetails } = world.vehicles.find(({ record }) => record.plateNo === 'KA01ELSE')!;
  record.odometer += 300_000;
  const drivenDistance = record.odometer;
  enteredDetails.mileageInit = '14-Diesel-92';
  enteredDetails.location = '12.9,77.5|Dock 4|Gate 2';
  await chooseOptions(page, 'Fleet manager', 'meera');
  // Typing the name of a selected manager doesn't deselect it.
  const managerField = page.getByRole('combobox', { name: 'Fleet manager' });
  await managerField.fill('meera');
  await managerField.press('Tab');
  await expect(managerField).toHaveValue('asha, meera');
  await page.getByRole('group', { name: 'Engine hours today' }).getByLabel('hours').selectOption('05');

  // A newly added operator must be selectable right away, even if another one has the same name.
  world.operators.findBy('id', '103')!.name = 'Lata Nair';
  await page.getByRole('button', { name: 'Add an operator' }).click();
  for (const [label, text] of [
    ['Operator name', 'Lata Nair'],
    ['Contact number', '9000000777'],
    ['Address', '4 Copper Road'],
    ['City', 'Tulsihalli'],
    ['Licence number', 'KA-77'],
    ['Licence expiry', '2040-01-31'],
  ]) {
    await page.getByLabel(label, { exact: true }).fill(text);
  }
  await page.getByLabel('Country').fill('India');
  const operatorsResponse = page.waitForResponse('**/operator/operatorinfo*');
  await clickSave(page.locator('app-operatorform'));
  await operatorsResponse;
  await chooseOptions(page, 'Operator', 'Lata Nair, 9000000777');
  await clickSave(page);
  await expect(page.getByText('KA01EDIT').first()).toBeVisible();
  await expect(page.locator('app-vts-info')).toContainText('KA01EDIT');
  expect(demo.requests('/site/update/vehicleinfo')[0].body).toMatchObject({
    odometer: String(Math.round(drivenDistance / 1000)),
    EngineHours: '05:00:00',
    mileageInit: '14-Diesel-92',
    location: '12.9,77.5|Dock 4|Gate 2',
    operatorID: world.operators.find(({ telNo }) => telNo === '9000000777')!.operatorID,
  });

  const reopenForm = async () => {
    await page.getByText('KA01EDIT').first().click();
    await page.getByRole('button', { name: 'Edit vehicle' }).click();
  };
  const deleteVehicle = async () => {
    await page.getByRole('button', { name: 'Delete' }).click();
    await page.getByRole('button', { name: 'Ok' }).click();
  };
  await reopenForm();
  await expect(page.getByRole('group', { name: 'Engine hours today' }).getByLabel('hours')).toHaveValue('05');
  await deleteVehicle();
  await expect(page.getByText('Associated operator cannot be deleted')).toBeVisible();
  demo.respondWith('/site/delete/vehicle', 'Rejected by supervisor', 1);
  await deleteVehicle();
  await expect(page.getByText('Not deleted: Rejected by supervisor')).toBeVisible();
  // Part of a choice's text is enough if no other choice contains it.
  await page.getByRole('combobox', { name: 'Operator' }).fill('no op');
  await page.locator('app-field').getByText('Operator', { exact: true }).click();
  await clickSave(page);
  await expect(page.getByRole('heading', { name: 'Edit vehicle' })).toBeHidden();
  // Simulate a colleague having deleted the vehicle.
  demo.respondWith('/api/vts/company/assets/info', [], 1);
  await reopenForm();
  await expect(page.getByText('The vehicle is no longer in the list.')).toBeVisible();
  await reopenForm();
  demo.refuseSockets();
  await deleteVehicle();
  await expect(page.getByText('KA01EDIT').first()).toBeHidden({ timeout: 5000 });
  expect(world.vehicles.some(({ record }) => record.plateNo === 'KA01EDIT')).toBe(false);
});

test('an existing vehicle needs a location and an address only if it is refrigerated', async ({
  page,
  demo,
  world,
}) => {
  const { record } = world.fleet('acme').find(({ record }) => record.icon === 'REFRIGERATOR')!;
  await openVehicles(page);
  await page.getByText(record.plateNo).first().click();
  await page.getByRole('button', { name: 'Edit vehicle' }).click();
  const [location, address] = ['Asset location', 'Asset address'].map(label => page.getByLabel(label));
  await clickSave(page);
  await expect(toast(page)).toContainText('Please enter assert location and address');
  await expect(toast(page)).toHaveClass(/error/);
  await expect(location).toBeFocused();
  await location.fill('12.9,77.5');
  await address.fill('  ');
  await clickSave(page);
  await expect(address).toBeFocused();
  await expect(address).toHaveAccessibleDescription('Please fill this in');
  expect(demo.requests('/site/update/vehicleinfo')).toEqual([]);

  await chooseOptions(page, 'Vehicle type', 'TRUCK');
  // "|" is reserved as the separator between location and address.
  await location.fill('12.9,77.5|Dock 4');
  await clickSave(page);
  await expect(location).toHaveAccessibleDescription('Please leave out "|"');
  await location.fill('12.9,77.5');
  await clickSave(page);
  await expect(page.getByText('Vehicle updated successfully!')).toBeVisible();
  expect(demo.requests('/site/update/vehicleinfo')[0].body).toMatchObject({ location: '12.9,77.5|' });
});

test('a hidden address neither prevents saving nor is sent', async ({ page, demo, world }) => {
  await openVehicles(page);
  await fillVehicle(page, world.devices.find(({ vin }) => !vin)!.imeiNo, 'REFRIGERATOR');
  await page.getByLabel('Asset location').fill('12.9,77.5');
  await page.getByLabel('Asset address').fill('Cold store');
  // The vehicle gets added, but saving its location fails.
  demo.fail('/device/addassetlocation', 500, 1);
  await clickSave(page);
  await expect(page.getByText('Device location update error')).toBeVisible();

  await page.getByLabel('Asset address').fill('Cold store | Gate 4');
  await clickSave(page);
  await expect(page.getByLabel('Asset address')).toHaveAccessibleDescription('Please leave out "|"');
  await chooseOptions(page, 'Vehicle type', 'TRUCK');
  await clickSave(page);
  await expect(page.getByText('Vehicle updated successfully!')).toBeVisible();
  expect(demo.requests('/site/update/vehicleinfo')[0].body).toMatchObject({ location: '|' });
});

test.describe('immobilizer', () => {
  const immobilizer = (page: Page): Locator => page.getByRole('switch', { name: 'Engine immobilized' });
  const typePassword = async (page: Page, password: string) => {
    await page.getByPlaceholder('Password').fill(password);
    await page.getByRole('button', { name: 'Ok' }).click();
  };

  test.beforeEach(async ({ page }) => {
    await openVehicles(page);
  });

  test('immobilizing a vehicle requires the password, even after a reload', async ({ page, demo, world }) => {
    test.slow();
    const [{ record }] = world.vehicles;
    await page.reload();
    await page.getByRole('button', { name: 'Grid view' }).click();
    await page.getByText(record.plateNo).first().click();
    await page.getByRole('button', { name: 'Immobilize' }).click();
    for (const wrongPassword of ['', 'fleet-dem']) {
      await immobilizer(page).click();
      await expect(page.getByText(`Immobilize ${record.plateNo}`)).toBeVisible();
      await typePassword(page, wrongPassword);
      await expect(page.getByText('Invalid password').last()).toBeVisible();
      await expect(immobilizer(page)).not.toBeChecked();
      await expect(immobilizer(page)).toBeFocused();
    }
    expect(demo.requests('/api/device/command')).toHaveLength(0);

    // Simulate another tab selecting a different vehicle. The command must still go to the one selected here.
    await setSessionValues(page, { selectedVin: JSON.stringify(world.vehicles[1].record) });
    await immobilizer(page).click();
    await typePassword(page, 'fleet-demo');
    await expect(page.getByText('Vehicle immobilized sucessfully')).toBeVisible();
    expect(demo.requests('/api/device/command').map(({ body }) => body)).toMatchObject([{ imeiNo: record.imeiNo }]);
    expect([record.lockstatus, world.vehicles[1].record.lockstatus]).toEqual([1, 0]);
  });

  test('immobilizing a vehicle accepts a changed password immediately', async ({ page, world }) => {
    await logIn(page, 'acme', 'asha');
    await page.goto('/#/manage-fleet/users');
    await row(page, 'asha').getByText('asha', { exact: true }).click();
    await clickButton(page, 'Edit');
    await field(page, 'Password').fill('another-secret');
    await clickSave(page);
    await expect(page.getByText('successfully updated')).toBeVisible();
    await page.getByRole('button', { name: 'Grid view' }).click();
    await page.getByText(world.vehicles[0].record.plateNo).first().click();
    await page.getByRole('button', { name: 'Immobilize' }).click();
    await immobilizer(page).click();
    await typePassword(page, 'another-secret');
    await expect(page.getByText('Vehicle immobilized sucessfully')).toBeVisible();
  });

  test('the immobilizer switch shows the current state of the vehicle', async ({ page, demo, world }) => {
    const [{ record }] = world.vehicles;
    await page.getByText(record.plateNo).first().click();
    demo.changeLiveRecord(record.plateNo, { lockstatus: 1 });
    await page.getByRole('button', { name: 'Immobilize' }).click();
    await expect(immobilizer(page)).toBeChecked();
  });

  test('immobilizing a vehicle times out after a minute, but a late reply is still shown', async ({ page, world }) => {
    const [{ record }] = world.vehicles;
    let sendReply = () => {};
    const isReleased = new Promise<void>(resolve => (sendReply = resolve));
    await page.route('**/api/device/command', async route => {
      await isReleased;
      await route.continue();
    });
    await page.getByText(record.plateNo).first().click();
    // Install the clock as late as possible. Once it's installed, the page can't cancel timers that are already
    // running.
    await page.clock.install();
    await page.getByRole('button', { name: 'Immobilize' }).click();
    await immobilizer(page).click();
    await typePassword(page, 'fleet-demo');
    await expect(page.getByText('Please Wait!')).toBeVisible();
    await expect(async () => {
      await page.clock.fastForward(60_000);
      await expect(page.getByText('Please try after sometime.')).toBeVisible({ timeout: 1000 });
    }).toPass();
    await page.getByRole('button', { name: 'OK' }).click();
    await expect(immobilizer(page)).not.toBeChecked();
    sendReply();
    await expect(page.getByText(`${record.plateNo} replied late`)).toBeVisible();
    await expect(immobilizer(page)).toBeChecked();
  });
});

test('the watch mode switches back if the server refuses the change', async ({ page, demo, world }) => {
  const [{ record }] = world.vehicles;
  record.watchmode = '13';
  await openVehicles(page);
  await page.getByText(record.plateNo).first().click();
  const openWatchMode = () => page.getByRole('button', { name: 'Watch mode' }).click();
  const watchSwitch = page.getByRole('switch', { name: 'Watch this vehicle' });
  await openWatchMode();
  await expect(watchSwitch).not.toBeChecked();
  await expect(page.getByText('Power cut, SOS')).toBeVisible();
  demo.respondWith('/device/updatewatchmode', '0', 1);
  await watchSwitch.click();
  await expect(page.getByText('Invalid credential')).toBeVisible();
  await expect(watchSwitch).not.toBeChecked();
  await watchSwitch.click();
  await expect.poll(() => Number(record.watchmode)).toBe(1);
  await expect(page.getByText('Power cut, SOS')).toBeHidden();
  await page.getByRole('button', { name: 'Close' }).click();
  await openWatchMode();
  await expect(watchSwitch).toBeChecked();
});

test('the location stays the same if the user closes the map without choosing a place', async ({ page }) => {
  await openVehicles(page);
  await page.getByText('KA01TX7790').first().click();
  await page.getByRole('button', { name: 'Edit vehicle' }).click();
  await page.getByRole('button', { name: 'Use my position' }).click();
  await expect(page.getByText('Your position could not be found.')).toBeVisible();
  await page.getByLabel('Asset location').fill('12.9,77.6');
  await setSessionValues(page, { mapLocationPicker: '1,1' });
  const openMap = () => page.getByRole('button', { name: 'Choose on the map' }).click();

  await openMap();
  await expect(page.getByText('12.90, 77.60')).toBeVisible();
  await expect(page.getByLabel('Search the map')).toBeFocused();
  const map = page.locator('ion-modal').getByRole('application', { name: 'Map' });
  await map.click({ position: { x: 336, y: 100 } });
  await expect(page.getByRole('button', { name: 'Use this place' })).toBeVisible();
  // The search moves the map away from the chosen place, which therefore no longer counts.
  await page.getByLabel('Search the map').fill('Tulsihalli');
  await page.getByLabel('Search the map').press('Enter');
  await expect(page.locator('app-lat-long-map-picker p[aria-live]')).toHaveText('Tap the map to choose a place.');
  await page.getByLabel('Search the map').fill('nowhere at all');
  await page.getByLabel('Search the map').press('Enter');
  await expect(page.getByText("Can't able to get your location")).toBeVisible();
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(page.getByLabel('Asset location')).toHaveValue('12.9,77.6');

  await openMap();
  // A place that the user picks while a search is still in progress counts, whatever the search finds.
  const release = await holdRequest(page, '/places/search');
  await page.getByLabel('Search the map').fill('Tulsihalli');
  await page.getByLabel('Search the map').press('Enter');
  await map.click({ position: { x: 336, y: 100 } });
  await expect(page.getByRole('button', { name: 'Use this place' })).toBeVisible();
  const searchResult = page.waitForResponse('**/places/search*');
  release();
  await (await searchResult).finished();
  await page.getByRole('button', { name: 'Use this place' }).click();
  await expect(page.getByLabel('Asset location')).toHaveValue(/^12\.90\d+,77\.59\d+$/);
});
