// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import { areas } from '../areas.ts';
import { invoicedKinds } from '../dealers/service-invoices.ts';
import { Routes } from '../routes.ts';
import { formatDateTime } from '../dates.ts';
import type { World } from '../world.ts';
import { createWorld } from './create-world.ts';
import { sumPayments, sum } from './invoices.ts';
import { cardStatus } from './services.ts';

/** With what its areas add. */
function begin() {
  const [world, routes] = [createWorld(), new Routes()];
  areas.forEach(area => area(routes, world));
  const ask = <T>(path: string, asked: { query?: object; body?: object; params?: object }) =>
    routes.list.find(route => route.path === `/fleettracking${path}`)!.handler({ headers: {}, ...asked } as never) as T;
  return { world, ask };
}

beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

/** What is valid until then, or planned. */
const ends = /^(validUntil|ends|warrantyExpiryDate|licenseExpiry|RenewalDate|fromDate|toDate)$/;
const streets = /^(drive|approach|point|random|events)$/;

function later(world: World) {
  const now = formatDateTime(new Date());
  const found: string[] = [];
  JSON.stringify(world, (key, value: unknown) => {
    if (ends.test(key) || streets.test(key)) return undefined;
    if (typeof value === 'string' && /^\d{4}-\d\d-\d\d/.test(value) && value > now.slice(0, value.length))
      found.push(`${key} ${value}`);
    return value;
  });
  return found;
}

it('knows nothing of the future, at any hour of the day', () => {
  for (const hour of [0, 9, 23]) {
    vi.setSystemTime(new Date().setHours(hour, 1, 0));
    expect(later(begin().world)).toEqual([]);
  }
});

it('has sums that are those of their lines', () => {
  const { world, ask } = begin();
  const wrong = [
    ...world.serviceInvoices.filter(({ invoiceNo, id, kind, amount, units }) => {
      const { saved } = invoicedKinds.find(each => each.kind === kind)!;
      const lines = ask<{ rate: string }[]>(saved, { query: { invoiceno: invoiceNo, headerid: id } });
      return sum(lines.map(({ rate }) => rate)) !== Number(amount) || lines.length !== Number(units);
    }),
    ...world.salesInvoices.filter(({ invoiceNo, id: headerid, amount, units, deliveries }) => {
      const body = { headerid, noofunits: units };
      const lines = ask<{ totalrate: string }[]>('/esim/geteditsaleszohobookproductdetails', { body });
      const devices = world.boxes.filterBy('invoiceNo', invoiceNo).flatMap(box => world.devices.filterBy('boxNo', box.boxNo));
      return (
        sum(lines.map(({ totalrate }) => totalrate)) !== Number(amount) ||
        sum(deliveries.map(({ quantity }) => quantity)) !== Number(units) ||
        devices.length !== Number(units)
      );
    }),
    ...world.simOrders.filter(({ orderNo, quantity }) => world.sims.filterBy('orderNo', orderNo).length !== Number(quantity)),
    ...[...world.serviceInvoices, ...world.salesInvoices, ...world.simOrders].filter(
      ({ amount, payments }) => sumPayments(payments) > Number(amount),
    ),
  ];
  expect(wrong).toEqual([]);
});

it('tells the same of a card and its device on all screens', () => {
  const { world, ask } = begin();
  const reporting = world.vehicles.filter(({ reports }) => reports.length).map(({ record }) => record.imeiNo);
  expect(reporting.filter(imeiNo => cardStatus(world, world.device(imeiNo)!) !== 'Active')).toEqual([]);

  const told = (path: string, imeino: string) =>
    ask<{ cardstatus: string }[]>(path, { query: { imeino } }).findLast(({ cardstatus }) => cardstatus)?.cardstatus ??
    '';
  for (const path of [openPaths.activationHistory, openPaths.statusHistory])
    expect(world.devices.filter(device => told(path, device.imeiNo) !== cardStatus(world, device))).toEqual([]);
});

it('offers first what can be activated, and nothing that was taken out of use', () => {
  const { world, ask } = begin();
  for (const dealer of ['north', 'brenk-sa']) {
    const stock = world.devices.filterBy('dealerId', dealer).filter(({ vin }) => !vin);
    expect(stock.slice(0, 20).filter(device => cardStatus(world, device))).toEqual([]);
    const waiting = ask<{ imei: string }[]>('/esim/getDealerCAStatusPending', { query: { dealer } });
    expect(waiting.filter(({ imei }) => world.device(imei)!.replacedBy)).toEqual([]);
  }
  const listed = ask<{ vin: string }[]>('/global/assetsinfo', { query: { companyId: 'ridge' } });
  expect(listed.filter(({ vin }) => world.vehicle(vin)!.blocked)).toEqual([]);
});

it('tells the same of a device wherever it goes', () => {
  const { world, ask } = begin();
  const seen: string[] = [];
  world.events.on('fleetChanged', companyId => seen.push(companyId));
  const [gone] = world.devices.filterBy('dealerId', 'quay');
  ask('/global/deleteImeinoFromInventory', { query: { imeino: gone.imeiNo } });

  const [imeiNo, later] = ['860000000000001', '860000000000002'];
  const row = { SIM_NO: '5754000900777', PROVIDER: 'Airlink', MANUFACTURE: 'Norvik', MODEL: 'NV20' };
  ask('/global/checkAuthenticateDealer', { body: { userId: 'quay', password: 'dealer-demo' } });
  ask('/global/comp/inventory', {
    body: [imeiNo, later].map(IMEI_NO => ({ IMEI_NO, DEALER_ID: 'undefined', ...row })),
  });
  const device = world.device(imeiNo)!;
  const vltdNos = world.devices.flatMap(({ vltdNo }) => vltdNo || []);
  expect(new Set(vltdNos).size).toBe(vltdNos.length);
  expect(device.dealerId).toBe('quay');

  const unused = (companyID: string) =>
    ask<unknown[]>('/api/vts/superadmin/company/unused/device/:asked', {
      params: { asked: JSON.stringify({ companyID }) },
    });
  const assign = () => ask('/api/vts/superadmin/device', { body: [{ imei: imeiNo, companyId: 'globex' }] });
  assign();
  expect(unused('globex')).toEqual([{ imeiNo }]);
  ask('/simcard/update/asset/manager', { body: { fromDelar: '12', toDelar: '123', imeiNo: [imeiNo] } });
  expect(unused('globex')).toEqual([]);

  // The first device of a request may be with a dealer beneath.
  ask('/sensorise/saveSensoriseCARequest', { body: [{ imei: imeiNo, createdby: 'north' }] });
  expect(world.serviceRequests.at(-1)!.dealerId).toBe('north');

  assign();
  const body = { companyID: 'globex', imeiNo, vin: 'globex9', plateNo: 'KA05HD0777', icon: 'CAR', fleetUser: '' };
  ask('/api/vts/company/assets', { body });
  const { iccidNo } = device;
  const present = world.device(later)!;
  ask(openPaths.deviceReplacement, {
    body: {
      oldimeino: imeiNo,
      oldiccidno: iccidNo,
      newimeino: later,
      newiccidno: present.iccidNo,
      replacedby: 'north',
    },
  });
  expect(present).toMatchObject({ vin: 'globex9', companyId: 'globex', dealerId: 'north' });
  const replaced = (dealer: string) =>
    ask<{ imei: string }[]>(openPaths.replacedDevices, { query: { dealer } }).map(({ imei }) => imei);
  expect(['north', 'qenta-sa', 'quay'].map(dealer => replaced(dealer).includes(imeiNo))).toEqual([true, true, false]);

  ask('/global/saveAssignVehicle', { body: ['globex9'], query: { companyid: 'north' } });
  ask('/site/delete/vehicle', { body: { vin: 'globex9' } });
  expect(seen).toEqual(['globex', 'globex', 'north', 'north']);
  ask('/esim/deleteimeino', { query: { imeino: later } });
  expect(present).toMatchObject({ vin: undefined, companyId: undefined, dealerId: 'qenta-sa' });
});

it('lets nobody owe less than he has paid', () => {
  const { world, ask } = begin();
  const [sale] = world.salesInvoices;
  const change = (invoiceamount: string) =>
    ask('/esim/saveEsimSalesInvoiceHeader', {
      body: {
        InvoiceDocument: new File([], 'File name'),
        data: { headerid: sale.id, invoiceno: 'QI-1', dealerid: sale.dealerId, invoiceamount, noofunits: sale.units },
      },
    });
  expect(change(String(sumPayments(sale.payments) - 1))).toEqual({ message: 'Invoice Already Paid' });
  expect(change(String(sumPayments(sale.payments)))).toEqual({ message: 'Sales Invoice Saved Successfully' });
  expect(world.boxes.filterBy('invoiceNo', 'QI-1')).not.toEqual([]);
});
