import type { Box as NewBox, BoxedDevice, ListedBox } from '@app/delar-application/esim-supply/boxes';
import type { PaidAmount } from '@app/delar-application/esim-supply/esim-purchase-details/details.component';
import type {
  PurchaseBalance,
  PurchaseInvoice,
} from '@app/delar-application/esim-supply/esim-purchase-details/purchase-invoices';
import type { StickerBox } from '@app/delar-application/esim-supply/esim-sales-detail/box-sticker.component';
import type { Delivery } from '@app/delar-application/esim-supply/esim-sales-detail/deliveries';
import type { SoldDevice } from '@app/delar-application/esim-supply/esim-sales-detail/esim-view-serial-deatils.component';
import type { SalesInvoice as ListedInvoice } from '@app/delar-application/esim-supply/esim-sales-invoice-details/esim-sales-invoice-details.page';
import type { SimSet } from '@app/delar-application/esim-supply/sim-sets';
import type { Transport as ListedTransport } from '@app/delar-application/esim-supply/esim-transport-details/add-transport-details.component';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { documentUrl, storeDocument } from '../world/documents.ts';
import { deviceModels } from '../world/fleet.ts';
import { alreadyPaidMessage, isLessThanPaid, isInvalidPayment, toSavedInvoice, sumPayments } from '../world/invoices.ts';
import { toEsimDevice } from '../world/services.ts';
import { findBoxError, deliverBoxes, packBox } from '../world/supply.ts';
import type { Box, SimCardOrder, SalesInvoice, World } from '../world.ts';

/** The maker's way from packed boxes to devices that a dealer holds. */
export function esimSupply(routes: Routes, world: World) {
  routes.web.get('/esim/getDealer', () => world.dealers.map(({ id }) => id).filter(id => id !== manufacturerId));
  routes.web.get('/esim/getModel', () => deviceModels.map(({ model }) => model));
  purchases(routes, world);
  simSets(routes, world);
  boxes(routes, world);
  deliveries(routes, world);
  invoices(routes, world);
  transports(routes, world);
}

function purchases({ web }: Routes, world: World) {
  const balance = ({ provider, orderNo, amount, payments }: SimCardOrder): PurchaseBalance => ({
    serviceprovider: provider,
    invoiceno: orderNo,
    invoiceamount: amount,
    totalamountpaid: String(sumPayments(payments)),
    balanceamount: String(Number(amount) - sumPayments(payments)),
  });

  web.get('/esim/getAllEsimInvoice', ({ headers }) =>
    world.simOrders.map((order): PurchaseInvoice => ({
      headerid: Number(order.id),
      ...balance(order),
      invoicedate: order.date,
      totalquantity: order.quantity,
      createdby: order.createdBy,
      uploaddocument: documentUrl(order.documentPath, headers),
    })),
  );
  web.get('/esim/getSingleEsimInvoice', ({ query }) => {
    const order = world.simOrders.find(({ id }) => id === query.headerid);
    return order ? balance(order) : null;
  });
  web.get('/esim/getInvoiceDetails', ({ query }) =>
    (world.simOrders.findBy('orderNo', query.invoiceno)?.payments ?? []).map(({ date, amount, utrNo, createdBy }): PaidAmount => ({
      paiddate: date,
      paidamount: amount,
      utrno: utrNo ?? '',
      createdby: createdBy,
    })),
  );

  type Sent = Omit<PurchaseInvoice, 'headerid'> & { headerid: string };
  web.post<{ invoicedocument: File; data: Sent }>('/esim/saveEsimPurchaseInvoiceHeader', ({ body }) => {
    const sent = body.data;
    const held = world.simOrders.find(({ id }) => id === sent.headerid);
    const namesake = world.simOrders.findBy('orderNo', sent.invoiceno);
    if (namesake && namesake !== held) return { message: 'Invoice No Already Exists' };
    if (sent.headerid && !held) return { message: 'Purchase Invoice Detail Not Saved Successfully' };
    if (held && isLessThanPaid(held, sent.invoiceamount)) return alreadyPaidMessage;
    const order = {
      orderNo: sent.invoiceno,
      provider: sent.serviceprovider,
      date: sent.invoicedate,
      amount: sent.invoiceamount,
      quantity: sent.totalquantity,
      createdBy: sent.createdby,
      documentPath: storeDocument(world, body.invoicedocument, held?.documentPath),
    };
    if (held) {
      for (const sim of world.sims.filterBy('orderNo', held.orderNo)) world.sims.update(sim, { orderNo: order.orderNo });
      world.simOrders.update(held, order);
    } else {
      const companyId = world.dealerById(sent.createdby)!.companyId;
      world.simOrders.add({ id: String(world.simOrders.length + 1), companyId, payments: [], ...order });
    }
    return { message: 'Purchase Invoice Saved Successfully' };
  });

  web.post<'createdby' | 'headerid' | 'invoiceno' | 'paiddate' | 'paidamount' | 'utrno'>(
    '/esim/saveEsimPurchaseInvoiceDetails',
    ({ body }) => {
      const order = world.simOrders.find(({ id }) => id === body.headerid);
      if (order?.orderNo !== body.invoiceno) return { message: 'Purchase Invoice Detail Not Saved Successfully' };
      if (isInvalidPayment(body.paidamount, order)) return { message: 'Invalid Amount' };
      const { paidamount: amount, paiddate: date, utrno: utrNo, createdby: createdBy } = body;
      order.payments.push({ date, amount, units: '', createdBy, utrNo });
      return { message: 'Purchase Invoice Detail Saved Successfully' };
    },
  );
}

function simSets({ web }: Routes, world: World) {
  web.get('/esim/getPurchaseNo', () => world.simOrders.map(({ orderNo }) => orderNo));
  web.get('/esim/getEsimPurchaseAll', ({ query }) =>
    world.simOrders
      .filterBy('companyId', query.companyid)
      .flatMap(({ orderNo }) => world.sims.filterBy('orderNo', orderNo))
      .map(sim => toEsimDevice(world, sim)),
  );

  web.post<SimSet[]>('/esim/saveEsimPurchase', ({ query, body }) => {
    if (!world.simOrders.findBy('orderNo', query.orderno)) return { message: 'Invalid Purchase No' };
    const iccids = body.map(({ iccidno1 }) => iccidno1);
    const known = iccids.find((iccid, i) => world.sim(iccid) || iccids.indexOf(iccid) < i);
    if (known) return { message: `ICCID ${known} Already Exists` };
    for (const set of body) {
      world.sims.add({
        iccidNo: set.iccidno1,
        simNo1: set.sim1,
        provider1: set.provider1,
        imsi1: set.imsi1,
        iccidNo2: set.iccidno2,
        simNo2: set.sim2,
        provider2: set.provider2,
        imsi2: set.imsi2,
        iccidNo3: set.iccidno3,
        simNo3: set.sim3,
        provider3: set.provider3,
        imsi3: set.imsi3,
        orderNo: query.orderno,
        createdBy: set.createdby,
        validUntil: '',
      });
    }
    return { message: 'Purchase Saved Successfully' };
  });

  web.post<{ iccidno: string }[]>('/esim/getDownloadMSISDN', ({ body }) =>
    body.flatMap(({ iccidno }) => world.sim(iccidno) ?? []).map(sim => toEsimDevice(world, sim)),
  );
}

const contents = (world: World, box?: Box) => (box ? world.devices.filterBy('boxNo', box.boxNo) : []);
const isIn = (world: World, imei: string) => !!world.boxes.findBy('boxNo', world.device(imei)?.boxNo);

function boxes({ web }: Routes, world: World) {
  web.get('/esim/getEsimProductionAll', ({ query }) =>
    world.boxes.filterBy('companyId', query.companyid).map((box): ListedBox => ({
      serialno: box.boxNo,
      qty: contents(world, box).length,
      date: box.packedAt,
      createdby: box.packedBy,
    })),
  );

  web.get('/esim/getEsimProductionDetail', ({ query }) =>
    contents(
      world,
      world.boxes.filterBy('companyId', query.companyid).find(({ boxNo }) => boxNo === query.serialno),
    ).map(({ iccidNo, imeiNo, vltdNo }): BoxedDevice => ({
      iccidno1: iccidNo,
      simno1: world.sim(iccidNo)!.simNo1,
      imei: imeiNo,
      vltdsno: vltdNo,
    })),
  );

  web.delete('/esim/getEsimProductionRemove', ({ query }) => {
    const box = world.boxes.findBy('boxNo', query.boxno);
    if (!box) return { message: 'Invalid Box No' };
    if (box.invoiceNo) return { message: 'Box Already Sold' };
    contents(world, box).forEach(device => world.devices.update(device, { boxNo: '', slotNo: '' }));
    world.boxes.remove(box);
    return { message: 'Box Removed Successfully' };
  });

  let next = 100_100;
  web.get('/esim/generateSerialno', () => next++);

  for (const path of ['/esim/saveEsimProduction', '/esim/saveEsimBulkProduction']) {
    web.post<NewBox>(path, ({ body: { companyid, serialno, createdby, salesdetail, devicemodel } }) => {
      const no = String(serialno);
      if (!no || world.boxes.findBy('boxNo', no)) return { message: 'Box No Already Exists' };
      for (const { iccidno, imei, vltdsno } of salesdetail) {
        if (!world.sim(iccidno)) return { message: `Invalid ICCID Number ${iccidno}` };
        const holder = world.devices.findBy('iccidNo', iccidno);
        if (holder && holder.imeiNo !== imei) return { message: `ICCID ${iccidno} is in another device` };
        if (isIn(world, imei)) return { message: `IMEI ${imei} is in a box already` };
        const namesake = world.devices.findBy('vltdNo', vltdsno);
        if (namesake && namesake.imeiNo !== imei) return { message: `VLTD No ${vltdsno} Already Exists` };
      }
      const { manufacturer } = deviceModels.find(({ model }) => model === devicemodel) ?? deviceModels[0];
      const packed = salesdetail.map(({ iccidno, imei, vltdsno }) => {
        const made = { manufacturer, model: devicemodel, dealerId: manufacturerId, boxNo: '', slotNo: '', comments: [] };
        const device = world.device(imei) ?? world.devices.add({ imeiNo: imei, iccidNo: iccidno, vltdNo: '', ...made });
        world.devices.update(device, { vltdNo: vltdsno });
        return device;
      });
      packBox(world, packed, { boxNo: no, companyId: companyid, packedBy: createdby });
      return { message: 'Production Saved Successfully' };
    });
  }
}

function deliveries({ web }: Routes, world: World) {
  const boxesOf = (invoiceNo: string, slotNo: string) =>
    world.boxes.filterBy('invoiceNo', invoiceNo).filter(box => box.slotNo === slotNo);
  const listed = ({ invoiceNo, dealerId, deliveries }: SalesInvoice) =>
    deliveries.map(({ slotNo, date, quantity, createdBy }): Delivery => ({
      invoiceno: invoiceNo,
      saledistributor: dealerId,
      saledate: date,
      slotno: slotNo,
      totalbox: String(boxesOf(invoiceNo, slotNo).length),
      totalquantity: quantity,
      createdby: createdBy,
    }));

  web.get(openPaths.deliveries, () => world.salesInvoices.flatMap(listed));
  web.get('/esim/getEsimSalesBoximei', ({ query }) => {
    const box = world.boxes.findBy('boxNo', world.device(query.imei)?.boxNo);
    const invoice = world.salesInvoices.findBy('invoiceNo', box?.invoiceNo);
    return invoice ? listed(invoice).filter(({ slotno }) => slotno === box!.slotNo) : [];
  });
  web.get('/esim/getEsimSerialNoInvoiceNo', ({ query }) =>
    boxesOf(query.invoiceno, query.slotno).flatMap(box =>
      contents(world, box).map(({ iccidNo, imeiNo, vltdNo }): SoldDevice => {
        const { simNo1, iccidNo2, simNo2 } = world.sim(iccidNo)!;
        return {
          invoiceno: query.invoiceno,
          vltdsno: vltdNo,
          serialno: box.boxNo,
          iccidno1: iccidNo,
          iccidno2: iccidNo2,
          imeino: imeiNo,
          simno1: simNo1,
          simno2: simNo2,
        };
      }),
    ),
  );
  web.get('/esim/getBoxStickerPrint', ({ query }) =>
    world.boxes.filterBy('invoiceNo', query.invoiceno).map((box, i): StickerBox => ({
      sno: i + 1,
      serialno: box.boxNo,
      boxno: box.previousBoxNo,
      boxquantity: contents(world, box).length,
    })),
  );

  web.get('/esim/getSalesDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );
  web.get('/esim/getEsimSerialNoValidation', ({ query }) => [
    { message: findBoxError(world, query.serialno) ?? 'Valid Serial No' },
  ]);

  web.post<NewDelivery>('/esim/saveEsimSales', ({ body }) => {
    const { invoiceno, saledistributor, saledate, totalquantity, createdby, salesdetail } = body;
    const invoice = world.salesInvoices.findBy('invoiceNo', invoiceno);
    if (invoice?.dealerId !== saledistributor) return { message: `${invoiceno} is no invoice of ${saledistributor}` };
    const wrong = salesdetail.find(({ serialno }) => findBoxError(world, serialno));
    if (wrong) return { message: `${findBoxError(world, wrong.serialno)} ${wrong.serialno}` };
    deliverBoxes(
      world,
      invoice,
      salesdetail.map(({ serialno }) => serialno),
      saledate,
      createdby,
    );
    // The servers list what was typed, not what the boxes hold.
    invoice.deliveries.at(-1)!.quantity = totalquantity;
    return { message: 'Sales Saved Successfully' };
  });
}

interface NewDelivery {
  invoiceno: string;
  saledistributor: string;
  saledate: string;
  totalquantity: string;
  createdby: string;
  salesdetail: { serialno: string }[];
}

function invoices({ web }: Routes, world: World) {
  web.get(openPaths.salesInvoices, ({ headers }) =>
    world.salesInvoices.map((invoice): ListedInvoice => ({
      ...toSavedInvoice(invoice, headers),
      productname: invoice.product,
      serviceprovider: invoice.provider ?? '',
    })),
  );

  type Sent = Omit<ListedInvoice, 'headerid'> & { headerid: string };
  web.post<{ InvoiceDocument: File; data: Sent }>('/esim/saveEsimSalesInvoiceHeader', ({ body }) => {
    const sent = body.data;
    const held = world.salesInvoices.find(({ id }) => id === sent.headerid);
    const namesake = world.salesInvoices.findBy('invoiceNo', sent.invoiceno);
    if (namesake && namesake !== held) return { message: `Invoice No ${sent.invoiceno} Already Exists` };
    if (!sent.dealerid || (sent.headerid && !held)) return { message: 'Sales Invoice Not Saved Successfully' };
    if (held && isLessThanPaid(held, sent.invoiceamount)) return alreadyPaidMessage;
    const invoice = {
      invoiceNo: sent.invoiceno,
      dealerId: sent.dealerid,
      date: sent.invoicedate,
      amount: sent.invoiceamount,
      units: sent.noofunits,
      product: sent.productname,
      documentPath: storeDocument(world, body.InvoiceDocument, held?.documentPath),
    };
    if (held) {
      for (const box of world.boxes.filterBy('invoiceNo', held.invoiceNo)) world.boxes.update(box, { invoiceNo: invoice.invoiceNo });
      for (const transport of world.transports) if (transport.invoiceNo === held.invoiceNo) transport.invoiceNo = invoice.invoiceNo;
      world.salesInvoices.update(held, invoice);
    } else
      world.salesInvoices.add({ id: String(world.salesInvoices.length + 1), payments: [], deliveries: [], ...invoice });
    return { message: 'Sales Invoice Saved Successfully' };
  });
}

function transports({ web }: Routes, world: World) {
  web.get('/esim/getAllEsimTrasnsportDetails', ({ headers }) =>
    world.transports.map((transport): ListedTransport => ({
      id: Number(transport.id),
      dealer: transport.dealerId,
      invoiceno: transport.invoiceNo,
      transportno: transport.transportNo,
      transportdate: transport.date,
      transportamount: transport.amount,
      createdby: transport.createdBy,
      uploaddocument: documentUrl(transport.documentPath, headers),
    })),
  );
  web.get('/esim/getTransportDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );

  type Sent = Omit<ListedTransport, 'id'> & { id: string };
  web.post<{ TransportDocument: File; data: Sent }>('/esim/saveEsimTrasnsportDetails', ({ body }) => {
    const sent = body.data;
    const held = world.transports.findBy('id', sent.id);
    if (world.transports.some(other => other !== held && other.transportNo === sent.transportno)) {
      return { message: 'Transport Detail Already Exists' };
    }
    if (world.salesInvoices.findBy('invoiceNo', sent.invoiceno)?.dealerId !== sent.dealer) {
      return { message: 'Transport Detail Not Saved Successfully' };
    }
    const transport = {
      dealerId: sent.dealer,
      invoiceNo: sent.invoiceno,
      transportNo: sent.transportno,
      date: sent.transportdate,
      amount: sent.transportamount,
      createdBy: sent.createdby,
      documentPath: storeDocument(world, body.TransportDocument, held?.documentPath),
    };
    if (held) world.transports.update(held, transport);
    else world.transports.add({ id: String(world.transports.length + 1), ...transport });
    return { message: 'Transport Detail Saved Successfully' };
  });
}
