import { calculateKilometres } from '../src/app/services/maps/geometry.ts';
import { expect, logIn, test } from './fixtures.ts';

test('nearby vehicles are listed within the chosen distance', async ({ page, demo, world }) => {
  const fleet = world.fleet('acme').map(({ record }) => record);
  const getPosition = ({ latitude: lat, longitude: lng }: (typeof fleet)[0]) => ({ lat, lng });
  const countVehiclesWithin = (kilometres: number, index: number) =>
    fleet.filter(
      (vehicle, i) => i !== index && calculateKilometres(getPosition(fleet[index]), getPosition(vehicle)) <= kilometres,
    ).length;

  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await page.locator('app-vtsgrid').getByRole('row', { name: fleet[0].plateNo }).click();
  await page.getByRole('button', { name: 'Nearby' }).click();
  const nearbyVehicles = page.locator('app-vts-nearby li');
  await page.getByRole('button', { name: 'Show vehicles' }).click();
  await expect(nearbyVehicles).toHaveCount(countVehiclesWithin(5, 0));

  // The next search must not use the positions of the first one.
  const neighbour = fleet
    .slice(2)
    .find(vehicle => calculateKilometres(getPosition(fleet[1]), getPosition(vehicle)) < 10)!;
  demo.changeLiveRecord(neighbour.plateNo, { latitude: 19.5, status: 'Towed' });
  await expect(page.getByRole('row', { name: neighbour.plateNo })).toContainText('Towed');

  await page.getByRole('row', { name: fleet[1].plateNo }).click();
  await expect(nearbyVehicles).toHaveCount(0);
  await page.getByLabel('Within').selectOption('10 km');
  await page.getByRole('button', { name: 'Show vehicles' }).click();
  await expect(nearbyVehicles).toHaveCount(Math.min(30, countVehiclesWithin(10, 1)));
  await expect(nearbyVehicles.filter({ hasText: neighbour.plateNo })).toHaveCount(0);

  // The first vehicle gets a position after the user has selected it. The second one still has none.
  const { latitude } = fleet[0];
  const report = async (index: number, latitude: number, status: 'Idle' | 'Towed') => {
    demo.changeLiveRecord(fleet[index].plateNo, { latitude, status });
    await expect(page.getByRole('row', { name: fleet[index].plateNo })).toContainText(status);
  };
  await report(0, 0, 'Towed');
  await report(1, 0, 'Towed');
  await page.getByRole('row', { name: fleet[0].plateNo }).click();
  await report(0, latitude, 'Idle');
  await page.getByRole('button', { name: 'Show vehicles' }).click();
  await expect(nearbyVehicles).not.toHaveCount(0);
  await page.getByRole('row', { name: fleet[1].plateNo }).click();
  await expect(nearbyVehicles).toHaveCount(0);

  // The search for places uses the vehicle's current position.
  demo.changeLiveRecord(fleet[1].plateNo, { latitude: 17.7 });
  await page.getByRole('link', { name: 'Fuel' }).click();
  await expect.poll(() => demo.requests('/login/nearby')[0]?.path).toContain('/17.7/');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

  test('nearby places load only once while the vehicle stands still, and can be called', async ({ page, demo }) => {
    await logIn(page);
    const openFuelStations = async () => {
      await page.goto('/#/tabs/gridview/All');
      await page.getByText('KA01TX7790').click();
      await page.getByRole('button', { name: 'Nearby' }).click();
      await page.getByRole('link', { name: 'Fuel' }).click();
    };
    const countRequests = () => demo.requests('/login/nearby').length;

    demo.respondWith('/login/nearby', { status: 'REQUEST_DENIED', results: [] }, 1);
    await openFuelStations();
    await expect(page.getByText('Something went wrong')).toBeVisible();
    await page.getByRole('button', { name: 'OK' }).click();
    await openFuelStations();
    const callButtons = page.getByRole('button', { name: /^Call / });
    await expect(callButtons.first()).toBeVisible();
    expect(countRequests()).toBe(2);

    await openFuelStations();
    await expect(callButtons.first()).toBeVisible();
    expect(countRequests()).toBe(2);
    demo.respondWith('/login/placeid', { status: 'OK', result: {} }, 1);
    await callButtons.first().click();
    await expect(page.getByText('Sorry,Contact is Not Available')).toBeVisible();
    await page.getByRole('button', { name: 'OK' }).click();

    demo.changeLiveRecord('KA01TX7790', { latitude: 17.7 });
    await openFuelStations();
    await expect.poll(countRequests).toBe(3);
    await page
      .getByRole('button', { name: /^Directions to / })
      .first()
      .click();
    await expect(page).toHaveURL(/\/maps\/dir\/\?api=1&origin=17\.7%2C7[78]\.\d+&destination=.+&travelmode=driving$/);
  });
});
