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
import { maker } from '../world/dealers.ts';
import { linkTo, store } from '../world/documents.ts';
import { deviceModels } from '../world/fleet.ts';
import { alreadyPaid, isPaid, isWrong, listed, paid } from '../world/invoices.ts';
import { esimDevice } from '../world/services.ts';
import { boxRefusal, deliver, pack } from '../world/supply.ts';
import type { Box, Order, SalesInvoice, World } from '../world.ts';

/** The maker's way from packed boxes to devices that a dealer holds. */
export function esimSupply(routes: Routes, world: World) {
  routes.web.get('/esim/getDealer', () => world.dealers.map(({ id }) => id).filter(id => id !== maker));
  routes.web.get('/esim/getModel', () => deviceModels.map(({ model }) => model));
  purchases(routes, world);
  simSets(routes, world);
  boxes(routes, world);
  deliveries(routes, world);
  invoices(routes, world);
  transports(routes, world);
}

function purchases({ web }: Routes, world: World) {
  const balance = ({ provider, no, amount, payments }: Order): PurchaseBalance => ({
    serviceprovider: provider,
    invoiceno: no,
    invoiceamount: amount,
    totalamountpaid: String(paid(payments)),
    balanceamount: String(Number(amount) - paid(payments)),
  });

  web.get('/esim/getAllEsimInvoice', ({ headers }) =>
    world.orders.map((order): PurchaseInvoice => ({
      headerid: Number(order.id),
      ...balance(order),
      invoicedate: order.date,
      totalquantity: order.quantity,
      createdby: order.by,
      uploaddocument: linkTo(order.document, headers),
    })),
  );
  web.get('/esim/getSingleEsimInvoice', ({ query }) => {
    const order = world.orders.find(({ id }) => id === query.headerid);
    return order ? balance(order) : null;
  });
  web.get('/esim/getInvoiceDetails', ({ query }) =>
    (world.orders.first('no', query.invoiceno)?.payments ?? []).map(({ date, amount, utrNo, by }): PaidAmount => ({
      paiddate: date,
      paidamount: amount,
      utrno: utrNo ?? '',
      createdby: by,
    })),
  );

  type Sent = Omit<PurchaseInvoice, 'headerid'> & { headerid: string };
  web.post<{ invoicedocument: File; data: Sent }>('/esim/saveEsimPurchaseInvoiceHeader', ({ body }) => {
    const sent = body.data;
    const held = world.orders.find(({ id }) => id === sent.headerid);
    const namesake = world.orders.first('no', sent.invoiceno);
    if (namesake && namesake !== held) return { message: 'Invoice No Already Exists' };
    if (sent.headerid && !held) return { message: 'Purchase Invoice Detail Not Saved Successfully' };
    if (held && isPaid(held, sent.invoiceamount)) return alreadyPaid;
    const order = {
      no: sent.invoiceno,
      provider: sent.serviceprovider,
      date: sent.invoicedate,
      amount: sent.invoiceamount,
      quantity: sent.totalquantity,
      by: sent.createdby,
      document: store(world, body.invoicedocument, held?.document),
    };
    if (held) {
      for (const sim of world.sims.of('orderNo', held.no)) world.sims.change(sim, { orderNo: order.no });
      world.orders.change(held, order);
    } else {
      const companyId = world.dealerById(sent.createdby)!.companyId;
      world.orders.add({ id: String(world.orders.length + 1), companyId, payments: [], ...order });
    }
    return { message: 'Purchase Invoice Saved Successfully' };
  });

  web.post<'createdby' | 'headerid' | 'invoiceno' | 'paiddate' | 'paidamount' | 'utrno'>(
    '/esim/saveEsimPurchaseInvoiceDetails',
    ({ body }) => {
      const order = world.orders.find(({ id }) => id === body.headerid);
      if (order?.no !== body.invoiceno) return { message: 'Purchase Invoice Detail Not Saved Successfully' };
      if (isWrong(body.paidamount, order)) return { message: 'Invalid Amount' };
      const { paidamount: amount, paiddate: date, utrno: utrNo, createdby: by } = body;
      order.payments.push({ date, amount, units: '', by, utrNo });
      return { message: 'Purchase Invoice Detail Saved Successfully' };
    },
  );
}

function simSets({ web }: Routes, world: World) {
  web.get('/esim/getPurchaseNo', () => world.orders.map(({ no }) => no));
  web.get('/esim/getEsimPurchaseAll', ({ query }) =>
    world.orders
      .of('companyId', query.companyid)
      .flatMap(({ no }) => world.sims.of('orderNo', no))
      .map(sim => esimDevice(world, sim)),
  );

  web.post<SimSet[]>('/esim/saveEsimPurchase', ({ query, body }) => {
    if (!world.orders.first('no', query.orderno)) return { message: 'Invalid Purchase No' };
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
    body.flatMap(({ iccidno }) => world.sim(iccidno) ?? []).map(sim => esimDevice(world, sim)),
  );
}

const contents = (world: World, box?: Box) => (box ? world.devices.of('boxNo', box.no) : []);
const isIn = (world: World, imei: string) => !!world.boxes.first('no', world.device(imei)?.boxNo);

function boxes({ web }: Routes, world: World) {
  web.get('/esim/getEsimProductionAll', ({ query }) =>
    world.boxes.of('companyId', query.companyid).map((box): ListedBox => ({
      serialno: box.no,
      qty: contents(world, box).length,
      date: box.packed,
      createdby: box.packedBy,
    })),
  );

  web.get('/esim/getEsimProductionDetail', ({ query }) =>
    contents(
      world,
      world.boxes.of('companyId', query.companyid).find(({ no }) => no === query.serialno),
    ).map(({ iccidNo, imeiNo, vltdNo }): BoxedDevice => ({
      iccidno1: iccidNo,
      simno1: world.sim(iccidNo)!.simNo1,
      imei: imeiNo,
      vltdsno: vltdNo,
    })),
  );

  web.delete('/esim/getEsimProductionRemove', ({ query }) => {
    const box = world.boxes.first('no', query.boxno);
    if (!box) return { message: 'Invalid Box No' };
    if (box.invoiceNo) return { message: 'Box Already Sold' };
    contents(world, box).forEach(device => world.devices.change(device, { boxNo: '', slotNo: '' }));
    world.boxes.remove(box);
    return { message: 'Box Removed Successfully' };
  });

  let next = 100_100;
  web.get('/esim/generateSerialno', () => next++);

  for (const path of ['/esim/saveEsimProduction', '/esim/saveEsimBulkProduction']) {
    web.post<NewBox>(path, ({ body: { companyid, serialno, createdby, salesdetail, devicemodel } }) => {
      const no = String(serialno);
      if (!no || world.boxes.first('no', no)) return { message: 'Box No Already Exists' };
      for (const { iccidno, imei, vltdsno } of salesdetail) {
        if (!world.sim(iccidno)) return { message: `Invalid ICCID Number ${iccidno}` };
        const holder = world.devices.first('iccidNo', iccidno);
        if (holder && holder.imeiNo !== imei) return { message: `ICCID ${iccidno} is in another device` };
        if (isIn(world, imei)) return { message: `IMEI ${imei} is in a box already` };
        const namesake = world.devices.first('vltdNo', vltdsno);
        if (namesake && namesake.imeiNo !== imei) return { message: `VLTD No ${vltdsno} Already Exists` };
      }
      const { manufacturer } = deviceModels.find(({ model }) => model === devicemodel) ?? deviceModels[0];
      const packed = salesdetail.map(({ iccidno, imei, vltdsno }) => {
        const made = { manufacturer, model: devicemodel, dealerId: maker, boxNo: '', slotNo: '', comments: [] };
        const device = world.device(imei) ?? world.devices.add({ imeiNo: imei, iccidNo: iccidno, vltdNo: '', ...made });
        world.devices.change(device, { vltdNo: vltdsno });
        return device;
      });
      pack(world, packed, { no, companyId: companyid, by: createdby });
      return { message: 'Production Saved Successfully' };
    });
  }
}

function deliveries({ web }: Routes, world: World) {
  const boxesOf = (invoiceNo: string, slotNo: string) =>
    world.boxes.of('invoiceNo', invoiceNo).filter(box => box.slotNo === slotNo);
  const listed = ({ no, dealerId, deliveries }: SalesInvoice) =>
    deliveries.map(({ slotNo, date, quantity, by }): Delivery => ({
      invoiceno: no,
      saledistributor: dealerId,
      saledate: date,
      slotno: slotNo,
      totalbox: String(boxesOf(no, slotNo).length),
      totalquantity: quantity,
      createdby: by,
    }));

  web.get(openPaths.deliveries, () => world.salesInvoices.flatMap(listed));
  web.get('/esim/getEsimSalesBoximei', ({ query }) => {
    const box = world.boxes.first('no', world.device(query.imei)?.boxNo);
    const invoice = world.salesInvoices.first('no', box?.invoiceNo);
    return invoice ? listed(invoice).filter(({ slotno }) => slotno === box!.slotNo) : [];
  });
  web.get('/esim/getEsimSerialNoInvoiceNo', ({ query }) =>
    boxesOf(query.invoiceno, query.slotno).flatMap(box =>
      contents(world, box).map(({ iccidNo, imeiNo, vltdNo }): SoldDevice => {
        const { simNo1, iccidNo2, simNo2 } = world.sim(iccidNo)!;
        return {
          invoiceno: query.invoiceno,
          vltdsno: vltdNo,
          serialno: box.no,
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
    world.boxes.of('invoiceNo', query.invoiceno).map((box, i): StickerBox => ({
      sno: i + 1,
      serialno: box.no,
      boxno: box.formerNo,
      boxquantity: contents(world, box).length,
    })),
  );

  web.get('/esim/getSalesDealerInvoice', ({ query }) =>
    world.salesInvoices.of('dealerId', query.dealer).map(({ no }) => no),
  );
  web.get('/esim/getEsimSerialNoValidation', ({ query }) => [
    { message: boxRefusal(world, query.serialno) ?? 'Valid Serial No' },
  ]);

  web.post<NewDelivery>('/esim/saveEsimSales', ({ body }) => {
    const { invoiceno, saledistributor, saledate, totalquantity, createdby, salesdetail } = body;
    const invoice = world.salesInvoices.first('no', invoiceno);
    if (invoice?.dealerId !== saledistributor) return { message: `${invoiceno} is no invoice of ${saledistributor}` };
    const wrong = salesdetail.find(({ serialno }) => boxRefusal(world, serialno));
    if (wrong) return { message: `${boxRefusal(world, wrong.serialno)} ${wrong.serialno}` };
    deliver(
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
      ...listed(invoice, headers),
      productname: invoice.product,
      serviceprovider: invoice.provider ?? '',
    })),
  );

  type Sent = Omit<ListedInvoice, 'headerid'> & { headerid: string };
  web.post<{ InvoiceDocument: File; data: Sent }>('/esim/saveEsimSalesInvoiceHeader', ({ body }) => {
    const sent = body.data;
    const held = world.salesInvoices.find(({ id }) => id === sent.headerid);
    const namesake = world.salesInvoices.first('no', sent.invoiceno);
    if (namesake && namesake !== held) return { message: `Invoice No ${sent.invoiceno} Already Exists` };
    if (!sent.dealerid || (sent.headerid && !held)) return { message: 'Sales Invoice Not Saved Successfully' };
    if (held && isPaid(held, sent.invoiceamount)) return alreadyPaid;
    const invoice = {
      no: sent.invoiceno,
      dealerId: sent.dealerid,
      date: sent.invoicedate,
      amount: sent.invoiceamount,
      units: sent.noofunits,
      product: sent.productname,
      document: store(world, body.InvoiceDocument, held?.document),
    };
    if (held) {
      for (const box of world.boxes.of('invoiceNo', held.no)) world.boxes.change(box, { invoiceNo: invoice.no });
      for (const transport of world.transports) if (transport.invoiceNo === held.no) transport.invoiceNo = invoice.no;
      world.salesInvoices.change(held, invoice);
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
      transportno: transport.no,
      transportdate: transport.date,
      transportamount: transport.amount,
      createdby: transport.by,
      uploaddocument: linkTo(transport.document, headers),
    })),
  );
  web.get('/esim/getTransportDealerInvoice', ({ query }) =>
    world.salesInvoices.of('dealerId', query.dealer).map(({ no }) => no),
  );

  type Sent = Omit<ListedTransport, 'id'> & { id: string };
  web.post<{ TransportDocument: File; data: Sent }>('/esim/saveEsimTrasnsportDetails', ({ body }) => {
    const sent = body.data;
    const held = world.transports.first('id', sent.id);
    if (world.transports.some(other => other !== held && other.no === sent.transportno)) {
      return { message: 'Transport Detail Already Exists' };
    }
    if (world.salesInvoices.first('no', sent.invoiceno)?.dealerId !== sent.dealer) {
      return { message: 'Transport Detail Not Saved Successfully' };
    }
    const transport = {
      dealerId: sent.dealer,
      invoiceNo: sent.invoiceno,
      no: sent.transportno,
      date: sent.transportdate,
      amount: sent.transportamount,
      by: sent.createdby,
      document: store(world, body.TransportDocument, held?.document),
    };
    if (held) world.transports.change(held, transport);
    else world.transports.add({ id: String(world.transports.length + 1), ...transport });
    return { message: 'Transport Detail Saved Successfully' };
  });
}
