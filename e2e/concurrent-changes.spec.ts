import type { Locator, Page } from '@playwright/test';
import { assumedPaths } from '../src/app/services/server/assumed-paths.ts';
import {
  alert,
  chooseOptions,
  expect,
  field,
  holdRequest,
  loadingIndicators,
  logIn,
  logInDealer,
  waitOutDoubleClick,
  openBackOfficePage,
  openPage as open,
  clickButton,
  closeMessage,
  row,
  test as base,
  toast,
  makeListsStale,
} from './fixtures.ts';

/** A second user in another browser, who closes all messages immediately. */
const test = base.extend<{ colleague: Page }>({
  colleague: async ({ browser, baseURL }, use) => {
    const page = await browser.newPage({ baseURL });
    const ok = alert(page).getByText('Ok', { exact: true });
    await page.addLocatorHandler(ok, () => ok.click(), { noWaitAfter: true });
    await use(page);
    await page.close();
  },
});

async function openPage(page: Page, name: string) {
  await open(page, name);
  await expect(loadingIndicators(page)).toHaveCount(0);
}

async function edit(page: Page, record: Locator) {
  await record.getByRole('gridcell').first().click();
  await clickButton((await record.getByRole('button', { name: 'Edit', exact: true }).count()) ? record : page, 'Edit');
}

const logins: Record<string, { enter: (page: Page) => Promise<void>; entries: string[][] }> = {
  'Fleet owners': {
    enter: page => logIn(page),
    entries: [
      ['Vehicles', 'KA01TX7790', 'Plate number', 'KA01TX7791'],
      ['Operators', 'Farida Khan', 'City', 'Mysuru'],
    ],
  },
  Hauliers: {
    enter: page => logIn(page, 'haulage'),
    entries: [
      ['Job cards', 'yard@haulage', 'Remarks', 'Call the driver'],
      ['Expenses', 'Full tank', 'Description', 'Half a tank'],
    ],
  },
  Schools: {
    enter: page => logIn(page, 'lotus', 'lotus'),
    entries: [['Gates', 'Main gate', 'Description', 'Closed at noon']],
  },
  'The back office': {
    enter: page => logInDealer(page, 'qenta-sa'),
    entries: [
      ['Companies', 'Harbour Depot', 'City', 'Mysuru'],
      ['eSIM purchases', '', 'Quantity', '4321'],
      ['SIM billing plans', '', 'Plan amount', '77'],
    ],
  },
};

for (const [who, { enter, entries }] of Object.entries(logins))
  test(`${who}: a form opens with the changes that a colleague has just saved`, async ({ page, colleague }) => {
    test.slow();
    await Promise.all([enter(page), enter(colleague)]);
    for (const [name, record, label, text] of entries)
      await test.step(name, async () => {
        await Promise.all([openPage(page, name), openPage(colleague, name)]);
        await edit(colleague, row(colleague, record).first());
        await field(colleague, label).fill(text);
        await clickButton(colleague, 'Save');
        await expect(colleague.getByRole('heading', { name: /^Edit/ })).toHaveCount(0);
        await makeListsStale(page);
        await edit(page, row(page, record).first());
        await expect(field(page, label)).toHaveValue(text);
        await clickButton(page, 'Cancel');
      });
  });

test('a bulk action stops if a colleague has changed a row, and keeps the other rows selected', async ({
  page,
  colleague,
  demo,
}) => {
  const name = 'Provider renewal requests';
  const renewals = () => demo.requests('/sensorise/getSensoriseRSU').filter(({ method }) => method === 'POST').length;
  const tick = (page: Page, iccid: string) => row(page, iccid).getByRole('checkbox').check();
  const reject = async (iccid: string) => {
    await clickButton(colleague, 'Search');
    await tick(colleague, iccid);
    await clickButton(colleague, 'REJECTED');
    await expect(loadingIndicators(colleague)).toHaveCount(0);
  };
  for (const each of [page, colleague]) {
    await logInDealer(each, 'qenta-sa');
    await openPage(each, name);
  }
  await clickButton(page, 'Search');
  const waiting = page.getByRole('row').filter({ hasText: '5017' });
  await expect(waiting).toHaveCount(3);
  const iccids = (await waiting.allTextContents()).map(text => /\d{20}/.exec(text.replace('5017', ''))![0]);
  for (const iccid of iccids) await tick(page, iccid);
  await reject(iccids[0]);

  await makeListsStale(page);
  await clickButton(page, 'RENEWAL');
  await closeMessage(page, `${iccids[0]} has been changed in the meantime.`);
  await expect(page.getByText('2 ticked')).toBeVisible();
  await expect(row(page, iccids[0])).toContainText('REJECTED');
  await expect(row(page, iccids[0]).getByRole('checkbox')).not.toBeChecked();
  await expect(row(page, iccids[1]).getByRole('checkbox')).toBeChecked();

  await makeListsStale(page);
  demo.answer('/sensorise/getSensoriseRSURequest', '<html></html>', 1);
  await clickButton(page, 'RENEWAL');
  await expect(page.getByText('The list could not be loaded.')).toBeVisible();
  await clickButton(page, 'Try again');
  await expect(page.getByText('The list could not be loaded.')).toBeHidden();
  await expect(page.getByText('2 ticked')).toBeVisible();

  await tick(page, iccids[0]);
  await clickButton(page, 'RENEWAL');
  await expect(alert(page)).toContainText('Renew these cards too?');
  await reject(iccids[1]);
  await makeListsStale(page);
  await closeMessage(page, 'rejected', 'Renew all');
  await closeMessage(page, `${iccids[1]} has been changed in the meantime.`);
  expect(renewals()).toBe(0);
});

test('a row is deselected if a colleague has changed it', async ({ page, colleague, world }) => {
  const waiting = (id: string) =>
    world.deviceServices.filterBy('requestId', id).filter(({ activationDate }) => !activationDate);
  const request = world.serviceRequests.find(({ kind, id }) => kind === 'ca' && waiting(id).length > 2)!;
  const [first, second, third] = waiting(request.id).map(({ imeiNo }) => imeiNo);
  for (const each of [page, colleague]) {
    await logInDealer(each, 'qenta-sa');
    await openPage(each, 'eSIM card status');
    await chooseOptions(each, 'CA request', request.id);
  }
  for (const imei of [first, second]) await row(page, imei).getByRole('checkbox').check();
  await row(colleague, first).getByText(first).click();
  await clickButton(colleague, 'Update status');
  await field(colleague, 'Comment').fill('Tested');
  await clickButton(colleague, 'Save');
  await expect(row(colleague, first)).toContainText('Active');

  await makeListsStale(page);
  await row(page, third).getByText(third).click();
  await clickButton(page, 'Comments');
  await clickButton(page, 'Close');
  await expect(row(page, first)).toContainText('Active');
  await expect(row(page, first).getByRole('checkbox')).not.toBeChecked();
  await expect(row(page, second).getByRole('checkbox')).toBeChecked();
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
  for (const each of [page, colleague]) {
    await logInDealer(each, 'qenta-sa');
    await openPage(each, 'Top-up status');
    await clickButton(row(each, imeiNo), 'Status Update');
    await field(each, 'Comment').fill('Topped up');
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
  const removals = (page: Page) => page.locator('ion-modal').getByRole('button', { name: 'Remove' });
  for (const each of [page, colleague]) {
    await logInDealer(each, 'qenta-sa');
    await openPage(each, 'Renewal register');
    await makeListsStale(each);
    const letGo = await holdRequest(each, assumedPaths.renewalInvoices);
    await clickButton(row(each, invoiceNo), 'IMEI');
    await expect(removals(each)).toHaveCount(Number(units));
    letGo();
  }
  await removals(colleague).first().click();
  await expect(removals(colleague)).toHaveCount(0);
  await removals(page).first().click();
  await closeMessage(page, 'Are you sure you want to remove?');
  await closeMessage(page, `is not in ${invoiceNo}`);
  await expect(removals(page)).toHaveCount(Number(units) - 1);
});

test("a form that loads slowly doesn't open if the user has started something else", async ({ page }) => {
  const [edit, question] = [page.getByRole('heading', { name: /^Edit/ }), alert(page)];
  await openBackOfficePage(page, 'SIM billing plans');
  const begun: [() => Promise<void>, Locator][] = [
    [() => field(page, 'Plan amount').fill('77'), field(page, 'Plan amount')],
    [() => clickButton(page, 'Log out'), question],
  ];
  for (const [begin, place] of begun) {
    await makeListsStale(page);
    const letGo = await holdRequest(page, '/esim/getEsimBillingPlan');
    await clickButton(row(page, '').first(), 'Edit');
    await expect(loadingIndicators(page)).toHaveCount(1);
    await begin();
    await expect(place).toBeVisible();
    letGo();
    await expect(loadingIndicators(page)).toHaveCount(0);
    await waitOutDoubleClick(page);
    await expect(edit).toHaveCount(0);
  }
  await expect(field(page, 'Plan amount')).toHaveValue('77');
});

test('the company profile keeps what a colleague has saved since the page was opened', async ({
  page,
  colleague,
  demo,
}) => {
  const save = async (page: Page, label: string, text: string) => {
    await field(page, label).fill(text);
    await field(page, 'Password').fill('fleet-demo');
    await clickButton(page, 'Save');
    await expect(toast(page)).toContainText('successfully Updated');
  };
  for (const each of [page, colleague]) {
    await logIn(each);
    await openPage(each, 'Company profile');
  }
  await save(colleague, 'City', 'Mysuru');
  await makeListsStale(page);
  await save(page, 'Address line 1', 'Long road');
  const [, { body }] = demo.requests('/user/set/userdetail');
  expect(body).toMatchObject({ addressCity: 'Mysuru', addressLine1: 'Long road' });
});
