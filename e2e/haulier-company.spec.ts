import { toIsoDate } from '../src/app/services/dates.ts';
import { parseBounds } from '../src/app/services/maps/geometry.ts';
import {
  alert,
  chooseOptions,
  clickButton,
  downloadSpreadsheet,
  expect,
  field,
  logIn,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

test.use({ edition: 'FMS', permissions: ['geolocation'], geolocation: { latitude: 12.9, longitude: 77.5 } });

test('a haulier adds a vehicle with a new device, and removes the operator from another vehicle', async ({
  page,
  demo,
  world,
}) => {
  const [vehicleWithOperator] = world.fleet('haulage').map(({ record }) => record);
  // Hauliers have their own version of the vehicle list, so this page must work without access to the one for fleet
  // owners.
  demo.fail('/api/vts/company/assets/info', 403);
  await logIn(page, 'haulage');
  await openPage(page, 'Vehicles');
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(name).toBe('Manage Report.xlsx');
  expect(table[0]).toEqual(['Vehicle Number', 'Vehicle Odometer', 'Vehicle Type']);
  expect(table).toHaveLength(7);

  await clickButton(page, 'Add');
  await field(page, 'IMEI of the device').fill('061111111111119');
  await field(page, 'Plate number').fill('KA09NEW1');
  await chooseOptions(page, 'Vehicle type', 'REFRIGERATOR');
  await clickButton(page, 'Use my position');
  await field(page, 'Asset address').fill('Cold store 4');
  await field(page, 'SIM number').fill('5751234567890');
  await chooseOptions(page, 'SIM provider', 'Airtel');
  await chooseOptions(page, 'Manufacturer', 'Teka');
  await chooseOptions(page, 'Model', 'TK003');
  demo.respondWith('/device/branch/inventory', null, 1);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Kindly Contact support team');
  demo.respondWith('/zone/geozone/vehicle/associate', 'Zone of the vehicle saved', 1);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Device location added successfully');
  expect(demo.requests('/device/branch/inventory')[0].body).toMatchObject({ imei: '061111111111119', imeiNo: '' });
  expect(demo.requests('/site/add/vehicle')[0].body).toMatchObject({ odometer: '', operatorID: '' });
  const [{ body: savedLocation }] = demo.requests('/device/addassetlocation');
  expect(parseBounds((savedLocation as { latlng: string }).latlng)?.radius).toBe(500);
  await expect(page.getByRole('heading', { name: 'New vehicle' })).toBeHidden({ timeout: 9000 });
  await expect(row(page, 'KA09NEW1')).toContainText('----No Data----');

  await row(page, vehicleWithOperator.plateNo).getByText(vehicleWithOperator.plateNo).click();
  await clickButton(page, 'Delete');
  await expect(alert(page)).toContainText('You want to delete!');
  await clickButton(page, 'Ok');
  await expect(toast(page)).toContainText('Associated operator cannot be deleted');
  await row(page, vehicleWithOperator.plateNo).getByText(vehicleWithOperator.plateNo).click();
  await clickButton(page, 'Edit');
  await chooseOptions(page, 'Operator', 'No operator');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Vehicle updated successfully!');
  expect(demo.requests('/site/update/vehicleinfo')[0].body).toMatchObject({
    vin: vehicleWithOperator.vin,
    operatorID: '',
  });
});

test("a haulier's new operator has a licence until today by default, and edits send no fax number", async ({
  page,
  demo,
  world,
}) => {
  world.operators.update(world.operators.findBy('id', '105')!, { address: '' });
  await logIn(page, 'haulage');
  await openPage(page, 'Operators');
  await clickButton(page, 'Add');
  await expect(field(page, 'Licence expiry')).toHaveValue(toIsoDate());
  await clickButton(page, 'Close');

  await row(page, 'Imran Sheikh').getByText('Imran Sheikh').click();
  await clickButton(page, 'Edit');
  await field(page, 'Contact number').fill('9000000778');
  await clickButton(page, 'Save');
  await expect(row(page, 'Imran Sheikh')).toContainText('9000000778');
  const { body } = demo.requests('/operator/updateOperatorInfo')[0];
  expect(body).toMatchObject({ operatorId: '105', optId: true });
  for (const key of ['addressLine1', 'faxNo']) expect(body).not.toHaveProperty(key);
  expect((await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }))).name).toBe(
    'Operator Report.xlsx',
  );
});

test('a haulier can save the profile without typing the password, but needs a ten-digit number', async ({
  page,
  demo,
}) => {
  await page.route('**/*key=codeToCountry*', route => route.fulfill({ json: { SG: 'Singapore' } }));
  await logIn(page, 'haulage');
  await openPage(page, 'Company profile');
  const password = field(page, 'Password');
  await expect(password).toHaveValue('');
  await expect(field(page, 'Country')).toHaveValue('');
  await field(page, 'Contact number').fill('+919000000123');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Oops!.. Contact Number should be 10 digits');
  expect(demo.requests('/user/set/userdetail')).toEqual([]);

  await field(page, 'Contact number').fill('9000000123');
  await clickButton(page, 'Save');
  await expect.poll(() => demo.requests('/user/set/userdetail')).toMatchObject([{ body: { countryCode: 'IN' } }]);
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain('fleet-demo');

  // Once a new password has been saved, the next save must send it, even if the profile is still reloading.
  demo.delay('/user/getUserDetails', 2000, 1);
  await password.fill('lorry-demo');
  await clickButton(page, 'Save');
  await expect(password).toHaveValue('');
  await clickButton(page, 'Save');
  const getSentPasswords = () =>
    demo.requests('/user/set/userdetail').map(({ body }) => (body as { userPassword: string }).userPassword);
  await expect.poll(getSentPasswords).toEqual(['fleet-demo', 'lorry-demo', 'lorry-demo']);
});

test('the URL for hauliers leads to the login', async ({ page }) => {
  await page.goto('/#/fms-login');
  await page.getByRole('link', { name: 'Log in' }).click();
  await expect(page.getByLabel('Company id')).toBeVisible();
});
