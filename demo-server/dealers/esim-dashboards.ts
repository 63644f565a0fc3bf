import type { DeviceCounts } from '@app/delar-application/esim-dashboards/esim-dashboards/dealer-stacked-chart.component';
import type {
  DealerMonths,
  InvoicedDealer,
  MonthlySummary,
  WaitingDevice,
} from '@app/delar-application/esim-dashboards/esim-home/dashboard-lists';
import type { StringFields, Routes } from '../routes.ts';
import { formatDate } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { cardStatus, commentsAtStage } from '../world/services.ts';
import { cardProviders } from '../world/supply.ts';
import { contactNumberOf } from '../world/users.ts';
import type { Device, DeviceService, ServiceKind, World } from '../world.ts';

/** What waits to be done for eSIMs, what was invoiced, and the counts of the dealer portal. */
export function esimDashboards(routes: Routes, world: World) {
  passwords(routes, world);
  waiting(routes, world);
  invoices(routes, world);
  charts(routes, world);
}

/** Who gets the invoice. What the maker asks for is mostly for the dealer who has the device. */
const payerOf = (world: World, { request: { dealerId }, imeiNo, invoiceNo }: DeviceService) =>
  world.serviceInvoices.findBy('invoiceNo', invoiceNo)?.dealerId ??
  (dealerId === manufacturerId ? world.device(imeiNo)!.dealerId : dealerId);

const servicesOf = (world: World, kind: ServiceKind, dealerId = '') =>
  world.serviceRequests
    .filterBy('kind', kind)
    .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
    .filter(service => !dealerId || payerOf(world, service) === dealerId);

function waiting({ web }: Routes, world: World) {
  web.get('/global/getesimdealerlist', () => world.dealers.map(({ id }) => id).filter(id => id !== manufacturerId));
  web.get('/esim/getServiceProvider', () => ['Airlink', 'Vocal', 'Samvad', 'Orbit', ...cardProviders]);

  const list = (path: string, kind: ServiceKind, row: (service: DeviceService, device: Device) => Partial<WaitingDevice>) =>
    web.get(path, ({ query }) =>
      servicesOf(world, kind, query.dealer)
        .filter(({ activationDate, imeiNo }) => !activationDate && !world.device(imeiNo)!.replacedBy)
        .map((service): WaitingDevice => {
          const device = world.device(service.imeiNo)!;
          const { iccidNo, orderNo } = world.sim(device.iccidNo)!;
          const serviceprovider = world.simOrders.findBy('orderNo', orderNo)?.provider;
          return { imei: device.imeiNo, iccidno1: iccidNo, serviceprovider, ...row(service, device) };
        }),
    );
  list('/esim/getDealerCAStatusPending', 'ca', ({ request, stage }, device) => ({
    carequestdate: request.date,
    slotno: device.slotNo,
    serialno: device.boxNo,
    ...commentsAtStage(device, stage),
  }));
  list('/esim/getDealerRenewalPending', 'renewal', ({ request, stage }, device) => ({
    renewalrequestdate: request.date,
    priviouscardstatus: cardStatus(world, device),
    contactno: contactNumberOf(world.company(world.vehicle(device.vin)?.companyId)),
    renewalno: String(stage),
    ...commentsAtStage(device, stage),
  }));
  const asked = ({ request }: DeviceService) => ({ renewalrequestdate: request.date });
  list('/esim/getDealerExtendOneYearPending', 'extendoneyear', asked);
  list('/esim/getDealerTopupPending', 'topup', asked);
}

function invoices({ web }: Routes, world: World) {
  web.get('/esim/getDealerInvoiceSummary', () =>
    world.dealers.map(({ id, name: dealername }): InvoicedDealer => {
      const invoiced = (kind: ServiceKind, stage?: number) =>
        servicesOf(world, kind, id).filter(
          service => service.invoiceNo && (stage === undefined || service.stage === stage),
        ).length;
      const [renewal1, renewal2, renewal3, renewal4, renewal5] = [1, 2, 3, 4, 5].map(n => invoiced('renewal', n));
      const renewals = { renewal1, renewal2, renewal3, renewal4, renewal5 };
      const [topup, extendoneyear] = [invoiced('topup'), invoiced('extendoneyear')];
      return { dealername, ...renewals, topup, extendoneyear, bsnlcertificate: invoiced('certificate') };
    }),
  );

  for (const [name, kind] of [
    ['Renewal', 'renewal'],
    ['Topup', 'topup'],
    ['Extend', 'extendoneyear'],
    ['BSNL', 'certificate'],
  ] as const) {
    web.get(`/esim/getDealerInvoice${name}MonthSummary`, (): MonthlySummary => {
      const month = [2, 1, 0].map(back => formatDate(monthsAgo(back)).slice(0, 7));
      const data = world.dealers.map(({ id, name: dealername }) => {
        const services = servicesOf(world, kind, id);
        const row: DealerMonths = { dealername };
        for (const each of month) {
          row[`${each}request`] = services.filter(({ request }) => request.date.startsWith(each)).length;
          row[`${each}invoice`] = services.filter(({ invoiceNo }) =>
            world.serviceInvoices.findBy('invoiceNo', invoiceNo)?.date.startsWith(each),
          ).length;
        }
        return row;
      });
      return { month, data };
    });
  }
}

function charts({ portal }: Routes, world: World) {
  const heldBy = (dealerId: string) => (dealerId ? world.devices.filterBy('dealerId', dealerId) : world.devices);
  const isActive = (device?: Device) => !!device && cardStatus(world, device) === 'Active';

  /** One row for each day with any, or for each month of a year. */
  const perDay = (query: StringFields, found: { day?: string; device?: Device }[], all: string, active: string) => {
    const [from, to] = periodOf(query);
    const counts = new Map<string, Record<string, number>>();
    for (const { day = '', device } of found) {
      if (day < from || day > to) continue;
      const date = query.days === 'currentyear' ? day.slice(0, 7) : day;
      const row = counts.get(date) ?? { [all]: 0, [active]: 0 };
      counts.set(date, { [all]: row[all] + 1, [active]: row[active] + Number(isActive(device)) });
    }
    const rows = [...counts].map(([date, row]) => ({ date, ...row }));
    return { data: rows.sort((a, b) => a.date.localeCompare(b.date)) } satisfies DeviceCounts;
  };

  portal.get('/dealer/esim/getDealerDeviceSales', ({ query }) => {
    const sold = heldBy(query.dealerid).map(device => ({
      device,
      day: world.vehicle(device.vin)?.installedAt.slice(0, 10),
    }));
    return perDay(query, sold, 'sales', 'Active');
  });
  /** The maker's own devices are new when they are packed. */
  portal.get('/dealer/esim/getDevicePurchased', ({ query }) => {
    const bought = heldBy(query.dealerid).map(device => {
      const box = world.boxes.findBy('boxNo', device.boxNo);
      const invoice = world.salesInvoices.findBy('invoiceNo', box?.invoiceNo);
      const delivery = invoice?.deliveries.find(({ slotNo }) => slotNo === box?.slotNo);
      return { device, day: delivery?.date ?? box?.packedAt.slice(0, 10) };
    });
    return perDay(query, bought, 'purchased', 'Active');
  });
  for (const path of ['getDeviceRenewal', 'getDealerDeviceRenewal']) {
    portal.get(`/dealer/esim/${path}`, ({ query }) => {
      const renewed = servicesOf(world, 'renewal', query.dealerid).map(({ request, imeiNo, activationDate }) => ({
        device: activationDate ? world.device(imeiNo) : undefined,
        day: request.date,
      }));
      return perDay(query, renewed, 'totalrenewalcount', 'totalrenewalactivecount');
    });
  }

  const perStatus = ({ serviceprovider }: StringFields, statusOf: (device?: Device) => string) => {
    const counts = new Map<string, number>();
    for (const { iccidNo, orderNo, provider1, provider2 } of world.sims) {
      const seller = world.simOrders.findBy('orderNo', orderNo)?.provider;
      if (![seller, provider1, provider2].includes(serviceprovider)) continue;
      const status = statusOf(world.devices.findBy('iccidNo', iccidNo));
      counts.set(status, (counts.get(status) ?? 0) + 1);
    }
    return [...counts].map(([status, count1]) => ({ status, count1 }));
  };
  portal.get('/dealer/esim/getSimPurchasedCount', ({ query }) =>
    perStatus(query, device => (device && cardStatus(world, device)) || 'Not activated'),
  );
  portal.get('/dealer/esim/getDeviceMappeddetail', ({ query }): DeviceCounts => {
    const data = perStatus(query, device => (!device ? 'Without device' : device.vin ? 'Fitted' : 'In stock'));
    return data.length ? { data } : {};
  });
}

function passwords({ web }: Routes, world: World) {
  web.get('/esim/changepassword', ({ query }) => {
    const dealer = world.dealerById(query.UserName);
    if (dealer?.password !== query.OldPassword) return { message: 'Invalid User Name or Password' };
    dealer.password = query.NewPassword;
    return { message: 'Password Change Successfully' };
  });
}

const monthsAgo = (count: number, day = 1) => {
  const today = new Date();
  return new Date(today.getFullYear(), today.getMonth() - count, day);
};

function periodOf({ days, fromdate, todate }: StringFields) {
  if (days === 'customrange') return [fromdate, todate || '9999'];
  const [from, to] = {
    lastmonth: [monthsAgo(1), monthsAgo(0, 0)],
    currentyear: [new Date(new Date().getFullYear(), 0, 1), new Date()],
  }[days] ?? [monthsAgo(0), new Date()];
  return [formatDate(from), formatDate(to)];
}
