import { dateDaysAgo, daysFromNow, formatDateTime } from '../dates.ts';
import type { Device, SalesInvoice, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { addSim, giveDeviceToDealer } from './fleet.ts';

const devicesPerBox = 10;

interface NewBox {
  boxNo: string;
  /** The company that sells the box. */
  companyId?: string;
  packedBy?: string;
  time?: Date;
}

export function packBox(
  world: World,
  devices: Device[],
  { boxNo, companyId = 'qenta', packedBy = manufacturerId, time = new Date() }: NewBox,
) {
  world.boxes.add({ boxNo, companyId, previousBoxNo: '', packedAt: formatDateTime(time), packedBy });
  for (const device of devices) world.devices.update(device, { boxNo });
}

/** Returns why a box can't be sold, or `undefined` if it can. */
export function findBoxError({ boxes }: World, boxNo: string) {
  const box = boxes.findBy('boxNo', boxNo);
  if (!box) return 'Invalid Serial No';
  return box.invoiceNo ? 'Serial No Already Exists' : undefined;
}

/**
 * Returns the number of the invoice on which a device was sold, or an empty string if the device isn't in a sold box.
 */
export const findSalesInvoiceNo = ({ boxes }: World, { boxNo }: Device) =>
  boxes.findBy('boxNo', boxNo)?.invoiceNo ?? '';

/**
 * Returns the devices that a dealer has bought and that still belong to this dealer or a sub-dealer. Pass an invoice
 * number or a box number to narrow down the result.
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

/** Whether a dealer is `topDealerId` or one of that dealer's direct or indirect sub-dealers. */
function isDealerOrBelow(world: World, dealerId: string, topDealerId: string): boolean {
  if (dealerId === topDealerId) return true;
  const parentId = world.dealerById(dealerId)?.parentId;
  return !!parentId && isDealerOrBelow(world, parentId, topDealerId);
}

interface NewDelivery {
  date: string;
  createdBy?: string;
  /** The number of devices as entered by a user. It's stored as is, even if it's wrong. */
  enteredQuantity?: string;
}

/** Marks boxes as sold and delivered on an invoice, and transfers their devices to the dealer. */
export function deliverBoxes(
  world: World,
  invoice: SalesInvoice,
  boxNos: string[],
  { date, createdBy = manufacturerId, enteredQuantity }: NewDelivery,
) {
  const slotNo = String(invoice.deliveries.length + 1);
  const devices = boxNos.flatMap(boxNo => world.devices.filterBy('boxNo', boxNo));
  const quantity = enteredQuantity ?? String(devices.length);
  invoice.deliveries.push({ slotNo, date, quantity, createdBy });
  for (const boxNo of boxNos)
    world.boxes.update(world.boxes.findBy('boxNo', boxNo)!, { invoiceNo: invoice.invoiceNo, slotNo });
  for (const device of devices) {
    device.slotNo = slotNo;
    giveDeviceToDealer(world, device, invoice.dealerId);
  }
}

/** Each company's SIM card providers, keyed by the network of a card's first profile. */
const providersByCompany = {
  qenta: { Airlink: 'Airtel M2M', Vocal: 'Intalia' },
  brenk: { Airlink: 'Techno Jacks', Vocal: 'Sensorise' },
};
export const cardProviders = Object.values(providersByCompany).flatMap(providers => Object.values(providers));

/**
 * Packs devices into boxes, and sells most of the boxes to dealers. Some of the devices are already installed in
 * vehicles.
 */
export function packAndSellDevices(world: World) {
  const findUnpackedDevices = (dealerId: string) =>
    world.devices.filterBy('dealerId', dealerId).filter(({ boxNo }) => !boxNo);
  const manufacturerStock = findUnpackedDevices(manufacturerId);
  const northDevices = findUnpackedDevices('north');
  const installedDevices = northDevices.filter(({ vin }) => vin);
  const northStock = northDevices.filter(({ vin }) => !vin);
  const [newStock, oldStock] = [northStock.slice(0, 30), northStock.slice(30)];

  sellDevices(world, {
    invoiceNo: 'QI-2001',
    dealerId: 'brenk-sa',
    devices: manufacturerStock.slice(0, 20),
    daysSinceDeliveries: [36, 34],
  });
  sellDevices(world, {
    invoiceNo: 'QI-2002',
    dealerId: 'brenk-sa',
    devices: manufacturerStock.slice(20, 30),
    daysSinceDeliveries: [19],
  });
  addUnsoldBoxes(world, manufacturerStock.slice(30));
  addPreviousBoxNos(world);

  for (const [i, daysSinceDelivery] of [1300, 1070, 840, 690, 380].entries()) {
    sellDevices(world, {
      invoiceNo: `QI-${1001 + i}`,
      dealerId: 'north',
      devices: installedDevices.slice(devicesPerBox * i, devicesPerBox * (i + 1)),
      daysSinceDeliveries: [daysSinceDelivery],
    });
  }
  sellDevices(world, {
    invoiceNo: 'QI-1010',
    dealerId: 'north',
    devices: oldStock,
    daysSinceDeliveries: [84, 70, 56, 42],
  });
  sellDevices(world, { invoiceNo: 'QI-1011', dealerId: 'north', devices: newStock, daysSinceDeliveries: [28, 14, 0] });
  sellDevices(world, {
    invoiceNo: 'BR-1',
    dealerId: 'brenk-sa',
    devices: findUnpackedDevices('brenk-sa'),
    daysSinceDeliveries: [98, 84, 70, 56, 28, 14, 0],
    sellerId: 'brenk',
  });
  addTransports(world);
}

interface Sale {
  invoiceNo: string;
  dealerId: string;
  devices: Device[];
  /** How many days ago each box was delivered, starting with the oldest delivery. */
  daysSinceDeliveries: number[];
  /** The company that sells the boxes. */
  sellerId?: keyof typeof providersByCompany;
}

/** Sells devices on a single invoice, and delivers them one box at a time. */
function sellDevices(world: World, sale: Sale) {
  const { devices, daysSinceDeliveries, sellerId } = sale;
  const soldDevices = devices.slice(0, devicesPerBox * daysSinceDeliveries.length);
  const invoice = addInvoiceOfSale(world, sale, soldDevices.length);

  // Activation hasn't been requested for the newest boxes yet. Put the first devices into the last delivery, so that a
  // dealer's list starts with devices that still need activating.
  const boxContents = splitIntoBoxes(soldDevices).reverse();
  for (const [i, daysSinceDelivery] of daysSinceDeliveries.entries()) {
    const daysSincePacking = daysSinceDelivery + 4;
    const boxNo = packNextBox(world, boxContents[i], { companyId: sellerId, daysAgo: daysSincePacking });
    deliverBoxes(world, invoice, [boxNo], { date: dateDaysAgo(daysSinceDelivery) });
  }
}

/**
 * Adds the invoice for a sale, dated two days before the first delivery. Invoices from the last 60 days are only partly
 * paid.
 */
function addInvoiceOfSale(
  world: World,
  { invoiceNo, dealerId, daysSinceDeliveries, sellerId = 'qenta' }: Sale,
  deviceCount: number,
) {
  const units = String(deviceCount);
  const amount = String(4200 * deviceCount);
  const [daysSinceFirstDelivery] = daysSinceDeliveries;
  const daysSinceInvoice = daysSinceFirstDelivery + 2;
  const date = dateDaysAgo(daysSinceInvoice);
  const isFullyPaid = daysSinceInvoice > 60;
  const partialPayment = { amount: '40000', units: '' };
  const payment = isFullyPaid ? { amount, units } : partialPayment;
  const productNames = { qenta: 'TK003', brenk: '' };
  return world.salesInvoices.add({
    id: String(world.salesInvoices.length + 1),
    invoiceNo,
    dealerId,
    date,
    amount,
    units,
    product: productNames[sellerId],
    provider: providersByCompany[sellerId].Airlink,
    documentPath: null,
    payments: [{ date: `${date} 00:00:00`, createdBy: manufacturerId, ...payment }],
    deliveries: [],
  });
}

const splitIntoBoxes = (devices: Device[]) =>
  Array.from({ length: Math.ceil(devices.length / devicesPerBox) }, (_, i) =>
    devices.slice(devicesPerBox * i, devicesPerBox * (i + 1)),
  );

/** Packs devices into a box with the next free number, and returns that number. */
function packNextBox(world: World, devices: Device[], { companyId = 'qenta', daysAgo = 0 } = {}) {
  const boxNo = String(100_001 + world.boxes.length);
  packBox(world, devices, { boxNo, companyId, time: daysFromNow(-daysAgo) });
  return boxNo;
}

/** Adds four boxes that the manufacturer hasn't sold yet. One of them is empty. */
function addUnsoldBoxes(world: World, devices: Device[]) {
  const [first, second, third] = splitIntoBoxes(devices);
  for (const contents of [first, second, [], third]) packNextBox(world, contents);
}

/** Sets the previous numbers of the first four boxes. One number is incomplete, and one is missing. */
function addPreviousBoxNos({ boxes }: World) {
  const previousBoxNos = ['QENTA2024BOX-0000417', 'QENTA2024BOX-', '', 'QENTA2024BOX-0000420'];
  for (const [i, previousBoxNo] of previousBoxNos.entries()) boxes[i].previousBoxNo = previousBoxNo;
}

/** Adds a shipment for each of the first six sales invoices. Every other shipment has no cost. */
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
 * Adds the SIM card purchases. The company "brenk" bought the cards for the devices that it sells, and the manufacturer
 * bought all the others. The cards from the last purchase haven't been built into devices yet.
 */
export function addSimOrders(world: World) {
  addOrdersOfBuiltInCards(world);
  addOrderOfNewCards(world);
}

function addOrdersOfBuiltInCards(world: World) {
  const findOwnerId = ({ boxNo }: Device) => world.boxes.findBy('boxNo', boxNo)?.companyId ?? 'qenta';
  for (const companyId of ['qenta', 'brenk'] as const) {
    for (const network of ['Airlink', 'Vocal'] as const) {
      const sims = world.devices
        .filter(device => findOwnerId(device) === companyId)
        .map(({ iccidNo }) => world.sim(iccidNo)!)
        .filter(({ provider1 }) => provider1 === network);
      const provider = providersByCompany[companyId][network];
      const { orderNo, createdBy } = addSimOrder(world, { companyId, provider, quantity: sims.length, daysAgo: 1400 });
      for (const sim of sims) world.sims.update(sim, { orderNo, createdBy });
    }
  }
}

/** Adds a recent purchase of cards that aren't in a device yet. Every other card has a third profile. */
function addOrderOfNewCards(world: World) {
  const provider = providersByCompany.qenta.Airlink;
  const quantity = 20;
  const { orderNo } = addSimOrder(world, { companyId: 'qenta', provider, quantity, daysAgo: 3 });
  for (let i = 0; i < quantity; i++) {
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

interface NewSimOrder {
  companyId: string;
  provider: string;
  quantity: number;
  daysAgo: number;
}

/** Adds a SIM card purchase. Purchases from the last 30 days haven't been paid yet. */
function addSimOrder(world: World, { companyId, provider, quantity, daysAgo }: NewSimOrder) {
  const date = dateDaysAgo(daysAgo);
  const amount = String(180 * quantity);
  const createdBy = companyId === 'brenk' ? 'brenk-sa' : manufacturerId;
  const payment = { date: `${date} 00:00:00`, amount, units: '', createdBy, utrNo: `UTR${daysAgo}` };
  const isPaid = daysAgo > 30;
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
