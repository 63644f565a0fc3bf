import type { DashboardRow, MonthlySummary } from '@app/delar-application/esim-dashboards/esim-home/dashboard-lists';
import type { Fields, Routes } from '../routes.ts';
import { dateStamp, daysFromNow } from '../stamp.ts';
import type { Device, Sim, World } from '../world.ts';

/** What waits to be done for eSIMs, what was invoiced, and the counts of the dealer portal. */
export function esimDashboards({ web, portal }: Routes, world: World) {
  const bought = new Map(world.devices.map(({ imeiNo }, i) => [imeiNo, dateStamp(daysFromNow(-(i % 150)))]));
  const dayOf = ({ imeiNo }: Device) => bought.get(imeiNo) ?? dateStamp(new Date());
  const heldBy = (dealerId: string) => (dealerId ? world.devices.of('dealerId', dealerId) : world.devices);

  web.get('/global/getesimdealerlist', () => world.dealers.map(({ id }) => id).filter(id => id !== 'qenta-sa'));
  web.get('/esim/getServiceProvider', () => ['Airlink', 'Vocal', 'Samvad', 'Orbit']);

  /** Of each dealer's devices every seventh waits, for another thing each time. */
  const pending = (place: number, row: (device: Device, i: number) => DashboardRow) => (asked: { query: Fields }) =>
    heldBy(asked.query.dealer)
      .filter((_, i) => i % 7 === place)
      .map((device, i) => ({
        imei: device.imeiNo,
        iccidno1: device.iccidNo,
        serviceprovider: i % 5 === 4 ? '' : world.sim(device.iccidNo)?.provider1,
        ...row(device, i),
      }));
  const asked = (i: number) => `${dateStamp(daysFromNow(-i - 1))} 11:05:00`;

  web.get(
    '/esim/getDealerCAStatusPending',
    pending(0, ({ slotNo, boxNo }, i) => ({
      carequestdate: asked(i),
      slotno: slotNo,
      serialno: boxNo,
      ...comments(i),
    })),
  );
  web.get(
    '/esim/getDealerRenewalPending',
    pending(1, (_, i) => ({
      renewalrequestdate: asked(i),
      priviouscardstatus: i % 2 ? 'Expired' : 'Active',
      contactno: `90000003${10 + i}`,
      renewalno: String((i % 5) + 1),
      ...comments(i),
    })),
  );
  web.get(
    '/esim/getDealerExtendOneYearPending',
    pending(2, (_, i) => ({ renewalrequestdate: asked(i) })),
  );
  web.get(
    '/esim/getDealerTopupPending',
    pending(3, (_, i) => ({ renewalrequestdate: asked(i) })),
  );

  web.get('/esim/getDealerInvoiceSummary', () =>
    world.dealers.map(({ id, name }): DashboardRow => {
      const count = heldBy(id).length;
      const [renewal1, renewal2, renewal3, renewal4, renewal5] = [3, 5, 11, 40, 200].map(n => Math.floor(count / n));
      const others = { topup: count % 9, extendoneyear: count % 4, bsnlcertificate: count % 3 };
      return { dealername: name, renewal1, renewal2, renewal3, renewal4, renewal5, ...others };
    }),
  );
  for (const [i, kind] of ['Renewal', 'Topup', 'Extend', 'BSNL'].entries()) {
    web.get(`/esim/getDealerInvoice${kind}MonthSummary`, (): MonthlySummary => {
      const month = [2, 1, 0].map(back => dateStamp(monthsAgo(back)).slice(0, 7));
      const data = world.dealers.map(({ id, name }) => {
        const row: DashboardRow = { dealername: name };
        month.forEach((each, m) => {
          row[`${each}request`] = Math.floor(heldBy(id).length / (3 + i + m));
          row[`${each}invoice`] = Math.floor(heldBy(id).length / (5 + i + m));
        });
        return row;
      });
      return { month, data };
    });
  }

  /** One row for each day with any, or for each month of a long period. */
  const perDay = (query: Fields, devices: readonly Device[], all: string, active: string) => {
    const [from, to] = periodOf(query);
    const counts = new Map<string, { date: string } & Record<string, string | number>>();
    for (const device of devices) {
      const day = dayOf(device);
      if (day < from || day > to) continue;
      const date = query.days === 'currentyear' ? day.slice(0, 7) : day;
      const row = counts.get(date) ?? { date, [all]: 0, [active]: 0 };
      counts.set(date, { ...row, [all]: Number(row[all]) + 1, [active]: Number(row[active]) + (device.vin ? 1 : 0) });
    }
    return { data: [...counts.values()].sort((a, b) => a.date.localeCompare(b.date)) };
  };

  portal.get('/dealer/esim/getDealerDeviceSales', ({ query }) => {
    const sold = heldBy(query.dealerid).filter((_, i) => i % 3);
    return perDay(query, sold, 'sales', 'Active');
  });
  portal.get('/dealer/esim/getDevicePurchased', ({ query }) =>
    perDay(query, heldBy(query.dealerid), 'purchased', 'Active'),
  );
  for (const path of ['getDeviceRenewal', 'getDealerDeviceRenewal']) {
    portal.get(`/dealer/esim/${path}`, ({ query }) => {
      const renewed = heldBy(query.dealerid).filter((_, i) => i % 4 === 0);
      return perDay(query, renewed, 'totalrenewalcount', 'totalrenewalactivecount');
    });
  }

  const perStatus = ({ serviceprovider }: Fields, statusOf: (sim: Sim) => string) => {
    const counts = new Map<string, number>();
    for (const sim of world.sims) {
      if (![sim.provider1, sim.provider2].includes(serviceprovider)) continue;
      counts.set(statusOf(sim), (counts.get(statusOf(sim)) ?? 0) + 1);
    }
    return [...counts].map(([status, count1]) => ({ status, count1 }));
  };
  portal.get('/dealer/esim/getSimPurchasedCount', ({ query }) =>
    perStatus(query, ({ validUntil }) => (validUntil < dateStamp(daysFromNow(90)) ? 'Ends soon' : 'Active')),
  );
  portal.get('/dealer/esim/getDeviceMappeddetail', ({ query }) => {
    const fitted = new Set(world.devices.filter(({ vin }) => vin).map(({ iccidNo }) => iccidNo));
    const data = perStatus(query, ({ iccidNo }) => (fitted.has(iccidNo) ? 'Fitted' : 'In stock'));
    return data.length ? { data } : {};
  });
}

const notes = ['Papers received', 'Customer asked again', 'Wrong box <img src=x onerror=alert(1)>'];

function comments(i: number) {
  const made = notes.slice(0, i % 4).map(comment => ({ comment }));
  return { purcomment: made.at(-1)?.comment ?? '', comment: made.length ? JSON.stringify(made) : '' };
}

const monthsAgo = (count: number, day = 1) => {
  const today = new Date();
  return new Date(today.getFullYear(), today.getMonth() - count, day);
};

function periodOf({ days, fromdate, todate }: Fields) {
  if (days === 'customrange') return [fromdate, todate || '9999'];
  const [from, to] = {
    lastmonth: [monthsAgo(1), monthsAgo(0, 0)],
    currentyear: [new Date(new Date().getFullYear(), 0, 1), new Date()],
  }[days] ?? [monthsAgo(0), new Date()];
  return [dateStamp(from), dateStamp(to)];
}
