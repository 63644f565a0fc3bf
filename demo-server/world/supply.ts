import { dateDaysAgo, daysFromNow, formatDateTime } from '../dates.ts';
import type { Device, SalesInvoice, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { addSim, giveDeviceToDealer } from './fleet.ts';

/** Puts devices into a new box. */
export function packBox(
  { boxes, devices }: World,
  packed: Device[],
  {
    no: boxNo,
    companyId = 'qenta',
    by = manufacturerId,
    time = new Date(),
  }: { no: string; companyId?: string; by?: string; time?: Date },
) {
  boxes.add({ boxNo, companyId, previousBoxNo: '', packedAt: formatDateTime(time), packedBy: by });
  for (const device of packed) devices.update(device, { boxNo });
}

/** Why a box can't be sold. */
export function findBoxError({ boxes }: World, no: string) {
  const box = boxes.findBy('boxNo', no);
  return box ? box.invoiceNo && 'Serial No Already Exists' : 'Invalid Serial No';
}

/** With which invoice a device was sold to its dealer. */
export const salesInvoiceNoOf = ({ boxes }: World, { boxNo }: Device) => boxes.findBy('boxNo', boxNo)?.invoiceNo ?? '';

/** What a dealer bought, of all invoices and boxes or of one, and still has, or has given to a dealer beneath. */
export const devicesBoughtBy = (world: World, dealerId: string, invoiceNo = '', boxNo = '') =>
  world.salesInvoices
    .filterBy('dealerId', dealerId)
    .filter(({ invoiceNo: no }) => !invoiceNo || no === invoiceNo)
    .flatMap(({ invoiceNo }) => world.boxes.filterBy('invoiceNo', invoiceNo))
    .filter(({ boxNo: no }) => !boxNo || no === boxNo)
    .flatMap(({ boxNo }) => world.devices.filterBy('boxNo', boxNo))
    .filter(device => isWithin(world, dealerId, device.dealerId));

const isWithin = (world: World, dealerId: string, holder?: string): boolean =>
  holder === dealerId || (!!holder && isWithin(world, dealerId, world.dealerById(holder)?.parentId));

/** Delivers boxes that an invoice sold. Their devices then belong to its dealer. */
export function deliverBoxes(world: World, invoice: SalesInvoice, boxNos: string[], date: string, createdBy = manufacturerId) {
  const slotNo = String(invoice.deliveries.length + 1);
  const devices = boxNos.flatMap(no => world.devices.filterBy('boxNo', no));
  invoice.deliveries.push({ slotNo, date, quantity: String(devices.length), createdBy });
  for (const no of boxNos) world.boxes.update(world.boxes.findBy('boxNo', no)!, { invoiceNo: invoice.invoiceNo, slotNo });
  for (const device of devices) {
    device.slotNo = slotNo;
    giveDeviceToDealer(world, device, invoice.dealerId);
  }
}

/** How SIM cards became devices, devices filled boxes, and boxes came to the dealers. */
export function addSupply(world: World) {
  const unpacked = (dealerId: string) => world.devices.filterBy('dealerId', dealerId).filter(({ boxNo }) => !boxNo);
  const stock = unpacked(manufacturerId);
  const norths = unpacked('north');
  const fitted = norths.filter(({ vin }) => vin);
  const fresh = norths.filter(({ vin }) => !vin);

  let lastBox = 100_000;
  const fill = (devices: Device[], days: number, companyId?: string) => {
    const no = String(++lastBox);
    packBox(world, devices, { no, companyId, time: daysFromNow(-days) });
    return no;
  };
  /**
   * Sells ten devices for each delivery, of which it says how many days ago they were. The last ones lead the dealer's
   * lists, as their cards are still to be activated.
   */
  const sell = (
    invoiceNo: string,
    dealerId: string,
    devices: Device[],
    deliveries: number[],
    companyId: keyof typeof sellers = 'qenta',
  ) => {
    const sold = devices.slice(0, 10 * deliveries.length);
    const [units, date] = [sold.length, dateDaysAgo(deliveries[0] + 2)];
    const amount = String(4200 * units);
    const payment = deliveries[0] > 60 ? { amount, units: String(units) } : { amount: '40000', units: '' };
    const invoice = world.salesInvoices.add({
      id: String(world.salesInvoices.length + 1),
      invoiceNo,
      dealerId,
      date,
      amount,
      units: String(units),
      product: companyId === 'brenk' ? '' : 'TK003',
      provider: sellers[companyId].Airlink,
      documentPath: null,
      payments: [{ date: `${date} 00:00:00`, createdBy: manufacturerId, ...payment }],
      deliveries: [],
    });
    for (const days of deliveries) {
      const box = fill(sold.splice(-10), days + 4, companyId);
      deliverBoxes(world, invoice, [box], dateDaysAgo(days));
    }
  };

  sell('QI-2001', 'brenk-sa', stock.slice(0, 20), [36, 34]);
  sell('QI-2002', 'brenk-sa', stock.slice(20, 30), [19]);
  // The maker still has these, and one of them is empty.
  for (const devices of [stock.slice(30, 40), stock.slice(40, 50), [], stock.slice(50, 60)]) fill(devices, 0);
  for (const [i, formerNo] of ['QENTA2024BOX-0000417', 'QENTA2024BOX-', '', 'QENTA2024BOX-0000420'].entries()) {
    world.boxes[i].previousBoxNo = formerNo;
  }
  // What is in vehicles was sold long ago.
  for (const [i, days] of [1300, 1070, 840, 690, 380].entries()) {
    sell(`QI-${1001 + i}`, 'north', fitted.slice(10 * i, 10 * i + 10), [days]);
  }
  sell('QI-1010', 'north', fresh.slice(30), [84, 70, 56, 42]);
  sell('QI-1011', 'north', fresh, [28, 14, 0]);
  sell('BR-1', 'brenk-sa', unpacked('brenk-sa'), [98, 84, 70, 56, 28, 14, 0], 'brenk');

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

/** Who sells cards, for the networks of their first profiles. */
const sellers = {
  qenta: { Airlink: 'Airtel M2M', Vocal: 'Intalia' },
  brenk: { Airlink: 'Techno Jacks', Vocal: 'Sensorise' },
};
export const cardProviders = Object.values(sellers).flatMap(ofNetworks => Object.values(ofNetworks));

/** Brenk buys the SIM cards of its own devices, the maker those of all others. The last cards wait for theirs. */
export function addSimOrders(world: World) {
  const order = (companyId: string, provider: string, days: number, quantity: number) => {
    const [date, amount, createdBy] = [dateDaysAgo(days), String(180 * quantity), companyId === 'brenk' ? 'brenk-sa' : manufacturerId];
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
      payments: days > 30 ? [{ date: `${date} 00:00:00`, amount, units: '', createdBy, utrNo: `UTR${days}` }] : [],
    });
  };
  for (const companyId of ['qenta', 'brenk'] as const) {
    for (const network of ['Airlink', 'Vocal'] as const) {
      const sims = world.devices
        .filter(({ boxNo }) => (world.boxes.findBy('boxNo', boxNo)?.companyId ?? 'qenta') === companyId)
        .map(({ iccidNo }) => world.sim(iccidNo)!)
        .filter(({ provider1 }) => provider1 === network);
      const { orderNo: orderNo, createdBy } = order(companyId, sellers[companyId][network], 1400, sims.length);
      for (const sim of sims) world.sims.update(sim, { orderNo, createdBy });
    }
  }

  const { orderNo: orderNo } = order('qenta', sellers.qenta.Airlink, 3, 20);
  for (let i = 0; i < 20; i++) {
    const third = { iccidNo3: `899146120000000000${10 + i}`, simNo3: `56100000000${10 + i}`, provider3: 'Vocal' };
    addSim(world, { orderNo, provider1: 'Airlink', ...(i % 2 && { ...third, imsi3: `4046600000000${10 + i}` }) });
  }
}
