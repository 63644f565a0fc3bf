import type { Page } from '@playwright/test';
import type { World } from '../demo-server/world.ts';
import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  confirm,
  confirmRetry,
  expect,
  field,
  logInDealer,
  openBackOfficePage,
  openPage,
  row,
  test,
} from './fixtures.ts';

/**
 * Finds a card whose second SIM has this many whitelist changes left this month. The demo server derives that number
 * from the SIM number.
 */
const findSimWithChangesLeft = (world: World, changesLeft: number) =>
  world.sims.find(
    ({ simNo2, provider2 }) => simNo2 && provider2 !== 'Vocal' && 5 - (Number(simNo2.at(-2)) % 6) === changesLeft,
  )!;

async function searchNumber(page: Page, number: string) {
  await field(page, 'SIM or ICCID number').fill(number);
  await clickButton(page, 'Search');
}

test('dealers can change the SMS whitelist of a SIM until the monthly limit is reached', async ({
  page,
  demo,
  world,
}) => {
  const [changeableSim, exhaustedSim] = [findSimWithChangesLeft(world, 3), findSimWithChangesLeft(world, 0)];
  await logInDealer(page);
  await openPage(page, 'SMS whitelisting');
  await clickButton(page, 'Export');
  await closeMessage(page, 'No Data to Download');
  await searchNumber(page, '123');
  await closeMessage(page, 'Invalid ICCID or SIM Number.');
  await expect(field(page, 'SIM or ICCID number')).toHaveValue('');

  await searchNumber(page, exhaustedSim.simNo2);
  for (const button of ['Edit', 'Remove']) {
    await clickButton(row(page, exhaustedSim.simNo2), button);
    await closeMessage(page, 'You have reached your SMS whitelisting change order cap');
  }

  // Some servers send phone numbers as JSON numbers, or a sender name instead of a phone number.
  const storedNumbers = { whitelistnumber1: 9000000111, whitelistnumber2: 'QENTA' };
  demo.respondWith('/whitelisting/smswhitelisting', [{ sim: changeableSim.simNo2, ...storedNumbers }], 1);
  await searchNumber(page, changeableSim.iccidNo2);
  await clickButton(row(page, changeableSim.simNo2), 'Edit');
  await clickButton(page, 'Save');
  await closeMessage(page, 'No number was changed');
  await field(page, 'Whitelist number 1').fill('abc12');
  await clickButton(page, 'Save');
  await expect(page.getByText('Please enter only digits')).toBeVisible();
  await field(page, 'Whitelist number 1').fill('9000000999');
  demo.respondWith('/whitelisting/simsmswhitelisting', { message: 'Order rejected' }, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Order rejected');
  await expect(field(page, 'Whitelist number 1')).toBeHidden();
  await clickButton(row(page, changeableSim.simNo2), 'Edit');
  await field(page, 'Whitelist number 1').fill('9000000999');
  await clickButton(page, 'Save');
  await closeMessage(page, 'SMS Whitelisting Updated Successfully');
  await expect(row(page, changeableSim.simNo2)).toContainText('9000000999');

  demo.respondWith('/whitelisting/simsmswhitelisting', { message: 'Order rejected' }, 1);
  await clickButton(row(page, changeableSim.simNo2), 'Remove');
  await confirm(page, 'Are you sure you want to remove?', 'Yes');
  await closeMessage(page, 'Order rejected');
  demo.respondWith('/whitelisting/simsmswhitelisting', {}, 1);
  await clickButton(row(page, changeableSim.simNo2), 'Remove');
  await confirm(page, 'Are you sure you want to remove?', 'Yes');
  await closeMessage(page, 'The server gave no clear answer');

  // The app must recognise the next removal as a retry of the last one, even if the search field has changed in
  // between.
  await field(page, 'SIM or ICCID number').fill(exhaustedSim.simNo2);
  await clickButton(row(page, changeableSim.simNo2), 'Remove');
  await confirm(page, 'Are you sure you want to remove?', 'Yes');
  await confirmRetry(page);
  await closeMessage(page, 'SMS Whitelisting Removed Successfully.');
  await expect(row(page, changeableSim.simNo2)).not.toContainText('9000000999');
  await clickButton(row(page, changeableSim.simNo2), 'Remove');
  await closeMessage(page, 'This SIM has no whitelisted numbers.');
  const [, changeRequest, , , removalRequest] = demo.requests('/whitelisting/simsmswhitelisting');
  expect(changeRequest).toMatchObject({
    query: { createdby: 'north' },
    body: { simno: changeableSim.iccidNo2, whitelistNumber1: '9000000999' },
  });
  expect(removalRequest.body).toEqual({
    simno: changeableSim.iccidNo2,
    whitelistNumber1: '',
    whitelistNumber2: '',
    whitelistNumber3: '',
    whitelistNumber4: '',
  });
});

test('a SIM can be moved to a new whitelisting group', async ({ page, demo, world }) => {
  const { iccidNo2, simNo2 } = findSimWithChangesLeft(world, 3);
  await openBackOfficePage(page, 'Whitelisting master');
  await clickButton(page, 'Edit');
  await expect(page.locator('ion-toast').last()).toContainText('Please select a row to Edit');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Dealer', 'north');
  await field(page, 'Group ID').fill('Tracking');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Group ID Already Exists');
  await field(page, 'Group ID').fill('Cold chain');
  await clickButton(page, 'Save');
  await closeMessage(page, 'White Listing Detail Added Successfully');
  await expect(row(page, 'Cold chain')).toBeVisible();
  const [, addedGroup] = demo.requests('/whitelisting/saveWhiteListingDetails').map(({ body }) => body as object);
  expect(Object.keys(addedGroup)).toHaveLength(21);
  expect(addedGroup).toMatchObject({ 'IP’s/Domain/URL’s1': '', serviceprovider: 'Sensorise', id: '' });
  await row(page, 'Cold chain').click();
  await clickButton(page, 'Edit');
  await clickButton(page, 'Cancel');
  await clickButton(page, 'Edit');
  await expect(page.locator('ion-toast').last()).toContainText('Please select a row to Edit');

  await openPage(page, 'Data whitelisting');
  await searchNumber(page, iccidNo2);
  await clickButton(row(page, simNo2), 'Edit');
  const group = await field(page, 'Associated group').inputValue();
  if (group) await chooseOptions(page, 'New group', group);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'You have selected the same group as the associated group.');
  await chooseOptions(page, 'New group', 'Cold chain');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Data Whitelisting Group Changed Successfully');
  await expect(row(page, simNo2)).toContainText('Cold chain');
  expect(demo.requests('/whitelisting/simgroupwhitelisting').map(({ query }) => query)).toEqual([
    { simno: simNo2, groupname: 'Cold chain', createdby: 'qenta-sa' },
  ]);

  await openPage(page, 'Whitelisting orders');
  await searchNumber(page, simNo2);
  await expect(row(page, 'Data whitelisting')).toBeVisible();
  await expect(alert(page)).toBeHidden();
});
