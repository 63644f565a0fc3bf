import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import { calculateTotal } from '../../src/app/fms/workshop/job-card.ts';
import { Random } from '../city/random.ts';
import { dateDaysAgo, formatDateTime } from '../dates.ts';
import type { Trip, TripEnd, Vehicle, World } from '../world.ts';
import { addCompany, addFleet } from './fleet.ts';
import { missingValue } from './missing-value.ts';

const vehicleIcons = ['TRUCK', 'TRUCK', 'REFRIGERATOR', 'TRUCK', 'LOADER', 'TRUCK'];

const overnightAllowance = "Driver's allowance on long journeys, with overnight stays";
const entryGroups = {
  Expense: ['Fuel', 'Tolls', 'Repairs', overnightAllowance],
  Income: ['Freight', 'Return load', 'Waiting time'],
} as const;

/** `km` is the one-way distance. */
const destinations = [
  { place: 'Harbour Town, container yard 3', km: 312 },
  { place: 'Tulsihalli market', km: 46 },
  { place: 'Ghat Road cold store', km: 188 },
  { place: 'Hill Station depot', km: 271 },
  { place: 'Quarry', km: 93 },
];

/**
 * Adds two hauliers: one with a month of trips, expenses and income, and a new one that hasn't entered anything yet.
 */
export function addHauliers(world: World) {
  const haulier = addCompany(world, 'haulage', 'Mill Lane Haulage', 'quay');
  const newHaulier = addCompany(world, 'ghatroad', 'Ghat Road Carriers', 'quay');
  for (const company of [haulier, newHaulier]) {
    company.application = 'fleetManagement';
    company.users[0].initialPage = 'FmsDashboard';
  }
  addFleet(world, haulier.id, vehicleIcons.length, vehicleIcons);
  addFleet(world, newHaulier.id, 1, ['TRUCK']);

  haulier.currency = 'INR';
  for (const transaction of ['Expense', 'Income'] as const)
    for (const name of entryGroups[transaction]) world.entryGroups.add({ companyId: haulier.id, name, transaction });

  const vehicles = world.fleet(haulier.id);
  // The vehicle form sends this ID if the user chooses "No fleet manager".
  const noFleetManager = 'NoFleet';
  for (const vehicle of vehicles) vehicle.managerIds = [noFleetManager];
  vehicles[4].record.plateNo = 'Loader, Mill Lane yard (on hire from Harbour Depot)';
  const vehiclesWithTrips = vehicles.slice(0, -1);
  for (const [i, vehicle] of vehiclesWithTrips.entries()) addTrips(world, vehicle, i);
  addSpareParts(world, haulier.id);
  addJobCards(world, vehicles);
}

/** Limits a time to the current minute, because no trip or payment in the initial data may be in the future. */
function limitToPresent(time: string) {
  const currentMinute = formatDateTime(new Date()).slice(0, 'yyyy-mm-dd hh:mm'.length);
  if (time < currentMinute) return time;
  // Keep the original seconds, which are zero or missing. Any others would be lost when a user saves the record in a
  // form without seconds.
  return currentMinute + time.slice(currentMinute.length);
}

/** Adds a trip for every third day of the past month. Today's trips are still under way. */
function addTrips(world: World, vehicle: Vehicle, vehicleIndex: number) {
  const { companyId, record } = vehicle;
  const random = new Random(1800 + vehicleIndex);
  // Oldest trip first. The offset spreads the vehicles' trips over different days.
  const daysSinceTrips = Array.from({ length: 11 }, (_, i) => 3 * i + (vehicleIndex % 3)).reverse();
  const plannedTrips = daysSinceTrips.map(daysAgo => ({ daysAgo, ...random.pick(destinations) }));
  const totalKm = plannedTrips.reduce((sum, { km }) => sum + 2 * km, 0);
  let odometer = Math.round(record.odometer / 1000) - totalKm;

  for (const [i, { daysAgo, place, km }] of plannedTrips.entries()) {
    const date = dateDaysAgo(daysAgo);
    const isCompleted = daysAgo > 0;
    // The first vehicle's driver hasn't entered the odometer reading for today's trip yet.
    const hasStartOdometer = isCompleted || vehicleIndex > 0;
    const start: TripEnd = {
      place: 'Mill Lane yard',
      time: limitToPresent(`${date} 0${random.integer(5, 8)}:15`),
      odometer: hasStartOdometer ? String(odometer) : '',
    };
    odometer += 2 * km;
    const end: TripEnd = isCompleted
      ? { place, time: `${date} ${random.integer(15, 21)}:40`, odometer: String(odometer) }
      : { place: '', time: '', odometer: '' };
    const [firstWordOfPlace] = place.split(/[ ,]/);
    const trip = world.trips.add({
      id: String(world.trips.length + 1),
      companyId,
      plateNo: record.plateNo,
      name: `T${vehicleIndex + 1}${String(i + 1).padStart(2, '0')} ${firstWordOfPlace}`,
      start,
      end,
    });
    addTripEntries(world, trip, { random, vehicleIndex, tripIndex: i, date, km, isCompleted });
  }
}

interface TripDetails {
  random: Random;
  vehicleIndex: number;
  tripIndex: number;
  date: string;
  km: number;
  isCompleted: boolean;
}

/**
 * Adds the expenses and income of a trip. Most trips make a profit, but the fourth vehicle runs at a loss because its
 * rates are too low.
 */
function addTripEntries(
  world: World,
  trip: Trip,
  { random, vehicleIndex, tripIndex, date, km, isCompleted }: TripDetails,
) {
  const addEntry = (groupName: string, time: string, amount: number, description: string) =>
    addTripEntry(world, trip, { groupName, time: `${date} ${time}`, amount, description });

  addEntry('Fuel', '09:05:00', km * random.between(38, 52), 'Full tank');
  const tollDescription = tripIndex % 4 === 0 ? missingValue : '';
  addEntry('Tolls', '10:20:00', 85 * random.integer(1, 6), tollDescription);
  if (!isCompleted) return;

  const hadFlatTyre = tripIndex % 5 === vehicleIndex;
  if (hadFlatTyre) addEntry('Repairs', '13:30:00', 2400.5, 'Tyre changed on the road');
  const tookTwoDays = km > 250;
  if (tookTwoDays) addEntry(overnightAllowance, '20:00:00', 650, 'One night');
  const makesLoss = vehicleIndex === 3;
  const ratePerKm = makesLoss ? 31 : random.between(74, 96);

  addEntry('Freight', '22:00:00', km * ratePerKm + 500, 'Paid on delivery');
  const hasReturnLoad = tripIndex % 3 === 0;
  if (hasReturnLoad) addEntry('Return load', '22:05:00', km * 12, '');
}

interface NewEntry {
  groupName: string;
  time: string;
  amount: number;
  description: string;
}

function addTripEntry(world: World, trip: Trip, { groupName, time, amount, description }: NewEntry) {
  const { companyId, plateNo, name: tripName } = trip;
  world.entries.add({
    id: String(world.entries.length + 1),
    companyId,
    plateNo,
    tripName,
    group: world.entryGroups.filterBy('name', groupName).find(group => group.companyId === companyId)!,
    time: limitToPresent(time),
    amount: amount.toFixed(2),
    description,
  });
}

/**
 * When a user uploads an inventory spreadsheet, the app sends "undefined" for empty cells in most columns, and this
 * text ends up in the inventory.
 */
const emptyField = 'undefined';

const spareParts: Partial<InventoryItem>[] = [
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

function addSpareParts(world: World, companyId: string) {
  for (const fields of spareParts) {
    const item: InventoryItem = {
      itemno: emptyField,
      description: emptyField,
      partno: emptyField,
      type: 'Spare part',
      documentno: emptyField,
      locationcode: 'Mill Lane',
      actualamount: emptyField,
      expectedamount: emptyField,
      quantity: emptyField,
      facode: '',
      entrytype: 'Purchase',
      companystructure: emptyField,
      assettype: emptyField,
      assetdescrption: emptyField,
      remarks: emptyField,
      fgtype: '',
      entryno: emptyField,
      month: emptyField,
      ...fields,
    };
    world.spareParts.add({ companyId, item });
  }
}

const workshopJobs = [
  {
    description: 'Oil changed, and the filter with it',
    parts: [
      { name: 'Engine oil, 5 l', rate: '1890', quantity: '3' },
      { name: 'Oil filter', rate: '310', quantity: '1' },
    ],
  },
  {
    description: 'Brakes squeaked on the way down from the Hill Station',
    parts: [
      { name: 'Brake pads, front axle', rate: '12.75', quantity: '2' },
      { name: 'Fan belt', rate: '10', quantity: '3' },
    ],
  },
  { description: 'Lights checked', parts: [] },
];

/** Adds a workshop job for each of the first three vehicles. */
function addJobCards(world: World, vehicles: Vehicle[]) {
  for (const [i, { description, parts }] of workshopJobs.entries()) {
    const { companyId, record } = vehicles[i];
    const jobNo = i + 1;
    const date = dateDaysAgo(9 - 3 * i);
    const partLines = parts.map(({ name, rate, quantity }, lineIndex) => ({
      companyid: companyId,
      id: 10 * jobNo + lineIndex,
      jobno: jobNo,
      // For hauliers, this field contains the plate number rather than a VIN.
      vin: record.plateNo,
      branchid: companyId,
      userid: '',
      spareparts: name,
      rate,
      quantity,
      totalamount: String(calculateTotal([{ rate, quantity }])),
      createdby: companyId,
    }));
    const card = {
      fmsJobInventory: partLines,
      clientname: 'Mill Lane Haulage',
      clientphoneno: '9000000100',
      clientemail: parts.length ? 'yard@haulage.example' : '',
      jobreceivedby: 'Farida Khan',
      worklocation: 'Mill Lane yard',
      jobdatetime: `${date} 08:30`,
      expectedstartdatetime: `${date} 09:00`,
      expectedenddatetime: `${date} 12:00`,
      termsofservice: 'Own fleet',
      workdescription: description,
      remarks: i === 0 ? missingValue : '',
      servicepersonname: 'Joseph Mathew',
      servicepersonphoneno: '9000000203',
      jobcompletedby: 'Joseph Mathew',
      jobcompleteddatetime: `${date} 11:45:00`,
      labourcost: '450',
      totalcost: calculateTotal(partLines),
    };
    world.jobCards.add({ jobNo, companyId, plateNo: record.plateNo, card });
  }
}
