import { dateDaysAgo, daysFromNow, formatDateTime } from '../dates.ts';
import type { Device, SalesInvoice, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { addSim, giveDeviceToDealer } from './fleet.ts';

/** Packs devices into a new box. */
export function packBox(
  { boxes, devices }: World,
  contents: Device[],
  {
    boxNo,
    companyId = 'qenta',
    packedBy = manufacturerId,
    time = new Date(),
  }: { boxNo: string; companyId?: string; packedBy?: string; time?: Date },
) {
  boxes.add({ boxNo, companyId, previousBoxNo: '', packedAt: formatDateTime(time), packedBy });
  for (const device of contents) devices.update(device, { boxNo });
}

/** Returns why a box can't be sold, or nothing. */
export function findBoxError({ boxes }: World, boxNo: string) {
  const box = boxes.findBy('boxNo', boxNo);
  if (!box) return 'Invalid Serial No';
  return box.invoiceNo && 'Serial No Already Exists';
}

/** Returns the number of the invoice with which a device was sold to its dealer, or an empty string. */
export const findSalesInvoiceNo = ({ boxes }: World, { boxNo }: Device) =>
  boxes.findBy('boxNo', boxNo)?.invoiceNo ?? '';

/**
 * Returns the devices that a dealer has bought and has not given away, except to the dealers below. An invoice or a box
 * limits the result to its devices.
 */
export function listBoughtDevices(world: World, dealerId: string, invoiceNo = '', boxNo = '') {
  const boxes = world.salesInvoices
    .filterBy('dealerId', dealerId)
    .filter(invoice => !invoiceNo || invoice.invoiceNo === invoiceNo)
    .flatMap(invoice => world.boxes.filterBy('invoiceNo', invoice.invoiceNo))
    .filter(box => !boxNo || box.boxNo === boxNo);
  return boxes
    .flatMap(box => world.devices.filterBy('boxNo', box.boxNo))
    .filter(device => isDealerOrBelow(world, device.dealerId, dealerId));
}

/** Whether a dealer is the same as another one, or buys from it, directly or through others. */
const isDealerOrBelow = (world: World, dealerId: string | undefined, otherDealerId: string): boolean =>
  dealerId === otherDealerId ||
  (!!dealerId && isDealerOrBelow(world, world.dealerById(dealerId)?.parentId, otherDealerId));

/** Delivers boxes that were sold with an invoice. Their devices then belong to the dealer. */
export function deliverBoxes(
  world: World,
  invoice: SalesInvoice,
  boxNos: string[],
  date: string,
  createdBy = manufacturerId,
) {
  const slotNo = String(invoice.deliveries.length + 1);
  const devices = boxNos.flatMap(boxNo => world.devices.filterBy('boxNo', boxNo));
  invoice.deliveries.push({ slotNo, date, quantity: String(devices.length), createdBy });
  for (const boxNo of boxNos)
    world.boxes.update(world.boxes.findBy('boxNo', boxNo)!, { invoiceNo: invoice.invoiceNo, slotNo });
  for (const device of devices) {
    device.slotNo = slotNo;
    giveDeviceToDealer(world, device, invoice.dealerId);
  }
}

/** The providers from whom each company buys its SIM cards, by the network of the first profile. */
const providers = {
  qenta: { Airlink: 'Airtel M2M', Vocal: 'Intalia' },
  brenk: { Airlink: 'Techno Jacks', Vocal: 'Sensorise' },
};
export const cardProviders = Object.values(providers).flatMap(byNetwork => Object.values(byNetwork));

/** Packs the devices in stock into boxes, and sells most of the boxes to the dealers. */
export function packAndSellDevices(world: World) {
  const findUnpackedDevices = (dealerId: string) =>
    world.devices.filterBy('dealerId', dealerId).filter(({ boxNo }) => !boxNo);
  const manufacturerStock = findUnpackedDevices(manufacturerId);
  const northDevices = findUnpackedDevices('north');
  const installedDevices = northDevices.filter(({ vin }) => vin);
  const northStock = northDevices.filter(({ vin }) => !vin);

  sellDevices(world, {
    invoiceNo: 'QI-2001',
    dealerId: 'brenk-sa',
    devices: manufacturerStock.slice(0, 20),
    deliveryDaysAgo: [36, 34],
  });
  sellDevices(world, {
    invoiceNo: 'QI-2002',
    dealerId: 'brenk-sa',
    devices: manufacturerStock.slice(20, 30),
    deliveryDaysAgo: [19],
  });
  addUnsoldBoxes(world, manufacturerStock.slice(30));

  for (const [i, days] of [1300, 1070, 840, 690, 380].entries()) {
    sellDevices(world, {
      invoiceNo: `QI-${1001 + i}`,
      dealerId: 'north',
      devices: installedDevices.slice(10 * i, 10 * i + 10),
      deliveryDaysAgo: [days],
    });
  }
  sellDevices(world, {
    invoiceNo: 'QI-1010',
    dealerId: 'north',
    devices: northStock.slice(30),
    deliveryDaysAgo: [84, 70, 56, 42],
  });
  sellDevices(world, { invoiceNo: 'QI-1011', dealerId: 'north', devices: northStock, deliveryDaysAgo: [28, 14, 0] });
  sellDevices(world, {
    invoiceNo: 'BR-1',
    dealerId: 'brenk-sa',
    devices: findUnpackedDevices('brenk-sa'),
    deliveryDaysAgo: [98, 84, 70, 56, 28, 14, 0],
    companyId: 'brenk',
  });
  addTransports(world);
}

interface Sale {
  invoiceNo: string;
  dealerId: string;
  devices: Device[];
  /** One box of ten devices is delivered on each of these days. */
  deliveryDaysAgo: number[];
  /** The company that packs and sells the boxes. */
  companyId?: keyof typeof providers;
}

/** Sells devices with one invoice, and delivers them box by box. Older invoices are paid completely. */
function sellDevices(world: World, { invoiceNo, dealerId, devices, deliveryDaysAgo, companyId = 'qenta' }: Sale) {
  const soldDevices = devices.slice(0, 10 * deliveryDaysAgo.length);
  const units = String(soldDevices.length);
  const date = dateDaysAgo(deliveryDaysAgo[0] + 2);
  const amount = String(4200 * soldDevices.length);
  const isPaid = deliveryDaysAgo[0] > 60;
  const payment = isPaid ? { amount, units } : { amount: '40000', units: '' };
  const invoice = world.salesInvoices.add({
    id: String(world.salesInvoices.length + 1),
    invoiceNo,
    dealerId,
    date,
    amount,
    units,
    product: companyId === 'brenk' ? '' : 'TK003',
    provider: providers[companyId].Airlink,
    documentPath: null,
    payments: [{ date: `${date} 00:00:00`, createdBy: manufacturerId, ...payment }],
    deliveries: [],
  });
  for (const days of deliveryDaysAgo) {
    // Dealers' lists start with the first devices. These are delivered last, so that their cards can still be activated.
    const boxNo = packNextBox(world, soldDevices.splice(-10), days + 4, companyId);
    deliverBoxes(world, invoice, [boxNo], dateDaysAgo(days));
  }
}

function packNextBox(world: World, devices: Device[], daysAgo: number, companyId?: string) {
  const boxNo = String(100_001 + world.boxes.length);
  packBox(world, devices, { boxNo, companyId, time: daysFromNow(-daysAgo) });
  return boxNo;
}

/** Adds three full boxes and an empty one, which the manufacturer still has. */
function addUnsoldBoxes(world: World, devices: Device[]) {
  for (const contents of [devices.slice(0, 10), devices.slice(10, 20), [], devices.slice(20, 30)])
    packNextBox(world, contents, 0);
  const previousBoxNos = ['QENTA2024BOX-0000417', 'QENTA2024BOX-', '', 'QENTA2024BOX-0000420'];
  for (const [i, previousBoxNo] of previousBoxNos.entries()) world.boxes[i].previousBoxNo = previousBoxNo;
}

/** Adds the transports of the first six invoices. For some of them, the cost is unknown. */
function addTransports(world: World) {
  for (const [i, { invoiceNo, dealerId, date }] of world.salesInvoices.slice(0, 6).entries()) {
    world.transports.add({
      id: String(i + 1),
      dealerId,
      invoiceNo,
      transportNo: `RL${7701 + i}`,
      date: `${date} 00:00:00`,
      amount: i % 2 ? '' : '1250',
      createdBy: manufacturerId,
      documentPath: null,
    });
  }
}

/**
 * Adds the purchases of SIM cards. The company "brenk" has bought the cards of its own devices, and the manufacturer all
 * others. The cards of the last purchase are not built into devices yet.
 */
export function addSimOrders(world: World) {
  for (const companyId of ['qenta', 'brenk'] as const) {
    for (const network of ['Airlink', 'Vocal'] as const) {
      const sims = world.devices
        .filter(({ boxNo }) => (world.boxes.findBy('boxNo', boxNo)?.companyId ?? 'qenta') === companyId)
        .map(({ iccidNo }) => world.sim(iccidNo)!)
        .filter(({ provider1 }) => provider1 === network);
      const { orderNo, createdBy } = addSimOrder(world, companyId, providers[companyId][network], 1400, sims.length);
      for (const sim of sims) world.sims.update(sim, { orderNo, createdBy });
    }
  }

  const { orderNo } = addSimOrder(world, 'qenta', providers.qenta.Airlink, 3, 20);
  for (let i = 0; i < 20; i++) {
    const hasThirdProfile = i % 2 === 1;
    const thirdProfile = {
      iccidNo3: `899146120000000000${10 + i}`,
      simNo3: `56100000000${10 + i}`,
      provider3: 'Vocal',
      imsi3: `4046600000000${10 + i}`,
    };
    addSim(world, { orderNo, provider1: 'Airlink', ...(hasThirdProfile && thirdProfile) });
  }
}

function addSimOrder(world: World, companyId: string, provider: string, daysAgo: number, quantity: number) {
  const date = dateDaysAgo(daysAgo);
  const amount = String(180 * quantity);
  const createdBy = companyId === 'brenk' ? 'brenk-sa' : manufacturerId;
  const isPaid = daysAgo > 30;
  const payment = { date: `${date} 00:00:00`, amount, units: '', createdBy, utrNo: `UTR${daysAgo}` };
  return world.simOrders.add({
    id: String(world.simOrders.length + 1),
    orderNo: `PO-${3001 + world.simOrders.length}`,
    companyId,
    provider,
    date,
    amount,
    quantity: String(quantity),
    createdBy,
    documentPath: null,
    payments: isPaid ? [payment] : [],
  });
}
