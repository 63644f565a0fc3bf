import type { Transfer } from '@app/delar-application/shared/dealers/stock-transfer';
import type { HeldVehicles } from '@app/delar-application/stock/dealer-assign/dealer-assign.page';
import type { DealerStock } from '@app/delar-application/stock/dealer-stock-list/details.component';
import type { SubDealer, Vehicle } from '@app/delar-application/stock/dealer-vehicle-assign/dealer-vehicle-assign.page';
import type { Comment } from '@app/delar-application/stock/inventory-details/view-comments.component';
import type { StockDevice } from '@app/delar-application/stock/stocks/stocks.page';
import type { StockRow } from '@app/delar-application/stock/stock-uploader/stock-uploader.page';
import type { IccidDetail } from '@app/delar-application/stock/stock';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import { addDevice, giveDeviceToDealer, moveVehicle } from '../world/fleet.ts';
import { addComment } from '../world/services.ts';
import { Content, type Routes } from '../routes.ts';
import { escapeHtml } from '../escape-html.ts';
import { formatDate } from '../dates.ts';
import type { Dealer, Device, World } from '../world.ts';

/** The stock of the dealers, and the vehicles that they hold. */
export function stock(routes: Routes, world: World) {
  devices(routes, world);
  inventory(routes, world);
  companyVehicles(routes, world);
  dealerVehicles(routes, world);
}

const below = (world: World, dealer?: Dealer) => world.dealers.filterBy('parentId', dealer?.id);

function devices({ web }: Routes, world: World) {
  web.post<StockRow[]>('/global/comp/inventory', ({ body }) =>
    body.map(row => {
      const imei = row.IMEI_NO;
      if (!/^\d{15}$/.test(imei)) return { [imei]: 'Invalid IMEI' };
      if (world.device(imei)) return { [imei]: 'IMEI Already Exists' };
      const dealer = /^(undefined|null)?$/.test(row.DEALER_ID) ? world.lastLoggedInDealer() : world.dealerById(row.DEALER_ID);
      if (!dealer) return { [imei]: 'Invalid Dealer Id' };
      addDevice(
        world,
        { imeiNo: imei, manufacturer: row.MANUFACTURE, model: String(row.MODEL ?? ''), dealerId: dealer.id },
        { simNo1: row.SIM_NO, provider1: row.PROVIDER, simNo2: row.SIM_NO2, provider2: row.PROVIDER2 },
      );
      return { [imei]: 'Device Persisted' };
    }),
  );

  web.post<'suffix' | 'mode'>('/global/getImeiNoDetail', ({ body }): StockDevice[] => {
    const dealer = world.dealerBySuffix(body.suffix);
    const inStock = ({ id }: Dealer) =>
      world.devices
        .filterBy('dealerId', id)
        .filter(({ vin }) => !vin)
        .map(device => ({
          imei: device.imeiNo,
          simno: world.sim(device.iccidNo)!.simNo1,
          vltdsno: device.vltdNo,
          serialno: device.boxNo,
          slotno: device.slotNo,
        }));
    if (body.mode === 'stock') return inStock(dealer!);
    return below(world, dealer).flatMap(holder => {
      const agencies = { dealer: holder.name, currentAgency: holder.suffix, previousAgency: body.suffix };
      return inStock(holder).map(record => ({ ...record, ...agencies }));
    });
  });

  web.get('/global/getdealerlist', ({ query }) =>
    below(world, world.dealerBySuffix(query.suffix)).map(({ suffix, name }) => ({ id: Number(suffix), name })),
  );

  /** All or none: a list with a device that the giving dealer does not hold is refused. */
  web.post<Transfer>('/simcard/update/asset/manager', ({ body: { fromDelar, toDelar, imeiNo } }) => {
    const moved = imeiNo.map(imei => world.device(imei));
    const to = world.dealerBySuffix(toDelar);
    const givers = fromDelar === '---' ? below(world, to) : [world.dealerBySuffix(fromDelar)];
    const isHeld = (device?: Device) => device && !device.vin && givers.some(giver => giver?.id === device.dealerId);
    if (!to || moved.length === 0) return { message: 'Error' };
    const wrong = moved.findIndex(device => !isHeld(device));
    if (wrong >= 0) return { message: `${imeiNo[wrong]} is not in stock` };
    moved.forEach(device => giveDeviceToDealer(world, device!, to.id));
    return { message: 'updated' };
  });

  const counts = (dealer: Dealer): DealerStock => {
    const held = world.devices.filterBy('dealerId', dealer.id);
    const records = held.flatMap(({ vin }) => world.vehicle(vin)?.record ?? []);
    const offline = records.filter(({ status }) => ['No Transmission', 'Yet_to_transmit'].includes(status)).length;
    return {
      DealerName: dealer.name,
      TotalDevices: held.length,
      Stocks: held.length - records.length,
      Online: records.length - offline || '',
      Offline: offline,
      Expiry: records.filter(({ warrantyExpiryDate }) => warrantyExpiryDate! < formatDate(new Date())).length,
    };
  };

  web.get('/global/getDealerStockList', ({ query }) => {
    const dealer = world.dealerBySuffix(query.suffix);
    return [
      ...below(world, dealer).map(each => ({ ...counts(each), show: 'Yes' })),
      ...(dealer ? [{ ...counts(dealer), show: 'No' }] : []),
    ];
  });
}

function inventory({ web, thirdParty }: Routes, world: World) {
  const links = new Map<string, string>();

  web.get('/sensorise/getIccidDetails', ({ query }) => {
    const dealer = world.dealers.findBy('companyId', query.companyid);
    return world.devices
      .filterBy('dealerId', dealer?.id)
      .filter(({ isRemovedFromInventory }) => !isRemovedFromInventory)
      .map(({ imeiNo, iccidNo, vin, slotNo, comments }): IccidDetail => {
        const sim = world.sim(iccidNo)!;
        return {
          companyid: query.companyid,
          imeino: imeiNo,
          simcardno1: sim.simNo1,
          simcardno2: sim.simNo2,
          vehiclenumber: world.vehicle(vin)?.record.plateNo ?? '',
          createddate: world.simOrders.findBy('orderNo', sim.orderNo)?.date ?? '',
          providername: dealer!.name,
          userid: dealer!.id,
          linkApi: links.get(imeiNo) ?? '',
          SlotNumber: slotNo,
          EsimProvider: sim.provider1,
          ExpiryDate: sim.validUntil,
          Comments: comments.at(-1)?.text ?? '',
        };
      });
  });

  web.post<{ imeiNo: string }[]>('/tracknow/generateBulkTrackNow', ({ body, headers }) => {
    if (body.length === 0) return { message: 'error' };
    if (body.some(({ imeiNo }) => !world.device(imeiNo))) return { message: 'Invalid IMEI' };
    if (body.some(({ imeiNo }) => links.has(imeiNo))) return { message: 'Already Assined this IMEI' };
    for (const { imeiNo } of body) links.set(imeiNo, `http://${headers.host}/track/${imeiNo}`);
    return {};
  });
  thirdParty.get(
    '/track/:imei',
    ({ params }) => new Content('text/html', `<link rel="icon" href="data:,"><p>Device ${escapeHtml(params.imei)}`),
  );

  web.post<Pick<IccidDetail, 'imeino' | 'companyid'> & Partial<IccidDetail>>(openPaths.iccidEdit, ({ body }) => {
    const device = world.device(body.imeino);
    if (!device) return { message: 'Invalid IMEI' };
    const sim = world.sim(device.iccidNo)!;
    const dealer = world.dealers.findBy('companyId', body.companyid)!;
    device.slotNo = body.SlotNumber ?? device.slotNo;
    sim.provider1 = body.EsimProvider ?? sim.provider1;
    sim.validUntil = body.ExpiryDate ?? sim.validUntil;
    if (body.Comments) addComment(world, device, body.Comments, dealer.id);
    return { message: 'updated' };
  });
  web.get(openPaths.iccidComments, ({ query }): Comment[] =>
    (world.device(query.imeino)?.comments ?? [])
      .map(({ date, createdBy, text }) => ({ date, userid: createdBy, comment: text }))
      .reverse(),
  );
  web.post<'imeino'>(openPaths.iccidRemoval, ({ body }) => {
    const device = world.device(body.imeino);
    if (!device) return { message: 'Invalid IMEI' };
    device.isRemovedFromInventory = true;
    return { message: 'removed' };
  });
}

/** The vehicles that a dealer's devices are fitted in. */
function fitted(world: World, dealers: (Dealer | undefined)[]) {
  const held = dealers.flatMap(dealer => world.devices.filterBy('dealerId', dealer?.id));
  return held.flatMap(({ vin, imeiNo }) => {
    const vehicle = world.vehicle(vin);
    return vehicle ? [{ imeiNo, vehicle }] : [];
  });
}

function companyVehicles({ web }: Routes, world: World) {
  const former = new Map<string, string>();

  web.get('/global/getAssignVehicle', ({ query }): HeldVehicles => {
    const dealer = world.dealerBySuffix(query.dealerid);
    return {
      company: dealer?.companyId ?? '',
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
    const chosen = body.flatMap(vin => world.vehicle(vin) ?? []);
    if (chosen.length < body.length) return { message: 'Vehicle Not Available' };
    if (chosen.some(({ companyId }) => companyId === query.companyid)) return { message: 'Vehicle Already Assigned' };
    for (const vehicle of chosen) {
      former.set(vehicle.record.vin, vehicle.companyId);
      moveVehicle(world, vehicle, query.companyid);
    }
    return { message: 'Vehicle Assigned Successfully' };
  });

  web.delete<string[]>('/global/removeAssignedVehicle', ({ body, query }) => {
    if (body.some(vin => !former.has(vin) || world.vehicle(vin)?.companyId !== query.companyid))
      return { message: 'Vehicle Not Assigned' };
    for (const vin of body) moveVehicle(world, world.vehicle(vin)!, former.get(vin)!);
    return { message: 'Vehicle Removed Successfully' };
  });
}

function dealerVehicles({ web }: Routes, world: World) {
  /** The dealer whom each vehicle is assigned to. */
  const assigned = new Map<string, string>();

  const list = (userid: string, isWanted: (vin: string) => boolean, subDealer?: string): Vehicle[] => {
    const own = world.dealerById(userid);
    const dealers = subDealer ? [world.dealerById(subDealer)] : [own, ...below(world, own)];
    return fitted(world, dealers)
      .filter(({ vehicle }) => isWanted(vehicle.record.vin))
      .map(({ imeiNo, vehicle: { companyId, record } }) => ({
        vin: record.vin,
        imei: imeiNo,
        plateNo: record.plateNo,
        companyId,
      }));
  };

  web.get('/login/getSubDealer', ({ query }): SubDealer[] =>
    below(world, world.dealers.findBy('companyId', query.companyid)).map(({ id, name }) => ({ id, name })),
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
