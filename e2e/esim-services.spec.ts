import { serverPaths } from '../src/app/services/server/server-paths';
import {
  chooseOptions,
  clickButton,
  closeMessage,
  columnFilter,
  confirm,
  createSpreadsheet,
  downloadSpreadsheet,
  expect,
  field,
  logInDealer,
  openBackOfficePage,
  openPage,
  row,
  selectRows,
  test,
  toast,
} from './fixtures';

test('a dealer can remove a device from a request for BSNL certificates', async ({ page, demo, world }) => {
  const [completedService, pendingService] = [true, false].map(isDone =>
    world.deviceServices.find(
      ({ request, activationDate }) =>
        request.kind === 'certificate' && request.dealerId === 'north' && !!activationDate === isDone,
    )!,
  );
  await logInDealer(page);
  await openPage(page, 'BSNL certificates by device');
  expect(demo.requests('/esim/getDealerCertificateAll')[0].query).toEqual({ companyid: 'qenta', dealer: 'north' });
  for (const [{ imeiNo }, message, remainingRows] of [
    [completedService, 'BSNL Certificate Request Already Activated', 1],
    [pendingService, 'BSNL Certificate Request Deleted Successfully', 0],
  ] as const) {
    await clickButton(row(page, imeiNo), 'Remove');
    await confirm(page, 'Are you sure want to Remove?');
    await closeMessage(page, message);
    await expect(row(page, imeiNo)).toHaveCount(remainingRows);
  }
});

test('a dealer can remove one device from an extension request, or the whole request', async ({
  page,
  demo,
  world,
}) => {
  const ownRequests = world.serviceRequests
    .filterBy('kind', 'extendoneyear')
    .filter(({ dealerId }) => dealerId === 'north');
  const pendingRequest = ownRequests.find(({ id }) =>
    world.deviceServices.filterBy('requestId', id).every(({ activationDate }) => !activationDate),
  )!;
  const [firstService, secondService] = world.deviceServices.filterBy('requestId', pendingRequest.id);
  await logInDealer(page);

  await openPage(page, 'Extensions by device');
  const { name, table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Export' }));
  expect([name, table.length]).toEqual([
    'Extend One Year Request.xlsx',
    ownRequests.flatMap(({ id }) => world.deviceServices.filterBy('requestId', id)).length + 1,
  ]);
  await clickButton(row(page, firstService.imeiNo), 'Remove');
  await confirm(page, 'Are you sure want to Remove?');
  await closeMessage(page, 'Extend One Year Request Removed Successfully');
  await expect(row(page, firstService.imeiNo)).toHaveCount(0);
  expect(demo.requests('/esim/getDealerExtendOneYearAll')[0].query).toEqual({ companyid: 'qenta', dealer: 'north' });

  await page.goto('/#/tabs-login/device-extend-one-year-request/view');
  await page.waitForURL(/request$/);
  await expect(row(page, pendingRequest.id)).toContainText('north');
  await expect(row(page, 'brenk-sa')).toHaveCount(0);
  await clickButton(row(page, pendingRequest.id), 'View');
  await expect(row(page, secondService.imeiNo)).toBeVisible();
  await expect(row(page, firstService.imeiNo)).toHaveCount(0);
  await clickButton(page, 'Close');
  await clickButton(row(page, pendingRequest.id), 'Remove');
  await confirm(page, 'Are you sure you want to delete?');
  await closeMessage(page, 'Extend One Year Request Removed Successfully');
  expect(world.serviceRequests).not.toContain(pendingRequest);
});

test('the back office records completed top-ups and extensions', async ({ page, demo, world }) => {
  const findServices = (kind: string, isDone: boolean) =>
    world.deviceServices.filter(({ request, activationDate }) => request.kind === kind && !!activationDate === isDone);
  const [[completedService], pendingServices] = [findServices('topup', true), findServices('topup', false)];
  await openBackOfficePage(page, 'Top-up status');

  await row(page, completedService.imeiNo).getByRole('checkbox').click({ force: true });
  await closeMessage(page, 'Already Activated This IMEI No');
  await expect(page.getByRole('button', { name: 'Update statuses' })).toBeDisabled();
  await clickButton(row(page, completedService.imeiNo), 'Status Update');
  await closeMessage(page, 'Already Activated This IMEI No');

  await clickButton(row(page, pendingServices[0].imeiNo), 'Status Update');
  await expect(field(page, 'Topup Requested')).toHaveValue('3 Month');
  await field(page, 'Comment').fill('Topped up');
  demo.respondWith('/esim/saveEsimTopupStatus', { message: 'Network is busy' }, 1);
  await clickButton(page, 'Save');
  await closeMessage(page, 'Network is busy');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Topup Status Updated Successfully');
  expect(pendingServices[0].status).toBe('Active');
  expect(demo.requests('/esim/saveEsimTopupStatus')[1].body).toEqual({
    topuprequestid: pendingServices[0].request.id,
    iccidno: world.device(pendingServices[0].imeiNo)!.iccidNo,
    topupvaliditymonth: '3 Month',
    comment: 'Topped up',
    createdby: 'qenta-sa',
  });

  await clickButton(row(page, pendingServices[0].imeiNo), 'Status Update');
  await closeMessage(page, 'Already Activated This IMEI No');
  await page.getByRole('columnheader').getByRole('checkbox').click();
  await clickButton(page, 'Update statuses');
  await field(page, 'Comment').fill('All of them');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Topup Status Updated Successfully');
  expect(findServices('topup', false)).toEqual([]);
  const { body } = demo.requests('/esim/saveEsimBulkTopupStatus')[0];
  expect(body).toHaveLength(pendingServices.length - 1);
  expect(body).toContainEqual(
    expect.objectContaining({ imei: pendingServices[1].imeiNo, createdby: pendingServices[1].createdBy }),
  );

  const [replacedService, extendedService] = findServices('extendoneyear', false);
  world.device(replacedService.imeiNo)!.replacedBy = extendedService.imeiNo;
  await openPage(page, 'Extension status');
  await expect(page.getByRole('columnheader').getByRole('checkbox')).toHaveCount(0);
  await clickButton(row(page, replacedService.imeiNo), 'Status Update');
  await closeMessage(page, 'Device Already Replaced');
  await clickButton(row(page, extendedService.imeiNo), 'Status Update');
  await field(page, 'Comment').fill('A year more');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Extend One Year Status Updated Successfully');
  expect(extendedService.status).toBe('Active');
});

test('the back office requests renewals, and each device is priced for its next renewal', async ({
  page,
  demo,
  world,
}) => {
  const pricingPath = '/esim/getrenewalzohobookproductdetails';
  const getStage = (imeiNo: string) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).findLast(({ activationDate }) => activationDate)?.stage;
  const isRenewable = ({ imeiNo }: { imeiNo: string }) =>
    getStage(imeiNo) !== undefined &&
    world.deviceServices.filterBy('imeiNo', imeiNo).every(({ activationDate }) => activationDate);
  const devicesOfNorth = world.devices.filterBy('dealerId', 'north');
  const [firstDevice, secondDevice] = [0, 1].map(stage =>
    devicesOfNorth.filter(isRenewable).find(({ imeiNo }) => getStage(imeiNo) === stage)!,
  );
  const inactiveDevice = devicesOfNorth.find(({ imeiNo }) => getStage(imeiNo) === undefined)!;
  const other = world.devices.filterBy('dealerId', 'brenk-sa').find(isRenewable)!;
  await openBackOfficePage(page, 'eSIM renewal');

  await columnFilter(page, 'IMEI No').fill(inactiveDevice.imeiNo);
  await row(page, inactiveDevice.imeiNo).getByRole('checkbox').click({ force: true });
  await closeMessage(page, 'Selected ICCID is not yet activated thus it cannot be Requested for Renewal');
  await selectRows(page, 'IMEI No', firstDevice.imeiNo, other.imeiNo);
  await clickButton(page, 'Request renewal');
  await closeMessage(page, 'The Selected Imei has been different Dealer ID, Kindly Select the Same Dealer ID');

  await selectRows(page, 'IMEI No', other.imeiNo, secondDevice.imeiNo);
  await clickButton(page, 'Request renewal');
  await chooseOptions(page, 'Select the Plan', '1 Year');
  await clickButton(page, 'Submit');
  await closeMessage(page, 'Renewal Request Saved Successfully');
  await expect(page.locator('app-generate-invoice').getByRole('button', { name: 'Delete' })).toHaveCount(2);
  expect(demo.requests(pricingPath)[0].body).toMatchObject({
    dealerid: 'north',
    noofunits: 2,
    imeinos: [
      { imei: firstDevice.imeiNo, renewalno: 1 },
      { imei: secondDevice.imeiNo, renewalno: 2 },
    ],
  });
});

test('the back office can correct card data with spreadsheets', async ({ page, demo, world }) => {
  const renewalService = world.deviceServices.find(({ request, stage }) => request.kind === 'renewal' && stage === 1)!;
  const pendingService = world.deviceServices.find(
    ({ request, activationDate }) => request.kind === 'activation' && !activationDate,
  )!;
  const getSection = (name: string) => page.locator('section').filter({ has: page.getByRole('heading', { name }) });
  const getFileInput = (name: string, index: number) => getSection(name).locator('input[type=file]').nth(index);
  await openBackOfficePage(page, 'Card data upload');

  await getFileInput('CA', 0).setInputFiles(
    await createSpreadsheet('devices.xlsx', [['imeino'], [Number(pendingService.imeiNo)]]),
  );
  await clickButton(getSection('CA'), 'Upload');
  await closeMessage(page, 'Device CA Updated Successfully');
  expect(pendingService.status).toBe('Active');

  await getFileInput('Renewal 1', 0).setInputFiles(
    await createSpreadsheet('dates.xlsx', [
      ['imeino', 'renewalrequestdate'],
      [Number(renewalService.imeiNo), 45366],
    ]),
  );
  await clickButton(getSection('Renewal 1'), 'Upload');
  await closeMessage(page, 'Renewal Updated Successfully');
  expect(renewalService.request.date).toBe('2024-03-15');

  const row = [Number(renewalService.imeiNo), 45366, 45731, 'From the list', 'SR 7'];
  const header = ['imeino', 'cardactivationdate', 'cardenddate', 'comment', 'ticket'];
  await getFileInput('Renewal 1', 1).setInputFiles(await createSpreadsheet('wrong.csv', [header, row]));
  await expect(toast(page)).toContainText('Please insert only excel file (.xlsx)');
  await getFileInput('Renewal 1', 1).setInputFiles(await createSpreadsheet('statuses.xlsx', [header, row]));
  await clickButton(getSection('Renewal 1'), 'Upload');
  await closeMessage(page, 'Esim Renewal Status Saved Successfully');
  expect(renewalService).toMatchObject({ activationDate: '2024-03-15', endDate: '2025-03-15', status: 'Active' });
  expect(demo.requests(serverPaths.renewalStatuses)[0]).toMatchObject({
    query: { renewalno: '1', createdby: 'qenta-sa' },
    body: [{ imeino: renewalService.imeiNo, ticket: 'SR 7' }],
  });
});
