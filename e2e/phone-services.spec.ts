/*
 * Tests the parts of the app that rely on the device: saved files, the back button and cameras.
 * The file tests start waiting for a download before the click that causes it, so the event can't
 * be missed, and most then read the file's bytes. The camera tests give the page a fake `Android`
 * object that records calls, and compare the whole record, so an extra recorded call fails them
 * too.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, logIn, test } from './fixtures.ts';

test('a downloaded document stays in the list, and opens again after a restart', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/home');
  const firstDownload = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download sample' }).click();
  const original = await readFile(await (await firstDownload).path());
  expect(original.subarray(0, 5).toString()).toBe('%PDF-');

  await page.reload();
  // After a reload, the app goes to a page under `tabs` by itself. Without this wait, that
  // navigation could come after the next `goto` and replace the page.
  await page.waitForURL(/#\/tabs\//);
  await page.goto('/#/home');
  const secondDownload = page.waitForEvent('download');
  await page.getByRole('button', { name: 'sample.pdf' }).click();
  // Comparing all bytes shows that the list opens the same document, not just a file with the same
  // name.
  expect(await readFile(await (await secondDownload).path())).toEqual(original);
});

test('a failed download shows an error and offers a retry', async ({ page, demo }) => {
  await logIn(page);
  // Only one request fails, so the retry below gets the real file.
  demo.fail('/files/sample.pdf', 500, 1);
  await page.goto('/#/home');
  await page.getByRole('button', { name: 'Download sample' }).click();
  await expect(page.getByRole('alert')).toContainText('could not be downloaded');
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Try again' }).click();
  expect((await download).suggestedFilename()).toBe('sample.pdf');
});

test('the list of saved files is exported to a PDF as a picture', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/home');
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save list as PDF' }).click();
  expect((await download).suggestedFilename()).toBe('converteddoc.pdf');
  // `/DCTDecode` is the PDF filter for JPEG data. It appears in the file only if the list was
  // embedded as a picture.
  expect((await readFile(await (await download).path())).includes('/DCTDecode')).toBe(true);
});

test("the phone's back button opens the previous page", async ({ page }) => {
  await logIn(page);
  await page.goto('/#/home');
  await expect(page.getByRole('heading', { name: 'Saved files' })).toBeVisible();
  // Only the hash changes, so the document stays loaded and the history gets a second entry to go
  // back to.
  await page.goto('/#/list');
  await expect(page.getByText('This is item #10')).toBeVisible();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect(page.getByRole('heading', { name: 'Saved files' })).toBeVisible();
});

test.describe('in the Android app', () => {
  const getCalls = (page: Page) => page.evaluate(() => (globalThis as unknown as { calls: unknown[] }).calls);

  test.beforeEach(async ({ page, demo }) => {
    demo.settings({ camera: { administrator: 'admin', viewer: 'viewer@example.org', password: 'cam' } });
    // Must be set up before `logIn`, because init scripts only run in documents that load
    // afterwards. Each newly loaded document starts with an empty `calls`.
    await page.addInitScript(() => {
      const calls: unknown[] = [];
      const recordCall =
        (name: string) =>
        (...args: unknown[]) =>
          void calls.push([name, ...args]);
      const Android = {
        // The list comes as JSON text, not as an array. A `devStatus` of 1 means online and 0
        // offline.
        getDeviceList: () => '[{"devId":"vvhg1","devStatus":1},{"devId":"vvhg2","devStatus":0}]',
        onClickVideo: recordCall('onClickVideo'),
        addDeviceInAdmin: (...args: unknown[]) => {
          // Records the call before throwing, so that the test can count attempts that fail.
          recordCall('addDeviceInAdmin')(...args);
          throw new Error('No such device');
        },
      };
      Object.assign(globalThis, { calls, Android });
    });
    await logIn(page);
  });

  test('only online cameras open their video', async ({ page }) => {
    await page.goto('/#/camera-list');
    await page.getByRole('button', { name: 'Refresh' }).click();
    await page.getByRole('button', { name: 'vvhg2' }).click();
    await expect(page.getByText('Device is in offline')).toBeVisible();
    await page.getByRole('button', { name: 'vvhg1' }).click();
    // The click on the offline camera left no entry. The online one is opened with the viewer's
    // name, not the administrator's.
    expect(await getCalls(page)).toEqual([['onClickVideo', 'vvhg1', 'viewer@example.org', 'cam']]);
  });

  test('a new camera is added only once, and the list opens even if that fails', async ({ page }) => {
    await page.goto('/#/add-camera');
    const id = page.getByLabel('Device id');
    await id.fill('');
    await page.getByRole('button', { name: 'Add camera' }).click();
    await expect(page.getByText('Please fill this in')).toBeVisible();
    await id.fill('vvhg77');
    await id.press('Enter');
    await page.waitForURL(/camera-list/);
    // One entry means that the empty id was never passed on and the failing call wasn't repeated.
    expect(await getCalls(page)).toEqual([['addDeviceInAdmin', 'vvhg77', 'admin', 'cam']]);
  });
});
