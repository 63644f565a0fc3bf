import type { Page } from '@playwright/test';
import { alert, choose, expect, logInDealer, press, row, test, toast } from './fixtures';

const field = (page: Page, label: string) => page.getByLabel(label, { exact: true });
/** Reads a message or answers a question, and puts it away. */
async function read(page: Page, text: string) {
  await expect(alert(page)).toContainText(text);
  await press(page, 'Ok');
  await expect(page.locator('ion-alert', { hasText: text })).toHaveCount(0);
}

test('the back office corrects the inventory record of the device that it looked up, and no other', async ({
  page,
  demo,
  world,
}) => {
  const [device, other] = world.devices.of('dealerId', 'north').filter(({ vin }) => !vin);
  await logInDealer(page, 'qenta-sa');
  await press(page, 'Warranty and inventory');
  await field(page, 'IMEI').fill('8600');
  await press(page, 'Look up');
  await read(page, 'Enter the 15 Digit Imei Number');
  await field(page, 'IMEI').fill(device.imeiNo);
  await press(page, 'Look up');
  await field(page, 'Warranty ends').fill('2027-02-28');
  await field(page, 'SIM number 2').fill('');

  await field(page, 'IMEI').fill(other.imeiNo);
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await field(page, 'IMEI').fill(device.imeiNo);
  await press(page, 'Save');
  await read(page, 'Are you sure you want to Save?');
  await read(page, 'Sim Detail Updated Successfully');
  expect(demo.requests('/global/saveWarrantyandSimcardno')[0].body).toMatchObject({
    imeino: device.imeiNo,
    warrantyexpirydate: '2027-02-28',
    simcardno2: '',
  });
  await expect(field(page, 'Warranty ends')).toHaveCount(0);

  await field(page, 'IMEI').fill(other.imeiNo);
  await press(page, 'Delete');
  await read(page, 'Are you sure you want to Delete?');
  await read(page, 'IMEI No Deleted Successfully');
  expect(world.device(other.imeiNo)).toBeUndefined();
});

test('dealers send a command to a vehicle, which no other company can take over', async ({ page, demo, world }) => {
  const { record } = world.fleet('acme').find(vehicle => vehicle.record.model === 'AIS1401A')!;
  await logInDealer(page);
  await press(page, 'Device commands');
  await choose(page, 'Company', 'Acme Haulage (acme)');
  await choose(page, 'Vehicle', `${record.plateNo} · ${record.imeiNo}`);
  await choose(page, 'Command', 'Other command');
  await press(page, 'Send');
  await expect(toast(page)).toContainText('Enter the Commands');
  await field(page, 'Command text').fill('NONSENSE');
  await press(page, 'Send');
  await expect(toast(page)).toContainText('Command not worked!');
  await expect(field(page, 'Command text')).toHaveValue('NONSENSE');

  await choose(page, 'Command', 'Status');
  await press(page, 'Send');
  await expect(toast(page)).toContainText('Command sent');
  expect(demo.requests('/api/device/command').at(-1)!.body).toEqual({
    imeiNo: record.imeiNo,
    manufacturer: record.make,
    command: 'GET STATUS',
    pass: '4300',
    model: 'AIS1401A',
  });
  await expect(field(page, 'Vehicle')).toHaveCount(0);

  await choose(page, 'Company', 'Acme Haulage (acme)');
  await choose(page, 'Vehicle', `${record.plateNo} · ${record.imeiNo}`);
  await choose(page, 'Company', 'Globex (globex)');
  await expect(field(page, 'Vehicle')).toHaveValue('');
  await expect(page.getByRole('button', { name: 'Send' })).toBeDisabled();
});

test('dealers store a firmware with its password, and find it among those of its state', async ({ page, demo }) => {
  await logInDealer(page);
  await press(page, 'Firmware upload');
  await choose(page, 'Manufacturer', 'HOLM');
  await choose(page, 'State', 'Kerala');
  await choose(page, 'Backend server', 'Test server');
  await choose(page, 'Service provider', 'Vocal');
  await field(page, 'Reason').fill('Faster start');
  await field(page, 'Firmware document').setInputFiles({
    name: 'holm.bin',
    mimeType: 'application/octet-stream',
    buffer: Buffer.from('firmware'),
  });
  await press(page, 'Save');
  await field(page, 'Password').fill('guess');
  await press(page, 'Submit');
  await read(page, 'Password Incorrect');
  expect(demo.requests('/global/savetFirmwareUploadDetails')).toEqual([]);
  await field(page, 'Password').fill('firmware-demo');
  await press(page, 'Submit');
  await read(page, 'Firmware Upload Successfully');
  await expect(field(page, 'Reason')).toHaveValue('');

  await press(page, 'Firmware');
  await row(page, 'Faster start').click();
  await press(page, 'History');
  await expect(row(page.locator('ion-modal'), 'Emergency button').first()).toBeVisible();
  await expect(row(page.locator('ion-modal'), 'Faster start')).toBeVisible();
});
