import { addDays, toIsoDate, parseDateTime } from '../src/app/services/dates.ts';
import {
  chooseOptions,
  chooseReport,
  clickButton,
  confirm,
  expect,
  field,
  logIn,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

const hour = 3_600_000;

test("dates follow the vehicle's last report if the computer's clock is slow", async ({ page, demo, world }) => {
  const { vin, plateNo, timeStamp } = world.vehicles[0].record;
  const lastReportTime = parseDateTime(timeStamp).getTime();
  await page.clock.install({ time: Date.now() - 24 * hour });
  await logIn(page);
  await openPage(page, 'Grid view');
  const vehicle = row(page, plateNo);
  await expect(vehicle.locator('[col-id=lastUpdDate]')).toHaveText(/^\d\d:\d\d$/);

  await openPage(page, 'Reports');
  await chooseReport(page, 'AC report');
  await page.getByLabel('Range').selectOption('Yesterday');
  await chooseOptions(page, 'Vehicle', plateNo);
  await expect(field(page, 'From')).toHaveAttribute('max', timeStamp.slice(0, 10));
  await expect(field(page, 'From')).toHaveValue(toIsoDate(addDays(new Date(lastReportTime), -1)));

  await openPage(page, 'Grid view');
  await vehicle.click();
  // Right after midnight, the vehicle doesn't have a track for today yet. Dismiss the message that says so.
  await page.addLocatorHandler(page.getByText('There is no record found'), () => clickButton(page, 'OK'));
  await clickButton(page, 'Track History');
  await page.getByLabel('Time', { exact: true }).selectOption('Last hour');
  const getTrackRequest = () => demo.requests('/trackHistory/trackhistoryVTS').at(-1)!.body;
  await expect.poll(getTrackRequest).toMatchObject({ vin });
  await expect
    .poll(async () => parseDateTime(await field(page, 'To').inputValue()).getTime())
    .toBeGreaterThan(lastReportTime - 60_000);

  await clickButton(page, 'Trip');
  await page.getByRole('radio', { name: 'Active' }).click();
  // The computer's clock is a day behind, so the trip appears to have started in the future.
  await clickButton(page, 'End trip');
  await confirm(page, 'want Inactive the trip');
  await expect(toast(page)).toContainText('Trip Inactived successfully');
  const [{ body }] = demo.requests('/report/update/tripsummary') as { body: Record<string, string> }[];
  expect(parseDateTime(body['tripEndtime']).getTime()).toBeGreaterThanOrEqual(lastReportTime);

  await clickButton(page, 'New trip');
  await clickButton(page, 'Custom');
  await confirm(page, 'It will start a new trip');
  await expect(toast(page)).toContainText('Trip started successfully');
  const [{ body: startedTrip }] = demo.requests('/report/add/tripsummary') as { body: Record<string, string> }[];
  expect(parseDateTime(startedTrip['tripStarttime']).getTime()).toBeGreaterThanOrEqual(lastReportTime);
});

test('the fleet keeps updating without a socket after a fast clock was corrected', async ({ page, demo }) => {
  await page.clock.install({ time: Date.now() + hour });
  await logIn(page);
  await openPage(page, 'Grid view');
  await expect(page.locator('app-live-state')).toContainText(/^ Live/);
  demo.refuseSockets();
  await page.clock.setSystemTime(Date.now());
  await expect(page.locator('app-live-state')).toContainText('Not live');
  demo.changeLiveRecord('KA01TX7790', { status: 'Towed' });
  await page.clock.runFor(15_000);
  await expect(row(page, 'KA01TX7790')).toContainText('Towed');
});

test.describe('for hauliers', () => {
  test.use({ edition: 'FMS' });

  test("a trip can be saved if the computer's clock is a day slow", async ({ page, world }) => {
    const trip = world.trips.find(({ companyId, start, end }) => companyId === 'haulage' && start.place && !end.time)!;
    await page.clock.install({ time: Date.now() - 24 * hour });
    await logIn(page, 'haulage');
    await openPage(page, 'Trips');
    await row(page, trip.name).getByText(trip.name).click();
    await clickButton(page, 'Edit');
    await field(page, 'Start location').fill('Harbour');
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText('Trip Updated Successfully');

    await row(page, trip.name).getByText(trip.name).click();
    await clickButton(page, 'Edit');
    await field(page, 'Start date').fill('2040-01-01');
    await clickButton(page, 'Save');
    await expect(page.getByText('This date is in the future')).toBeVisible();
  });
});
