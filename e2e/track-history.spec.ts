import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { findTrackSegments } from '../demo-server/fleet/track-history.ts';
import { startOfDay, startOfNextDay, formatDateTime } from '../demo-server/dates.ts';
import type { Vehicle } from '../demo-server/world.ts';
import { listActivities, sumActivities } from '../demo-server/world/driving.ts';
import { expect, logIn, test } from './fixtures.ts';

const plateNo = 'KA01TX7790';

/**
 * Finds the most recent past day with more than 30 km of driving and several track segments. Returns the start and end
 * of that day, and the vehicle's activities.
 */
function findBusyDay(vehicle: Vehicle) {
  for (let daysAgo = 1; ; daysAgo++) {
    const from = startOfDay(Date.now(), -daysAgo);
    const to = startOfNextDay(from) - 1000;
    const activities = listActivities(vehicle, from, to);
    if (sumActivities(activities).metres > 30_000 && findTrackSegments(vehicle, from, to).length > 1)
      return { from, to, day: activities };
  }
}

async function showPeriod(page: Page, from: number, to: number) {
  await page.getByLabel('Time', { exact: true }).selectOption('Custom …');
  for (const [field, time] of Object.entries({ From: from, To: to }))
    await page.getByLabel(field, { exact: true }).fill(formatDateTime(new Date(time)).replace(' ', 'T').slice(0, 16));
  await page.getByRole('button', { name: 'Show', exact: true }).click();
}

/** Whether all map tiles have loaded and at least one red stop icon is visible. */
const isMapComplete = (page: Page) =>
  page.locator('.map-area canvas').evaluate((map: HTMLCanvasElement) => {
    const { data } = map.getContext('2d')!.getImageData(0, 0, map.width, map.height);
    // Each number is one pixel. From the highest byte to the lowest, it contains alpha, blue, green and red.
    const pixels = new Uint32Array(data.buffer);
    const isOpaque = (pixel: number) => pixel >= 0xff000000;
    const red = 0xff0000ff;
    return pixels.every(isOpaque) && pixels.includes(red);
  });

test('a past day is shown in segments, can be replayed, and is exported as KML', async ({ page, demo, world }) => {
  const vehicle = world.fleet('acme').find(({ record }) => record.plateNo === plateNo)!;
  const { vin } = vehicle.record;
  const { from, to } = findBusyDay(vehicle);
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.locator('app-vtsgrid').getByRole('row', { name: plateNo }).click();
  demo.respondWith('/trackHistory/trackhistoryVTS', [], 1);
  await page.getByRole('button', { name: 'Track History' }).click();
  await expect(page.getByText('There is no record found in this vehicle')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();

  demo.fail('/device/trackhistory', 500, 1);
  await showPeriod(page, from, to);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('button', { name: 'Play' })).toBeEnabled();
  expect(demo.requests('/trackHistory/trackhistoryVTS').at(-1)!.body).toMatchObject({
    vin,
    fromTime: '12:00:00 AM',
    toTime: '11:59:59 PM',
  });

  const segments = page.getByRole('radio', { name: /\d{4}-/ });
  await expect(segments.first()).toBeChecked();
  const lengths = findTrackSegments(vehicle, from, to).map(
    ({ begin, end }) => sumActivities(listActivities(vehicle, begin, end)).metres,
  );
  await segments.nth(lengths.indexOf(Math.min(...lengths.slice(1)))).check();
  await expect.poll(() => demo.requests('/device/trackhistory').length).toBe(3);
  await expect(page.getByRole('button', { name: 'Play' })).toBeEnabled();
  const { body } = demo.requests('/device/trackhistory').at(-1)! as { body: Record<'fromDate' | 'toDate', string> };
  const { metres } = sumActivities(listActivities(vehicle, Date.parse(body.fromDate), Date.parse(body.toDate)));

  await page.getByLabel('Speed', { exact: true }).fill('1000');
  // A phone in landscape mode.
  await page.setViewportSize({ width: 844, height: 390 });
  await page.getByRole('button', { name: 'Play' }).click();
  await expect(page.locator('app-vts-trackhistory app-map')).toBeInViewport({ ratio: 0.9 });
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.getByRole('button', { name: 'Running', exact: true }).click();
  await expect(page.getByText(`${(metres / 1000).toFixed(3)} km`)).toBeVisible({ timeout: 30_000 });
  await expect(page.getByRole('button', { name: 'Play' })).toBeVisible();
  const address = page.locator('app-vts-trackhistory').getByRole('button', { name: 'Show address' });
  await address.click();
  await expect(address).toBeHidden();
  await page.getByRole('button', { name: 'Stop', exact: true }).last().click();
  await expect(page.getByText('– km', { exact: true })).toBeVisible();

  demo.respondWith('/trackHistory/generateKMLServlet', 'No Data', 1);
  await page.getByRole('button', { name: 'KML' }).click();
  await expect(page.getByText('No data available')).toBeVisible();
  // The file covers the entered range, even if the user hasn't pressed "Show".
  const [day] = formatDateTime(new Date(from)).split(' ');
  await page.getByLabel('From', { exact: true }).fill(`${day}T00:01`);
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'KML' }).click();
  const file = await download;
  const { query } = demo.requests('/trackHistory/generateKMLServlet').at(-1)!;
  expect(query).toMatchObject({ fromDate: `${day} 12:01:00 AM`, toDate: `${day} 11:59:59 PM` });
  // The map keeps its track.
  expect(demo.requests('/trackHistory/trackhistoryVTS')).toHaveLength(2);
  expect(file.suggestedFilename()).toMatch(/^KA01TX7790 .*\.kml$/);
  expect(readFileSync(await file.path(), 'utf8')).toMatch(/<coordinates>7[78]\.\d+,1[78]\.\d+/);
});

test('without a selected vehicle, the page only says what to do', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/trackhistory');
  await expect(page.getByText('Choose a vehicle in the grid first.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'KML' })).toBeHidden();
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

  test('the track of a whole day is complete, even if some images fail to load at first', async ({
    page,
    demo,
    world,
  }) => {
    const vehicle = world.fleet('acme').find(({ record }) => record.plateNo === plateNo)!;
    const { from, to } = findBusyDay(vehicle);
    await logIn(page);
    await page.goto('/#/tabs/gridview/All');
    await page.getByText(plateNo).click();
    demo.respondWith('/device/trackhistory', { routeGeometry: null }, 1);
    await page.getByRole('button', { name: 'Track History' }).click();
    await expect(page.getByText('No data available')).toBeVisible();
    await page.getByRole('button', { name: 'OK' }).click();
    // Landscape mode leaves less room for the map, but the "Play" button must still be visible.
    await page.setViewportSize({ width: 640, height: 360 });
    await expect(page.getByRole('button', { name: 'Play' })).toBeInViewport();
    await page.setViewportSize({ width: 390, height: 844 });

    const failedUrls = new Set<string>();
    await page.route(/\/tiles\/|\/trackHistoryIcons\//, (route, request) => {
      if (failedUrls.has(request.url())) return route.continue();
      failedUrls.add(request.url());
      return route.abort();
    });
    await showPeriod(page, from, to);
    await expect.poll(() => isMapComplete(page)).toBe(true);
    await page.getByRole('button', { name: 'Play' }).click();
    await expect(page.getByRole('button', { name: 'Pause' })).toBeVisible();
    expect(demo.requests('/trackHistory/trackhistoryVTS')).toEqual([]);
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page.getByText(plateNo)).toBeVisible();
  });
});
