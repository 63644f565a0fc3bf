import type { Installation } from '../src/app/delar-application/console/sales-report/installation.ts';
import type { DealerRecord } from '../src/app/delar-application/onboarding/dealer-hierarchy/dealer-tree.ts';
import { openPaths } from '../src/app/services/server/open-paths.ts';
import type { Routes } from './routes.ts';
import { dateStamp, daysFromNow } from './stamp.ts';
import type { Dealer, World } from './world.ts';

/** Of the other states nobody has entered any. */
const rtoZones = {
  Karnataka: ['KA01 Koramangala', 'KA02 Rajajinagar', 'KA09 Mysuru West', 'KA19 Mangaluru'],
  Kerala: ['KL01 Thiruvananthapuram', 'KL07 Ernakulam'],
  'Tamil Nadu': ['TN01 Chennai Central', 'TN37 Coimbatore South', 'TN59 Madurai North'],
  Riyadh: ['Riyadh Central'],
  Johor: ['Johor Bahru'],
};

/** How dealers register others, see who is beneath them, and what was installed at their customers. */
export function dealerReports({ web }: Routes, world: World) {
  /** All within the last weeks. */
  const installed = new Map(
    world.vehicles.map(({ record }, i) => [record.vin, `${dateStamp(daysFromNow(-((i * 7) % 50)))} 10:24:00`]),
  );
  const firstData = (vin: string) => installed.get(vin) ?? `${dateStamp(new Date())} 09:00:00`;

  web.get('/global/getrtozones', () => rtoZones);

  web.post(openPaths.dealerCreation, ({ body }) => {
    const parent = world.dealerById(body.userId);
    if (!parent) return { message: 'Invalid User' };
    if (world.dealerById(body.delaarID)) return { message: 'User id already exists' };
    const { delaarID: id, password, dealerName: name } = body;
    const place = world.dealers.of('parentId', parent.id).length + 1;
    world.dealers.add({ id, password, name, suffix: `${parent.suffix}${place}`, companyId: id, parentId: parent.id });
    return { message: 'Dealer created successfully' };
  });

  web.get(openPaths.dealerHierarchy, ({ query }) => {
    const top = world.dealerById(query.userId);
    return top ? [top, ...beneath(top, world)].map(dealer => hierarchyRecord(dealer, world)) : [];
  });

  web.post('/device/installationreport', ({ body }) => {
    const { fromDate, toDate, suffix } = body;
    return world.companies
      .of('dealerId', world.dealer(suffix)?.id)
      .flatMap(company =>
        world.fleet(company.id).map(({ record }): Installation => {
          const device = world.device(record.imeiNo)!;
          return {
            CompanyId: company.id,
            CompanyName: company.name,
            InitialTrans: firstData(record.vin),
            LastTrans: record.lastUpdDate,
            Vin: record.vin,
            PlateNo: record.plateNo,
            ManufacturerName: device.manufacturer,
            ModelName: device.model,
            SimCardNo: world.sim(device.iccidNo)!.simNo1,
            Suffix: suffix,
            ContactNo: company.users[0]?.mobileNo ?? '',
            Fax: company.users[0]?.email ?? '',
            WarrantyExpiryDate: yearAfter(firstData(record.vin)),
            ExpiredDate: record.warrantyExpiryDate!,
          };
        }),
      )
      .filter(({ InitialTrans }) => InitialTrans >= fromDate && InitialTrans.slice(0, 10) <= toDate);
  });

  /** The plate stands under two keys, which different screens read. */
  web.get('/global/getlistofvehiclesinfo', ({ query }) =>
    world.fleet(query.companyId).map(({ record: { vin, plateNo, imeiNo, warrantyExpiryDate } }) => {
      const sim = world.sim(world.device(imeiNo)!.iccidNo)!.simNo1;
      const dop = firstData(vin).slice(0, 10);
      return { vin, plateNo, plateno: plateNo, imei: imeiNo, sim, dop, warrantyExpiryDate };
    }),
  );

  web.post(openPaths.subscriptionRenewal, ({ body }) => {
    const record = world.vehicle(world.device(body.imeiNo)?.vin)?.record;
    if (!record) return { message: 'This device is in no vehicle' };
    record.warrantyExpiryDate = yearAfter(body.todayDate);
    record.warrantyExpiry = record.warrantyExpiryDate > dateStamp(new Date());
    return { message: 'Subscription renewed successfully' };
  });
}

const yearAfter = (day: string) => `${Number(day.slice(0, 4)) + 1}${day.slice(4, 10)}`;

const beneath = ({ id }: Dealer, world: World): Dealer[] =>
  world.dealers.of('parentId', id).flatMap(dealer => [dealer, ...beneath(dealer, world)]);

function hierarchyRecord({ id, name, parentId = '' }: Dealer, { companies, devices }: World): DealerRecord {
  const own = devices.of('dealerId', id);
  return {
    dealerId: id,
    dealerName: name,
    parentId,
    companies: companies.of('dealerId', id).length,
    devices: own.length,
    stocks: own.filter(({ vin }) => !vin).length,
  };
}
