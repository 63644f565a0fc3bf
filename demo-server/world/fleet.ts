import type { LiveRecord, Status } from '@app/services/live/live-record';
import type { IoDefinition } from '@app/services/session/login-response';
import type { Random } from '../city/random.ts';
import { distance, streets, type Road } from '../city/streets.ts';
import { buildPositionFields, RandomDriver } from '../city/traffic.ts';
import { addYear, daysFromNow, formatDate, formatDateTime, today } from '../dates.ts';
import type { Device, Sim, Vehicle, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { missingValue } from './missing-value.ts';
import { defaultUserDetails } from './users.ts';

/** The default icons for a new fleet. `addFleet` cycles through them. */
const usualIcons = [
  'CAR',
  'TRUCK',
  'BUS',
  'REFRIGERATOR',
  'BIKE',
  'AUTO',
  'REFRIGERATOR',
  'LOADER',
  'TRUCK',
  'GENERATOR',
];

/** `addFleet` assigns these statuses in turn. Generators are "Online" instead. */
const initialStatuses: Status[] = [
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

/**
 * Fixed plates for some vehicles in the "acme" fleet, keyed by the vehicle's index. Some are names rather than plate
 * numbers.
 */
const acmePlates: Record<number, string> = {
  0: 'KA01TX7790',
  9: 'Generator, cold store Tulsihalli, second floor',
  22: 'KA05MX1042 (spare for the airport shuttle)',
  39: 'Generator',
};

export const deviceModels = [
  { manufacturer: 'Teka', model: 'TK003', maxSignal: 5 },
  { manufacturer: 'Aisle', model: 'AIS1401A', maxSignal: 31 },
  { manufacturer: 'Aisle', model: 'AIS1402A', maxSignal: 31 },
  { manufacturer: 'Norvik', model: 'NV20', maxSignal: 5 },
];

/** Returns the highest signal strength that a device model reports, or 5 for unknown models. */
const findMaxSignal = (modelName: string | null | undefined) =>
  deviceModels.find(({ model }) => model === modelName)?.maxSignal ?? 5;

const ioDefinitions: IoDefinition[] = ['AirConditioner', 'Door Sensor', 'Seat Belt'].map((ioname, i) => ({
  io: String(i + 1),
  ioname,
  min: '0',
  max: '1',
  unit: '0',
}));

const city = streets.places.find(({ kind }) => kind === 'city')!;
/** Returns the roads that start within a given distance of the city centre. */
const listRoadsWithin = (metres: number) => streets.roads.filter(({ ends }) => distance(ends[0], city) < metres);
const allRoads = listRoadsWithin(240_000);
const highways = allRoads.filter(({ kind }) => kind === 'highway');
const cityRoads = listRoadsWithin(7000).filter(({ kind }) => kind !== 'highway');

/** Adds a company and its first user. By default, the user has the same ID as the company. */
export function addCompany(
  world: World,
  id: string,
  name: string,
  dealerId = 'north',
  login = { id, password: 'fleet-demo' },
) {
  const email = `${login.id}@${id}.example`;
  const mobileNo = String(9000000100 + world.companies.length);
  const { addressLine1, addressCity, countryCode } = defaultUserDetails;
  return world.companies.add({
    id,
    name,
    dealerId,
    users: [{ ...login, email, mobileNo, initialPage: 'dashboard' }],
    address: { emailId: email, address: addressLine1, city: addressCity, countryCode },
    reportsPerSecond: 1,
    preferences: {},
  });
}

/** Adds vehicles with devices to a company. Most of them start in the city, and the others anywhere in the region. */
export function addFleet(world: World, companyId: string, count: number, icons = usualIcons) {
  const { random } = world;
  const { dealerId } = world.company(companyId)!;
  for (let i = 0; i < count; i++) {
    const vin = `MA3${random.digits(10)}${String(i + 1).padStart(4, '0')}`;
    const device = addDevice(world, { dealerId, vin });
    const icon = icons[i % icons.length];
    const status = icon === 'GENERATOR' ? 'Online' : initialStatuses[i % initialStatuses.length];
    const fixedPlate = companyId === 'acme' ? acmePlates[i] : undefined;
    const plateNo = fixedPlate ?? createPlate(random);
    const isOutsideCity = i % 9 === 8;
    const usualRoads = isOutsideCity ? allRoads : cityRoads;
    const roads = status === 'Overspeed' ? highways : usualRoads;
    addVehicle(world, device, { companyId, vin, plateNo, icon, status, roads });
  }
}

interface NewVehicle {
  companyId: string;
  vin: string;
  plateNo: string;
  icon: string;
  status: Status;
  /** The vehicle starts on one of these roads, picked at random. Defaults to city roads. */
  roads?: Road[];
}

/**
 * Adds a vehicle that looks as if it has been in use for a while. For new vehicles, `installDevice` resets the
 * position, the odometer and other live values.
 */
function addVehicle(world: World, device: Device, { companyId, roads = cityRoads, ...fields }: NewVehicle) {
  const { random } = world;
  const driver = new RandomDriver(random, random.pick(roads));
  const reportTime = createReportTime(random, fields.status);
  const record: LiveRecord = {
    ...buildPositionFields(driver, reportTime),
    ...createLiveValues(random, fields.icon, fields.status, device),
    ...fields,
  };
  device.vin = fields.vin;
  const { status, speed } = record;
  const firstReport = { time: reportTime.getTime(), status, speed, metres: 0, point: driver.point };
  return world.vehicles.add({
    companyId,
    record,
    driver,
    ioDefinitions,
    enteredDetails: { mileageInit: '--', location: '|', EngineHours: '00:00:00', totalEngineHours: '00:00:00:00' },
    managerIds: [],
    installedAt: formatDateTime(daysFromNow(-345)),
    secondsUntilChange: random.between(10, 600),
    secondsSinceReport: 0,
    initialLeg: driver.currentLeg,
    reports: status === 'Yet_to_transmit' ? [] : [firstReport],
  });
}

/**
 * Adds a new vehicle with the given device. The vehicle has no position until `startReporting` sends its first report.
 */
export function installDevice(
  world: World,
  device: Device,
  newVehicle: Pick<NewVehicle, 'companyId' | 'vin' | 'plateNo' | 'icon'>,
): Vehicle {
  const vehicle = addVehicle(world, device, { ...newVehicle, status: 'Yet_to_transmit' });
  Object.assign(vehicle, { installedAt: formatDateTime(new Date()), hasNeverReported: true });
  Object.assign(vehicle.record, {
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
  world.events.emit('fleetChanged', vehicle.companyId);
  return vehicle;
}

/** Makes a vehicle send its first report and drive off. */
export function startReporting(world: World, vehicle: Vehicle) {
  const { record, driver } = vehicle;
  const now = new Date();
  Object.assign(vehicle, {
    hasNeverReported: false,
    installedAt: formatDateTime(now),
    statusSince: now.getTime(),
    secondsSinceReport: 0,
  });
  Object.assign(record, buildPositionFields(driver), {
    status: 'Running',
    engineId: 'ON',
    gps: 9,
    gsmSignalStrength: findMaxSignal(record.model),
  });
  vehicle.reports.push({ time: now.getTime(), status: 'Running', speed: 0, metres: 0, point: driver.point });
  world.events.emit('vehicleChanged', vehicle);
}

/** Removes a vehicle. Its device stays with the company, which can install it in another vehicle. */
export function removeVehicle(world: World, vehicle: Vehicle) {
  const { companyId, record } = vehicle;
  world.vehicles.remove(vehicle);
  const device = world.device(record.imeiNo);
  if (device) world.devices.update(device, { companyId, vin: undefined });
  world.events.emit('fleetChanged', companyId);
}

export function moveVehicle(world: World, vehicle: Vehicle, companyId: string) {
  const previousCompanyId = vehicle.companyId;
  world.vehicles.update(vehicle, { companyId });
  world.events.emit('fleetChanged', previousCompanyId);
  world.events.emit('fleetChanged', companyId);
}

/** Returns the odometer reading in kilometres, or the text that the app sent instead of a number. */
export const getShownOdometer = ({ record, enteredDetails }: Pick<Vehicle, 'record' | 'enteredDetails'>) =>
  enteredDetails.odometer ?? Math.round(record.odometer / 1000);

/**
 * Stores an odometer reading in kilometres. Text that isn't a number, such as "true", is stored as it is and sets the
 * live odometer to 0. An empty or missing value doesn't change the live odometer.
 */
export function setOdometer({ record, enteredDetails }: Vehicle, enteredText: string) {
  const kilometres = Number(enteredText);
  const isNumber = !isNaN(kilometres);
  enteredDetails.odometer = isNumber ? undefined : enteredText;
  // If the reading in kilometres hasn't changed, keep the more precise value in metres.
  const isUnchanged = kilometres === Math.round(record.odometer / 1000);
  if (!enteredText || isUnchanged) return;
  record.finalOdometer = isNumber ? kilometres : 0;
  record.odometer = record.finalOdometer * 1000;
}

const createPlate = (random: Random) =>
  `KA0${random.integer(1, 5)}${random.pick(['TX', 'MB', 'AC', 'HG'])}${random.integer(1000, 9999)}`;

/** Returns a time within the last minute, or one to nine days ago for vehicles that don't transmit. */
function createReportTime(random: Random, status: Status) {
  if (status === 'No Transmission' || status === 'Yet_to_transmit') return daysFromNow(-random.between(1, 9));
  return new Date(Date.now() - random.between(0, 60_000));
}

/** Generates live values that fit a vehicle's icon, status and device. */
function createLiveValues(random: Random, icon: string, status: Status, { imeiNo, manufacturer, model }: Device) {
  const isDriving = status === 'Running' || status === 'Overspeed';
  const isEngineOn = isDriving || status === 'Idle';
  const odometer = random.integer(60_000_000, 250_000_000);
  const isRefrigerated = icon === 'REFRIGERATOR';
  const warrantyEnd = daysFromNow(random.integer(-20, 380));
  const maxSignal = isRefrigerated ? 125 : findMaxSignal(model);
  const chooseDrivingSpeed = () => (status === 'Overspeed' ? 92 : random.integer(18, 58));
  return {
    imeiNo,
    make: manufacturer,
    model,
    icon,
    status,
    speed: isDriving ? chooseDrivingSpeed() : 0,
    odometer,
    finalOdometer: Math.round(odometer / 1000),
    distTrav: 0,
    finalEngineValue: `${random.integer(300, 9000)}:${random.integer(10, 59)}`,
    engineId: isEngineOn ? 'ON' : 'OFF',
    gps: random.integer(status === 'No Transmission' ? 0 : 4, 12),
    gsmSignalStrength: Math.round(maxSignal * random.pick([0.2, 0.4, 0.8, 1])),
    batteryvoltage: random.chance(0.9) ? 'ON' : 'OFF',
    powerSupplyVoltage: random.pick(['ON', 'ON', 'ON', 'OFF', null]),
    // Real devices report digital inputs in different formats, so use several of them.
    digitalInput1: isEngineOn && random.chance(0.6) ? 'ON' : 'OFF',
    digitalInput2: random.chance(0.1) ? 'true' : 'false',
    digitalInput3: isDriving ? '1' : null,
    digitalInput4: null,
    watchmode: random.pick([0, 0, 1, '13']),
    lockstatus: 0,
    warrantyExpiryDate: formatDate(warrantyEnd),
    warrantyExpiry: warrantyEnd.getTime() > Date.now(),
    isTempSensor: isRefrigerated && random.chance(0.7),
    ...(isRefrigerated && { temprature1Val: 2 + (odometer % 8), temprature2Val: random.integer(-22, 6) }),
  } satisfies Partial<LiveRecord>;
}

/**
 * Removes a device, its services, its fitment certificates and the record of its replacement. If it's installed in a
 * vehicle, the vehicle is removed as well.
 */
export function removeDevice(world: World, device: Device) {
  const vehicle = world.vehicle(device.vin);
  if (vehicle) removeVehicle(world, vehicle);
  world.devices.remove(device);
  const { deviceServices, replacements, fitmentCertificates } = world;
  for (const service of deviceServices.filterBy('imeiNo', device.imeiNo)) deviceServices.remove(service);
  for (const replacement of replacements.filterBy('oldImeiNo', device.imeiNo)) replacements.remove(replacement);
  for (const certificate of fitmentCertificates.filterBy('imeiNo', device.imeiNo))
    fitmentCertificates.remove(certificate);
}

/**
 * Transfers a device to another dealer. Unless it's installed in a vehicle, this also unassigns it from its customer.
 */
export function giveDeviceToDealer(world: World, device: Device, dealerId: string) {
  const { dealerId: previousDealerId, vin, companyId } = device;
  if (dealerId === previousDealerId) return;
  // Take a returned device out of its box, so that the manufacturer can pack and sell it again.
  const isReturned = dealerId === manufacturerId;
  const boxFields = isReturned ? { boxNo: '', slotNo: '' } : {};
  device.isRemovedFromInventory = false;
  world.devices.update(device, { dealerId, previousDealerId, companyId: vin && companyId, ...boxFields });
}

/** Assigns a device to a customer and transfers it to the customer's dealer. */
export function assignDeviceToCompany(world: World, device: Device, companyId: string) {
  giveDeviceToDealer(world, device, world.company(companyId)?.dealerId ?? device.dealerId);
  // Unassign the device first, so that it moves to the end of the company's list even if it was already on it.
  // `/site/add/vehicle` installs the last unused device on the list.
  unassignDeviceFromCompany(world, device);
  world.devices.update(device, { companyId });
}

/** Unassigns a device from its customer. The device stays with its dealer. */
export const unassignDeviceFromCompany = ({ devices }: World, device: Device) =>
  devices.update(device, { companyId: undefined });

export const getNextVltdNo = ({ devices }: World) => devices.nextUnused('vltdNo', number => `VL${300_000 + number}`);

/** What the app sends if a row in an uploaded stock spreadsheet has no second SIM. */
const emptySecondSimFields = { simNo2: 'undefined', provider2: 'undefined' };

/**
 * Adds a device with a SIM card. Some devices have no serial number, no second SIM number, or only a placeholder for
 * the box number.
 */
export function addDevice(
  world: World,
  deviceFields: Pick<Device, 'dealerId'> & Partial<Device>,
  simFields: Partial<Sim> = {},
) {
  const { random } = world;
  const { manufacturer, model } = random.pick(deviceModels);
  const deviceCount = world.devices.length;
  // These numbers are arbitrary. They just spread the incomplete devices across the stock.
  const hasOneSimNumber = deviceCount % 29 === 11;
  const lacksVltdNo = deviceCount % 13 === 5;
  const hasPlaceholderBoxNo = deviceCount % 17 === 3;
  return world.devices.add({
    imeiNo: `86${random.digits(13)}`,
    manufacturer,
    model,
    iccidNo: addSim(world, { ...(hasOneSimNumber && emptySecondSimFields), ...simFields }).iccidNo,
    vltdNo: lacksVltdNo ? '' : getNextVltdNo(world),
    // Usually empty until the device is packed into a box.
    boxNo: hasPlaceholderBoxNo ? missingValue : '',
    slotNo: '',
    comments: [],
    ...deviceFields,
  });
}

/** Adds a SIM card. It has two profiles, unless `fields` contains a third. */
export function addSim({ random, sims }: World, fields: Partial<Sim>) {
  const [firstNumber, secondNumber] = [random.digits(10), random.digits(10)];
  return sims.add({
    iccidNo: `89910${random.digits(15)}`,
    simNo1: `575${firstNumber}`,
    provider1: random.pick(['Airlink', 'Vocal']),
    imsi1: `40445${firstNumber}`,
    iccidNo2: `89910${random.digits(15)}`,
    simNo2: `559${secondNumber}`,
    provider2: 'Samvad',
    imsi2: `40471${secondNumber}`,
    createdBy: manufacturerId,
    validUntil: '',
    ...fields,
  });
}
