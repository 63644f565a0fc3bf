import { closeMessage, expect, logIn, loseResponse, test } from './fixtures.ts';

test('a trip can be started now, or entered with its start and end times', async ({ page, demo, world }) => {
  const { vin } = world.fleet('acme')[20].record;
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page
    .locator('app-vtsgrid')
    .getByRole('row', { name: world.vehicle(vin)!.record.plateNo })
    .click();
  await page.getByRole('button', { name: 'Trip', exact: true }).click();
  await expect(page.getByText('No trips')).toBeVisible();

  const question = page.locator('ion-alert').last();
  const clickButton = (name: string, container = question) => container.getByRole('button', { name }).click();
  await page.getByRole('button', { name: 'New trip' }).click();
  await clickButton('Custom');
  await expect(question).toContainText('It will start a new trip');
  await clickButton('Ok');
  await expect(page.getByText('Trip started successfully..!')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'Active' })).toBeChecked();
  await expect(page.locator('app-trip-card')).toHaveCount(1);

  // The second attempt has a later start time, but the app still recognizes the trip and asks before sending it again.
  await page.route('**/report/add/tripsummary', loseResponse, { times: 1 });
  for (const [message, buttonName] of [
    ['Please check the active trips', 'Ok'],
    ['may already have been done', 'Cancel'],
  ]) {
    await page.getByRole('button', { name: 'New trip' }).click();
    await clickButton('Custom');
    await clickButton('Ok');
    await closeMessage(page, message, buttonName);
  }
  await expect(page.locator('app-trip-card')).toHaveCount(2);

  await page.getByRole('button', { name: 'New trip' }).click();
  await clickButton('Manual');
  const dateInputs = question.locator('input[type=date]');
  const timeInputs = question.locator('input[type=time]');
  await dateInputs.first().fill('2026-03-05');
  await timeInputs.first().fill('14:30');
  await clickButton('Ok');
  await expect(page.getByText('Please enter a start time')).toBeVisible();
  await clickButton('OK');
  await expect(timeInputs.first()).toHaveValue('14:30');
  await dateInputs.last().fill('2026-03-05');
  await timeInputs.last().fill('18:05');
  await clickButton('Ok');
  await expect(page.locator('app-trip-card')).toHaveCount(3);

  const sentTrips = demo.requests('/report/add/tripsummary').map(({ body }) => body as Record<string, unknown>);
  expect(sentTrips[0]).toMatchObject({
    vin,
    tripEndtime: null,
    idle: null,
    running: null,
    status: 'active',
    odometer: null,
  });
  expect(sentTrips[0]['tripStarttime']).toMatch(/^\d{4}(-[1-9]\d?){2} \d{1,2}(:\d{1,2}){2}$/);
  expect(sentTrips[2]).toMatchObject({ tripStarttime: '2026-03-05 14:30:00', tripEndtime: '2026-03-05 18:05:00' });

  const enteredTrip = page.locator('app-trip-card').filter({ hasText: '2026-03-05 14:30:00' });
  await clickButton('End trip', enteredTrip);
  await clickButton('Ok');
  await expect(enteredTrip).toHaveCount(0);
  await page.getByRole('radio', { name: 'Ended' }).click();
  await expect(enteredTrip).toContainText('2026-03-05 18:05:00');
});
