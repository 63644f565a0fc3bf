/*
 * Turns requests from the supply pages into reads and writes on the one `world` object that all
 * routes share. Records point to each other by number: a SIM to its purchase order, a device to
 * its SIM and box, a box to its sales invoice and delivery slot. That fixes the order of work: an
 * order must exist before its SIM sets are saved, a SIM before a device with it is boxed, and a
 * dealer's invoice before a delivery or transport is saved for it. Save handlers run their checks
 * before they write, and report a rejection as a `message`. Box counts and purchase balances are
 * worked out on each request.
 */
import type { NewBox as NewBox, BoxedDevice, DeviceLine, ListedBox } from '@app/delar-application/esim-supply/boxes';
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
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { buildDocumentUrl, storeDocument } from '../world/documents.ts';
import { deviceModels } from '../world/fleet.ts';
import {
  alreadyPaidMessage,
  hasPaymentsAbove,
  isInvalidPayment,
  toSavedInvoice,
  sumPayments,
} from '../world/invoices.ts';
import { toEsimDevice } from '../world/services.ts';
import { findBoxError, deliverBoxes, packBox } from '../world/supply.ts';
import type { Device, SimCardOrder, SalesInvoice, Sim, Transport, World } from '../world.ts';

/**
 * Adds the routes for the eSIM supply chain: buying SIM cards, packing devices into boxes, and selling and delivering
 * them to dealers.
 */
export function esimSupply(routes: Routes, world: World) {
  // The manufacturer's own ID is left out because it marks stock rather than a buyer:
  // `updateOrAddDevice` puts new devices under it.
  routes.web.get('/esim/getDealer', () => world.dealers.map(({ id }) => id).filter(id => id !== manufacturerId));
  routes.web.get('/esim/getModel', () => deviceModels.map(({ model }) => model));
  addPurchaseInvoiceRoutes(routes, world);
  addSimCardRoutes(routes, world);
  addBoxRoutes(routes, world);
  addDeliveryRoutes(routes, world);
  addSalesInvoiceRoutes(routes, world);
  addTransportRoutes(routes, world);
}

/**
 * The list sends `headerid` as a number, but the form sends it back as a string, so that an empty
 * string can stand for a new invoice.
 */
interface PurchaseInvoiceForm {
  invoicedocument: File;
  data: Omit<PurchaseInvoice, 'headerid'> & { headerid: string };
}

/** Adds the routes for SIM card providers' invoices and the payments made on them. */
function addPurchaseInvoiceRoutes({ web }: Routes, world: World) {
  // Compares IDs as strings. The list route converts them with `Number`, so an ID must come back
  // unchanged from that: '12' does, '012' wouldn't.
  const findOrder = (headerId: string) => world.simOrders.find(({ id }) => id === headerId);

  web.get('/esim/getAllEsimInvoice', ({ headers }) =>
    world.simOrders.map((order): PurchaseInvoice => ({
      headerid: Number(order.id),
      ...toPurchaseBalance(order),
      invoicedate: order.date,
      totalquantity: order.quantity,
      createdby: order.createdBy,
      uploaddocument: buildDocumentUrl(order.documentPath, headers),
    })),
  );
  web.get('/esim/getSingleEsimInvoice', ({ query }) => {
    const order = findOrder(query.headerid);
    return order ? toPurchaseBalance(order) : null;
  });
  // Finds the order by invoice number rather than by header ID. An unknown number gives an empty
  // list, not an error.
  web.get('/esim/getInvoiceDetails', ({ query }) => {
    const payments = world.simOrders.findBy('orderNo', query.invoiceno)?.payments ?? [];
    return payments.map(({ date, amount, utrNo, createdBy }): PaidAmount => ({
      paiddate: date,
      paidamount: amount,
      utrno: utrNo ?? '',
      createdby: createdBy,
    }));
  });

  /** Updates the invoice with the given ID, or adds a new one if the ID is empty. */
  web.post<PurchaseInvoiceForm>('/esim/saveEsimPurchaseInvoiceHeader', ({ body: { data, invoicedocument } }) => {
    const existingOrder = findOrder(data.headerid);
    const orderWithSameNo = world.simOrders.findBy('orderNo', data.invoiceno);
    // Compares the objects themselves, so an invoice that keeps its own number passes. For a new
    // invoice `existingOrder` is undefined, and any order with this number is a conflict.
    if (orderWithSameNo && orderWithSameNo !== existingOrder) return { message: 'Invoice No Already Exists' };
    // An ID without a match is rejected here. Otherwise the code below would take it for a new
    // invoice and add one.
    if (data.headerid && !existingOrder) return { message: 'Purchase Invoice Detail Not Saved Successfully' };
    // The new amount is checked against the payments already made, because the balance is the
    // amount minus those payments.
    if (existingOrder && hasPaymentsAbove(existingOrder, data.invoiceamount)) return alreadyPaidMessage;

    // Built only after the checks, since `storeDocument` runs as part of it and a rejected form
    // shouldn't store its file. `satisfies` checks the fields but keeps them non-optional in the
    // inferred type, which lets the `add` call below spread them into a full order.
    const order = {
      orderNo: data.invoiceno,
      provider: data.serviceprovider,
      date: data.invoicedate,
      amount: data.invoiceamount,
      quantity: data.totalquantity,
      createdBy: data.createdby,
      documentPath: storeDocument(world, invoicedocument, existingOrder?.documentPath),
    } satisfies Partial<SimCardOrder>;
    if (existingOrder) {
      // SIMs know their order only by its number. They are moved first, while
      // `existingOrder.orderNo` still holds the old number; if 'A1' became 'A2' without this, the
      // SIMs of 'A1' would belong to no order.
      for (const sim of world.sims.filterBy('orderNo', existingOrder.orderNo))
        world.sims.update(sim, { orderNo: order.orderNo });
      world.simOrders.update(existingOrder, order);
    } else {
      // The form has no company, so a new order takes that of the dealer who created it.
      // `createdby` must therefore be the ID of a known dealer.
      const { companyId } = world.dealerById(data.createdby)!;
      // IDs follow the number of orders, so the order after 12 others gets '13'. This relies on
      // orders not being removed, as a removal would make a later ID repeat.
      world.simOrders.add({ id: String(world.simOrders.length + 1), companyId, payments: [], ...order });
    }
    return { message: 'Purchase Invoice Saved Successfully' };
  });

  web.post<'createdby' | 'headerid' | 'invoiceno' | 'paiddate' | 'paidamount' | 'utrno'>(
    '/esim/saveEsimPurchaseInvoiceDetails',
    ({ body }) => {
      const order = findOrder(body.headerid);
      // Header ID and invoice number must belong to the same order. An unknown ID leaves
      // `undefined` on the left, which differs from the number sent and ends here too, so `order`
      // is defined from here on.
      if (order?.orderNo !== body.invoiceno) return { message: 'Purchase Invoice Detail Not Saved Successfully' };
      if (isInvalidPayment(body.paidamount, order)) return { message: 'Invalid Amount' };
      // Adding the payment is enough, as no paid total is stored that would have to be kept in
      // step.
      order.payments.push({
        date: body.paiddate,
        amount: body.paidamount,
        units: '',
        createdBy: body.createdby,
        utrNo: body.utrno,
      });
      return { message: 'Purchase Invoice Detail Saved Successfully' };
    },
  );
}

/**
 * Derives the balance from the payments. With an amount of '5000' and payments that sum to 3500,
 * `totalamountpaid` is '3500' and `balanceamount` is '1500'. The sums are done on numbers and sent
 * as strings.
 */
function toPurchaseBalance({ provider, orderNo, amount, payments }: SimCardOrder): PurchaseBalance {
  const paidAmount = sumPayments(payments);
  return {
    serviceprovider: provider,
    invoiceno: orderNo,
    invoiceamount: amount,
    totalamountpaid: String(paidAmount),
    balanceamount: String(Number(amount) - paidAmount),
  };
}

function addSimCardRoutes({ web }: Routes, world: World) {
  web.get('/esim/getPurchaseNo', () => world.simOrders.map(({ orderNo }) => orderNo));
  // The company is recorded on the order and not on the SIM, so the SIMs are reached through the
  // company's orders.
  web.get('/esim/getEsimPurchaseAll', ({ query }) =>
    world.simOrders
      .filterBy('companyId', query.companyid)
      .flatMap(({ orderNo }) => world.sims.filterBy('orderNo', orderNo))
      .map(sim => toEsimDevice(world, sim)),
  );
  // Unknown ICCIDs are dropped without an error: `flatMap` flattens the empty array to nothing.
  // The other SIMs keep the order of the request.
  web.post<{ iccidno: string }[]>('/esim/getDownloadMSISDN', ({ body }) =>
    body.flatMap(({ iccidno }) => world.sim(iccidno) ?? []).map(sim => toEsimDevice(world, sim)),
  );

  web.post<SimSet[]>('/esim/saveEsimPurchase', ({ query, body }) => {
    if (!world.simOrders.findBy('orderNo', query.orderno)) return { message: 'Invalid Purchase No' };
    const iccids = body.map(({ iccidno1 }) => iccidno1);
    // Looks for ICCIDs that are already stored or that repeat within the upload. For ['A', 'B',
    // 'A'], the last 'A' has index 2 but `indexOf` gives 0, so it's reported. This runs before the
    // first `add`, so a reported duplicate leaves none of the upload behind.
    const duplicateIccid = iccids.find((iccid, i) => world.sim(iccid) || iccids.indexOf(iccid) < i);
    if (duplicateIccid) return { message: `ICCID ${duplicateIccid} Already Exists` };
    for (const simSet of body) world.sims.add(toSim(simSet, query.orderno));
    return { message: 'Purchase Saved Successfully' };
  });
}

/**
 * Flattens a set of up to three profiles into one SIM. `iccidno1` becomes `iccidNo`, the number
 * that devices refer to. The order number comes from the query, not from the set, and ties the SIM
 * to its purchase.
 */
const toSim = (simSet: SimSet, orderNo: string): Sim => ({
  iccidNo: simSet.iccidno1,
  simNo1: simSet.sim1,
  provider1: simSet.provider1,
  imsi1: simSet.imsi1,
  iccidNo2: simSet.iccidno2,
  simNo2: simSet.sim2,
  provider2: simSet.provider2,
  imsi2: simSet.imsi2,
  iccidNo3: simSet.iccidno3,
  simNo3: simSet.sim3,
  provider3: simSet.provider3,
  imsi3: simSet.imsi3,
  orderNo,
  createdBy: simSet.createdby,
  validUntil: '',
});

function addBoxRoutes({ web }: Routes, world: World) {
  // A box doesn't list its contents. Its quantity is the number of devices that carry its box
  // number.
  web.get('/esim/getEsimProductionAll', ({ query }) =>
    world.boxes.filterBy('companyId', query.companyid).map((box): ListedBox => ({
      serialno: box.boxNo,
      qty: world.devices.filterBy('boxNo', box.boxNo).length,
      date: box.packedAt,
      createdby: box.packedBy,
    })),
  );
  web.get('/esim/getEsimProductionDetail', ({ query }) => {
    // Searches only the boxes of the given company, so another company's box number gives an empty
    // list.
    const box = world.boxes.filterBy('companyId', query.companyid).find(({ boxNo }) => boxNo === query.serialno);
    if (!box) return [];
    return world.devices.filterBy('boxNo', box.boxNo).map(({ iccidNo, imeiNo, vltdNo }): BoxedDevice => ({
      iccidno1: iccidNo,
      simno1: world.sim(iccidNo)!.simNo1,
      imei: imeiNo,
      vltdsno: vltdNo,
    }));
  });

  web.delete('/esim/getEsimProductionRemove', ({ query }) => {
    const box = world.boxes.findBy('boxNo', query.boxno);
    if (!box) return { message: 'Invalid Box No' };
    // A box with an invoice number is part of a sale and has to stay, because delivery lists count
    // the boxes that carry that number.
    if (box.invoiceNo) return { message: 'Box Already Sold' };
    // The devices themselves are kept and can be packed again. Their box number must be cleared
    // because it becomes free when the box goes: a device that kept it would turn up in a later
    // box with the same number.
    for (const device of world.devices.filterBy('boxNo', box.boxNo))
      world.devices.update(device, { boxNo: '', slotNo: '' });
    world.boxes.remove(box);
    return { message: 'Box Removed Successfully' };
  });

  // Lives as long as the registered routes. Each request uses up a number, 100100 and then 100101,
  // even if no box is saved with it. Existing boxes aren't consulted here; the save routes check
  // for a number that's taken.
  let nextBoxNo = 100_100;
  web.get('/esim/generateSerialno', () => nextBoxNo++);

  for (const path of ['/esim/saveEsimProduction', '/esim/saveEsimBulkProduction']) {
    web.post<NewBox>(path, ({ body: { companyid, serialno, createdby, salesdetail, devicemodel } }) => {
      // The generated number is numeric, while boxes store and compare theirs as strings. Without
      // the conversion, the lookup below would miss a box with the same number.
      const boxNo = String(serialno);
      if (!boxNo || world.boxes.findBy('boxNo', boxNo)) return { message: 'Box No Already Exists' };
      // Checks all lines before any device is changed and keeps the first error. `find(Boolean)`
      // skips the `undefined` of lines that can be packed.
      const deviceError = salesdetail.map(line => findBoxedDeviceError(world, line)).find(Boolean);
      if (deviceError) return { message: deviceError };
      const devices = salesdetail.map(line => updateOrAddDevice(world, line, devicemodel));
      packBox(world, devices, { boxNo, companyId: companyid, packedBy: createdby });
      return { message: 'Production Saved Successfully' };
    });
  }
}

/** Returns why a device can't be packed into a new box, or `undefined` if it can. */
function findBoxedDeviceError(world: World, { iccidno, imei, vltdsno }: DeviceLine) {
  // A device already known under this IMEI may keep its own ICCID and VLTD number, so only a match
  // with a different IMEI is a conflict.
  const isOtherDevice = (device?: Device) => device && device.imeiNo !== imei;
  if (!world.sim(iccidno)) return `Invalid ICCID Number ${iccidno}`;
  if (isOtherDevice(world.devices.findBy('iccidNo', iccidno))) return `ICCID ${iccidno} is in another device`;
  // Looks for the box itself, so a device whose box was removed can be packed again, and an IMEI
  // that isn't known yet passes as well.
  if (world.boxes.findBy('boxNo', world.device(imei)?.boxNo)) return `IMEI ${imei} is in a box already`;
  if (isOtherDevice(world.devices.findBy('vltdNo', vltdsno))) return `VLTD No ${vltdsno} Already Exists`;
  return undefined;
}

/**
 * Updates the VLTD number of the device with this IMEI, or adds the device if it's new. Returns the device either way.
 */
function updateOrAddDevice(world: World, { iccidno, imei, vltdsno }: DeviceLine, model: string) {
  const existingDevice = world.device(imei);
  if (existingDevice) {
    // Only the VLTD number changes. The stored ICCID, model and dealer stay as they are, whatever
    // the line or the box form says.
    world.devices.update(existingDevice, { vltdNo: vltdsno });
    return existingDevice;
  }
  // An unknown model gets the manufacturer of the first model in the list, but is itself stored as
  // it was sent.
  const { manufacturer } = deviceModels.find(deviceModel => deviceModel.model === model) ?? deviceModels[0];
  // A new device starts with the manufacturer as its dealer and without a box. The save route
  // passes it on to `packBox` afterwards.
  return world.devices.add({
    imeiNo: imei,
    iccidNo: iccidno,
    vltdNo: vltdsno,
    manufacturer,
    model,
    dealerId: manufacturerId,
    boxNo: '',
    slotNo: '',
    comments: [],
  });
}

/**
 * `saledistributor` is a dealer ID, and each `serialno` is a box number. `totalquantity` is the
 * figure entered in the form, not a count of the devices in the boxes.
 */
interface NewDelivery {
  invoiceno: string;
  saledistributor: string;
  saledate: string;
  totalquantity: string;
  createdby: string;
  salesdetail: { serialno: string }[];
}

/** Adds the routes for deliveries. The boxes on a sales invoice can reach the dealer in several deliveries. */
function addDeliveryRoutes({ web }: Routes, world: World) {
  // A delivery is identified by invoice number and slot number together. The slot alone isn't
  // enough, since each invoice has its own list of deliveries.
  const listDeliveredBoxes = (invoiceNo: string, slotNo: string) =>
    world.boxes.filterBy('invoiceNo', invoiceNo).filter(box => box.slotNo === slotNo);
  // `totalbox` is counted from the boxes at the time of the request, whereas `totalquantity` is
  // the figure stored with the delivery.
  const listDeliveries = ({ invoiceNo, dealerId, deliveries }: SalesInvoice) =>
    deliveries.map(({ slotNo, date, quantity, createdBy }): Delivery => ({
      invoiceno: invoiceNo,
      saledistributor: dealerId,
      saledate: date,
      slotno: slotNo,
      totalbox: String(listDeliveredBoxes(invoiceNo, slotNo).length),
      totalquantity: quantity,
      createdby: createdBy,
    }));

  web.get(serverPaths.deliveries, () => world.salesInvoices.flatMap(listDeliveries));
  web.get('/esim/getEsimSalesBoximei', ({ query }) => {
    // Follows the device to its box, the box to its invoice, and then picks the one slot that the
    // box went out in. The result is empty if the device isn't boxed or the box isn't sold. `box!`
    // holds below because the invoice was found through the box.
    const box = world.boxes.findBy('boxNo', world.device(query.imei)?.boxNo);
    const invoice = world.salesInvoices.findBy('invoiceNo', box?.invoiceNo);
    return invoice ? listDeliveries(invoice).filter(({ slotno }) => slotno === box!.slotNo) : [];
  });
  web.get('/esim/getEsimSerialNoInvoiceNo', ({ query }) =>
    listDeliveredBoxes(query.invoiceno, query.slotno)
      .flatMap(({ boxNo }) => world.devices.filterBy('boxNo', boxNo))
      .map((device): SoldDevice => {
        // Each delivered device needs a SIM that's still known under its ICCID, as the second
        // ICCID and both SIM numbers are stored only there.
        const sim = world.sim(device.iccidNo)!;
        return {
          invoiceno: query.invoiceno,
          vltdsno: device.vltdNo,
          serialno: device.boxNo,
          iccidno1: device.iccidNo,
          iccidno2: sim.iccidNo2,
          imeino: device.imeiNo,
          simno1: sim.simNo1,
          simno2: sim.simNo2,
        };
      }),
  );
  // `serialno` is the box's current number and `boxno` its previous one. `sno` just numbers the
  // stickers from 1.
  web.get('/esim/getBoxStickerPrint', ({ query }) =>
    world.boxes.filterBy('invoiceNo', query.invoiceno).map((box, i): StickerBox => ({
      sno: i + 1,
      serialno: box.boxNo,
      boxno: box.previousBoxNo,
      boxquantity: world.devices.filterBy('boxNo', box.boxNo).length,
    })),
  );

  web.get('/esim/getSalesDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );
  // Uses the same check as the save route below, so a box that's reported as valid is accepted
  // there unless its state changes in between. The answer is a list with a single message.
  web.get('/esim/getEsimSerialNoValidation', ({ query }) => [
    { message: findBoxError(world, query.serialno) ?? 'Valid Serial No' },
  ]);
  web.post<NewDelivery>('/esim/saveEsimSales', ({ body }) => {
    const { invoiceno, saledistributor, saledate, totalquantity, createdby, salesdetail } = body;
    const invoice = world.salesInvoices.findBy('invoiceNo', invoiceno);
    // This also catches an unknown invoice, whose dealer is `undefined`, so `deliverBoxes` gets an
    // existing invoice.
    if (invoice?.dealerId !== saledistributor) return { message: `${invoiceno} is no invoice of ${saledistributor}` };
    // All boxes are checked before the first is delivered, so one bad box stops the whole
    // delivery. The check is repeated for the message because `find` returns the box and not its
    // error.
    const invalidBox = salesdetail.find(({ serialno }) => findBoxError(world, serialno));
    if (invalidBox) return { message: `${findBoxError(world, invalidBox.serialno)} ${invalidBox.serialno}` };

    const boxNos = salesdetail.map(({ serialno }) => serialno);
    deliverBoxes(world, invoice, boxNos, { date: saledate, createdBy: createdby, enteredQuantity: totalquantity });
    return { message: 'Sales Saved Successfully' };
  });
}

interface SalesInvoiceForm {
  InvoiceDocument: File;
  data: Omit<ListedInvoice, 'headerid'> & { headerid: string };
}

function addSalesInvoiceRoutes({ web }: Routes, world: World) {
  web.get(serverPaths.salesInvoices, ({ headers }) =>
    world.salesInvoices.map((invoice): ListedInvoice => ({
      ...toSavedInvoice(invoice, headers),
      productname: invoice.product,
      serviceprovider: invoice.provider ?? '',
    })),
  );

  /** Updates the invoice with the given ID, or adds a new one if the ID is empty. */
  web.post<SalesInvoiceForm>('/esim/saveEsimSalesInvoiceHeader', ({ body: { data, InvoiceDocument } }) => {
    const existingInvoice = world.salesInvoices.find(({ id }) => id === data.headerid);
    const invoiceWithSameNo = world.salesInvoices.findBy('invoiceNo', data.invoiceno);
    // An invoice may keep its own number; only a different invoice with that number is a conflict.
    if (invoiceWithSameNo && invoiceWithSameNo !== existingInvoice) {
      return { message: `Invoice No ${data.invoiceno} Already Exists` };
    }
    // Tells a mistyped or outdated ID from an empty one. Without this, an unknown ID would end up
    // in the branch that adds an invoice.
    const isUnknownInvoice = data.headerid && !existingInvoice;
    if (!data.dealerid || isUnknownInvoice) return { message: 'Sales Invoice Not Saved Successfully' };
    if (existingInvoice && hasPaymentsAbove(existingInvoice, data.invoiceamount)) return alreadyPaidMessage;

    const invoice = {
      invoiceNo: data.invoiceno,
      dealerId: data.dealerid,
      date: data.invoicedate,
      amount: data.invoiceamount,
      units: data.noofunits,
      product: data.productname,
      documentPath: storeDocument(world, InvoiceDocument, existingInvoice?.documentPath),
    } satisfies Partial<SalesInvoice>;
    if (existingInvoice) {
      // Must come before the update, as it needs the old number to find the records that refer to
      // it. Deliveries need no change because they're stored inside the invoice.
      renameSalesInvoice(world, existingInvoice.invoiceNo, invoice.invoiceNo);
      world.salesInvoices.update(existingInvoice, invoice);
    } else {
      // With 7 invoices stored, the next gets ID '8'. A new invoice has no deliveries yet; its
      // boxes are assigned through the delivery route.
      const id = String(world.salesInvoices.length + 1);
      world.salesInvoices.add({ id, payments: [], deliveries: [], ...invoice });
    }
    return { message: 'Sales Invoice Saved Successfully' };
  });
}

/** Updates the invoice number in the boxes and transports that refer to it. */
function renameSalesInvoice(world: World, oldNo: string, newNo: string) {
  // Boxes keep their slot number, so they still match their delivery under the new invoice number.
  // If the number hasn't changed, the loops write back the same value, which spares the caller a
  // comparison.
  for (const box of world.boxes.filterBy('invoiceNo', oldNo)) world.boxes.update(box, { invoiceNo: newNo });
  for (const transport of world.transports) {
    if (transport.invoiceNo === oldNo) transport.invoiceNo = newNo;
  }
}

/**
 * As in the invoice forms, the ID is a string here although the list sends a number.
 */
interface TransportForm {
  TransportDocument: File;
  data: Omit<ListedTransport, 'id'> & { id: string };
}

function addTransportRoutes({ web }: Routes, world: World) {
  web.get('/esim/getAllEsimTrasnsportDetails', ({ headers }) =>
    world.transports.map((transport): ListedTransport => ({
      id: Number(transport.id),
      dealer: transport.dealerId,
      invoiceno: transport.invoiceNo,
      transportno: transport.transportNo,
      transportdate: transport.date,
      transportamount: transport.amount,
      createdby: transport.createdBy,
      uploaddocument: buildDocumentUrl(transport.documentPath, headers),
    })),
  );
  web.get('/esim/getTransportDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );

  /** Updates the transport with the given ID, or adds a new one if there's no match. */
  web.post<TransportForm>('/esim/saveEsimTrasnsportDetails', ({ body: { data, TransportDocument } }) => {
    const existingTransport = world.transports.findBy('id', data.id);
    // Transport numbers must be unique across all dealers. The transport being edited is skipped,
    // or it could never be saved under its own number.
    const isNumberTaken = world.transports.some(
      transport => transport !== existingTransport && transport.transportNo === data.transportno,
    );
    if (isNumberTaken) return { message: 'Transport Detail Already Exists' };
    const invoice = world.salesInvoices.findBy('invoiceNo', data.invoiceno);
    // The invoice must exist and belong to the chosen dealer. This comes before `storeDocument`,
    // so a mismatch doesn't store the uploaded file.
    if (invoice?.dealerId !== data.dealer) return { message: 'Transport Detail Not Saved Successfully' };

    const transport = {
      dealerId: data.dealer,
      invoiceNo: data.invoiceno,
      transportNo: data.transportno,
      date: data.transportdate,
      amount: data.transportamount,
      createdBy: data.createdby,
      documentPath: storeDocument(world, TransportDocument, existingTransport?.documentPath),
    } satisfies Partial<Transport>;
    // The update passes no ID, so an edited transport keeps its own. A new one is numbered by
    // count: after 3 transports comes '4'.
    if (existingTransport) world.transports.update(existingTransport, transport);
    else world.transports.add({ id: String(world.transports.length + 1), ...transport });
    return { message: 'Transport Detail Saved Successfully' };
  });
}
