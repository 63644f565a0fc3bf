import type { Page } from '@playwright/test';
import { clickButton, confirm, expect, logInParent, test } from './fixtures.ts';

test.use({ edition: 'ParentApp', viewport: { width: 390, height: 844 } });

const tab = (page: Page, name: string) => page.getByRole('navigation', { name: 'Tabs' }).getByRole('link', { name });

test('a parent sees where the bus of each child is and when it arrives', async ({ page, demo, world }) => {
  let isConnectionDead = false;
  await page.routeWebSocket(/livetrack/, socket => {
    const server = socket.connectToServer();
    server.onMessage(message => isConnectionDead || socket.send(message));
  });
  await logInParent(page, world, '9000000001');
  await page.clock.install();
  await page.getByRole('button', { name: /Asha/ }).click();
  const heading = page.getByRole('heading', { level: 1 });
  await expect(heading).toContainText('Asha');
  const [firstRide, secondRide] = ['ST101', 'ST102'].map(stin =>
    world.school.findRide(world.school.students.findBy('stin', stin)!, 'PickUp')!,
  );
  await expect(page.getByText(`reaches ${firstRide.stop.stopName}`).first()).toBeVisible();
  await expect(page.getByRole('listitem').filter({ hasText: 'Passed' }).first()).toBeVisible();
  await expect(page.getByRole('listitem').filter({ hasText: firstRide.stop.stopName }).first()).toBeVisible();
  // The arrival times refresh automatically.
  const countRequests = () => demo.requests('/parentapp/routeMap').length;
  const requestCount = countRequests();
  await page.clock.runFor(60_000);
  await expect.poll(countRequests).toBeGreaterThan(requestCount);
  demo.fail('/parentapp/routeMap', 500, 1);
  await clickButton(page, 'Refresh the times');
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  const countBeforeRetry = countRequests();
  await clickButton(page, 'Try again');
  // Wait for the retry to reach the server. Otherwise, it would get the one-off response that we set next.
  await expect.poll(countRequests).toBeGreaterThan(countBeforeRetry);
  const { stopName: stop } = firstRide.stop;
  demo.respondWith('/parentapp/routeMap', [{ routeName: 'R1', routesDatas: [{ stop, crossedStatus: 'Crossed' }] }], 1);
  await clickButton(page, 'Refresh the times');
  await expect(page.getByText(`R1 at ${stop}`)).toContainText('Crossed');

  await tab(page, 'Bus').click();
  await expect(tab(page, 'Bus')).toHaveAttribute('aria-current', 'page');
  const card = page.locator('app-vtslivetrack');
  await expect(card).toContainText(world.vehicle(firstRide.trip.vin)!.record.plateNo);
  demo.passTime(60);
  await expect(card).not.toContainText('Waiting for the next report');
  // Simulate a connection that dies without closing the socket. The app can only tell because no more messages arrive.
  isConnectionDead = true;
  await page.clock.runFor(90_000);
  await expect(card).toContainText('No connection. The bus was here at');
  isConnectionDead = false;
  demo.passTime(60);
  await expect(card).not.toContainText('No connection');

  // If there's only one entry, servers may send it without wrapping it in an array.
  demo.respondWith('/parentapp/getPreferences', 'The bus is late', 1);
  demo.respondWith('/parentapp/routes', { routeName: 'Morning tour', stops: 7 }, 1);
  // There's no attendance data before the first day of school.
  demo.respondWith('/parentapp/attendanceReport', {}, 1);
  await tab(page, 'Overview').click();
  await expect(page.getByText('You are notified when')).toBeVisible();
  await expect(page.getByText('No data')).toBeVisible();
  await expect(page.getByRole('listitem')).toContainText(['The bus is late', 'Morning tour']);
  // If a month has no data yet, servers may send an earlier month's data instead.
  demo.respondWith('/parentapp/attendance', { month: '2020-02', absent: [], present: ['2020-02-03'], holiday: [] }, 1);
  await page.getByRole('link', { name: 'Day by day' }).click();
  await expect(page.getByText('At school', { exact: true })).toBeVisible();
  await clickButton(page, 'Next month');
  await expect(page.getByText('Attendance is shown for this month only.')).toBeVisible();
  await clickButton(page, 'Back');
  await expect(page).toHaveURL(/parent-tab\/student-overview$/);

  await tab(page, 'Alerts').click();
  await expect(heading).toContainText('Alerts today');
  await tab(page, 'School').click();
  await expect(page.getByText('Lotus Public School').first()).toBeVisible();

  // Switching to another child replaces the first child's data.
  await tab(page, 'Stops').click();
  await clickButton(page, 'Back');
  await page.getByRole('button', { name: /Ravi.* Bus$/ }).click();
  await expect(heading).toContainText('Ravi');
  await expect(page.getByRole('listitem').filter({ hasText: secondRide.stop.stopName }).first()).toBeVisible();
  expect(demo.requests('/parentapp/routeMap').at(-1)!.query).toEqual({ parentId: '9000000001', stin: 'ST102' });
  await tab(page, 'Bus').click();
  await expect(card).toContainText(world.vehicle(secondRide.trip.vin)!.record.plateNo);
  await expect(card).not.toContainText(world.vehicle(firstRide.trip.vin)!.record.plateNo);

  // The school sends a different bus while the app is open, then switches back to the usual one.
  const usualVin = secondRide.trip.vin;
  const { vin, plateNo } = world.fleet('lotus')[2].record;
  world.school.trips.update(secondRide.trip, { vin });
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(card).toContainText(plateNo);
  const textOfOtherBus = await card.textContent();
  demo.passTime(60);
  await expect.poll(() => card.textContent()).not.toBe(textOfOtherBus);
  await tab(page, 'Overview').click();
  await page.getByRole('link', { name: 'Day by day' }).click();
  await clickButton(page, 'Next month');
  world.school.trips.update(secondRide.trip, { vin: usualVin });
  const childrenResponse = page.waitForResponse('**/parentapp/dashboard*');
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await (await childrenResponse).finished();
  await expect(page.getByText('Attendance is shown for this month only.')).toBeVisible();
  await tab(page, 'Bus').click();
  await expect(card).toContainText(world.vehicle(usualVin)!.record.plateNo);

  // The page behind the logout prompt is still open when the session ends. It must not send requests without a company
  // ID.
  await tab(page, 'School').click();
  await expect(page.getByText('Lotus Public School').first()).toBeVisible();
  await clickButton(page, 'Menu');
  await clickButton(page, 'Log out');
  await confirm(page, 'Are you sure you want to logout');
  await expect(page.getByLabel('Mobile number')).toBeVisible();
  for (const { query } of demo.requests('/parentapp/about')) expect(query).toEqual({ companyId: 'lotus' });
});

test("a child without a bus doesn't show the bus of another child", async ({ page, demo, world }) => {
  await logInParent(page, world, '9000000004');
  await page
    .getByRole('button', { name: /No school bus/ })
    .first()
    .click();
  await expect(page.getByText('has no school bus')).toBeVisible();
  await tab(page, 'Bus').click();
  await expect(page.getByText('has no school bus')).toBeVisible();
  expect(demo.requests('/parentapp/routeMap')).toEqual([]);
});
