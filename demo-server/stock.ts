import { openPaths } from '../src/app/services/server/open-paths.ts';
import { addDevice } from './fleet.ts';
import { Content, type Routes } from './routes.ts';
import { escape } from './sms.ts';
import { dateStamp, stamp } from './stamp.ts';
import type { Dealer, Device, World } from './world.ts';

type StockRow = Record<
  'IMEI_NO' | 'SIM_NO' | 'SIM_NO2' | 'PROVIDER' | 'PROVIDER2' | 'MANUFACTURE' | 'DEALER_ID' | 'MODEL',
  string
>;

interface Transfer {
  fromDelar: string;
  toDelar: string;
  imeiNo: string[];
}

/** The stock of the dealers, and the vehicles that they hold. */
export function stock(routes: Routes, world: World) {
  devices(routes, world);
  inventory(routes, world);
  companyVehicles(routes, world);
  dealerVehicles(routes, world);
}

const dealerOf = (world: World, suffix: string) => world.dealers.find(dealer => dealer.suffix === suffix);
const below = (world: World, dealer?: Dealer) => world.dealers.filter(({ parentId }) => parentId === dealer?.id);
const byImei = (world: World) => new Map(world.devices.map(device => [device.imeiNo, device]));
const byIccid = (world: World) => new Map(world.sims.map(sim => [sim.iccidNo, sim]));
const byVin = (world: World) => new Map(world.vehicles.map(vehicle => [vehicle.record.vin, vehicle]));

function devices({ web }: Routes, world: World) {
  web.post<StockRow[]>('/global/comp/inventory', ({ body }) => {
    const known = byImei(world);
    return body.map(row => {
      const imei = row.IMEI_NO;
      if (!/^\d{15}$/.test(imei)) return { [imei]: 'Invalid IMEI' };
      if (known.has(imei)) return { [imei]: 'IMEI Already Exists' };
      const dealer = world.dealers.find(({ id }) => id === row.DEALER_ID) ?? world.dealers[0];
      const device = addDevice(world, dealer.id);
      const sim = world.sims.at(-1)!;
      Object.assign(device, { imeiNo: imei, manufacturer: row.MANUFACTURE, model: String(row.MODEL ?? '') });
      Object.assign(sim, {
        simNo1: row.SIM_NO,
        provider1: row.PROVIDER,
        simNo2: row.SIM_NO2,
        provider2: row.PROVIDER2,
      });
      known.set(imei, device);
      return { [imei]: 'Device Persisted' };
    });
  });

  web.post('/global/getImeiNoDetail', ({ body }) => {
    const dealer = dealerOf(world, body.suffix);
    const sims = byIccid(world);
    const holders = new Map((body.mode === 'stock' ? [dealer!] : below(world, dealer)).map(each => [each.id, each]));
    return world.devices.flatMap(device => {
      const holder = holders.get(device.dealerId);
      if (!holder || device.vin) return [];
      const record = {
        imei: device.imeiNo,
        simno: sims.get(device.iccidNo)!.simNo1,
        vltdsno: device.vltdNo,
        serialno: device.boxNo,
        slotno: device.slotNo,
      };
      const agencies = { dealer: holder.name, currentAgency: holder.suffix, previousAgency: body.suffix };
      return [body.mode === 'stock' ? record : { ...record, ...agencies }];
    });
  });

  web.get('/global/getdealerlist', ({ query }) =>
    below(world, dealerOf(world, query.suffix)).map(({ suffix, name }) => ({ id: Number(suffix), name })),
  );

  /** All or none: a list with a device that the giving dealer does not hold is refused. */
  web.post<Transfer>('/simcard/update/asset/manager', ({ body: { fromDelar, toDelar, imeiNo } }) => {
    const known = byImei(world);
    const moved = imeiNo.map(imei => known.get(imei));
    const to = dealerOf(world, toDelar);
    const givers = fromDelar === '---' ? below(world, to) : [dealerOf(world, fromDelar)];
    const isHeld = (device?: Device) => device && !device.vin && givers.some(giver => giver?.id === device.dealerId);
    if (!to || moved.length === 0) return { message: 'Error' };
    const wrong = moved.findIndex(device => !isHeld(device));
    if (wrong >= 0) return { message: `${imeiNo[wrong]} is not in stock` };
    moved.forEach(device => (device!.dealerId = to.id));
    return { message: 'updated' };
  });

  const counts = (dealer: Dealer) => {
    const vehicles = byVin(world);
    const held = world.devices.filter(({ dealerId }) => dealerId === dealer.id);
    const records = held.flatMap(({ vin }) => vehicles.get(vin ?? '')?.record ?? []);
    const offline = records.filter(({ status }) => ['No Transmission', 'Yet_to_transmit'].includes(status)).length;
    return {
      DealerName: dealer.name,
      TotalDevices: held.length,
      Stocks: held.length - records.length,
      Online: records.length - offline || '',
      Offline: offline,
      Expiry: records.filter(({ warrantyExpiryDate }) => warrantyExpiryDate! < dateStamp(new Date())).length,
    };
  };

  web.get('/global/getDealerStockList', ({ query }) => {
    const dealer = dealerOf(world, query.suffix);
    return [
      ...below(world, dealer).map(each => ({ ...counts(each), show: 'Yes' })),
      ...(dealer ? [{ ...counts(dealer), show: 'No' }] : []),
    ];
  });

  web.get(openPaths.dealerStock, ({ query }) =>
    below(world, dealerOf(world, query.suffix)).map(dealer => ({ id: dealer.suffix, ...counts(dealer) })),
  );
}

function inventory({ web, outside }: Routes, world: World) {
  const links = new Map<string, string>();
  const entries = new Map<string, Record<string, string>>();
  const comments = new Map<string, { date: string; userid: string; comment: string }[]>();
  const removed = new Set<string>();

  web.get('/sensorise/getIccidDetails', ({ query }) => {
    const dealer = world.dealers.find(({ companyId }) => companyId === query.companyid);
    const [sims, vehicles] = [byIccid(world), byVin(world)];
    return world.devices
      .filter(({ dealerId, imeiNo }) => dealerId === dealer?.id && !removed.has(imeiNo))
      .map(({ imeiNo, iccidNo, vin, slotNo }) => {
        const sim = sims.get(iccidNo)!;
        return {
          companyid: query.companyid,
          imeino: imeiNo,
          simcardno1: sim.simNo1,
          simcardno2: sim.simNo2,
          vehiclenumber: vehicles.get(vin ?? '')?.record.plateNo ?? '',
          createddate: dateStamp(new Date(Date.parse(sim.validUntil) - 2 * 365 * 86_400_000)),
          providername: dealer!.name,
          userid: dealer!.id,
          linkApi: links.get(imeiNo) ?? '',
          SlotNumber: slotNo,
          EsimProvider: sim.provider1,
          ExpiryDate: sim.validUntil,
          Comments: comments.get(imeiNo)?.[0].comment ?? '',
          ...entries.get(imeiNo),
        };
      });
  });

  web.post<{ imeiNo: string }[]>('/tracknow/generateBulkTrackNow', ({ body, headers }) => {
    const known = byImei(world);
    if (body.length === 0) return { message: 'error' };
    if (body.some(({ imeiNo }) => !known.has(imeiNo))) return { message: 'Invalid IMEI' };
    if (body.some(({ imeiNo }) => links.has(imeiNo))) return { message: 'Already Assined this IMEI' };
    for (const { imeiNo } of body) links.set(imeiNo, `http://${headers.host}/track/${imeiNo}`);
    return {};
  });
  outside.get(
    '/track/:imei',
    ({ params }) => new Content('text/html', `<link rel="icon" href="data:,"><p>Device ${escape(params.imei)}`),
  );

  web.post(openPaths.iccidEdit, ({ body: { imeino, companyid, ...change } }) => {
    if (!byImei(world).has(imeino)) return { message: 'Invalid IMEI' };
    const { Comments: comment, ...others } = change;
    entries.set(imeino, { ...entries.get(imeino), ...others });
    if (comment) {
      const userid = world.dealers.find(({ companyId }) => companyId === companyid)!.id;
      comments.set(imeino, [{ date: stamp(new Date()), userid, comment }, ...(comments.get(imeino) ?? [])]);
    }
    return { message: 'updated' };
  });
  web.get(openPaths.iccidComments, ({ query }) => comments.get(query.imeino) ?? []);
  web.post(openPaths.iccidRemoval, ({ body }) => {
    removed.add(body.imeino);
    return { message: 'removed' };
  });
}

/** The vehicles that a dealer's devices are fitted in. */
function fitted(world: World, dealers: (Dealer | undefined)[]) {
  const vehicles = byVin(world);
  return world.devices.flatMap(({ dealerId, vin, imeiNo }) => {
    const vehicle = vehicles.get(vin ?? '');
    return vehicle && dealers.some(dealer => dealer?.id === dealerId) ? [{ imeiNo, vehicle }] : [];
  });
}

function companyVehicles({ web }: Routes, world: World) {
  const former = new Map<string, string>();

  web.get('/global/getAssignVehicle', ({ query }) => {
    const dealer = dealerOf(world, query.dealerid);
    return {
      company: dealer?.companyId,
      vehicledetail: fitted(world, [dealer]).map(({ imeiNo, vehicle: { companyId, record } }) => ({
        companyId,
        plateNo: record.plateNo,
        imeiNo,
        status: companyId === dealer?.companyId ? 'Assigned' : '',
        vin: record.vin,
      })),
    };
  });

  web.post<string[]>('/global/saveAssignVehicle', ({ body, query }) => {
    const vehicles = byVin(world);
    const chosen = body.map(vin => vehicles.get(vin)!);
    if (chosen.some(({ companyId }) => companyId === query.companyid)) return { message: 'Vehicle Already Assigned' };
    for (const vehicle of chosen) {
      former.set(vehicle.record.vin, vehicle.companyId);
      vehicle.companyId = query.companyid;
    }
    return { message: 'Vehicle Assigned Successfully' };
  });

  web.delete<string[]>('/global/removeAssignedVehicle', ({ body, query }) => {
    const vehicles = byVin(world);
    const chosen = body.map(vin => vehicles.get(vin)!);
    if (chosen.some(({ companyId }) => companyId !== query.companyid)) return { message: 'Vehicle Not Assigned' };
    for (const vehicle of chosen) vehicle.companyId = former.get(vehicle.record.vin)!;
    return { message: 'Vehicle Removed Successfully' };
  });
}

function dealerVehicles({ web }: Routes, world: World) {
  /** The dealer whom each vehicle is assigned to. */
  const assigned = new Map<string, string>();

  const list = (userid: string, isWanted: (vin: string) => boolean, subDealer?: string) => {
    const own = world.dealers.find(({ id }) => id === userid);
    const dealers = subDealer ? [world.dealers.find(({ id }) => id === subDealer)] : [own, ...below(world, own)];
    return fitted(world, dealers)
      .filter(({ vehicle }) => isWanted(vehicle.record.vin))
      .map(({ imeiNo, vehicle: { companyId, record } }) => ({
        vin: record.vin,
        imei: imeiNo,
        plateno: record.plateNo,
        companyid: companyId,
      }));
  };

  web.get('/login/getSubDealer', ({ query }) =>
    below(
      world,
      world.dealers.find(({ companyId }) => companyId === query.companyid),
    ).map(({ id, name }) => ({ id, name })),
  );

  for (const path of ['/login/getAssignedVehicles', '/login/getAssignedCompanyVehicles']) {
    web.get(path, ({ query }) => list(query.userid, vin => assigned.get(vin) === query.userid, query.dealer));
  }
  for (const path of ['/login/getUnassignedVehicles', '/login/getUnassignedCompanyVehicles']) {
    web.get(path, ({ query }) => list(query.userid, vin => !assigned.has(vin), query.dealer));
  }

  web.post<{ vin: string; userId: string }[]>('/login/saveDealerVehicles', ({ body }) => {
    if (body.some(({ vin }) => assigned.has(vin))) return { message: 'Vehicle Already Assigned' };
    for (const { vin, userId } of body) assigned.set(vin, userId);
    return { message: 'Dealer Vehicle Assigned Successfully' };
  });

  web.post<{ vin: string }[]>('/login/DeleteDealerVehicles', ({ body }) => {
    for (const { vin } of body) assigned.delete(vin);
    return { message: 'Dealer Vehicle UnAssigned Successfully' };
  });
}
