// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import { areas } from '../areas.ts';
import { formatDateTime } from '../dates.ts';
import { invoicedKinds } from '../dealers/service-invoices.ts';
import { Routes } from '../routes.ts';
import type { World } from '../world.ts';
import { createWorld } from './create-world.ts';
import { noDocumentName } from './documents.ts';
import { sum, sumPayments } from './invoices.ts';
import { getCardStatus } from './services.ts';

/**
 * Creates a world that includes the sample data of all areas, and a function for calling the main server's endpoints.
 */
function createWorldWithAreas() {
  const world = createWorld();
  const routes = new Routes();
  // Each area gets the same `routes` and `world`, so a handler called through `request` changes
  // the very world that the tests inspect. This must run before the first request, since `request`
  // looks the handler up in `routes`.
  areas.forEach(area => area(routes, world));
  const request = <T>(path: string, data: { query?: object; body?: object; params?: object }) => {
    // The path is compared literally, not as a pattern. A path with a placeholder is therefore
    // passed as registered, e.g. ending in `/:filter`, and the value goes into `params`. For an
    // unknown path `find` returns undefined and the destructuring throws.
    const { handler } = routes.httpRoutes.find(route => route.path === `/fleettracking${path}`)!;
    // Calls the handler directly, without a network. `headers` is empty unless `data` brings its
    // own. `T` is only a cast, so nothing checks the shape of the response at runtime.
    return handler({ headers: {}, ...data } as never) as T;
  };
  return { world, request };
}

// Only `Date` is faked, so real timeouts keep working. Going back to real timers after each test
// keeps a time set in one test from leaking into the next.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

/** Fields that may contain a date in the future. */
const futureFields = /^(validUntil|endDate|warrantyExpiryDate|licenseExpiry|RenewalDate|fromDate|toDate)$/;
/**
 * Fields we skip because they contain no dates. Some of them lead to the street network, where crossings and roads
 * refer to each other, so `JSON.stringify` would fail.
 */
const streetFields = /^(driver|initialLeg|point|random|events)$/;

function findDatesInFuture(world: World) {
  const now = formatDateTime(new Date());
  const futureDates: string[] = [];
  // `JSON.stringify` serves only to walk through the nested data, and its result is discarded. The
  // replacer sees each property before its value is serialized.
  JSON.stringify(world, (key, value: unknown) => {
    // Returning undefined drops the property, so the walk doesn't descend into it.
    if (futureFields.test(key) || streetFields.test(key)) return undefined;
    const isDate = typeof value === 'string' && /^\d{4}-\d\d-\d\d/.test(value);
    // Zero-padded timestamps sort as text in the order of time. The current time is cut to the
    // length of the value, so a plain date is compared with today's date only: at "2026-01-05
    // 10:30:00", "2026-01-05" passes and "2026-01-06" is reported.
    if (isDate && value > now.slice(0, value.length)) futureDates.push(`${key} ${value}`);
    return value;
  });
  return futureDates;
}

it('the initial data contains nothing from the future, at any hour of the day', () => {
  for (const hour of [0, 9, 23]) {
    // The clock has to be set before the world is created, because sample dates are calculated
    // from the current time. One minute past midnight is the strictest case, as nearly all of
    // today is still in the future then.
    vi.setSystemTime(new Date().setHours(hour, 1, 0));
    expect(findDatesInFuture(createWorldWithAreas().world)).toEqual([]);
  }
});

it('the totals of invoices and purchases match their lines', () => {
  const { world, request } = createWorldWithAreas();
  // The kind of an invoice decides which endpoint returns its lines. Each line counts as one unit,
  // so the number of lines must equal `units`.
  const wrongServiceInvoices = world.serviceInvoices.filter(({ invoiceNo, id, kind, amount, units }) => {
    const { linesPath } = invoicedKinds.find(invoicedKind => invoicedKind.kind === kind)!;
    const lines = request<{ rate: string }[]>(linesPath, { query: { invoiceno: invoiceNo, headerid: id } });
    return sum(lines.map(({ rate }) => rate)) !== Number(amount) || lines.length !== Number(units);
  });
  const wrongSalesInvoices = world.salesInvoices.filter(({ invoiceNo, id: headerid, amount, units, deliveries }) => {
    const body = { headerid, noofunits: units };
    const lines = request<{ totalrate: string }[]>('/esim/geteditsaleszohobookproductdetails', { body });
    // Devices aren't linked to the invoice directly: the invoice number leads to boxes, and each
    // box number leads to its devices.
    const devices = world.boxes
      .filterBy('invoiceNo', invoiceNo)
      .flatMap(({ boxNo }) => world.devices.filterBy('boxNo', boxNo));
    return (
      sum(lines.map(({ totalrate }) => totalrate)) !== Number(amount) ||
      sum(deliveries.map(({ quantity }) => quantity)) !== Number(units) ||
      devices.length !== Number(units)
    );
  });
  const wrongSimOrders = world.simOrders.filter(
    ({ orderNo, quantity }) => world.sims.filterBy('orderNo', orderNo).length !== Number(quantity),
  );
  // Paying the exact amount is fine; only a higher sum counts as overpaid.
  const overpaid = [...world.serviceInvoices, ...world.salesInvoices, ...world.simOrders].filter(
    ({ amount, payments }) => sumPayments(payments) > Number(amount),
  );
  // Comparing the records themselves with an empty list, rather than counting them, makes a
  // failure show which ones are wrong.
  expect([...wrongServiceInvoices, ...wrongSalesInvoices, ...wrongSimOrders, ...overpaid]).toEqual([]);
});

it('all screens show the same status for a card', () => {
  const { world, request } = createWorldWithAreas();
  const reportingVehicles = world.vehicles.filter(({ reports }) => reports.length);
  const statuses = reportingVehicles.map(({ record }) => getCardStatus(world, world.device(record.imeiNo)!));
  // This also fails if no vehicle has reports, because an empty set differs from one that contains
  // "Active".
  expect(new Set(statuses)).toEqual(new Set(['Active']));

  // Takes the last row that has a status and skips later rows without one. A device without such a
  // row yields an empty string, which must then equal what `getCardStatus` returns.
  const lastStatusIn = (path: string, imeino: string) =>
    request<{ cardstatus: string }[]>(path, { query: { imeino } }).findLast(({ cardstatus }) => cardstatus)
      ?.cardstatus ?? '';
  for (const path of [serverPaths.activationHistory, serverPaths.statusHistory])
    expect(world.devices.filter(device => lastStatusIn(path, device.imeiNo) !== getCardStatus(world, device))).toEqual(
      [],
    );
});

it('stock starts with devices that can be activated, and lists leave out replaced and blocked devices', () => {
  const { world, request } = createWorldWithAreas();
  for (const dealer of ['north', 'brenk-sa']) {
    // A device counts as stock as long as it isn't installed in a vehicle, i.e. has no `vin`.
    const stock = world.devices.filterBy('dealerId', dealer).filter(({ vin }) => !vin);
    expect(stock.slice(0, 20).filter(device => getCardStatus(world, device))).toEqual([]);
    const pending = request<{ imei: string }[]>('/esim/getDealerCAStatusPending', { query: { dealer } });
    expect(pending.filter(({ imei }) => world.device(imei)!.replacedBy)).toEqual([]);
  }
  const vehicles = request<{ vin: string }[]>('/global/assetsinfo', { query: { companyId: 'ridge' } });
  expect(vehicles.filter(({ vin }) => world.vehicle(vin)!.blocked)).toEqual([]);
});

it('a device keeps correct data while it is uploaded, sold, installed, replaced and returned', () => {
  const { world, request } = createWorldWithAreas();
  // Collects company IDs in the order of the events. The listener is added before the first
  // request, so the check near the end covers the whole sequence.
  const changedFleets: string[] = [];
  world.events.on('fleetChanged', companyId => changedFleets.push(companyId));

  // New devices must get unused serial numbers, even after another device has been removed from stock.
  const [removedDevice] = world.devices.filterBy('dealerId', 'quay');
  request('/global/deleteImeinoFromInventory', { query: { imeino: removedDevice.imeiNo } });
  const [imeiNo, replacementImeiNo] = ['860000000000001', '860000000000002'];
  const row = { SIM_NO: '5754000900777', PROVIDER: 'Airlink', MANUFACTURE: 'Norvik', MODEL: 'NV20' };
  request('/global/checkAuthenticateDealer', { body: { userId: 'quay', password: 'dealer-demo' } });
  request('/global/comp/inventory', {
    body: [imeiNo, replacementImeiNo].map(IMEI_NO => ({ IMEI_NO, DEALER_ID: 'undefined', ...row })),
  });
  const device = world.device(imeiNo)!;
  // Devices without a number become an empty array, which `flatMap` drops. Otherwise several
  // missing numbers would count as duplicates.
  const vltdNos = world.devices.flatMap(({ vltdNo }) => vltdNo || []);
  expect(new Set(vltdNos).size).toBe(vltdNos.length);
  // The uploaded rows contain only the text "undefined" as dealer, yet the device must end up with
  // the dealer who logged in just before.
  expect(device.dealerId).toBe('quay');

  // Moving a device to another dealer takes it away from its customer, unless it's installed in a vehicle.
  const listUnusedDevices = (companyID: string) =>
    request<unknown[]>('/api/vts/superadmin/company/unused/device/:filter', {
      params: { filter: JSON.stringify({ companyID }) },
    });
  const assignToGlobex = () => request('/api/vts/superadmin/device', { body: [{ imei: imeiNo, companyId: 'globex' }] });
  assignToGlobex();
  expect(listUnusedDevices('globex')).toEqual([{ imeiNo }]);
  request('/simcard/update/asset/manager', { body: { fromDelar: '12', toDelar: '123', imeiNo: [imeiNo] } });
  expect(listUnusedDevices('globex')).toEqual([]);

  // An activation request belongs to the dealer who sent it, even if one of their sub-dealers has the device.
  request('/sensorise/saveSensoriseCARequest', { body: [{ imei: imeiNo, createdby: 'north' }] });
  expect(world.serviceRequests.at(-1)!.dealerId).toBe('north');

  // The move to another dealer took the device away from this customer, so it's assigned again
  // before it's installed.
  assignToGlobex();
  request('/api/vts/company/assets', {
    body: { companyID: 'globex', imeiNo, vin: 'globex9', plateNo: 'KA05HD0777', icon: 'CAR', fleetUser: '' },
  });
  const replacement = world.device(replacementImeiNo)!;
  request(serverPaths.deviceReplacement, {
    body: {
      oldimeino: imeiNo,
      oldiccidno: device.iccidNo,
      newimeino: replacementImeiNo,
      newiccidno: replacement.iccidNo,
      replacedby: 'north',
    },
  });
  // `replacement` was fetched before the request, so this relies on the handler updating the
  // stored object in place. The new device takes over the vehicle and the customer, and its dealer
  // is now the one who made the replacement.
  expect(replacement).toMatchObject({ vin: 'globex9', companyId: 'globex', dealerId: 'north' });
  const listReplacedDevices = (dealer: string) =>
    request<{ imei: string }[]>(serverPaths.replacedDevices, { query: { dealer } }).map(({ imei }) => imei);
  expect(listReplacedDevices('north')).toContain(imeiNo);
  expect(listReplacedDevices('qenta-sa')).toContain(imeiNo);
  expect(listReplacedDevices('quay')).not.toContain(imeiNo);

  request('/global/saveAssignVehicle', { body: ['globex9'], query: { companyid: 'north' } });
  request('/site/delete/vehicle', { body: { vin: 'globex9' } });
  // The whole list is compared, so a missing, additional or reordered event fails the test.
  expect(changedFleets).toEqual(['globex', 'globex', 'north', 'north']);
  request('/esim/deleteimeino', { query: { imeino: replacementImeiNo } });
  expect(replacement).toMatchObject({ vin: undefined, companyId: undefined, dealerId: 'qenta-sa' });
});

it('the amount of an invoice can’t be less than what has been paid', () => {
  const { world, request } = createWorldWithAreas();
  const [invoice] = world.salesInvoices;
  // Besides the amount, this gives the invoice a new number, "QI-1", while the units stay the
  // same.
  const changeAmount = (amount: number) =>
    request('/esim/saveEsimSalesInvoiceHeader', {
      body: {
        InvoiceDocument: new File([], noDocumentName),
        data: {
          headerid: invoice.id,
          invoiceno: 'QI-1',
          dealerid: invoice.dealerId,
          invoiceamount: String(amount),
          noofunits: invoice.units,
        },
      },
    });
  const paidAmount = sumPayments(invoice.payments);
  // Tests both sides of the limit: if 500 had been paid, 499 would be rejected and 500 accepted.
  expect(changeAmount(paidAmount - 1)).toEqual({ message: 'Invoice Already Paid' });
  expect(changeAmount(paidAmount)).toEqual({ message: 'Sales Invoice Saved Successfully' });
  // Boxes refer to their invoice by number, so they must be found under the new number once the
  // invoice has been saved.
  expect(world.boxes.filterBy('invoiceNo', 'QI-1')).not.toEqual([]);
});
