import { expect, logIn, setSessionValues, test } from './fixtures.ts';

test.use({ geolocation: { latitude: 12.97, longitude: 77.59 } });

test("the user's position is shown on the chosen map", async ({ page, context }) => {
  await context.grantPermissions(['geolocation']);
  await logIn(page);
  await setSessionValues(page, { map: 'OpenLayer' });
  await page.goto('/#/poc-geolocation');
  await expect(page.getByText('12.97,77.59')).toBeVisible();
  await page.getByRole('button', { name: 'Satellite' }).click();
  await expect(page.getByRole('button', { name: 'Road map' })).toBeVisible();

  await setSessionValues(page, { map: 'GoogleMap' });
  await context.setGeolocation({ latitude: 13, longitude: 77.6 });
  await page.getByRole('button', { name: 'Locate again' }).click();
  await expect(page.getByText('13,77.6')).toBeVisible();
  await expect(page.getByTitle('livetrack')).toBeAttached();
  await expect(page.getByRole('button', { name: 'Satellite' })).toBeHidden();
});

test('a map whose script fails to load offers a retry', async ({ page, context }) => {
  await context.grantPermissions(['geolocation']);
  await logIn(page);
  await setSessionValues(page, { map: 'GoogleMap' });
  await page.route('**/maps/script.js*', route => route.abort(), { times: 1 });
  await page.goto('/#/poc-geolocation');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByTitle('livetrack')).toBeAttached();
});

test('no map is shown if the browser denies the position', async ({ page }) => {
  await logIn(page);
  await page.goto('/#/poc-geolocation');
  await expect(page.getByRole('alert')).toContainText('Your position could not be found');
  await expect(page.getByRole('application', { name: 'Map' })).toBeHidden();
});
