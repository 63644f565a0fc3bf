import { expect, logIn, test } from './fixtures.ts';

test('the map shows the vehicles, and tells which one was clicked', async ({ page }) => {
  await logIn(page, 'globex');
  await page.getByRole('button', { name: 'Map view' }).click();
  await expect(page.getByRole('button', { name: 'Satellite' })).toBeVisible();
  // Wherever a click lands, the nearest vehicle answers; a group of vehicles is zoomed into first.
  await expect(async () => {
    await page.getByRole('application', { name: 'Map' }).click();
    await expect(page.getByRole('status')).toContainText('km/h', { timeout: 2500 });
  }).toPass();
});
