import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import { totalOf } from '../../src/app/fms/workshop/job-card.ts';
import { Random } from '../city/random.ts';
import { dateDaysAgo, formatDateTime } from '../dates.ts';
import type { Trip, Vehicle, World } from '../world.ts';
import { addCompany, addFleet } from './fleet.ts';

const kinds = ['TRUCK', 'TRUCK', 'REFRIGERATOR', 'TRUCK', 'LOADER', 'TRUCK'];

const groups = {
  Expense: ['Fuel', 'Tolls', 'Repairs', "Driver's allowance on long journeys, with overnight stays"],
  Income: ['Freight', 'Return load', 'Waiting time'],
} as const;

/** Where the lorries go, and how many kilometres that is. */
const destinations: [place: string, km: number][] = [
  ['Harbour Town, container yard 3', 312],
  ['Tulsihalli market', 46],
  ['Ghat Road cold store', 188],
  ['Hill Station depot', 271],
  ['Quarry', 93],
];

/** A haulier whose books are a month old, and one who begins today and has not even chosen a currency. */
export function addHauliers(world: World) {
  const haulier = addCompany(world, 'haulage', 'Mill Lane Haulage', 'quay');
  const beginner = addCompany(world, 'ghatroad', 'Ghat Road Carriers', 'quay');
  for (const company of [haulier, beginner]) {
    company.application = 'fleetManagement';
    company.users[0].initialPage = 'FmsDashboard';
  }
  haulier.currency = 'INR';
  addFleet(world, haulier.id, kinds.length, kinds);
  addFleet(world, beginner.id, 1, ['TRUCK']);

  for (const transaction of ['Expense', 'Income'] as const)
    for (const name of groups[transaction]) world.entryGroups.add({ companyId: haulier.id, name, transaction });

  const vehicles = world.fleet(haulier.id);
  for (const vehicle of vehicles) vehicle.managerIds = ['NoFleet'];
  vehicles[4].record.plateNo = 'Loader, Mill Lane yard (on hire from Harbour Depot)';
  // The last one has not been anywhere yet.
  for (const [i, vehicle] of vehicles.slice(0, -1).entries()) addTrips(world, vehicle, i);
  addWorkshop(world, vehicles);
}

/** What belongs to a later hour of today happens now. Forms know minutes. */
function soFar(time: string) {
  const now = formatDateTime(new Date()).slice(0, 16);
  return time < now ? time : now + time.slice(16);
}

/** What they were paid and what they spent, so that most trips earn something, and those of one lorry do not. */
function addTrips(world: World, vehicle: Vehicle, number: number) {
  const { companyId, record } = vehicle;
  const { plateNo } = record;
  const random = new Random(1800 + number);
  const days = Array.from({ length: 11 }, (_, i) => 3 * i + (number % 3)).reverse();
  const ways = days.map(() => random.pick(destinations));
  let odometer = Math.round(record.odometer / 1000) - ways.reduce((sum, [, km]) => sum + 2 * km, 0);

  for (const [i, [place, km]] of ways.entries()) {
    const day = dateDaysAgo(days[i]);
    const name = `T${number + 1}${String(i + 1).padStart(2, '0')} ${place.split(/[ ,]/)[0]}`;
    const isOver = days[i] > 0;
    const start = {
      place: 'Mill Lane yard',
      time: soFar(`${day} 0${random.integer(5, 8)}:15`),
      // One driver has not read it yet.
      odometer: isOver || number ? String(odometer) : '',
    };
    odometer += 2 * km;
    const end = isOver
      ? { place, time: `${day} ${random.integer(15, 21)}:40`, odometer: String(odometer) }
      : { place: '', time: '', odometer: '' };
    const trip = world.trips.add({ id: String(world.trips.length + 1), companyId, plateNo, name, start, end });

    addEntry(world, trip, 'Fuel', `${day} 09:05:00`, km * random.between(38, 52), 'Full tank');
    addEntry(world, trip, 'Tolls', `${day} 10:20:00`, 85 * random.integer(1, 6), i % 4 ? '' : ',');
    if (!isOver) continue;
    if (i % 5 === number) addEntry(world, trip, 'Repairs', `${day} 13:30:00`, 2400.5, 'Tyre changed on the road');
    if (km > 250) addEntry(world, trip, groups.Expense[3], `${day} 20:00:00`, 650, 'One night');
    const rate = number === 3 ? 31 : random.between(74, 96);
    addEntry(world, trip, 'Freight', `${day} 22:00:00`, km * rate + 500, 'Paid on delivery');
    if (i % 3 === 0) addEntry(world, trip, 'Return load', `${day} 22:05:00`, km * 12, '');
  }
}

function addEntry(world: World, trip: Trip, groupName: string, time: string, cost: number, description: string) {
  const { companyId, plateNo, name: tripName } = trip;
  const group = world.entryGroups.filterBy('name', groupName).find(known => known.companyId === companyId)!;
  const id = String(world.entries.length + 1);
  world.entries.add({ id, companyId, plateNo, tripName, group, time: soFar(time), cost: cost.toFixed(2), description });
}

const untold = 'undefined';

/** A few things are known of each, and hardly anything of the last. */
const stock: Partial<InventoryItem>[] = [
  { itemno: 'SP-1001', description: 'Brake pads, front axle', partno: 'BP-77', quantity: '24', actualamount: '1450.5' },
  { itemno: 'SP-1002', description: 'Oil filter', partno: 'OF-12', quantity: '60', actualamount: '310' },
  { itemno: 'SP-1003', description: 'Engine oil, 5 l', partno: 'EO-5', quantity: '35', actualamount: '1890' },
  { itemno: 'SP-1004', description: 'Tyre 295/80 R22.5', partno: 'TY-29', quantity: '18', actualamount: '21400' },
  { itemno: 'SP-1005', description: 'Fan belt', partno: 'FB-3', quantity: '0', actualamount: '640' },
  {
    itemno: 'SP-1006',
    description: 'Head lamp, left',
    partno: 'HL-L',
    quantity: '4',
    remarks: 'Fits the older lorries only',
  },
  { itemno: 'SP-1007', description: 'Coolant', partno: 'CL-1', quantity: '12', locationcode: 'Shelf 4' },
  { itemno: 'SP-1008' },
];

function addWorkshop(world: World, vehicles: Vehicle[]) {
  for (const known of stock) {
    const item: InventoryItem = {
      itemno: untold,
      description: untold,
      partno: untold,
      type: 'Spare part',
      documentno: untold,
      locationcode: 'Mill Lane',
      actualamount: untold,
      expectedamount: untold,
      quantity: untold,
      facode: '',
      entrytype: 'Purchase',
      companystructure: untold,
      assettype: untold,
      assetdescrption: untold,
      remarks: untold,
      fgtype: '',
      entryno: untold,
      month: untold,
      ...known,
    };
    world.spareParts.add({ companyId: vehicles[0].companyId, item });
  }

  const jobs: [workdescription: string, parts: [spareparts: string, rate: string, quantity: string][]][] = [
    [
      'Oil changed, and the filter with it',
      [
        ['Engine oil, 5 l', '1890', '3'],
        ['Oil filter', '310', '1'],
      ],
    ],
    [
      'Brakes squeaked on the way down from the Hill Station',
      [
        ['Brake pads, front axle', '12.75', '2'],
        ['Fan belt', '10', '3'],
      ],
    ],
    ['Lights checked', []],
  ];
  for (const [i, [workdescription, parts]] of jobs.entries()) {
    const { companyId, record } = vehicles[i];
    const [jobNo, day] = [i + 1, dateDaysAgo(9 - 3 * i)];
    const lines = parts.map(([spareparts, rate, quantity], line) => ({
      companyid: companyId,
      id: 10 * jobNo + line,
      jobno: jobNo,
      vin: record.plateNo,
      branchid: companyId,
      userid: '',
      spareparts,
      rate,
      quantity,
      totalamount: String(totalOf([{ rate, quantity }])),
      createdby: companyId,
    }));
    const card = {
      fmsJobInventory: lines,
      clientname: 'Mill Lane Haulage',
      clientphoneno: '9000000100',
      clientemail: parts.length ? 'yard@haulage.example' : '',
      jobreceivedby: 'Farida Khan',
      worklocation: 'Mill Lane yard',
      jobdatetime: `${day} 08:30`,
      expectedstartdatetime: `${day} 09:00`,
      expectedenddatetime: `${day} 12:00`,
      termsofservice: 'Own fleet',
      workdescription,
      remarks: i ? '' : ',',
      servicepersonname: 'Joseph Mathew',
      servicepersonphoneno: '9000000203',
      jobcompletedby: 'Joseph Mathew',
      jobcompleteddatetime: `${day} 11:45:00`,
      labourcost: '450',
      totalcost: totalOf(lines),
    };
    world.jobCards.add({ jobNo, companyId, plateNo: record.plateNo, card });
  }
}
