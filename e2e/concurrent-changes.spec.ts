import type { Locator, Page } from '@playwright/test';
import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  confirm,
  expect,
  field,
  holdRequest,
  loadingIndicators,
  logIn,
  logInBackOffice,
  makeListsStale,
  openBackOfficePage,
  openEditForm,
  openPage,
  row,
  test as base,
  toast,
  waitOutDoubleClick,
} from './fixtures.ts';

/**
 * A second user with a separate browser session. If an alert or a confirmation prompt has an "Ok" button, we click it
 * automatically for this user.
 */
const test = base.extend<{ colleague: Page }>({
  colleague: async ({ browser, baseURL }, use) => {
    const page = await browser.newPage({ baseURL });
    const okButton = alert(page).getByText('Ok', { exact: true });
    await page.addLocatorHandler(okButton, () => okButton.click(), { noWaitAfter: true });
    await use(page);
    await page.close();
  },
});

async function openLoadedPage(page: Page, name: string) {
  await openPage(page, name);
  await expect(loadingIndicators(page)).toHaveCount(0);
}

/** An edit that the colleague makes to a record in a list. */
interface RecordChange {
  pageName: string;
  /** Text that identifies the record's row. Defaults to the first record. */
  rowText?: string;
  fieldLabel: string;
  newValue: string;
}

interface UserGroup {
  startSession: (page: Page) => Promise<void>;
  changes: RecordChange[];
}

const userGroups: Record<string, UserGroup> = {
  'Fleet owners': {
    startSession: page => logIn(page),
    changes: [
      { pageName: 'Vehicles', rowText: 'KA01TX7790', fieldLabel: 'Plate number', newValue: 'KA01TX7791' },
      { pageName: 'Operators', rowText: 'Farida Khan', fieldLabel: 'City', newValue: 'Mysuru' },
    ],
  },
  Hauliers: {
    startSession: page => logIn(page, 'haulage'),
    changes: [
      { pageName: 'Job cards', rowText: 'yard@haulage', fieldLabel: 'Remarks', newValue: 'Call the driver' },
      { pageName: 'Expenses', rowText: 'Full tank', fieldLabel: 'Description', newValue: 'Half a tank' },
    ],
  },
  Schools: {
    startSession: page => logIn(page, 'lotus', 'lotus'),
    changes: [{ pageName: 'Gates', rowText: 'Main gate', fieldLabel: 'Description', newValue: 'Closed at noon' }],
  },
  'The back office': {
    startSession: page => logInBackOffice(page),
    changes: [
      { pageName: 'Companies', rowText: 'Harbour Depot', fieldLabel: 'City', newValue: 'Mysuru' },
      { pageName: 'eSIM purchases', fieldLabel: 'Quantity', newValue: '4321' },
      { pageName: 'SIM billing plans', fieldLabel: 'Plan amount', newValue: '77' },
    ],
  },
};

for (const [groupName, { startSession, changes }] of Object.entries(userGroups))
  test(`${groupName}: a form opens with the changes that a colleague has just saved`, async ({ page, colleague }) => {
    test.slow();
    await Promise.all([startSession(page), startSession(colleague)]);
    for (const { pageName, rowText = '', fieldLabel, newValue } of changes)
      await test.step(pageName, async () => {
        await Promise.all([openLoadedPage(page, pageName), openLoadedPage(colleague, pageName)]);
        await openEditForm(colleague, row(colleague, rowText).first());
        await field(colleague, fieldLabel).fill(newValue);
        await clickButton(colleague, 'Save');
        await expect(colleague.getByRole('heading', { name: /^Edit/ })).toHaveCount(0);
        await makeListsStale(page);
        await openEditForm(page, row(page, rowText).first());
        await expect(field(page, fieldLabel)).toHaveValue(newValue);
        await clickButton(page, 'Cancel');
      });
  });

test('a bulk action stops if a colleague has changed a row, and keeps the other rows selected', async ({
  page,
  colleague,
  demo,
}) => {
  const name = 'Provider renewal requests';
  const countRenewals = () =>
    demo.requests('/sensorise/getSensoriseRSU').filter(({ method }) => method === 'POST').length;
  const tickCard = (page: Page, iccid: string) => row(page, iccid).getByRole('checkbox').check();
  const rejectAsColleague = async (iccid: string) => {
    await clickButton(colleague, 'Search');
    await tickCard(colleague, iccid);
    await clickButton(colleague, 'REJECTED');
    await expect(loadingIndicators(colleague)).toHaveCount(0);
  };
  for (const userPage of [page, colleague]) {
    await logInBackOffice(userPage);
    await openLoadedPage(userPage, name);
  }
  await clickButton(page, 'Search');
  const pendingRows = page.getByRole('row').filter({ hasText: '5017' });
  await expect(pendingRows).toHaveCount(3);
  const iccids = (await pendingRows.allTextContents()).map(text => /\d{20}/.exec(text.replace('5017', ''))![0]);
  for (const iccid of iccids) await tickCard(page, iccid);
  await rejectAsColleague(iccids[0]);

  await makeListsStale(page);
  await clickButton(page, 'RENEWAL');
  await closeMessage(page, `${iccids[0]} has been changed in the meantime.`);
  await expect(page.getByText('2 ticked')).toBeVisible();
  await expect(row(page, iccids[0])).toContainText('REJECTED');
  await expect(row(page, iccids[0]).getByRole('checkbox')).not.toBeChecked();
  await expect(row(page, iccids[1]).getByRole('checkbox')).toBeChecked();

  await makeListsStale(page);
  demo.respondWith('/sensorise/getSensoriseRSURequest', '<html></html>', 1);
  await clickButton(page, 'RENEWAL');
  await expect(page.getByText('The list could not be loaded.')).toBeVisible();
  await clickButton(page, 'Try again');
  await expect(page.getByText('The list could not be loaded.')).toBeHidden();
  await expect(page.getByText('2 ticked')).toBeVisible();

  await tickCard(page, iccids[0]);
  await clickButton(page, 'RENEWAL');
  await expect(alert(page)).toContainText('Renew these cards too?');
  await rejectAsColleague(iccids[1]);
  await makeListsStale(page);
  await confirm(page, 'rejected', 'Renew all');
  await closeMessage(page, `${iccids[1]} has been changed in the meantime.`);
  expect(countRenewals()).toBe(0);
});

test('a row is deselected if a colleague has changed it', async ({ page, colleague, world }) => {
  const findPendingServices = (id: string) =>
    world.deviceServices.filterBy('requestId', id).filter(({ activationDate }) => !activationDate);
  const request = world.serviceRequests.find(
    ({ kind, id }) => kind === 'activation' && findPendingServices(id).length > 2,
  )!;
  const [firstImei, secondImei, thirdImei] = findPendingServices(request.id).map(({ imeiNo }) => imeiNo);
  for (const userPage of [page, colleague]) {
    await logInBackOffice(userPage);
    await openLoadedPage(userPage, 'eSIM card status');
    await chooseOptions(userPage, 'CA request', request.id);
  }
  for (const imei of [firstImei, secondImei]) await row(page, imei).getByRole('checkbox').check();
  await row(colleague, firstImei).getByText(firstImei).click();
  await clickButton(colleague, 'Update status');
  await field(colleague, 'Comment').fill('Tested');
  await clickButton(colleague, 'Save');
  await expect(row(colleague, firstImei)).toContainText('Active');

  await makeListsStale(page);
  await row(page, thirdImei).getByText(thirdImei).click();
  await clickButton(page, 'Comments');
  await clickButton(page, 'Close');
  await expect(row(page, firstImei)).toContainText('Active');
  await expect(row(page, firstImei).getByRole('checkbox')).not.toBeChecked();
  await expect(row(page, secondImei).getByRole('checkbox')).toBeChecked();
});

test("a popup isn't saved if a colleague has changed its record in the meantime", async ({
  page,
  colleague,
  demo,
  world,
}) => {
  const { imeiNo } = world.deviceServices.find(
    ({ activationDate, request }) => !activationDate && request.kind === 'topup',
  )!;
  for (const userPage of [page, colleague]) {
    await logInBackOffice(userPage);
    await openLoadedPage(userPage, 'Top-up status');
    await clickButton(row(userPage, imeiNo), 'Status Update');
    await field(userPage, 'Comment').fill('Topped up');
  }
  await clickButton(colleague, 'Save');
  await expect(field(colleague, 'Comment')).toHaveCount(0);
  await makeListsStale(page);
  await clickButton(page, 'Save');
  await closeMessage(page, `${imeiNo} has been changed in the meantime.`);
  await expect(field(page, 'Comment')).toHaveValue('Topped up');
  expect(demo.requests('/esim/saveEsimTopupStatus')).toHaveLength(1);
});

test('a list reloads if a colleague has already removed the entry', async ({ page, colleague, world }) => {
  const invoices = world.serviceInvoices.filterBy('kind', 'renewal');
  const { invoiceNo, units } = invoices.find(({ payments, units }) => !payments.length && Number(units) > 1)!;
  const getRemoveButtons = (page: Page) => page.locator('ion-modal').getByRole('button', { name: 'Remove' });
  for (const userPage of [page, colleague]) {
    await logInBackOffice(userPage);
    await openLoadedPage(userPage, 'Renewal register');
    await makeListsStale(userPage);
    const release = await holdRequest(userPage, serverPaths.renewalInvoices);
    await clickButton(row(userPage, invoiceNo), 'IMEI');
    await expect(getRemoveButtons(userPage)).toHaveCount(Number(units));
    release();
  }
  await getRemoveButtons(colleague).first().click();
  await expect(getRemoveButtons(colleague)).toHaveCount(0);
  await getRemoveButtons(page).first().click();
  await confirm(page, 'Are you sure you want to remove?');
  await closeMessage(page, `is not in ${invoiceNo}`);
  await expect(getRemoveButtons(page)).toHaveCount(Number(units) - 1);
});

test("a form that loads slowly doesn't open if the user has started something else", async ({ page }) => {
  const [editHeading, question] = [page.getByRole('heading', { name: /^Edit/ }), alert(page)];
  await openBackOfficePage(page, 'SIM billing plans');
  const otherRow = row(page, '').nth(1);
  const otherActions: [() => Promise<void>, Locator][] = [
    [() => otherRow.getByRole('gridcell').first().click(), otherRow.and(page.locator('.current-row'))],
    [() => field(page, 'Plan amount').fill('77'), field(page, 'Plan amount')],
    [() => clickButton(page, 'Log out'), question],
  ];
  for (const [startAction, openedElement] of otherActions) {
    await makeListsStale(page);
    const release = await holdRequest(page, '/esim/getEsimBillingPlan');
    await clickButton(row(page, '').first(), 'Edit');
    await expect(loadingIndicators(page)).toHaveCount(1);
    await startAction();
    await expect(openedElement).toBeVisible();
    release();
    await expect(loadingIndicators(page)).toHaveCount(0);
    await waitOutDoubleClick(page);
    await expect(editHeading).toHaveCount(0);
  }
  await expect(field(page, 'Plan amount')).toHaveValue('77');
});

test('the company profile keeps what a colleague has saved since the page was opened', async ({
  page,
  colleague,
  demo,
}) => {
  const saveProfile = async (page: Page, label: string, text: string) => {
    await field(page, label).fill(text);
    await field(page, 'Password').fill('fleet-demo');
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText('successfully Updated');
  };
  for (const userPage of [page, colleague]) {
    await logIn(userPage);
    await openLoadedPage(userPage, 'Company profile');
  }
  await saveProfile(colleague, 'City', 'Mysuru');
  await makeListsStale(page);
  await saveProfile(page, 'Address line 1', 'Long road');
  const [, { body }] = demo.requests('/user/set/userdetail');
  expect(body).toMatchObject({ addressCity: 'Mysuru', addressLine1: 'Long road' });
});
