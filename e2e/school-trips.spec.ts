import { clickButton, closeMessage, confirm, expect, field, logIn, openPage, row, test, toast } from './fixtures.ts';

test('a school adds a trip with a free bus, and places its stops on the map', async ({ page, demo, world }) => {
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Routes and trips');
  await clickButton(page, 'Add');
  await expect(field(page, 'Route name')).toHaveCount(0);
  await field(page, 'Trip').selectOption('Drop');
  const vehicles = page.getByRole('combobox', { name: 'Vehicle' });
  await vehicles.click();
  const freeBus = page.getByRole('listbox').getByRole('option').first();
  const plate = (await freeBus.textContent())!.trim();
  await freeBus.click();
  await field(page, 'Trip name').fill(' Late bus ');
  await field(page, 'Start time').fill('17:30');
  await field(page, 'End time').fill('17:00');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('The trip ends before it starts');
  await field(page, 'End time').fill('18:10');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Added successfully');
  const addedTrip = demo.requests('/routetrip/addroute').at(-1)!.body;
  expect(addedTrip).toEqual({
    schoolId: 'lotus',
    branchId: 'lotus',
    emailId: 'lotus',
    plateNo: plate,
    name: 'Drop',
    tripName: 'Late bus',
    tripStarttime: '17:30',
    tripEndtime: '18:10',
    lastUpdBy: 'lotus',
  });

  await row(page, 'Late bus').getByText('Late bus').click();
  await clickButton(page, 'Edit');
  await expect(vehicles).toHaveValue(plate);
  await field(page, 'Route name').fill(' ');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please Enter Route Name');
  await field(page, 'Route name').fill('BUS-LATE');
  await clickButton(page, 'Save');
  await expect(row(page, 'BUS-LATE')).toContainText('5:30 PM');

  await row(page, 'BUS-LATE').getByRole('button', { name: 'Show Bus Stop' }).click();
  const popup = page.locator('app-bus-stop');
  await clickButton(popup, 'Add');
  const form = page.locator('app-route-addtional');
  await form.getByLabel('Bus stop').fill('Mill Lane');
  await form.getByLabel('Arrival time').fill('17:45');
  await clickButton(form, 'Choose on the map');
  await page
    .locator('app-lat-long-map-picker canvas')
    .first()
    .click({ position: { x: 200, y: 150 } });
  await clickButton(page, 'Use this place');
  await clickButton(form, 'Save');
  await expect(toast(page)).toContainText('Bus Stop Details Added successfully.');
  await expect(row(popup, 'Mill Lane')).toContainText('17:45');
  const stop = world.school.stops.find(({ stopName }) => stopName === 'Mill Lane')!;
  expect(stop.editlatlng).toMatch(/^[\d.]+,[\d.]+\|[\d.]+,[\d.]+$/);

  // If the user edits a stop without choosing a new place, the stop keeps its position.
  await row(popup, 'Mill Lane').getByText('Mill Lane').click();
  await clickButton(popup, 'Edit');
  await form.getByLabel('Bus stop').fill('Mill Lane, gate');
  await clickButton(form, 'Save');
  await expect(row(popup, 'Mill Lane, gate')).toBeVisible();
  expect(demo.requests('/routetrip/updateBusstop')[0].body).toMatchObject({ latlng: stop.editlatlng });
  await row(popup, 'Mill Lane, gate').getByText('Mill Lane').click();
  await clickButton(popup, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(popup).toHaveCount(0);

  await row(page, 'BUS-LATE').getByText('BUS-LATE').click();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(row(page, 'BUS-LATE')).toHaveCount(0);
});

test('the ids and times of a trip are sent back as the server wrote them', async ({ page, demo }) => {
  const times = { tripStarttime: '6:50 AM', tripEndtime: '07:40' };
  demo.respondWith('/routetrip/getRoute', [
    { tripId: 615, routeName: 'BUS-N', plateNo: '-', trip: 'PickUp', tripName: 'Early', ...times },
  ]);
  demo.respondWith('/routetrip/getBusstop', [
    { stopPointId: 31, stopName: 'Mill Lane', arrivalTime: '07:05' },
    { stopPointId: 32, stopName: null, latlng: '17.39,78.48' },
  ]);
  for (const endpoint of ['updateroute', 'addBusstop', 'updateBusstop'])
    demo.respondWith(`/routetrip/${endpoint}`, { message: 'Not today' });
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Routes and trips');
  await row(page, 'BUS-N').getByText('BUS-N').click();
  await clickButton(page, 'Edit');
  await expect(field(page, 'Start time')).toHaveValue('06:50');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Not today');
  await expect(field(page, 'Start time')).toHaveValue('06:50');
  for (const _part of ['hours', 'minutes', 'AM or PM']) {
    await field(page, 'Start time').press('Backspace');
    await field(page, 'Start time').press('ArrowRight');
  }
  await clickButton(page, 'Save');
  await expect(page.getByText('Please fill this in')).toBeVisible();
  await clickButton(page, 'Close');

  await clickButton(page, 'Show Bus Stop');
  const popup = page.locator('app-bus-stop');
  const form = page.locator('app-route-addtional');
  await clickButton(popup, 'Add');
  await form.getByLabel('Bus stop').fill('Lake Road');
  await form.getByLabel('Arrival time').fill('07:15');
  await clickButton(form, 'Save');
  await expect(toast(page)).toContainText('Please check the values.');
  await clickButton(form, 'Close');
  await row(popup, 'Mill Lane').getByText('Mill Lane').click();
  await clickButton(popup, 'Edit');
  await clickButton(form, 'Save');
  await expect(toast(page)).toContainText('Try again later.');
  const [trip, addedStop, editedStop] = ['updateroute', 'addBusstop', 'updateBusstop'].map(
    endpoint => demo.requests(`/routetrip/${endpoint}`)[0].body,
  );
  expect(trip).toMatchObject({ tripId: 615, ...times });
  expect(addedStop).toMatchObject({ tripId: 615 });
  expect(editedStop).toMatchObject({ stopPointId: 31 });
});

test('the stops that a driver has recorded can be copied to the trip once', async ({ page, world }) => {
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Routes and trips');
  const trip = world.school.trips.find(({ routeName, trip }) => routeName === 'BUS-Z' && trip === 'PickUp')!;
  const countBefore = world.school.listStops(trip).length;
  await row(page, 'BUS-Z').filter({ hasText: 'PickUp' }).getByRole('button', { name: 'Show Bus Stop' }).click();
  await clickButton(page, 'Driver stops');
  await clickButton(page, 'Copy all to the trip');
  await closeMessage(page, 'Added Successfully');
  expect(world.school.listStops(trip)).toHaveLength(countBefore + 3);
  await clickButton(page, 'Driver stops');
  await clickButton(page, 'Copy all to the trip');
  await closeMessage(page, 'The trip has these stops already');
});
