import type { Page, Route } from '@playwright/test';
import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  downloadSpreadsheet,
  expect,
  field,
  holdRequest,
  logInDealer,
  loseResponse,
  openPage,
  row,
  setSessionValues,
  test,
  toast,
} from './fixtures.ts';

const imei = '358899051239999';

test('a dealer registers a customer with a vehicle, and the customer sees it live', async ({ page, demo, world }) => {
  test.slow();
  const countRequests = (path: string) => demo.requests(path).length;
  for (const id of ['acme', 'globex']) world.company(id)!.phone = '9000000076';
  await logInDealer(page);
  await page.getByRole('link', { name: 'Vehicle creation' }).click();
  // The vehicle can only be assigned once the company and its device have been submitted.
  await expect(page.getByRole('button', { name: 'Assign', exact: true })).toBeDisabled();
  await page.getByLabel('Company name').fill('acme');
  await expect(page.locator('datalist option')).toHaveText(['Acme Haulage']);
  await page.getByLabel('Contact number').fill('9000000076');
  await page.getByLabel('IMEI').focus();
  await expect(page.getByLabel('Company name')).toHaveValue('acme');
  await page.getByLabel('Company name').fill('delta');
  await page.getByLabel('Contact number').click();
  await expect(alert(page)).toContainText('Company Does Not Exits');
  await clickButton(page, 'OK');
  for (const [label, text] of [
    ['Contact number', '9000000077'],
    ['Password', 'delta secret'],
    ['E-mail', 'office@delta.example'],
    ['Address', '4 Mill Lane'],
    ['City', 'Bengaluru'],
    ['IMEI', imei],
  ]) {
    await page.getByLabel(label, { exact: true }).fill(text);
  }
  await page.getByRole('textbox', { name: /^SIM number/ }).fill('5754100099999');
  await chooseOptions(page, 'Country', 'India');
  await chooseOptions(page, 'Manufacturer', 'Teka');
  await chooseOptions(page, 'Model', 'TK003');
  await clickButton(page, 'Submit');
  await expect(toast(page)).toContainText('Dont enter blank spaces in Password');
  expect(countRequests('/device/validate/info')).toBe(0);

  await page.getByLabel('Password', { exact: true }).fill('delta-secret');
  demo.fail('/global/newFleetCreation', 500, 1);
  await clickButton(page, 'Submit');
  await expect(toast(page)).toContainText("The company's fleet manager may not have been created");
  const respondWithRecord = async (route: Route) =>
    route.fulfill({ response: await route.fetch(), json: { userId: 'delta' } });
  await page.route('**/global/newFleetCreation', respondWithRecord);
  await clickButton(page, 'Submit');
  await expect(page.getByText('In the inventory')).toBeVisible();
  expect(countRequests('/user/provider/company')).toBe(1);
  expect(demo.requests('/user/provider/company')[0].body).toMatchObject({
    password: 'company-demo',
    region: 'Asia/Kolkata',
    countryCode: 'IN',
  });

  await page.getByLabel('Plate number').fill('KA05ZZ0070');
  await page.getByLabel('Odometer').fill('1200');
  await chooseOptions(page, 'Asset category', 'Car');
  demo.respondWith('/site/add/vehicle', 'failed', 1);
  await clickButton(page, 'Assign');
  await expect(toast(page)).toContainText('The vehicle was not saved: failed');
  await page.route('**/site/add/vehicle', loseResponse, { times: 1 });
  await clickButton(page, 'Assign');
  await expect(toast(page)).toContainText('The vehicle may not have been saved: the server did not answer');
  await page.getByLabel('Plate number').fill('KA05ZZ0077');
  await clickButton(page, 'Assign');
  await expect(page).toHaveURL(/new-dashboard/);
  // The second attempt did save the vehicle, although its response was lost. So the third attempt must not assign the
  // device again.
  expect(countRequests('/simcard/assignimei')).toBe(2);
  expect(countRequests('/device/initial/smsCommands')).toBe(1);
  demo.passTime(3);

  await page.goto('/#/tabs-login/members/login');
  await page.getByLabel('User id').fill('delta-ca');
  await page.getByLabel('Company id').fill('delta');
  await page.getByLabel('Password', { exact: true }).fill('delta-secret');
  await clickButton(page, 'Log in');
  await page.waitForURL(/#\/tabs\//);
  await openPage(page, 'Grid view');
  await expect(row(page, 'KA05ZZ0077')).toContainText('Running');
});

test('a dealer creates and edits companies, and views their vehicles', async ({ page, demo, world }) => {
  // Some servers send phone numbers as numbers instead of strings.
  await page.route('**/global/getcompanylist*', async route => {
    const response = await route.fetch();
    const companies = (await response.json()) as { contact: string }[];
    const companiesWithNumbers = companies.map(company => ({ ...company, contact: Number(company.contact) }));
    await route.fulfill({ response, json: companiesWithNumbers });
  });
  await logInDealer(page);
  await page.getByRole('link', { name: 'Companies', exact: true }).click();
  await clickButton(page, 'Edit');
  await expect(toast(page)).toContainText('Please Select a row to edit');

  await clickButton(page, 'Add');
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('Enter the 10 Digit Contact Number');
  for (const [label, text] of [
    ['Company name', 'Echo, Cars'],
    ['Login id', 'ac,me'],
    ['Password', 'echo-secret'],
    ['Contact number', '90000 00078'],
    ['Address', '9 Quay Road'],
    ['City', 'Mysuru'],
  ]) {
    await page.getByLabel(label, { exact: true }).fill(text);
  }
  await chooseOptions(page, 'Country', 'Saudi Arabia');
  await clickButton(page, 'Create company');
  await expect(page.getByText('Please leave out commas')).toBeVisible();
  await page.getByLabel('Login id').fill('acme');
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('Company already exist.');
  expect(demo.requests('/global/newFleetCreation')).toEqual([]);
  await page.getByLabel('Login id').fill('echo');
  // The server creates the company, but the response is lost.
  await page.route('**/user/provider/company?*', loseResponse, { times: 1 });
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('The company may not have been created: the server did not answer');
  await page.getByLabel('Company name').fill('Echo, Cabs');
  demo.respondWith('/user/provider/company', { message: 'Please wait' }, 1);
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('Please wait');
  await clickButton(page, 'Create company');
  await expect(alert(page)).toContainText('Successfully Presisted');
  await clickButton(page, 'Ok');
  expect(demo.requests('/global/companyCreation')[0].body).toMatchObject({ userId: 'echo-ca', suffix: '12' });

  await row(page, 'Echo, Cabs').getByRole('gridcell').first().click();
  await clickButton(page, 'Edit');
  await expect(page.getByLabel('Country')).toHaveValue('Saudi Arabia');
  await expect(page.getByLabel('Login id')).toHaveAttribute('readonly');
  await page.getByLabel('Company name').fill('Echo Taxis');
  await clickButton(page, 'Save');
  await expect(alert(page)).toContainText('Updated Successfully');
  await clickButton(page, 'Ok');
  await expect(row(page, 'Echo Taxis')).toBeVisible();
  expect(demo.requests('/user/provider/editcompany')[0].body).toMatchObject({
    countryCode: 'SA',
    region: 'Asia/Riyadh',
  });

  const file = await downloadSpreadsheet(page, row(page, 'Globex').getByRole('button', { name: 'Download' }));
  expect(file.name).toBe('Company Vehicles.xlsx');
  expect(file.table[1][0]).toBe(world.fleet('globex')[0].record.plateNo);
  await row(page, 'Globex').getByRole('button', { name: 'View' }).click();
  await expect(row(page.locator('app-popup'), world.fleet('globex')[0].record.plateNo)).toBeVisible();
});

async function fillCompanyForm(page: Page, entries: Record<string, string>) {
  await openPage(page, 'Companies');
  await clickButton(page, 'Add');
  for (const [label, text] of Object.entries(entries)) await page.getByLabel(label, { exact: true }).fill(text);
  await chooseOptions(page, 'Country', 'India');
}

test('the creation of a company continues with the latest entries after an error or a reload', async ({
  page,
  demo,
  world,
}) => {
  const entries = {
    'Company name': 'Foxtrot Cabs',
    'Login id': 'foxtrot',
    Password: 'foxtrot-1',
    'Contact number': '9000000081',
    Address: '9 Quay Road',
    City: 'Mysuru',
  };
  const openFilledForm = () => fillCompanyForm(page, entries);
  await logInDealer(page);
  await openFilledForm();
  demo.respondWith('/global/newFleetCreation', { message: 'Limit exceeded' }, 1);
  await clickButton(page, 'Create company');
  await expect(alert(page)).toContainText("The company's fleet manager was not created");
  await clickButton(page, 'Ok');
  expect(demo.requests('/global/companyCreation')).toEqual([]);

  // Meanwhile, the support team deletes the incomplete company.
  world.companies.remove(world.company('foxtrot')!);
  await page.reload();
  await logInDealer(page);
  await openFilledForm();
  // The server creates the fleet manager, but the response is lost.
  await page.route('**/global/newFleetCreation', loseResponse, { times: 1 });
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText("The company's fleet manager may not have been created");
  await page.getByLabel('Password', { exact: true }).fill('foxtrot-2');
  await page.getByLabel('Contact number').fill('9000000082');
  demo.respondWith('/user/update/user', 'Too short', 1);
  await clickButton(page, 'Create company');
  await closeMessage(page, 'Has it been finished elsewhere?', 'No, finish it now');
  await closeMessage(page, "The company's fleet manager was not changed");
  // The server creates the administrator, but the response is lost.
  await page.route('**/global/companyCreation', loseResponse, { times: 1 });
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText("The company's administrator may not have been created");

  await page.reload();
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toMatch(/foxtrot-\d/);
  await logInDealer(page);
  Object.assign(entries, { Password: 'foxtrot-3', 'Contact number': '9000000082' });
  await openFilledForm();
  await page.getByLabel('Login id').fill('foxtrot2');
  await clickButton(page, 'Create company');
  await closeMessage(page, 'foxtrot has this number but still needs an administrator');
  await page.getByLabel('Login id').fill('foxtrot');
  await clickButton(page, 'Create company');
  await expect(alert(page)).toContainText('Successfully Presisted');
  await clickButton(page, 'Ok');
  const company = world.company('foxtrot')!;
  expect(company.phone).toBe('9000000082');
  expect(company.users).toMatchObject([
    { id: 'foxtrot-ca', password: 'foxtrot-3', mobileNo: '9000000082' },
    { id: 'foxtrot', password: 'foxtrot-3', mobileNo: '9000000082' },
  ]);

  // The company is complete now, so creating it again must not change its users.
  await page.reload();
  await logInDealer(page);
  await openFilledForm();
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('Company already exist.');
  await page.getByLabel('Company name').fill('Foxtrot');
  await clickButton(page, 'Create company');
  await expect(alert(page)).toContainText('a company has this number');
  expect(company.users).toHaveLength(2);
});

test("an incomplete company can't take the phone number of another one", async ({ page, demo, world }) => {
  const entries = {
    'Company name': 'India Cabs',
    'Login id': 'india',
    Password: 'india-1',
    'Contact number': '9000000085',
    Address: '9 Quay Road',
    City: 'Mysuru',
  };
  const refuseManager = () => demo.respondWith('/global/newFleetCreation', { message: 'Limit exceeded' }, 1);
  world.company('globex')!.phone = '9000000086';
  await logInDealer(page);
  await fillCompanyForm(page, entries);
  refuseManager();
  await clickButton(page, 'Create company');
  await closeMessage(page, "The company's fleet manager was not created");

  await page.getByLabel('Contact number').fill('9000000086');
  await clickButton(page, 'Create company');
  await closeMessage(page, 'a company has this number');
  expect(world.company('india')!.phone).toBe('9000000085');

  await page.getByLabel('Contact number').fill('9000000087');
  for (const emptyResponse of [null, '', 'No fleet manager']) {
    demo.respondWith('/api/vts/company/fleetmanager', emptyResponse, 1);
    refuseManager();
    await clickButton(page, 'Create company');
    await closeMessage(page, "The company's fleet manager was not created");
  }
  // The app can't tell that this response is a refusal, so it goes on to create the administrator.
  demo.respondWith('/global/newFleetCreation', 'Number in use', 1);
  for (const message of ['administrator was not created', 'fleet manager was not changed']) {
    await clickButton(page, 'Create company');
    await closeMessage(page, message);
  }
  // Some servers don't list companies that have no users yet.
  demo.respondWith('/global/getcompanylist', [], 4);
  demo.respondWith('/global/companyCreation', { result: 'failed' }, 1);
  await clickButton(page, 'Create company');
  await closeMessage(page, "The company's administrator was not created");
  const release = await holdRequest(page, '/api/vts/company/fleetmanager/*');
  await clickButton(page, 'Create company');
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
  release();
  await closeMessage(page, 'Successfully Presisted');
  expect(world.company('india')).toMatchObject({ phone: '9000000087', users: [{ id: 'india-ca' }, { id: 'india' }] });
});

test('a company can be completed with corrected entries if its creation got no response', async ({
  page,
  demo,
  world,
}) => {
  const entries = {
    'Company name': 'Juliet Cabs',
    'Login id': 'juliet',
    Password: 'juliet-1',
    'Contact number': '9000000088',
    Address: '9 Quay Road',
    City: 'Mysuru',
  };
  await logInDealer(page);
  await fillCompanyForm(page, entries);
  // The server creates the company, but the response is lost.
  await page.route('**/user/provider/company?*', loseResponse, { times: 1 });
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('the server did not answer');

  await page.getByLabel('Company name').fill('Juliet Taxis');
  await page.getByLabel('Contact number').fill('9000000089');
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('Company already exist.');
  await page.getByLabel('Company name').fill('Juliet Cabs');
  demo.respondWith('/global/newFleetCreation', { message: 'Limit exceeded' }, 1);
  await clickButton(page, 'Create company');
  await closeMessage(page, "The company's fleet manager was not created");
  await clickButton(page, 'Cancel');
  await expect(row(page, 'Juliet Cabs')).toBeVisible();
  expect(world.company('juliet')?.users).toEqual([]);
});

test('a company stays unchanged if its creation was completed in another browser', async ({
  browser,
  baseURL,
  page,
  demo,
  world,
}) => {
  test.slow();
  const entries = {
    'Company name': 'Golf Cabs',
    'Login id': 'golf',
    Password: 'golf-1',
    'Contact number': '9000000083',
    Address: '9 Quay Road',
    City: 'Mysuru',
  };
  await logInDealer(page);
  await fillCompanyForm(page, entries);
  demo.fail('/global/newFleetCreation', 500, 1);
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText("The company's fleet manager may not have been created");

  const other = await browser.newPage({ baseURL });
  await logInDealer(other);
  await fillCompanyForm(other, { ...entries, Password: 'golf-2' });
  await clickButton(other, 'Create company');
  await closeMessage(other, 'Successfully Presisted');
  await other.close();
  const completedCompany = structuredClone(world.company('golf'));

  await page.getByLabel('Company name').fill('Golf Taxis');
  demo.fail('/api/vts/company/fleetmanager', 500, 1);
  await clickButton(page, 'Create company');
  await expect(toast(page)).toContainText('The server did not answer. Please try again.');
  await clickButton(page, 'Create company');
  await closeMessage(page, 'Has it been finished elsewhere?', 'Cancel');
  await clickButton(page, 'Create company');
  await closeMessage(page, 'Has it been finished elsewhere?', 'Yes, leave it as it is');
  await expect(toast(page)).toContainText('Company already exist.');
  expect(world.company('golf')).toEqual(completedCompany);

  await page.getByLabel('Login id').fill('hotel');
  await page.getByLabel('Contact number').fill('9000000084');
  demo.respondWith('/global/newFleetCreation', { message: 'Limit exceeded' }, 1);
  await clickButton(page, 'Create company');
  await closeMessage(page, "The company's fleet manager was not created");
  await page.reload();
  await logInDealer(page);
  world.company('hotel')!.users.push({ ...completedCompany!.users[0], id: 'hotel' });
  await openPage(page, 'Vehicle creation');
  await page.getByLabel('Company name').fill('hotel');
  await page.getByLabel('Contact number').click();
  await expect(page.getByText('One of your companies')).toBeVisible();
});

test('a device in stock is assigned to a company, installed in a vehicle and removed again', async ({
  page,
  demo,
  world,
}) => {
  // Some servers leave the dealer's password out of the login response. The app must still check the password before it
  // deletes anything.
  await page.route('**/global/checkAuthenticateDealer', async route => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), password: undefined } });
  });
  await logInDealer(page);
  const device = world.devices.filterBy('dealerId', 'north').find(({ vin }) => !vin)!;
  // The list of devices may lack a SIM number that the inventory has.
  demo.respondWith('/global/getImeiNoDetail', [{ imei: device.imeiNo, simno: ',' }], 1);
  await openPage(page, 'Stocks');
  const companies = [
    { companyId: 'globex', companyName: 'Globex', userId: 'glenda' },
    { companyId: 'globin', companyName: null },
  ];
  demo.respondWith('/global/getcompanylist', companies, 1);
  demo.respondWith('/api/vts/company/fleetmanager', [{ fleetManager: null }], 1);
  await row(page, device.imeiNo).getByRole('button', { name: 'Assign to company' }).click();
  await expect(page.getByLabel('Search companies')).toBeFocused();
  await page.getByLabel('Search companies').fill('glob');
  await expect(page.locator('app-add-imei-company li')).toHaveText(['Globex', 'globin']);
  await clickButton(page, 'Globex');
  await expect(alert(page)).toContainText(`You want to assign ${device.imeiNo} to this company globex`);
  await clickButton(page, 'Ok');
  await expect(page).toHaveURL(/company-vehicle/);
  await expect(page.getByRole('heading', { name: 'Globex' })).toBeVisible();
  const { simNo1: simno } = world.sim(device.iccidNo)!;
  expect(demo.requests('/api/vts/superadmin/device')[0].body).toMatchObject([{ imei: device.imeiNo, simno }]);

  await clickButton(page, 'Add');
  await page.getByLabel('Plate number').fill('KA01 NEW 7');
  await expect(page.getByLabel('IMEI')).toHaveValue(device.imeiNo);
  await chooseOptions(page, 'Asset category', 'TRUCK');
  await expect(page.getByLabel('Fleet manager')).toHaveValue('No Fleet');
  demo.respondWith('/api/vts/company/assets/validate/vin', 'available', 2);
  await clickButton(page, 'Save');
  await expect(page).toHaveURL(/new-dashboard/);
  expect(demo.requests('/api/vts/company/assets/validate/vin')).toHaveLength(3);
  const getChangeRequests = () => demo.requests('/api/vts/company/assets').filter(({ method }) => method !== 'GET');
  expect(getChangeRequests()[0].body).toMatchObject({ fleetUser: 'glenda,No Fleet' });

  await openPage(page, 'Company vehicles');
  await page.getByLabel('Search by plate').fill('01new7');
  await row(page, 'KA01 NEW 7').getByRole('gridcell').first().click();
  const links = { OperatorId: 'null', geozones_id: null, landmark: 'null', routeid: 'R7' };
  // The demo server uses the newest override first, so these responses are sent in reverse order.
  for (const responseBody of [links, 'No Data'])
    demo.respondWith('/api/vts/superadmin/company/assets/deleted', responseBody, 1);
  for (const [password, message] of [
    ['wrong', 'Password does not match'],
    ['dealer-demo', 'Something went wrong'],
    ['dealer-demo', 'Your vehicle deleted successfully'],
  ]) {
    await clickButton(page, 'Delete');
    await page.getByPlaceholder('Enter the password').fill(password);
    await clickButton(page, 'Ok');
    await expect(toast(page)).toContainText(message);
  }
  expect(device.vin).toBeUndefined();
  const { vin, ...deletion } = getChangeRequests()[1].body as { vin: string };
  expect(vin).toContain('globex');
  expect(deletion).toEqual({
    companyID: 'globex',
    branchID: 'globex',
    emailId: 'glenda',
    imeiNo: device.imeiNo,
    operatorId: '',
    routeid: 'R7',
  });

  await openPage(page, 'Check IMEI');
  await page.getByRole('radio', { name: 'Company' }).click();
  await field(page, 'Search Company').fill('globex');
  await clickButton(page, 'Search');
  await clickButton(page, 'Delete company');
  await page.getByPlaceholder('Enter dealer password').fill('dealer-demo');
  await clickButton(page, 'ok');
  await expect(toast(page)).toContainText('Deleted Successfully');
  await openPage(page, 'Company vehicles');
  await expect(page.getByText('Choose a company to see its vehicles.')).toBeVisible();
  await chooseOptions(page, 'Company', 'Acme Haulage (acme)');
  await expect(row(page, 'KA01TX7790')).toBeVisible();

  // Meanwhile, the user selects a different company in another tab.
  await setSessionValues(page, { selectedCompanyData: JSON.stringify(companies[0]) });
  await clickButton(page, 'Add');
  await expect(page.getByText('New vehicle: Acme Haulage')).toBeVisible();
});

test('a device in stock is registered for an existing customer without being created again', async ({
  page,
  demo,
  world,
}) => {
  const { imeiNo } = world.devices.filterBy('dealerId', 'north').find(({ vin }) => !vin)!;
  world.company('globex')!.name = 'Globex Transport';
  // "Vehicle registration" doesn't accept an id like this for a new company, but it must accept it for an existing one.
  world.companies.update(world.company('globex')!, { id: 'globex-transport' });
  await logInDealer(page);
  const releaseNames = await holdRequest(page, '/global/getcompanylist');
  await openPage(page, 'Vehicle registration');
  await expect(page.locator('datalist option')).not.toHaveCount(0);
  await page.getByLabel('Company name').fill('globex transport');
  await page.getByLabel('IMEI').fill(imeiNo);
  await expect(page.getByRole('button', { name: 'Submit' })).toBeDisabled();
  await expect(page.getByText('Loading companies …')).toBeVisible();
  releaseNames();
  await expect(page.getByLabel('Company name')).toHaveValue('globex-transport');
  await expect(page.getByText('One of your companies: Globex Transport')).toBeVisible();
  await clickButton(page, 'Submit');
  await expect(page.getByText('In the inventory')).toBeVisible();
  await page.getByLabel('Plate number').fill('KA09ZZ0001');
  await chooseOptions(page, 'Asset category', 'BUS');

  // Changing the IMEI clears the device details. Here, the requests that would load them again fail.
  demo.fail('/global/getInventorydevice', 503, 2);
  for (const typedImei of ['1', imeiNo]) {
    await page.getByLabel('IMEI').fill(typedImei);
    await page.getByLabel('IMEI').blur();
  }
  await clickButton(page, 'Assign');
  await expect(toast(page)).toContainText('The inventory could not be loaded');
  expect(demo.requests('/simcard/assignimei')).toEqual([]);
  await clickButton(page, 'Assign');
  await expect(page).toHaveURL(/new-dashboard/);
  const { manufacturer: manufacture, model: modal, iccidNo } = world.device(imeiNo)!;
  const { simNo1: simno, provider1: provider } = world.sim(iccidNo)!;
  expect(demo.requests('/simcard/assignimei')[0].body).toMatchObject([{ manufacture, modal, simno, provider }]);
  for (const path of ['/user/provider/company', '/simcard/company/branch/inventory']) {
    expect(demo.requests(path)).toEqual([]);
  }
  expect(world.fleet('globex-transport').at(-1)?.record).toMatchObject({ plateNo: 'KA09ZZ0001', imeiNo });
});

test('a customer is recognized by name even if the names load only after a retry', async ({ page, demo, world }) => {
  const { imeiNo } = world.devices.filterBy('dealerId', 'north').find(({ vin }) => !vin)!;
  world.company('globex')!.name = 'Globex Transport';
  demo.fail('/global/getcompanylist', 503, 1);
  await logInDealer(page);
  await openPage(page, 'Vehicle registration');
  await page.getByLabel('Company name').fill('Globex Transport');
  await page.getByLabel('IMEI').fill(imeiNo);
  await clickButton(page, 'Try again');
  await expect(page.getByText('One of your companies: Globex Transport')).toBeVisible();
  await clickButton(page, 'Submit');
  await expect(page.getByText('In the inventory')).toBeVisible();
  await expect(page.getByLabel('Company name')).toHaveValue('globex');
  expect(demo.requests('/user/provider/company')).toEqual([]);
});

test('an entered customer is kept while the lists load, even if another has the same number', async ({
  page,
  world,
}) => {
  for (const id of ['acme', 'globex']) world.company(id)!.phone = '9000000076';
  await logInDealer(page);
  const releaseIds = await holdRequest(page, '/global/getdealercompanylist');
  const namesLoaded = page.waitForResponse(/getcompanylist/);
  await openPage(page, 'Vehicle creation');
  await (await namesLoaded).finished();
  await page.getByLabel('Company name').fill('Acme Haulage');
  await page.getByLabel('Contact number').fill('9000000076');
  await page.getByLabel('IMEI').focus();
  await expect(page.getByLabel('Company name')).toHaveValue('Acme Haulage');
  releaseIds();
  await expect(page.getByLabel('Company name')).toHaveValue('acme');
});

test('two customers with the same name are distinguished by their contact number', async ({ page, world }) => {
  for (const id of ['acme', 'globex']) world.company(id)!.name = 'Sharma Transport';
  world.company('acme')!.phone = '9000000076';
  await logInDealer(page);
  await openPage(page, 'Vehicle creation');
  await page.getByLabel('Company name').fill('Sharma Transport');
  await page.getByLabel('Contact number').focus();
  await expect(page.getByText('Several companies have this name')).toBeVisible();
  await page.getByLabel('Contact number').fill('9000000555');
  await page.getByLabel('IMEI').focus();
  await expect(page.getByText('With any other number, this is a new company')).toBeVisible();
  await page.getByLabel('Contact number').fill('9000000076');
  await page.getByLabel('IMEI').focus();
  await expect(page.getByLabel('Company name')).toHaveValue('acme');
  await expect(page.getByText('One of your companies: Sharma Transport')).toBeVisible();
  await page.getByLabel('Company name').fill('Sharma Transport');
  await page.getByLabel('IMEI').focus();
  await expect(page.getByLabel('Company name')).toHaveValue('acme');
});

test('a company keeps its name if “Vehicle registration” finishes its creation', async ({ page, demo, world }) => {
  const { imeiNo } = world.devices.filterBy('dealerId', 'north').find(({ vin }) => !vin)!;
  const entries = { 'Contact number': '9000000081', Password: 'foxtrot-1', Address: '9 Quay Road', City: 'Mysuru' };
  await logInDealer(page);
  await fillCompanyForm(page, { 'Company name': 'Foxtrot Cabs', 'Login id': 'foxtrot-cabs', ...entries });
  demo.respondWith('/global/newFleetCreation', { message: 'Limit exceeded' }, 1);
  await clickButton(page, 'Create company');
  await closeMessage(page, "The company's fleet manager was not created");
  await clickButton(page, 'Cancel');

  await page.reload();
  await logInDealer(page);
  // Some servers don't list companies that have no users yet.
  for (const path of ['/global/getcompanylist', '/global/getdealercompanylist']) demo.respondWith(path, []);
  await openPage(page, 'Vehicle registration');
  await page.getByLabel('Company name').fill('foxtrot-cabs');
  await page.getByLabel('IMEI').fill(imeiNo);
  for (const [label, text] of Object.entries({ ...entries, 'E-mail': 'office@foxtrot.example' }))
    await page.getByLabel(label, { exact: true }).fill(text);
  await chooseOptions(page, 'Country', 'India');
  await clickButton(page, 'Submit');
  await expect(page.getByRole('button', { name: 'Assign', exact: true })).toBeEnabled();
  expect(world.company('foxtrot-cabs')).toMatchObject({
    name: 'Foxtrot Cabs',
    users: [{ id: 'foxtrot-cabs-ca' }, { id: 'foxtrot-cabs' }],
  });
});
