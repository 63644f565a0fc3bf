import { expect, openBackOfficePage, test, waitOutDoubleClick } from './fixtures.ts';

test('a refusal is shown as plain text, and the next question waits until it is closed', async ({ page, demo }) => {
  await openBackOfficePage(page, 'Device inventory');
  await page.getByRole('row').getByRole('checkbox').nth(1).click();
  demo.respondWith('/tracknow/generateBulkTrackNow', 'Not <b>yours</b>.<br>Ask the dealer');
  const clickButton = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await clickButton('Add Track Now');
  await clickButton('Ok');
  const message = page.getByRole('alertdialog', { name: 'Message' });
  await expect(message).toContainText('Not yours.\nAsk the dealer', { useInnerText: true });
  const countListRequests = () => demo.requests('/sensorise/getIccidDetails').length;
  expect(countListRequests()).toBe(1);

  // If a message is open, a confirmation prompt has to wait until the message is closed.
  await page.getByRole('button', { name: 'Add Track Now', includeHidden: true }).dispatchEvent('click');
  const question = page.getByRole('alertdialog', { name: 'Add Track Now' });
  await waitOutDoubleClick(page);
  await expect(question).toBeHidden();
  await page.keyboard.press('Enter');
  await expect(message).toBeHidden();
  await expect(question).toBeVisible();
  // The refusal marked the list as stale, so it was reloaded before the prompt appeared.
  expect(countListRequests()).toBe(2);

  // The browser's back button closes the message, but doesn't leave the page.
  await clickButton('Ok');
  await expect(message).toBeVisible();
  await page.goBack();
  await expect(message).toBeHidden();
  await expect(page).toHaveURL(/inventory-details/);
});
