import type { Page } from '@playwright/test';
import { doubleClick, expect, holdRequest, logIn, test } from './fixtures.ts';

async function diagnose(page: Page, kind: string) {
  await page.getByRole('radio', { name: kind, exact: true }).click();
  await page.getByRole('button', { name: 'Run' }).click();
}

async function chooseVehicle(page: Page, plateNo: string) {
  const endOfPlateNo = plateNo.slice(4);
  await page.getByRole('combobox', { name: 'Vehicle', exact: true }).fill(endOfPlateNo);
  await page.getByRole('option', { name: plateNo }).click();
}

test('a vehicle can be diagnosed by the server and by a test alarm', async ({ page, demo, world }) => {
  // Use a company with long IDs, because the URL of the alarm request contains the company ID and the user ID.
  const [{ record }] = world.fleet('halbrookdemo');
  demo.changeLiveRecord(record.plateNo, { watchmode: '13' });
  await logIn(page, 'halbrookdemo');
  await page.goto('/#/diagnosis-user');
  await page.getByRole('button', { name: 'Run' }).click();
  await expect(page.getByText('Please select the plate number')).toBeVisible();

  await chooseVehicle(page, record.plateNo);
  const release = await holdRequest(page, '/api/diagnosis/');
  await page.getByRole('button', { name: 'Run' }).click();
  await page.getByRole('radio', { name: 'Alarm Diagnosis' }).click();
  await doubleClick(page.getByRole('button', { name: 'Run' }));
  await expect(page.getByText('sos is On')).toBeVisible();
  await expect(page.getByText('Engine Status is Off')).toBeVisible();
  await expect(page.getByText('Testing Alarm Sent !')).toBeVisible();
  expect(demo.requests('/api/PushNotification')).toHaveLength(1);
  // Starting one kind of diagnosis doesn't cancel another.
  release();
  await expect(page.getByText('Signal strength')).toBeVisible();
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test("a diagnosis by SMS shows only the reply of the vehicle's own device", async ({ page, demo, world }) => {
    await page.addInitScript(() => {
      const callSuccessCallback = (...args: unknown[]) => (args.at(-2) as () => void)();
      const sent: string[] = [];
      Object.assign(globalThis, {
        sent,
        sms: {
          send: (to: string, text: string, ...callbacks: unknown[]) => (
            sent.push(to, text),
            callSuccessCallback(...callbacks)
          ),
        },
        cordova: { plugins: { SMSReceive: { startWatch: callSuccessCallback, stopWatch: callSuccessCallback } } },
      });
    });
    const receiveSms = (sender: string, body: string) =>
      page.evaluate(message => document.dispatchEvent(Object.assign(new Event('onSMSArrive'), message)), {
        address: sender,
        body,
      });
    demo.respondWith('/site/mobilealerts', { manufacture: 'Aisle', model: 'AIS1401A', simNo: '5751' });
    await logIn(page);
    await page.goto('/#/diagnosis-user');
    await chooseVehicle(page, 'KA01TX7790');
    await diagnose(page, 'Advanced Asset Diagnosis');
    await expect(page.getByText('please wait...')).toBeVisible();
    expect(await page.evaluate(() => (globalThis as unknown as { sent: string[] }).sent)).toEqual([
      '5751',
      'GET STATUS',
    ]);

    await receiveSms('+5752', 'From another number');
    await receiveSms('5751', 'GPS OK; GSM 21');
    await expect(page.getByText('GPS OK; GSM 21')).toBeVisible();
    await expect(page.getByText('please wait...')).toBeHidden();

    await chooseVehicle(page, world.fleet('acme')[1].record.plateNo);
    await diagnose(page, 'Advanced Asset Diagnosis');
    await expect(page.getByText('please wait...')).toBeVisible();
    await expect(page.getByText('GPS OK; GSM 21')).toBeHidden();
    await page.getByRole('button', { name: 'Stop waiting' }).click();
    await expect(page.getByText('watch stopped')).toBeVisible();

    // If sending the SMS fails, the result that the server returned in the meantime stays visible.
    await page.evaluate(() => Object.assign(globalThis, { sms: undefined }));
    const releaseDevice = await holdRequest(page, '/site/mobilealerts');
    await diagnose(page, 'Advanced Asset Diagnosis');
    await diagnose(page, 'Asset Diagnosis');
    await expect(page.getByText('Signal strength')).toBeVisible();
    releaseDevice();
    await expect(page.getByText('Please try agian')).toBeVisible();
    await expect(page.getByText('Signal strength')).toBeVisible();
  });
});

test('a device can be found by a part of its IMEI', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/diagnosis');
  const search = page.getByRole('combobox', { name: 'IMEI' });
  await search.fill('86');
  const imei = await page.getByRole('option').nth(2).innerText();
  await search.fill(imei);
  await expect(page.getByRole('option')).toHaveCount(0);
  await page.keyboard.press('Enter');
  await expect(page.getByText('Manufacturer')).toBeVisible();
  await search.press('Backspace');
  await expect(page.getByText('Manufacturer')).toBeHidden();
});
