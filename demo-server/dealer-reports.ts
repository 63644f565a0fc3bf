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
    const parent = world.dealers.find(({ id }) => id === body.userId);
    if (!parent) return { message: 'Invalid User' };
    if (world.dealers.some(({ id }) => id === body.delaarID)) return { message: 'User id already exists' };
    const { delaarID: id, password, dealerName: name } = body;
    const place = world.dealers.filter(({ parentId }) => parentId === parent.id).length + 1;
    world.dealers.push({ id, password, name, suffix: `${parent.suffix}${place}`, companyId: id, parentId: parent.id });
    return { message: 'Dealer created successfully' };
  });

  web.get(openPaths.dealerHierarchy, ({ query }) => {
    const top = world.dealers.find(({ id }) => id === query.userId);
    return top ? [top, ...beneath(top, world)].map(dealer => hierarchyRecord(dealer, world)) : [];
  });

  web.post('/device/installationreport', ({ body }) => {
    const { fromDate, toDate, suffix } = body;
    const dealer = world.dealers.find(dealer => dealer.suffix === suffix);
    const sims = new Map(world.sims.map(sim => [sim.iccidNo, sim]));
    return world.companies
      .filter(({ dealerId }) => dealerId === dealer?.id)
      .flatMap(company => {
        const vehicles = world.vehicles.filter(({ companyId }) => companyId === company.id);
        return vehicles.map(({ record }): Installation => {
          const device = world.devices.find(({ vin }) => vin === record.vin)!;
          return {
            CompanyId: company.id,
            CompanyName: company.name,
            InitialTrans: firstData(record.vin),
            LastTrans: record.lastUpdDate,
            Vin: record.vin,
            PlateNo: record.plateNo,
            ManufacturerName: device.manufacturer,
            ModelName: device.model,
            SimCardNo: sims.get(device.iccidNo)!.simNo1,
            Suffix: suffix,
            ContactNo: company.users[0]?.mobileNo ?? '',
            Fax: company.users[0]?.email ?? '',
            WarrantyExpiryDate: yearAfter(firstData(record.vin)),
            ExpiredDate: record.warrantyExpiryDate!,
          };
        });
      })
      .filter(({ InitialTrans }) => InitialTrans >= fromDate && InitialTrans.slice(0, 10) <= toDate);
  });

  /** The plate stands under two keys, which different screens read. */
  web.get('/global/getlistofvehiclesinfo', ({ query }) =>
    world.vehicles
      .filter(({ companyId }) => companyId === query.companyId)
      .map(({ record: { vin, plateNo, warrantyExpiryDate } }) => {
        const device = world.devices.find(device => device.vin === vin)!;
        const sim = world.sims.find(({ iccidNo }) => iccidNo === device.iccidNo)!.simNo1;
        const dop = firstData(vin).slice(0, 10);
        return { vin, plateNo, plateno: plateNo, imei: device.imeiNo, sim, dop, warrantyExpiryDate };
      }),
  );

  web.post(openPaths.subscriptionRenewal, ({ body }) => {
    const { vin } = world.devices.find(({ imeiNo }) => imeiNo === body.imeiNo) ?? {};
    const record = world.vehicles.find(vehicle => vehicle.record.vin === vin)?.record;
    if (!record) return { message: 'This device is in no vehicle' };
    record.warrantyExpiryDate = yearAfter(body.todayDate);
    record.warrantyExpiry = record.warrantyExpiryDate > dateStamp(new Date());
    return { message: 'Subscription renewed successfully' };
  });
}

const yearAfter = (day: string) => `${Number(day.slice(0, 4)) + 1}${day.slice(4, 10)}`;

const beneath = ({ id }: Dealer, world: World): Dealer[] =>
  world.dealers.filter(({ parentId }) => parentId === id).flatMap(dealer => [dealer, ...beneath(dealer, world)]);

function hierarchyRecord({ id, name, parentId = '' }: Dealer, { companies, devices }: World): DealerRecord {
  const own = devices.filter(({ dealerId }) => dealerId === id);
  return {
    dealerId: id,
    dealerName: name,
    parentId,
    companies: companies.filter(({ dealerId }) => dealerId === id).length,
    devices: own.length,
    stocks: own.filter(({ vin }) => !vin).length,
  };
}
