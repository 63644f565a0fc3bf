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
  ActivatedDevice,
  ActivationRequest,
} from '@app/delar-application/shared/service-requests/provider-activation';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { addSim, deviceModels, nextVltdNo } from '../world/fleet.ts';
import { cardStatus, requestService } from '../world/services.ts';
import { devicesBoughtBy, findBoxError, deliverBoxes, packBox } from '../world/supply.ts';
import type { Device, World } from '../world.ts';

/** The way of devices whose cards one provider makes, from the purchase of the cards to their activation. */
export function sensoriseSupply(routes: Routes, world: World) {
  purchases(routes, world);
  manufacture(routes, world);
  sales(routes, world);
  activations(routes, world);
}

const cardsOf = (world: World, companyId: string) =>
  world.simOrders
    .filterBy('companyId', companyId)
    .flatMap(order => world.sims.filterBy('orderNo', order.orderNo).map(sim => ({ order, sim })));

function purchases({ web }: Routes, world: World) {
  type State = Pick<ProviderCard, 'cardstate' | 'cardstatus' | 'lastsraction' | 'lastsrproduct' | 'lastsrdate'>;
  /** What the provider has told of its cards. It is asked only when somebody wants it. */
  const states = new Map<string, State>();
  const askProvider = () => {
    for (const device of world.devices) {
      const last = world.deviceServices.filterBy('imeiNo', device.imeiNo).at(-1);
      if (!last) continue;
      states.set(device.iccidNo, {
        cardstate: last.activationDate ? 'Activated' : 'Requested',
        cardstatus: cardStatus(world, device),
        lastsraction: last.request.kind,
        lastsrproduct: last.request.validity,
        lastsrdate: last.request.date,
      });
    }
  };
  askProvider();

  web.get('/sensorise/getSensorisePurchaseAll', ({ query }) =>
    cardsOf(world, query.companyid).map(({ order, sim }): ProviderCard => {
      const imei = world.devices.findBy('iccidNo', sim.iccidNo)?.imeiNo;
      return {
        orderno: order.orderNo,
        orderdate: order.date,
        orderquantity: order.quantity,
        iccidno: sim.iccidNo,
        sim1: sim.simNo1,
        sim2: sim.simNo2,
        commercialactivationdate: world.deviceServices.filterBy('imeiNo', imei)[0]?.activationDate ?? '',
        cardenddate: sim.validUntil,
        ...(states.get(sim.iccidNo) ?? {
          cardstate: '',
          cardstatus: '',
          lastsraction: '',
          lastsrproduct: '',
          lastsrdate: '',
        }),
      };
    }),
  );
  web.post<BoughtCard[]>('/sensorise/saveSensorisePurchase', ({ query, body }) => {
    if (world.simOrders.findBy('orderNo', query.orderno)) return { message: 'Purchase Order No Already Exists' };
    const iccids = body.map(({ iccidno1 }) => iccidno1);
    const known = iccids.find((iccid, i) => world.sim(iccid) || iccids.indexOf(iccid) < i);
    if (known) return { message: `ICCID ${known} Already Exists` };
    const createdBy = body[0].createdby;
    world.simOrders.add({
      id: String(world.simOrders.length + 1),
      orderNo: query.orderno,
      companyId: query.companyid,
      provider: 'Sensorise',
      date: query.orderdate,
      amount: '',
      quantity: query.orderquantity,
      createdBy: createdBy,
      documentPath: null,
      payments: [],
    });
    for (const iccidNo of iccids) addSim(world, { iccidNo, orderNo: query.orderno, createdBy });
    return { message: 'Purchase Saved Successfully' };
  });

  web.get('/sensorise/passwordAuthentication', ({ query }) => ({
    message: query.password === 'sr-demo' ? 'correct password' : 'Incorrect Password',
  }));
  web.get('/sensorise/updateSensoriseSRStatus', () => {
    askProvider();
    return { message: 'SR Status Updated Successfully' };
  });
}

const isPacked = (world: World, { boxNo }: Device) => !!world.boxes.findBy('boxNo', boxNo);

/** Cards become devices, and devices fill boxes. */
function manufacture({ web }: Routes, world: World) {
  const runs = new Map<string, Pick<MadeDevice, 'mfgslot' | 'mfgquantity' | 'mfgdate' | 'mfgunit'>>();
  const made = ({ iccidNo, imeiNo, vltdNo }: Device): MadeDevice => {
    const { orderNo = '', quantity = '', date = '' } = world.simOrders.findBy('orderNo', world.sim(iccidNo)?.orderNo) ?? {};
    return {
      orderno: orderNo,
      iccidno: iccidNo,
      imei: imeiNo,
      vltdsno: vltdNo,
      ...(runs.get(imeiNo) ?? { mfgslot: '1', mfgquantity: quantity, mfgdate: date, mfgunit: 'PLANT A' }),
    };
  };

  web.get('/sensorise/getPurchase', ({ query }) => world.simOrders.filterBy('companyId', query.companyid).map(({ orderNo }) => orderNo));
  web.get('/sensorise/getMFGUnit', () => ['PLANT A', 'Plant b']);
  web.get('/sensorise/getSensoriseManufactureAll', ({ query }) =>
    cardsOf(world, query.companyid)
      .flatMap(({ sim }) => world.devices.findBy('iccidNo', sim.iccidNo) ?? [])
      .map(made),
  );
  web.post<PairedCard[]>('/sensorise/saveSensoriseManufacture', ({ query, body }) => {
    for (const { iccidno1, imei } of body) {
      if (world.sim(iccidno1)?.orderNo !== query.orderno) return { message: `Invalid ICCID Number ${iccidno1}` };
      if (world.devices.findBy('iccidNo', iccidno1)) return { message: `ICCID ${iccidno1} Already Exists` };
      if (world.device(imei)) return { message: `IMEI ${imei} Already Exists` };
    }
    const { mfgquantity, mfgdate, mfgunit } = query;
    const mfgslot = String(runs.size + 2);
    for (const { iccidno1, imei } of body) {
      world.devices.add({
        ...deviceModels[0],
        imeiNo: imei,
        iccidNo: iccidno1,
        vltdNo: nextVltdNo(world),
        dealerId: manufacturerId,
        boxNo: '',
        slotNo: '',
        comments: [],
      });
      runs.set(imei, { mfgslot, mfgquantity, mfgdate, mfgunit });
    }
    return { message: 'Manufacture Saved Successfully' };
  });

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

  let next = 200_100;
  web.get('/sensorise/generateSerialno', () => next++);
  web.get('/sensorise/getModel', () => deviceModels.map(({ model }) => model));
  web.get('/sensorise/getSingleSensoriseManufactureByImei', ({ query }) => {
    const device = world.device(query.imei);
    if (!device) return { message: 'Invalid IMEI' };
    return isPacked(world, device) ? { message: 'IMEI Already Exists' } : made(device);
  });
  web.post<NewProviderBox>('/sensorise/saveSensoriseProduction', ({ body }) => {
    const { companyid, serialno, createdby, salesdetail, devicemodel } = body;
    const no = String(serialno ?? '');
    const devices = salesdetail.flatMap(({ imei }) => world.device(imei) ?? []);
    const isWrong = devices.length < salesdetail.length || devices.some(device => isPacked(world, device));
    if (!no || world.boxes.findBy('boxNo', no) || isWrong) return { message: 'Production Not Saved' };
    for (const device of devices) device.model = devicemodel;
    packBox(world, devices, { boxNo: no, companyId: companyid, packedBy: createdby });
    return { message: 'Production Saved Successfully' };
  });
}

function sales({ web }: Routes, world: World) {
  web.get('/sensorise/getDealer', () => world.dealers.map(({ id }) => id).filter(id => id !== manufacturerId));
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
  web.get('/sensorise/getSensoriseSerialNoValidation', ({ query }) => [
    { message: findBoxError(world, query.serialno) ?? 'Valid Serial No' },
  ]);

  web.post<NewProviderSale>('/sensorise/saveSensoriseSales', ({ body }) => {
    const {
      invoiceno: invoiceNo,
      saledistributor: dealerId,
      saledate: date,
      totalquantity: quantity,
      createdby,
      salesdetail,
    } = body;
    const held = world.salesInvoices.findBy('invoiceNo', invoiceNo);
    if (held && held.dealerId !== dealerId) return { message: 'Invoice No Already Exists' };
    const boxNos = salesdetail.map(({ serialno }) => serialno);
    if (boxNos.some(boxNo => findBoxError(world, boxNo))) return { message: 'Invalid Serial No' };
    const invoice =
      held ??
      world.salesInvoices.add({
        id: String(world.salesInvoices.length + 1),
        invoiceNo,
        dealerId,
        date,
        amount: '',
        units: quantity,
        product: '',
        documentPath: null,
        payments: [],
        deliveries: [],
      });
    deliverBoxes(world, invoice, boxNos, date, createdby ?? '');
    // The servers list what was typed, not what the boxes hold.
    invoice.deliveries.at(-1)!.quantity = quantity;
    return { message: 'Sales Saved Successfully' };
  });
}

function activations({ web }: Routes, world: World) {
  const asked = (imei: string) => world.deviceServices.filterBy('imeiNo', imei).find(({ request: { kind } }) => kind === 'ca');

  web.get('/sensorise/getDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );
  web.get(openPaths.boughtDevices, ({ query }) =>
    devicesBoughtBy(world, query.dealer, query.invoiceno, query.serialno).map(
      ({ iccidNo, vltdNo, imeiNo }): ActivatedDevice => ({
        iccidno: iccidNo,
        vltdsno: vltdNo,
        imei: imeiNo,
        carequestdate: asked(imeiNo)?.request.date ?? null,
        createdby: query.dealer,
      }),
    ),
  );

  web.post<ActivationRequest[]>('/sensorise/saveSensoriseCARequest', ({ body }) => {
    const imeis = body.map(({ imei }) => imei);
    if (!imeis.length || imeis.some(imei => !world.device(imei) || asked(imei))) return { message: 'Invalid IMEI' };
    const by = world.dealerById(body[0].createdby ?? '') ?? world.lastLoggedInDealer();
    requestService(world, { kind: 'ca', dealerId: by.id, validity: '1 Year' }, imeis);
    return { message: 'CA Request Saved Successfully' };
  });
}
