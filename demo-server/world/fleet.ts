import type { LiveRecord, Status } from '@app/services/live/live-record';
import type { IoDefinition } from '@app/services/session/login-response';
import type { Random } from '../city/random.ts';
import { formatDate, daysFromNow, formatDateTime, today, addYear } from '../dates.ts';
import { distance, streets, type Road } from '../city/streets.ts';
import { RandomDriver, buildPositionReport } from '../city/traffic.ts';
import { manufacturerId } from './dealers.ts';
import { defaultDetails } from './users.ts';
import type { Device, Sim, Vehicle, World } from '../world.ts';

const kinds = ['CAR', 'TRUCK', 'BUS', 'REFRIGERATOR', 'BIKE', 'AUTO', 'REFRIGERATOR', 'LOADER', 'TRUCK', 'GENERATOR'];

const states: Status[] = [
  'Running',
  'Running',
  'Idle',
  'Stop',
  'Running',
  'Stop',
  'Overspeed',
  'No Transmission',
  'Running',
  'Online',
  'Stop',
  'Towed',
  'Yet_to_transmit',
];

/** In place of a plate some carry a name. */
const names: Record<number, string> = {
  0: 'KA01TX7790',
  9: 'Generator, cold store Tulsihalli, second floor',
  22: 'KA05MX1042 (spare for the airport shuttle)',
  39: 'Generator',
};

/** `signal` is the highest strength that the model reports. */
export const deviceModels = [
  { manufacturer: 'Teka', model: 'TK003', signal: 5 },
  { manufacturer: 'Aisle', model: 'AIS1401A', signal: 31 },
  { manufacturer: 'Aisle', model: 'AIS1402A', signal: 31 },
  { manufacturer: 'Norvik', model: 'NV20', signal: 5 },
];

const inputs: IoDefinition[] = ['AirConditioner', 'Door Sensor', 'Seat Belt'].map((ioname, i) => ({
  io: String(i + 1),
  ioname,
  min: '0',
  max: '1',
  unit: '0',
}));

const city = streets.places.find(({ kind }) => kind === 'city')!;
const roadsWithin = (metres: number) => streets.roads.filter(({ ends }) => distance(ends[0], city) < metres);
const allRoads = roadsWithin(240_000);
const highways = allRoads.filter(({ kind }) => kind === 'highway');
const cityRoads = roadsWithin(7000).filter(({ kind }) => kind !== 'highway');

/** Its own login is called like the company, unless it is given. */
export function addCompany(
  world: World,
  id: string,
  name: string,
  dealerId = 'north',
  login = { id, password: 'fleet-demo' },
) {
  const mobileNo = String(9000000100 + world.companies.length);
  const user = { ...login, email: `${login.id}@${id}.example`, mobileNo, initialPage: 'dashboard' };
  const { addressLine1, addressCity: city, countryCode } = defaultDetails;
  const address = { emailId: user.email, address: addressLine1, city, countryCode };
  return world.companies.add({ id, name, dealerId, users: [user], address, reportsPerSecond: 1, preferences: {} });
}

/** Most vehicles are about the city, some in other towns, and the fastest on a highway. */
export function addFleet(world: World, companyId: string, count: number, icons = kinds) {
  const { random } = world;
  const { dealerId } = world.company(companyId)!;
  for (let i = 0; i < count; i++) {
    const vin = `MA3${random.digits(10)}${String(i + 1).padStart(4, '0')}`;
    const device = addDevice(world, { dealerId, vin });
    const icon = icons[i % icons.length];
    const status = icon === 'GENERATOR' ? 'Online' : states[i % states.length];
    const roads = status === 'Overspeed' ? highways : i % 9 === 8 ? allRoads : cityRoads;
    const plateNo = (companyId === 'acme' && names[i]) || plate(random);
    addVehicle(world, device, { companyId, vin, plateNo, icon, status, roads });
  }
}

interface NewVehicle {
  companyId: string;
  vin: string;
  plateNo: string;
  icon: string;
  status: Status;
  roads?: Road[];
}

export function addVehicle(world: World, device: Device, { companyId, roads = cityRoads, ...vehicle }: NewVehicle) {
  const { random } = world;
  const driver = new RandomDriver(random, random.pick(roads));
  const time = lastReport(random, vehicle.status);
  const record: LiveRecord = {
    ...buildPositionReport(driver, time),
    ...state(random, vehicle.icon, vehicle.status, device),
    ...vehicle,
  };
  device.vin = vehicle.vin;
  const { status, speed } = record;
  world.vehicles.add({
    companyId,
    record,
    driver,
    ioDefinitions: inputs,
    enteredDetails: { mileageInit: '--', location: '|', EngineHours: '00:00:00', totalEngineHours: '00:00:00:00' },
    managerIds: [],
    installedAt: formatDateTime(daysFromNow(-345)),
    secondsUntilChange: random.between(10, 600),
    secondsSinceReport: 0,
    initialLeg: driver.currentLeg,
    reports:
      status === 'Yet_to_transmit' ? [] : [{ time: time.getTime(), status, speed, metres: 0, point: driver.point }],
  });
  return record;
}

/** Builds a device into a vehicle of a customer. Nobody hears from it before its first report. */
export function installDevice(
  world: World,
  device: Device,
  vehicle: Pick<NewVehicle, 'companyId' | 'vin' | 'plateNo' | 'icon'>,
): Vehicle {
  Object.assign(addVehicle(world, device, { ...vehicle, status: 'Yet_to_transmit' }), {
    latitude: 0,
    longitude: 0,
    timeStamp: '',
    lastUpdDate: '',
    locationTimeStamp: undefined,
    odometer: 0,
    finalOdometer: 0,
    finalEngineValue: undefined,
    gps: 0,
    gsmSignalStrength: 0,
    watchmode: 0,
    warrantyExpiryDate: addYear(today()),
    warrantyExpiry: true,
  });
  const fitted = Object.assign(world.vehicle(vehicle.vin)!, { installed: formatDateTime(new Date()), isNew: true });
  world.events.emit('fleetChanged', vehicle.companyId);
  return fitted;
}

/** Its device can go into another vehicle of the company then. */
export function removeVehicle(world: World, vehicle: Vehicle) {
  const { companyId, record } = vehicle;
  world.vehicles.remove(vehicle);
  const device = world.device(record.imeiNo);
  if (device) world.devices.update(device, { companyId, vin: undefined });
  world.events.emit('fleetChanged', companyId);
}

export function moveVehicle(world: World, vehicle: Vehicle, companyId: string) {
  const former = vehicle.companyId;
  world.vehicles.update(vehicle, { companyId });
  for (const each of [former, companyId]) world.events.emit('fleetChanged', each);
}

/** In kilometres, or what was typed in place of them. */
export const shownOdometer = ({ record, enteredDetails }: Pick<Vehicle, 'record' | 'enteredDetails'>) =>
  enteredDetails.odometer ?? Math.round(record.odometer / 1000);

/** In kilometres, as people type it. Screens that read none send a word. */
export function setOdometer({ record, enteredDetails }: Vehicle, kilometres: string) {
  enteredDetails.odometer = isNaN(Number(kilometres)) ? kilometres : undefined;
  // Nobody types metres.
  if (!kilometres || Number(kilometres) === Math.round(record.odometer / 1000)) return;
  record.finalOdometer = Number(kilometres) || 0;
  record.odometer = record.finalOdometer * 1000;
}

/** A new vehicle tells for the first time where it is, and drives off. */
export function startReporting(world: World, vehicle: Vehicle) {
  const { record, driver } = vehicle;
  const signal = deviceModels.find(({ model }) => model === record.model)?.signal;
  Object.assign(vehicle, { isNew: false, installed: formatDateTime(new Date()), since: Date.now(), silentFor: 0 });
  Object.assign(record, buildPositionReport(driver), { status: 'Running', engineId: 'ON', gps: 9, gsmSignalStrength: signal ?? 5 });
  vehicle.reports.push({ time: Date.now(), status: 'Running', speed: 0, metres: 0, point: driver.point });
  world.events.emit('vehicleReported', vehicle);
}

const plate = (random: Random) =>
  `KA0${random.integer(1, 5)}${random.pick(['TX', 'MB', 'AC', 'HG'])}${random.integer(1000, 9999)}`;

const lastReport = (random: Random, status: Status) =>
  status === 'No Transmission' || status === 'Yet_to_transmit'
    ? daysFromNow(-random.between(1, 9))
    : new Date(Date.now() - random.between(0, 60_000));

function state(random: Random, icon: string, status: Status, { imeiNo, manufacturer, model }: Device) {
  const isDriving = status === 'Running' || status === 'Overspeed';
  const isOn = isDriving || status === 'Idle';
  const odometer = random.integer(60_000_000, 250_000_000);
  const isCooled = icon === 'REFRIGERATOR';
  const expires = daysFromNow(random.integer(-20, 380));
  const strongest = isCooled ? 125 : (deviceModels.find(known => known.model === model)?.signal ?? 5);
  return {
    imeiNo,
    make: manufacturer,
    model,
    icon,
    status,
    speed: status === 'Overspeed' ? 92 : isDriving ? random.integer(18, 58) : 0,
    odometer,
    finalOdometer: Math.round(odometer / 1000),
    distTrav: 0,
    finalEngineValue: `${random.integer(300, 9000)}:${random.integer(10, 59)}`,
    engineId: isOn ? 'ON' : 'OFF',
    gps: random.integer(status === 'No Transmission' ? 0 : 4, 12),
    gsmSignalStrength: Math.round(strongest * random.pick([0.2, 0.4, 0.8, 1])),
    batteryvoltage: random.chance(0.9) ? 'ON' : 'OFF',
    powerSupplyVoltage: random.pick(['ON', 'ON', 'ON', 'OFF', null]),
    digitalInput1: isOn && random.chance(0.6) ? 'ON' : 'OFF',
    digitalInput2: random.chance(0.1) ? 'true' : 'false',
    digitalInput3: isDriving ? '1' : null,
    digitalInput4: null,
    watchmode: random.pick([0, 0, 1, '13']),
    lockstatus: 0,
    warrantyExpiryDate: formatDate(expires),
    warrantyExpiry: expires.getTime() > Date.now(),
    isTempSensor: isCooled && random.chance(0.7),
    ...(isCooled && { temprature1Val: 2 + (odometer % 8), temprature2Val: random.integer(-22, 6) }),
  } satisfies Partial<LiveRecord>;
}

/** The vehicle goes with its device: nothing reports from it any more. */
export function removeDevice(world: World, device: Device) {
  const vehicle = world.vehicle(device.vin);
  if (vehicle) removeVehicle(world, vehicle);
  world.devices.remove(device);
  world.deviceServices.filterBy('imeiNo', device.imeiNo).forEach(world.deviceServices.remove);
  world.replacements.filterBy('oldImeiNo', device.imeiNo).forEach(world.replacements.remove);
  world.fitmentCertificates.filterBy('imeiNo', device.imeiNo).forEach(world.fitmentCertificates.remove);
}

/** Gives a device to another dealer. Its customer keeps it only in a vehicle. The maker can box and sell it again. */
export function giveDeviceToDealer(world: World, device: Device, dealerId: string) {
  const { dealerId: previousDealerId, vin, companyId } = device;
  if (dealerId === previousDealerId) return;
  const unboxed = dealerId === manufacturerId && { boxNo: '', slotNo: '' };
  device.isRemovedFromInventory = false;
  world.devices.update(device, { dealerId, previousDealerId, companyId: vin && companyId, ...unboxed });
}

/** Lets a company have a device, which is its dealer's from then on, and its last one, also when it was there before. */
export function assignDeviceToCompany(world: World, device: Device, companyId: string) {
  giveDeviceToDealer(world, device, world.company(companyId)?.dealerId ?? device.dealerId);
  world.devices.update(device, { companyId: undefined });
  world.devices.update(device, { companyId });
}

/** As stock uploads write a device with one SIM number. */
const oneNumber = { simNo2: 'undefined', provider2: 'undefined' };

export const nextVltdNo = ({ devices }: World) => devices.nextUnused('vltdNo', number => `VL${300_000 + number}`);

/** Adds a device with its SIM card: to the dealer's stock, or fitted into a vehicle. */
export function addDevice(
  world: World,
  known: Pick<Device, 'dealerId'> & Partial<Device>,
  knownSim: Partial<Sim> = {},
) {
  const { random } = world;
  const { manufacturer, model } = random.pick(deviceModels);
  const count = world.devices.length;
  return world.devices.add({
    imeiNo: `86${random.digits(13)}`,
    manufacturer,
    model,
    iccidNo: addSim(world, { ...(count % 29 === 11 && oneNumber), ...knownSim }).iccidNo,
    vltdNo: count % 13 === 5 ? '' : nextVltdNo(world),
    boxNo: count % 17 === 3 ? ',' : '',
    slotNo: '',
    comments: [],
    ...known,
  });
}

export function addSim({ random, sims }: World, known: Partial<Sim>) {
  const [first, second] = [random.digits(10), random.digits(10)];
  return sims.add({
    iccidNo: `89910${random.digits(15)}`,
    simNo1: `575${first}`,
    provider1: random.pick(['Airlink', 'Vocal']),
    imsi1: `40445${first}`,
    iccidNo2: `89910${random.digits(15)}`,
    simNo2: `559${second}`,
    provider2: 'Samvad',
    imsi2: `40471${second}`,
    createdBy: manufacturerId,
    validUntil: '',
    ...known,
  });
}
