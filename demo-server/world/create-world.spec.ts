// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import { areas } from '../areas.ts';
import { invoicedKinds } from '../dealers/service-invoices.ts';
import { Routes } from '../routes.ts';
import { stamp } from '../stamp.ts';
import type { World } from '../world.ts';
import { createWorld } from './create-world.ts';
import { paid, sum } from './invoices.ts';
import { cardStatus } from './services.ts';

/** With what its areas add. */
function begin() {
  const [world, routes] = [createWorld(), new Routes()];
  areas.forEach(area => area(routes, world));
  const ask = <T>(path: string, asked: { query?: object; body?: object }) =>
    routes.list.find(route => route.path === `/fleettracking${path}`)!.handler({ headers: {}, ...asked } as never) as T;
  return { world, ask };
}

beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

/** What is valid until then, or planned. */
const ends = /^(validUntil|ends|warrantyExpiryDate|licenseExpiry|RenewalDate|fromDate|toDate)$/;
const streets = /^(drive|approach|point|random|events)$/;

function later(world: World) {
  const now = stamp(new Date());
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
    ...world.serviceInvoices.filter(({ no, id, kind, amount, units }) => {
      const { saved } = invoicedKinds.find(each => each.kind === kind)!;
      const lines = ask<{ rate: string }[]>(saved, { query: { invoiceno: no, headerid: id } });
      return sum(lines.map(({ rate }) => rate)) !== Number(amount) || lines.length !== Number(units);
    }),
    ...world.salesInvoices.filter(({ no, id: headerid, amount, units, deliveries }) => {
      const body = { headerid, noofunits: units };
      const lines = ask<{ totalrate: string }[]>('/esim/geteditsaleszohobookproductdetails', { body });
      const devices = world.boxes.of('invoiceNo', no).flatMap(box => world.devices.of('boxNo', box.no));
      return (
        sum(lines.map(({ totalrate }) => totalrate)) !== Number(amount) ||
        sum(deliveries.map(({ quantity }) => quantity)) !== Number(units) ||
        devices.length !== Number(units)
      );
    }),
    ...world.orders.filter(({ no, quantity }) => world.sims.of('orderNo', no).length !== Number(quantity)),
    ...[...world.serviceInvoices, ...world.salesInvoices, ...world.orders].filter(
      ({ amount, payments }) => paid(payments) > Number(amount),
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
    const stock = world.devices.of('dealerId', dealer).filter(({ vin }) => !vin);
    expect(stock.slice(0, 20).filter(device => cardStatus(world, device))).toEqual([]);
    const waiting = ask<{ imei: string }[]>('/esim/getDealerCAStatusPending', { query: { dealer } });
    expect(waiting.filter(({ imei }) => world.device(imei)!.replacedBy)).toEqual([]);
  }
  const listed = ask<{ vin: string }[]>('/global/assetsinfo', { query: { companyId: 'ridge' } });
  expect(listed.filter(({ vin }) => world.vehicle(vin)!.blocked)).toEqual([]);
});
