import type { DeviceCounts } from '@app/delar-application/esim-dashboards/esim-dashboards/dealer-stacked-chart.component';
import type {
  DealerMonthlySummary,
  DealerInvoiceSummary,
  MonthlySummary,
  PendingDevice,
} from '@app/delar-application/esim-dashboards/esim-home/dashboard-lists';
import type { StringFields, Routes } from '../routes.ts';
import { formatDate, today } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { getCardStatus, getCommentsAtStage } from '../world/services.ts';
import { cardProviders } from '../world/supply.ts';
import { getContactNumber } from '../world/users.ts';
import type { Device, DeviceService, ServiceKind, World } from '../world.ts';

/** Adds the routes for the eSIM dashboards: pending services, invoice summaries, charts and password changes. */
export function esimDashboards(routes: Routes, world: World) {
  addPasswordRoute(routes, world);
  addPendingServiceRoutes(routes, world);
  addInvoiceSummaryRoutes(routes, world);
  addDeviceChartRoutes(routes, world);
  addSimChartRoutes(routes, world);
}

function addPasswordRoute({ web }: Routes, world: World) {
  web.get('/esim/changepassword', ({ query }) => {
    const dealer = world.dealerById(query.UserName);
    if (dealer?.password !== query.OldPassword) return { message: 'Invalid User Name or Password' };
    dealer.password = query.NewPassword;
    return { message: 'Password Change Successfully' };
  });
}

/** Lists the services of one kind that a dealer pays for, or those of all dealers if `dealerId` is missing or empty. */
const listServices = (world: World, kind: ServiceKind, dealerId?: string) =>
  world.serviceRequests
    .filterBy('kind', kind)
    .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
    .filter(service => !dealerId || findPayingDealer(world, service) === dealerId);

function findPayingDealer(world: World, { request, imeiNo, invoiceNo }: DeviceService) {
  const invoice = world.serviceInvoices.findBy('invoiceNo', invoiceNo);
  if (invoice) return invoice.dealerId;
  // If the back office requested the service, it did so on behalf of the dealer who has the device.
  const isRequestedByBackOffice = request.dealerId === manufacturerId;
  return isRequestedByBackOffice ? world.device(imeiNo)!.dealerId : request.dealerId;
}

function addPendingServiceRoutes({ web }: Routes, world: World) {
  web.get('/global/getesimdealerlist', () => world.dealers.map(({ id }) => id).filter(id => id !== manufacturerId));
  web.get('/esim/getServiceProvider', () => ['Airlink', 'Vocal', 'Samvad', 'Orbit', ...cardProviders]);

  const addListRoute = (
    path: string,
    kind: ServiceKind,
    getDetails: (service: DeviceService, device: Device) => Partial<PendingDevice>,
  ) =>
    web.get(path, ({ query }) =>
      listServices(world, kind, query.dealer)
        .map(service => ({ service, device: world.device(service.imeiNo)! }))
        .filter(({ service, device }) => !service.activationDate && !device.replacedBy)
        .map(({ service, device }): PendingDevice => {
          const { iccidNo, orderNo } = world.sim(device.iccidNo)!;
          const serviceprovider = world.simOrders.findBy('orderNo', orderNo)?.provider;
          return { imei: device.imeiNo, iccidno1: iccidNo, serviceprovider, ...getDetails(service, device) };
        }),
    );

  addListRoute('/esim/getDealerCAStatusPending', 'activation', ({ request, stage }, device) => ({
    carequestdate: request.date,
    slotno: device.slotNo,
    serialno: device.boxNo,
    ...getCommentsAtStage(device, stage),
  }));
  addListRoute('/esim/getDealerRenewalPending', 'renewal', ({ request, stage }, device) => ({
    renewalrequestdate: request.date,
    priviouscardstatus: getCardStatus(world, device),
    contactno: getContactNumber(world.company(world.vehicle(device.vin)?.companyId)),
    renewalno: String(stage),
    ...getCommentsAtStage(device, stage),
  }));
  addListRoute('/esim/getDealerExtendOneYearPending', 'extendoneyear', ({ request }) => ({
    renewalrequestdate: request.date,
  }));
  addListRoute('/esim/getDealerTopupPending', 'topup', ({ request }) => ({ renewalrequestdate: request.date }));
}

function addInvoiceSummaryRoutes({ web }: Routes, world: World) {
  web.get('/esim/getDealerInvoiceSummary', () =>
    world.dealers.map(({ id, name }): DealerInvoiceSummary => {
      const listInvoicedServices = (kind: ServiceKind) =>
        listServices(world, kind, id).filter(({ invoiceNo }) => invoiceNo);
      const renewals = listInvoicedServices('renewal');
      const countRenewals = (renewalNo: number) => renewals.filter(({ stage }) => stage === renewalNo).length;
      return {
        dealername: name,
        renewal1: countRenewals(1),
        renewal2: countRenewals(2),
        renewal3: countRenewals(3),
        renewal4: countRenewals(4),
        renewal5: countRenewals(5),
        topup: listInvoicedServices('topup').length,
        extendoneyear: listInvoicedServices('extendoneyear').length,
        bsnlcertificate: listInvoicedServices('certificate').length,
      };
    }),
  );

  for (const [path, kind] of [
    ['/esim/getDealerInvoiceRenewalMonthSummary', 'renewal'],
    ['/esim/getDealerInvoiceTopupMonthSummary', 'topup'],
    ['/esim/getDealerInvoiceExtendMonthSummary', 'extendoneyear'],
    ['/esim/getDealerInvoiceBSNLMonthSummary', 'certificate'],
  ] as const) {
    web.get(path, () => summarizeMonths(world, kind));
  }
}

/** Counts each dealer's requested and invoiced services for this month and the two before it. */
function summarizeMonths(world: World, kind: ServiceKind): MonthlySummary {
  const months = [-2, -1, 0].map(monthOffset => getFirstDayOfMonth(monthOffset).slice(0, 'yyyy-mm'.length));
  const data = world.dealers.map(({ id, name }) => {
    const services = listServices(world, kind, id);
    const row: DealerMonthlySummary = { dealername: name };
    for (const month of months) {
      row[`${month}request`] = services.filter(({ request }) => request.date.startsWith(month)).length;
      row[`${month}invoice`] = services.filter(({ invoiceNo }) =>
        world.serviceInvoices.findBy('invoiceNo', invoiceNo)?.date.startsWith(month),
      ).length;
    }
    return row;
  });
  return { month: months, data };
}

interface CountedDevice {
  /**
   * When the device was sold or bought, or its renewal was requested. Empty if that hasn't happened yet or the date is
   * unknown.
   */
  date: string;
  isActive: boolean;
}

/**
 * Adds the routes for the charts of device sales, purchases and renewals. Each chart also shows how many of the devices
 * have an active card. Pending renewals never count as active.
 */
function addDeviceChartRoutes({ portal }: Routes, world: World) {
  const listDevices = (dealerId: string) => (dealerId ? world.devices.filterBy('dealerId', dealerId) : world.devices);

  const isCardActive = (device: Device) => getCardStatus(world, device) === 'Active';

  /** Counts devices by day, or by month if the selected period is "This year". Dates without devices are left out. */
  const countByDate = (
    query: StringFields,
    devices: CountedDevice[],
    { totalKey, activeKey }: { totalKey: string; activeKey: string },
  ): DeviceCounts => {
    const [fromDate, toDate] = getPeriod(query);
    const devicesInPeriod = devices.filter(({ date }) => date >= fromDate && date <= toDate);
    const rowDateLength = query.days === 'currentyear' ? 'yyyy-mm'.length : 'yyyy-mm-dd'.length;
    const rowDates = new Set(devicesInPeriod.map(({ date }) => date.slice(0, rowDateLength)));
    const data = [...rowDates].sort().map(rowDate => {
      const devicesOfRow = devicesInPeriod.filter(({ date }) => date.startsWith(rowDate));
      const activeDevices = devicesOfRow.filter(({ isActive }) => isActive);
      return { date: rowDate, [totalKey]: devicesOfRow.length, [activeKey]: activeDevices.length };
    });
    return { data };
  };

  portal.get('/dealer/esim/getDealerDeviceSales', ({ query }) => {
    const soldDevices = listDevices(query.dealerid).map(device => ({
      date: world.vehicle(device.vin)?.installedAt.slice(0, 10) ?? '',
      isActive: isCardActive(device),
    }));
    return countByDate(query, soldDevices, { totalKey: 'sales', activeKey: 'Active' });
  });

  portal.get('/dealer/esim/getDevicePurchased', ({ query }) => {
    const boughtDevices = listDevices(query.dealerid).map(device => {
      const box = world.boxes.findBy('boxNo', device.boxNo);
      const invoice = world.salesInvoices.findBy('invoiceNo', box?.invoiceNo);
      const delivery = invoice?.deliveries.find(({ slotNo }) => slotNo === box?.slotNo);
      // Unsold boxes haven't been delivered, so fall back to the date they were packed.
      const packingDate = box?.packedAt.slice(0, 10);
      return { date: delivery?.date ?? packingDate ?? '', isActive: isCardActive(device) };
    });
    return countByDate(query, boughtDevices, { totalKey: 'purchased', activeKey: 'Active' });
  });

  for (const path of ['/dealer/esim/getDeviceRenewal', '/dealer/esim/getDealerDeviceRenewal']) {
    portal.get(path, ({ query }) => {
      const renewals = listServices(world, 'renewal', query.dealerid).map(({ request, imeiNo, activationDate }) => {
        const isCompleted = activationDate !== '';
        return { date: request.date, isActive: isCompleted && isCardActive(world.device(imeiNo)!) };
      });
      return countByDate(query, renewals, { totalKey: 'totalrenewalcount', activeKey: 'totalrenewalactivecount' });
    });
  }
}

/** Adds the routes for the charts of a provider's SIM cards: how many are active, and how many are in a device. */
function addSimChartRoutes({ portal }: Routes, world: World) {
  const countByStatus = (provider: string, getStatus: (device?: Device) => string) => {
    const counts = new Map<string, number>();
    for (const { iccidNo, orderNo, provider1, provider2 } of world.sims) {
      // The requested provider can be the company that sold the card, or the network of one of its first two profiles.
      const cardSeller = world.simOrders.findBy('orderNo', orderNo)?.provider;
      if (![cardSeller, provider1, provider2].includes(provider)) continue;
      const status = getStatus(world.devices.findBy('iccidNo', iccidNo));
      counts.set(status, (counts.get(status) ?? 0) + 1);
    }
    return [...counts].map(([status, count1]) => ({ status, count1 }));
  };

  portal.get('/dealer/esim/getSimPurchasedCount', ({ query }) =>
    countByStatus(query.serviceprovider, device => {
      const cardStatus = device ? getCardStatus(world, device) : '';
      return cardStatus || 'Not activated';
    }),
  );
  portal.get('/dealer/esim/getDeviceMappeddetail', ({ query }): DeviceCounts => {
    const data = countByStatus(query.serviceprovider, device => {
      if (!device) return 'Without device';
      return device.vin ? 'Fitted' : 'In stock';
    });
    return data.length ? { data } : {};
  });
}

/** Returns the first and last day of a chart's period. The default is the current month up to today. */
function getPeriod({ days, fromdate, todate }: StringFields) {
  const farFuture = '9999-12-31';
  switch (days) {
    case 'customrange':
      return [fromdate, todate || farFuture];
    case 'lastmonth':
      return [getFirstDayOfMonth(-1), getLastDayOfMonth(-1)];
    case 'currentyear':
      return [`${new Date().getFullYear()}-01-01`, today()];
    default:
      return [getFirstDayOfMonth(), today()];
  }
}

/** Returns the first day of a month. `monthOffset` is relative to the current month, so -1 means last month. */
function getFirstDayOfMonth(monthOffset = 0) {
  const now = new Date();
  return formatDate(new Date(now.getFullYear(), now.getMonth() + monthOffset, 1));
}

/** Returns the last day of a month. `Date` treats day 0 as the last day of the previous month. */
function getLastDayOfMonth(monthOffset: number) {
  const now = new Date();
  return formatDate(new Date(now.getFullYear(), now.getMonth() + monthOffset + 1, 0));
}
