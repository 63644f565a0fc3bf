import type { Transfer } from '@app/delar-application/shared/dealers/stock-transfer';
import type { AssignableVehicles } from '@app/delar-application/stock/dealer-assign/dealer-assign.page';
import type { DealerStock } from '@app/delar-application/stock/dealer-stock-list/details.component';
import type { SubDealer, Vehicle } from '@app/delar-application/stock/dealer-vehicle-assign/dealer-vehicle-assign.page';
import type { Comment } from '@app/delar-application/stock/inventory-details/view-comments.component';
import type { StockDevice } from '@app/delar-application/stock/stocks/stocks.page';
import type { StockRow } from '@app/delar-application/stock/stock-uploader/stock-uploader.page';
import type { IccidDetail } from '@app/delar-application/stock/stock';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import { addDevice, giveDeviceToDealer, moveVehicle } from '../world/fleet.ts';
import { addComment } from '../world/services.ts';
import { Content, type Routes } from '../routes.ts';
import { escapeHtml } from '../escape-html.ts';
import { today } from '../dates.ts';
import type { Dealer, World } from '../world.ts';

/** Endpoints for managing dealers' stock, and for assigning vehicles to companies and dealers. */
export function stock(routes: Routes, world: World) {
  /** Links to public tracking pages, keyed by IMEI. */
  const trackNowLinks = new Map<string, string>();
  addStockUploadRoute(routes, world);
  addStockListRoutes(routes, world);
  addTransferRoute(routes, world);
  addInventoryRoutes(routes, world, trackNowLinks);
  addTrackNowRoutes(routes, world, trackNowLinks);
  addCompanyAssignmentRoutes(routes, world);
  addDealerAssignmentRoutes(routes, world);
}

/** Returns only a dealer's direct sub-dealers, not the ones further down the hierarchy. */
const listSubDealers = (world: World, dealer?: Dealer) => world.dealers.filterBy('parentId', dealer?.id);

function addStockUploadRoute({ web }: Routes, world: World) {
  /**
   * Adds the device from a spreadsheet row, unless the row is invalid. Returns the result text, which the app lists if
   * the device wasn't added.
   */
  const addStockDevice = (row: StockRow) => {
    if (!/^\d{15}$/.test(row.IMEI_NO)) return 'Invalid IMEI';
    if (world.device(row.IMEI_NO)) return 'IMEI Already Exists';
    // Empty dealer cells arrive as text such as "undefined". These devices go to the dealer who logged in last, because
    // the request doesn't say who sent it.
    const emptyCellTexts = ['', 'undefined', 'null'];
    const hasDealerId = !emptyCellTexts.includes(String(row.DEALER_ID));
    const dealer = hasDealerId ? world.dealerById(row.DEALER_ID) : world.findLastLoggedInDealer();
    if (!dealer) return 'Invalid Dealer Id';
    const device = {
      imeiNo: row.IMEI_NO,
      manufacturer: row.MANUFACTURE,
      model: String(row.MODEL ?? ''),
      dealerId: dealer.id,
    };
    const sim = { simNo1: row.SIM_NO, provider1: row.PROVIDER, simNo2: row.SIM_NO2, provider2: row.PROVIDER2 };
    addDevice(world, device, sim);
    return 'Device Persisted';
  };

  web.post<StockRow[]>('/global/comp/inventory', ({ body }) =>
    body.map(row => ({ [row.IMEI_NO]: addStockDevice(row) })),
  );
}

function addStockListRoutes({ web }: Routes, world: World) {
  const listStock = (dealer: Dealer): StockDevice[] =>
    world.devices
      .filterBy('dealerId', dealer.id)
      .filter(({ vin }) => !vin)
      .map(device => ({
        imei: device.imeiNo,
        simno: world.sim(device.iccidNo)!.simNo1,
        vltdsno: device.vltdNo,
        serialno: device.boxNo,
        slotno: device.slotNo,
      }));

  /**
   * In "stock" mode, returns the dealer's own stock. Otherwise, returns the stock of all direct sub-dealers, so that
   * the dealer can take devices back.
   */
  web.post<'suffix' | 'mode'>('/global/getImeiNoDetail', ({ body }): StockDevice[] => {
    const dealer = world.dealerByCode(body.suffix);
    if (body.mode === 'stock') return listStock(dealer!);
    return listSubDealers(world, dealer).flatMap(subDealer =>
      listStock(subDealer).map(device => ({
        ...device,
        dealer: subDealer.name,
        currentAgency: subDealer.code,
        previousAgency: body.suffix,
      })),
    );
  });

  web.get('/global/getdealerlist', ({ query }) =>
    listSubDealers(world, world.dealerByCode(query.suffix)).map(({ code, name }) => ({ id: Number(code), name })),
  );
  web.get('/global/getDealerStockList', ({ query }) => {
    const dealer = world.dealerByCode(query.suffix);
    if (!dealer) return [];
    return [
      ...listSubDealers(world, dealer).map(subDealer => ({ ...countDevices(world, subDealer), show: 'Yes' })),
      { ...countDevices(world, dealer), show: 'No' },
    ];
  });
}

function countDevices(world: World, dealer: Dealer): DealerStock {
  const devices = world.devices.filterBy('dealerId', dealer.id);
  const vehicles = devices.flatMap(({ vin }) => world.vehicle(vin)?.record ?? []);
  const offlineVehicles = vehicles.filter(({ status }) => ['No Transmission', 'Yet_to_transmit'].includes(status));
  const onlineCount = vehicles.length - offlineVehicles.length;
  const expiredVehicles = vehicles.filter(({ warrantyExpiryDate }) => warrantyExpiryDate! < today());
  return {
    DealerName: dealer.name,
    TotalDevices: devices.length,
    Stocks: devices.length - vehicles.length,
    Online: onlineCount === 0 ? '' : onlineCount,
    Offline: offlineVehicles.length,
    Expiry: expiredVehicles.length,
  };
}

function addTransferRoute({ web }: Routes, world: World) {
  web.post<Transfer>('/simcard/update/asset/manager', ({ body: { fromDelar, toDelar, imeiNo: imeis } }) => {
    const receiver = world.dealerByCode(toDelar);
    if (!receiver || !imeis.length) return { message: 'Error' };
    // When a dealer takes devices back, the app may send "---" as the sender. The devices can then come from any direct
    // sub-dealer.
    const hasSender = fromDelar !== '---';
    const senders = hasSender ? [world.dealerByCode(fromDelar)] : listSubDealers(world, receiver);
    const isInStock = (imei: string) => {
      const device = world.device(imei);
      return device && !device.vin && senders.some(sender => sender?.id === device.dealerId);
    };

    // All or nothing: if one device can't be transferred, reject the whole list.
    const invalidImei = imeis.find(imei => !isInStock(imei));
    if (invalidImei !== undefined) return { message: `${invalidImei} is not in stock` };
    for (const imei of imeis) giveDeviceToDealer(world, world.device(imei)!, receiver.id);
    return { message: 'updated' };
  });
}

function addInventoryRoutes({ web }: Routes, world: World, trackNowLinks: Map<string, string>) {
  web.get('/sensorise/getIccidDetails', ({ query }) => {
    const dealer = world.dealers.findBy('companyId', query.companyid);
    if (!dealer) return [];
    return world.devices
      .filterBy('dealerId', dealer.id)
      .filter(({ isRemovedFromInventory }) => !isRemovedFromInventory)
      .map((device): IccidDetail => {
        const sim = world.sim(device.iccidNo)!;
        return {
          companyid: query.companyid,
          imeino: device.imeiNo,
          simcardno1: sim.simNo1,
          simcardno2: sim.simNo2,
          vehiclenumber: world.vehicle(device.vin)?.record.plateNo ?? '',
          createddate: world.simOrders.findBy('orderNo', sim.orderNo)?.date ?? '',
          providername: dealer.name,
          userid: dealer.id,
          linkApi: trackNowLinks.get(device.imeiNo) ?? '',
          SlotNumber: device.slotNo,
          EsimProvider: sim.provider1,
          ExpiryDate: sim.validUntil,
          Comments: device.comments.at(-1)?.text ?? '',
        };
      });
  });

  web.post<Pick<IccidDetail, 'imeino' | 'companyid'> & Partial<IccidDetail>>(serverPaths.iccidEdit, ({ body }) => {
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
  web.get(serverPaths.iccidComments, ({ query }): Comment[] => {
    const comments = world.device(query.imeino)?.comments ?? [];
    return comments.map(({ date, createdBy, text }) => ({ date, userid: createdBy, comment: text })).reverse();
  });
  web.post<'imeino'>(serverPaths.iccidRemoval, ({ body }) => {
    const device = world.device(body.imeino);
    if (!device) return { message: 'Invalid IMEI' };
    device.isRemovedFromInventory = true;
    return { message: 'removed' };
  });
}

function addTrackNowRoutes({ web, thirdParty }: Routes, world: World, trackNowLinks: Map<string, string>) {
  web.post<{ imeiNo: string }[]>('/tracknow/generateBulkTrackNow', ({ body, headers }) => {
    if (!body.length) return { message: 'error' };
    if (body.some(({ imeiNo }) => !world.device(imeiNo))) return { message: 'Invalid IMEI' };
    if (body.some(({ imeiNo }) => trackNowLinks.has(imeiNo))) return { message: 'Already Assined this IMEI' };
    for (const { imeiNo } of body) trackNowLinks.set(imeiNo, `http://${headers.host}/track/${imeiNo}`);
    return {};
  });
  thirdParty.get(
    '/track/:imei',
    ({ params }) => new Content('text/html', `<link rel="icon" href="data:,"><p>Device ${escapeHtml(params.imei)}`),
  );
}

/** Returns the vehicles that the dealers' devices are installed in. */
const listVehicles = (world: World, dealers: (Dealer | undefined)[]) =>
  dealers
    .flatMap(dealer => world.devices.filterBy('dealerId', dealer?.id))
    .flatMap(({ vin }) => world.vehicle(vin) ?? []);

/** Endpoints for moving customers' vehicles to the dealer's own company, and back again. */
function addCompanyAssignmentRoutes({ web }: Routes, world: World) {
  /** The company that each vehicle was taken from, keyed by VIN. We need this to move the vehicle back. */
  const originalCompanyIds = new Map<string, string>();

  web.get('/global/getAssignVehicle', ({ query }): AssignableVehicles => {
    const dealerCode = query.dealerid;
    const dealer = world.dealerByCode(dealerCode);
    return {
      company: dealer?.companyId ?? '',
      vehicledetail: listVehicles(world, [dealer]).map(({ companyId, record }) => ({
        companyId,
        plateNo: record.plateNo,
        imeiNo: record.imeiNo,
        status: companyId === dealer?.companyId ? 'Assigned' : '',
        vin: record.vin,
      })),
    };
  });

  web.post<string[]>('/global/saveAssignVehicle', ({ body: vins, query }) => {
    const vehicles = vins.flatMap(vin => world.vehicle(vin) ?? []);
    if (vehicles.length < vins.length) return { message: 'Vehicle Not Available' };
    const isAlreadyAssigned = vehicles.some(({ companyId }) => companyId === query.companyid);
    if (isAlreadyAssigned) return { message: 'Vehicle Already Assigned' };
    for (const vehicle of vehicles) {
      originalCompanyIds.set(vehicle.record.vin, vehicle.companyId);
      moveVehicle(world, vehicle, query.companyid);
    }
    return { message: 'Vehicle Assigned Successfully' };
  });

  web.delete<string[]>('/global/removeAssignedVehicle', ({ body: vins, query }) => {
    const isAssigned = (vin: string) =>
      originalCompanyIds.has(vin) && world.vehicle(vin)?.companyId === query.companyid;
    if (!vins.every(isAssigned)) return { message: 'Vehicle Not Assigned' };
    for (const vin of vins) moveVehicle(world, world.vehicle(vin)!, originalCompanyIds.get(vin)!);
    return { message: 'Vehicle Removed Successfully' };
  });
}

/** Endpoints for assigning vehicles to dealers. The vehicles still belong to the same company afterwards. */
function addDealerAssignmentRoutes({ web }: Routes, world: World) {
  const dealerIdsByVin = new Map<string, string>();

  web.get('/login/getSubDealer', ({ query }): SubDealer[] =>
    listSubDealers(world, world.dealers.findBy('companyId', query.companyid)).map(({ id, name }) => ({ id, name })),
  );

  /**
   * Returns a sub-dealer's vehicles. Without a `subDealerId`, returns the vehicles of the user and all direct
   * sub-dealers.
   */
  const listDealerVehicles = (userId: string, subDealerId?: string) => {
    const user = world.dealerById(userId);
    const dealers = subDealerId ? [world.dealerById(subDealerId)] : [user, ...listSubDealers(world, user)];
    return listVehicles(world, dealers).map(({ companyId, record }): Vehicle => ({
      vin: record.vin,
      imei: record.imeiNo,
      plateNo: record.plateNo,
      companyId,
    }));
  };
  for (const path of ['/login/getAssignedVehicles', '/login/getAssignedCompanyVehicles']) {
    web.get(path, ({ query: { userid, dealer } }) =>
      listDealerVehicles(userid, dealer).filter(({ vin }) => dealerIdsByVin.get(vin) === userid),
    );
  }
  for (const path of ['/login/getUnassignedVehicles', '/login/getUnassignedCompanyVehicles']) {
    web.get(path, ({ query: { userid, dealer } }) =>
      listDealerVehicles(userid, dealer).filter(({ vin }) => !dealerIdsByVin.has(vin)),
    );
  }

  web.post<{ vin: string; userId: string }[]>('/login/saveDealerVehicles', ({ body }) => {
    if (body.some(({ vin }) => dealerIdsByVin.has(vin))) return { message: 'Vehicle Already Assigned' };
    for (const { vin, userId } of body) dealerIdsByVin.set(vin, userId);
    return { message: 'Dealer Vehicle Assigned Successfully' };
  });
  web.post<{ vin: string }[]>('/login/DeleteDealerVehicles', ({ body }) => {
    for (const { vin } of body) dealerIdsByVin.delete(vin);
    return { message: 'Dealer Vehicle UnAssigned Successfully' };
  });
}
