import {
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  confirm,
  expect,
  field,
  openBackOfficePage,
  openPage,
  row,
  test,
} from './fixtures';

test('a bill is created from a billing plan and the SIM cards of an account', async ({ page, demo, world }) => {
  const sims = world.sims.slice(-3);
  await openBackOfficePage(page, 'SIM billing plans');
  await chooseOptions(page, 'SIM provider', 'Techno Jacks');
  await field(page, 'Plan name').fill('Buses & vans');
  await field(page, 'Plan amount').fill('12.5');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim Billing Plan Saved Successfully');
  await expect(row(page, 'Buses & vans')).toContainText('12.5');

  await openPage(page, 'SIM accounts');
  await clickButton(page, 'Map SIMs');
  await chooseOptions(page, 'SIM provider', 'Techno Jacks');
  await field(page, 'Account number').fill('T 1');
  await clickButton(page, 'Submit');
  await closeMessage(page, "Check your excell file,don't enter blank spaces");
  await chooseSpreadsheet(page, [['simno'], ['1']]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Invalid SIM No 1');
  await expect(field(page, 'Account number')).toHaveValue('T 1');
  await chooseSpreadsheet(page, [['simno', 'note'], ...sims.map(({ simNo1 }) => [Number(simNo1), 'new'])]);
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Esim Account Mapping Saved Successfully');
  await expect(row(page, sims[0].simNo1)).toContainText(sims[0].iccidNo);
  const account = { provider: 'Techno Jacks', accountno: 'T 1', createdby: 'qenta-sa' };
  expect(demo.requests('/esim/saveEsimAccountMapping').at(-1)!.body).toEqual(
    sims.map(({ simNo1: simno }) => ({ ...account, simno })),
  );

  await openPage(page, 'SIM bills');
  await chooseOptions(page, 'SIM provider', 'Techno Jacks');
  await chooseOptions(page, 'Plan', 'Buses & vans');
  await chooseOptions(page, 'Account number', 'T 1');
  await field(page, 'From').fill('2026-01-31');
  await field(page, 'To').fill('2026-02-01');
  await clickButton(page, 'Search');
  await expect(row(page, sims[2].simNo1)).toContainText('25');
  await expect(page.getByText('Total amount 75')).toBeVisible();
  // The total is for the listed bills, so editing the search dates doesn't change it.
  await field(page, 'To').fill('2026-05-01');
  await expect(page.getByText('Total amount 75')).toBeVisible();

  // Changing the provider clears the plan and the account number. This provider has no plans, so the "Plan" field is
  // hidden.
  await chooseOptions(page, 'SIM provider', 'Sensorise');
  await expect(page.getByRole('combobox', { name: 'Plan' })).toHaveCount(0);
  await clickButton(page, 'Search');
  await closeMessage(page, 'Bills need a provider with a billing plan and an account number.');
  expect(demo.requests('/esim/getEsimBillingGeneration')).toHaveLength(1);
});

test('saving an edited billing plan updates that plan, even if another row was clicked', async ({ page, demo }) => {
  await openBackOfficePage(page, 'SIM billing plans');
  await clickButton(row(page, 'IoT 50'), 'Edit');
  await row(page, 'Fleet').getByText('Fleet').click();
  await field(page, 'Plan name').fill('IoT 10 & SMS');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Plan Name Already Exists');
  await field(page, 'Plan name').fill('IoT 60');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Esim Billing Plan Saved Successfully');
  await expect(row(page, 'IoT 60')).toBeVisible();
  expect(demo.requests('/esim/saveEsimBillingPlan').at(-1)!.body).toMatchObject({ planid: '2', planamount: '62.50' });

  await clickButton(row(page, 'Fleet'), 'Edit');
  await clickButton(row(page, 'Fleet'), 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await closeMessage(page, 'Esim Billing Plan Deleted Successfully');
  await expect(row(page, 'Fleet')).toHaveCount(0);
  await expect(field(page, 'Plan name')).toHaveValue('');
  const [{ query, body }] = demo.requests('/esim/DeleteEsimBillingPlan');
  expect([query, body]).toEqual([{ planid: '3' }, [{ provider: 'Intalia', planname: 'Fleet', planamount: '40' }]]);
});
