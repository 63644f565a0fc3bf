/*
 * Follows devices with Sensorise cards from purchase to activation: cards are bought under a
 * purchase order, built into devices, packed into boxes, sold to dealers on invoices and finally
 * activated. The steps are linked by shared numbers instead of direct references: a card carries
 * its order number, a device its ICCID and box number, and a box its invoice number. Each step
 * checks the result of the one before it, so a card must belong to the chosen order before it goes
 * into a device. Most data lives in the world, but the provider's card statuses, the manufacturing
 * runs and the next box number are kept in the route functions and start afresh whenever the
 * routes are added.
 */
import type {
  MadeDevice,
  PairedCard,
} from '@app/delar-application/sensorise-supply/manufacture-detail/manufacture-detail.page';
import type { PackedDevice } from '@app/delar-application/sensorise-supply/packed-device';
import type { NewProviderBox } from '@app/delar-application/sensorise-supply/production-details/add-production.component';
import type { ProviderBox } from '@app/delar-application/sensorise-supply/production-details/production-details.page';
import type {
  BoughtCard,
  ProviderCard,
} from '@app/delar-application/sensorise-supply/purchase-detail/purchase-detail.page';
import type { NewProviderSale } from '@app/delar-application/sensorise-supply/sales-detail/add-sale.component';
import type { ProviderSale } from '@app/delar-application/sensorise-supply/sales-detail/sales-detail.page';
import type { SoldDevice } from '@app/delar-application/sensorise-supply/sales-detail/view-serial-details.component';
import type {
  ActivatableDevice,
  ActivationRequest,
} from '@app/delar-application/shared/service-requests/provider-activation';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { addSim, deviceModels, getNextVltdNo } from '../world/fleet.ts';
import { findActivation, getCardStatus, requestService } from '../world/services.ts';
import { listBoughtDevices, findBoxError, deliverBoxes, packBox } from '../world/supply.ts';
import type { Device, SimCardOrder, Sim, World } from '../world.ts';

/** Adds the routes for making devices with Sensorise cards, selling them to dealers and activating them. */
export function sensoriseSupply(routes: Routes, world: World) {
  addPurchaseRoutes(routes, world);
  addManufactureRoutes(routes, world);
  addBoxRoutes(routes, world);
  addSalesRoutes(routes, world);
  addActivationRoutes(routes, world);
}

/** Returns the SIM cards that a company bought, each with its purchase order. */
const listBoughtSims = (world: World, companyId: string) =>
  world.simOrders
    .filterBy('companyId', companyId)
    .flatMap(order => world.sims.filterBy('orderNo', order.orderNo).map(sim => ({ order, sim })));

/** What the provider knows about a card: its state and its latest service request (SR). */
type ProviderStatus = Pick<ProviderCard, 'cardstate' | 'cardstatus' | 'lastsraction' | 'lastsrproduct' | 'lastsrdate'>;

/**
 * Used for cards that have no entry in the statuses, such as those that aren't in a device yet.
 */
const unknownStatus: ProviderStatus = {
  cardstate: '',
  cardstatus: '',
  lastsraction: '',
  lastsrproduct: '',
  lastsrdate: '',
};

/**
 * Serves the bought cards with two kinds of data: dates are read from the world on each request,
 * while the provider's status comes from the last refresh. A card can thus show an activation date
 * and still have the state "Requested" until the next refresh.
 */
function addPurchaseRoutes({ web }: Routes, world: World) {
  /** Card statuses as of the last refresh, keyed by ICCID. */
  const statuses = new Map<string, ProviderStatus>();
  // Fills the map once at the start, so that cards in the initial data have a status before anyone
  // asks for a refresh.
  refreshProviderStatuses(world, statuses);

  // The activation is found through the device that holds the card, so a card without a device has
  // no activation date.
  const toProviderCard = (order: SimCardOrder, sim: Sim): ProviderCard => {
    const device = world.devices.findBy('iccidNo', sim.iccidNo);
    const activation = findActivation(world, device?.imeiNo);
    return {
      orderno: order.orderNo,
      orderdate: order.date,
      orderquantity: order.quantity,
      iccidno: sim.iccidNo,
      sim1: sim.simNo1,
      sim2: sim.simNo2,
      commercialactivationdate: activation?.activationDate ?? '',
      cardenddate: sim.validUntil,
      ...(statuses.get(sim.iccidNo) ?? unknownStatus),
    };
  };
  web.get('/sensorise/getSensorisePurchaseAll', ({ query }) =>
    listBoughtSims(world, query.companyid).map(({ order, sim }) => toProviderCard(order, sim)),
  );

  web.post<BoughtCard[]>('/sensorise/saveSensorisePurchase', ({ query, body }) => {
    if (world.simOrders.findBy('orderNo', query.orderno)) return { message: 'Purchase Order No Already Exists' };
    const iccids = body.map(({ iccidno1 }) => iccidno1);
    // Finds ICCIDs that already exist as well as repeats within the upload. For A, B, A, the third
    // item has index 2 but `indexOf` returns 0, so A is reported. This runs before the order is
    // added, so a refused upload changes nothing.
    const duplicateIccid = iccids.find((iccid, i) => world.sim(iccid) || iccids.indexOf(iccid) < i);
    if (duplicateIccid) return { message: `ICCID ${duplicateIccid} Already Exists` };

    const [{ createdby }] = body;
    world.simOrders.add({
      id: String(world.simOrders.length + 1),
      orderNo: query.orderno,
      companyId: query.companyid,
      provider: 'Sensorise',
      date: query.orderdate,
      amount: '',
      quantity: query.orderquantity,
      createdBy: createdby,
      documentPath: null,
      payments: [],
    });
    // The cards carry the order number, which is how `listBoughtSims` finds them again.
    for (const iccidNo of iccids) addSim(world, { iccidNo, orderNo: query.orderno, createdBy: createdby });
    return { message: 'Purchase Saved Successfully' };
  });

  web.get('/sensorise/passwordAuthentication', ({ query }) => ({
    message: query.password === 'sr-demo' ? 'correct password' : 'Incorrect Password',
  }));
  web.get('/sensorise/updateSensoriseSRStatus', () => {
    refreshProviderStatuses(world, statuses);
    return { message: 'SR Status Updated Successfully' };
  });
}

/**
 * Takes a snapshot of the latest service of each device and stores it under the device's card.
 * Existing entries are overwritten, and devices without any service are skipped, so their entry
 * stays as it was.
 */
function refreshProviderStatuses(world: World, statuses: Map<string, ProviderStatus>) {
  for (const device of world.devices) {
    const lastService = world.deviceServices.filterBy('imeiNo', device.imeiNo).at(-1);
    if (!lastService) continue;
    const { kind, validity, date } = lastService.request;
    // Activations are reported as "ca", whereas other kinds keep their own name, such as "topup".
    const actionName = kind === 'activation' ? 'ca' : kind;
    statuses.set(device.iccidNo, {
      cardstate: lastService.activationDate ? 'Activated' : 'Requested',
      cardstatus: getCardStatus(world, device),
      lastsraction: actionName,
      lastsrproduct: validity,
      lastsrdate: date,
    });
  }
}

/**
 * These values are entered once per run and shared by all devices made in it.
 */
type ManufacturingRun = Pick<MadeDevice, 'mfgslot' | 'mfgquantity' | 'mfgdate' | 'mfgunit'>;

/** Adds the routes for manufacturing runs, in which SIM cards are built into devices. */
function addManufactureRoutes({ web }: Routes, world: World) {
  /**
   * The manufacturing run that each device was made in, keyed by IMEI. Devices that were added in another way, such as
   * those in the initial data, have none.
   */
  const runsByImei = new Map<string, ManufacturingRun>();
  // Finds the purchase order through the device's card. Devices without a recorded run get slot 1
  // and take their quantity and date from that order.
  const toMadeDevice = ({ iccidNo, imeiNo, vltdNo }: Device): MadeDevice => {
    const order = world.simOrders.findBy('orderNo', world.sim(iccidNo)?.orderNo);
    const manufacturingRun = runsByImei.get(imeiNo) ?? {
      mfgslot: '1',
      mfgquantity: order?.quantity ?? '',
      mfgdate: order?.date ?? '',
      mfgunit: 'PLANT A',
    };
    return { orderno: order?.orderNo ?? '', iccidno: iccidNo, imei: imeiNo, vltdsno: vltdNo, ...manufacturingRun };
  };

  web.get('/sensorise/getPurchase', ({ query }) =>
    world.simOrders.filterBy('companyId', query.companyid).map(({ orderNo }) => orderNo),
  );
  web.get('/sensorise/getMFGUnit', () => ['PLANT A', 'Plant b']);
  // Cards that haven't been built into a device yet are left out: the empty array makes `flatMap`
  // skip them.
  web.get('/sensorise/getSensoriseManufactureAll', ({ query }) =>
    listBoughtSims(world, query.companyid)
      .flatMap(({ sim }) => world.devices.findBy('iccidNo', sim.iccidNo) ?? [])
      .map(toMadeDevice),
  );
  // Returns the device's details only if it exists and isn't in a box yet. Otherwise, the response
  // has just a message.
  web.get('/sensorise/getSingleSensoriseManufactureByImei', ({ query }) => {
    const device = world.device(query.imei);
    if (!device) return { message: 'Invalid IMEI' };
    return isPacked(world, device) ? { message: 'IMEI Already Exists' } : toMadeDevice(device);
  });

  web.post<PairedCard[]>('/sensorise/saveSensoriseManufacture', ({ query, body }) => {
    // The card must come from the chosen order, which also rules out unknown ICCIDs, and neither
    // the card nor the IMEI may be in use by an existing device.
    const findCardError = ({ iccidno1, imei }: PairedCard) => {
      if (world.sim(iccidno1)?.orderNo !== query.orderno) return `Invalid ICCID Number ${iccidno1}`;
      if (world.devices.findBy('iccidNo', iccidno1)) return `ICCID ${iccidno1} Already Exists`;
      return world.device(imei) ? `IMEI ${imei} Already Exists` : undefined;
    };
    // Every pair is checked before the first device is added, so one bad pair stops the whole run.
    // Only the first error is reported.
    const cardError = body.map(findCardError).find(Boolean);
    if (cardError) return { message: cardError };

    const { mfgquantity, mfgdate, mfgunit } = query;
    // The map has one entry per device, not per run, so slot numbers can skip but still increase
    // as devices are added. The first run gets 2, because 1 is the default in `toMadeDevice`. If
    // that run makes three devices, the next one gets 5.
    const unusedSlotNo = String(runsByImei.size + 2);
    const manufacturingRun = { mfgslot: unusedSlotNo, mfgquantity, mfgdate, mfgunit };
    for (const { iccidno1, imei } of body) {
      // New devices belong to the manufacturer and start out as the first model. Packing them sets
      // the model that was chosen for the box.
      world.devices.add({
        ...deviceModels[0],
        imeiNo: imei,
        iccidNo: iccidno1,
        vltdNo: getNextVltdNo(world),
        dealerId: manufacturerId,
        boxNo: '',
        slotNo: '',
        comments: [],
      });
      runsByImei.set(imei, manufacturingRun);
    }
    return { message: 'Manufacture Saved Successfully' };
  });
}

/**
 * A box number on the device isn't enough: a box with that number must exist as well.
 */
const isPacked = (world: World, { boxNo }: Device) => !!world.boxes.findBy('boxNo', boxNo);

/**
 * Devices are packed under a box number that the app calls a serial number. Quantities are counted
 * from the devices that carry the box number.
 */
function addBoxRoutes({ web }: Routes, world: World) {
  web.get('/sensorise/getSensoriseProductionAll', ({ query }) =>
    world.boxes.filterBy('companyId', query.companyid).map((box): ProviderBox => ({
      serialno: box.boxNo,
      qty: world.devices.filterBy('boxNo', box.boxNo).length,
      date: box.packedAt,
    })),
  );
  web.get('/sensorise/getSensoriseProductionDetail', ({ query }) =>
    world.devices.filterBy('boxNo', query.serialno).map(({ iccidNo, imeiNo, vltdNo }): PackedDevice => ({
      imei: imeiNo,
      iccidno: iccidNo,
      vltdsno: vltdNo,
    })),
  );

  let nextBoxNo = 200_100;
  // Each call uses up a number, even if no box is saved with it: the first call returns 200100 and
  // the next one 200101.
  web.get('/sensorise/generateSerialno', () => nextBoxNo++);
  web.get('/sensorise/getModel', () => deviceModels.map(({ model }) => model));

  web.post<NewProviderBox>('/sensorise/saveSensoriseProduction', ({ body }) => {
    // `generateSerialno` hands out numbers, but box numbers are compared as strings, so 200100 has
    // to become "200100". A missing number becomes an empty string, which is refused below.
    const boxNo = String(body.serialno ?? '');
    const isBoxNoTaken = !!world.boxes.findBy('boxNo', boxNo);
    const canBePacked = ({ imei }: { imei: string }) => {
      const device = world.device(imei);
      return device && !isPacked(world, device);
    };
    // A single unknown or already packed device refuses the whole box. This must come before the
    // models are changed, because that isn't undone.
    if (!boxNo || isBoxNoTaken || !body.salesdetail.every(canBePacked)) return { message: 'Production Not Saved' };

    const devices = body.salesdetail.map(({ imei }) => world.device(imei)!);
    for (const device of devices) device.model = body.devicemodel;
    packBox(world, devices, { boxNo, companyId: body.companyid, packedBy: body.createdby });
    return { message: 'Production Saved Successfully' };
  });
}

function addSalesRoutes({ web }: Routes, world: World) {
  web.get('/sensorise/getDealer', () => world.dealers.map(({ id }) => id).filter(id => id !== manufacturerId));
  // Invoices don't record the selling company, so it's taken from the first box found on the
  // invoice. There is one row per delivery: an invoice with deliveries of 10 and 5 devices appears
  // twice.
  web.get('/sensorise/getSensoriseSalesAll', ({ query }) =>
    world.salesInvoices
      .filter(({ invoiceNo }) => world.boxes.findBy('invoiceNo', invoiceNo)?.companyId === query.companyid)
      .flatMap(({ invoiceNo, dealerId, deliveries }) =>
        deliveries.map(({ date, quantity }): ProviderSale => ({
          invoiceno: invoiceNo,
          saledistributor: dealerId,
          saledate: date,
          totalquantity: quantity,
        })),
      ),
  );
  web.get('/sensorise/getSensoriseSerialNoImeiNo', ({ query }) =>
    world.devices.filterBy('boxNo', query.serialno).map(({ iccidNo, imeiNo }): SoldDevice => ({
      iccidno: iccidNo,
      imei: imeiNo,
    })),
  );
  // The message is wrapped in an array, unlike the plain objects that the saving routes return.
  web.get('/sensorise/getSensoriseSerialNoValidation', ({ query }) => [
    { message: findBoxError(world, query.serialno) ?? 'Valid Serial No' },
  ]);

  web.post<NewProviderSale>('/sensorise/saveSensoriseSales', ({ body }) => {
    const existingInvoice = world.salesInvoices.findBy('invoiceNo', body.invoiceno);
    // A dealer can get further deliveries on an existing invoice, but the same number can't be
    // used for another dealer.
    if (existingInvoice && existingInvoice.dealerId !== body.saledistributor) {
      return { message: 'Invoice No Already Exists' };
    }
    const boxNos = body.salesdetail.map(({ serialno }) => serialno);
    // Boxes are checked before the invoice is created, so a wrong serial number doesn't leave an
    // invoice without deliveries.
    if (boxNos.some(boxNo => findBoxError(world, boxNo))) return { message: 'Invalid Serial No' };

    const invoice = existingInvoice ?? addSalesInvoice(world, body);
    deliverBoxes(world, invoice, boxNos, {
      date: body.saledate,
      createdBy: body.createdby ?? '',
      enteredQuantity: body.totalquantity,
    });
    return { message: 'Sales Saved Successfully' };
  });
}

/**
 * Only runs for the first sale on an invoice, so the date and units are those of that sale. Later
 * sales reuse the invoice through `deliverBoxes`.
 */
const addSalesInvoice = (world: World, sale: NewProviderSale) =>
  world.salesInvoices.add({
    id: String(world.salesInvoices.length + 1),
    invoiceNo: sale.invoiceno,
    dealerId: sale.saledistributor,
    date: sale.saledate,
    amount: '',
    units: sale.totalquantity,
    product: '',
    documentPath: null,
    payments: [],
    deliveries: [],
  });

function addActivationRoutes({ web }: Routes, world: World) {
  web.get('/sensorise/getDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );
  // Devices without an activation request have null as their request date. `createdby` repeats the
  // dealer from the query, and `saveSensoriseCARequest` reads a field of the same name to find out
  // who the request is for.
  web.get(serverPaths.boughtDevices, ({ query }) =>
    listBoughtDevices(world, query.dealer, query.invoiceno, query.serialno).map(
      ({ iccidNo, vltdNo, imeiNo }): ActivatableDevice => ({
        iccidno: iccidNo,
        vltdsno: vltdNo,
        imei: imeiNo,
        carequestdate: findActivation(world, imeiNo)?.request.date ?? null,
        createdby: query.dealer,
      }),
    ),
  );

  web.post<ActivationRequest[]>('/sensorise/saveSensoriseCARequest', ({ body }) => {
    const imeis = body.map(({ imei }) => imei);
    // A device that already has an activation can't get a second one, and one such device or an
    // unknown IMEI refuses the whole list.
    const hasInvalidImei = imeis.some(imei => !world.device(imei) || findActivation(world, imei));
    if (!imeis.length || hasInvalidImei) return { message: 'Invalid IMEI' };
    // The dealer is taken from the first entry only and applies to the whole request. If that
    // entry names no known dealer, the dealer who logged in last is used.
    const namedDealer = world.dealerById(body[0].createdby ?? undefined);
    const dealer = namedDealer ?? world.findLastLoggedInDealer();
    requestService(world, { kind: 'activation', dealerId: dealer.id, validity: '1 Year' }, imeis);
    return { message: 'CA Request Saved Successfully' };
  });
}
