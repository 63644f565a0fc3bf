import type { TripKind } from '@app/skt/route/trip';
import { formatBounds } from '../../src/app/services/maps/geometry.ts';
import { findRoute } from '../city/find-route.ts';
import { addressAt } from '../city/places.ts';
import { Random } from '../city/random.ts';
import {
  findNearest,
  pointBetween,
  streets,
  toPosition,
  type Crossing,
  type Point,
  type Position,
} from '../city/streets.ts';
import { buildPositionFields } from '../city/traffic.ts';
import { dateDaysAgo, daysFromNow, formatDate, formatDateTime } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { missingValue } from './missing-value.ts';
import { turnIntoSchoolBus, calculateDrivingSeconds, schoolGate } from './school-buses.ts';
import type { School, SchoolStop, StoredStudent } from './school.ts';

const westernStops = [
  { x: -3900, y: 2900 },
  { x: -3000, y: 2500 },
  { x: -1900, y: 2100 },
  { x: -700, y: 1500 },
];
/** On trips to school, the position of this stop hasn't been entered yet. */
const stopWithoutPosition = westernStops[0];

const easternStops = [
  { x: 4300, y: -1700 },
  { x: 3300, y: -1100 },
  { x: 2300, y: -300 },
  { x: 1500, y: 300 },
];

/**
 * Crossings where at least two larger streets meet. We put the bus stops there, because each stop is named after its
 * streets.
 */
const namedCrossings = streets.crossings.filter(({ roads }) => {
  const largerStreets = roads.filter(({ kind }) => kind !== 'lane').map(({ name }) => name);
  return new Set(largerStreets).size > 1;
});

/** Returns a name like "Temple Road and Fort Street". */
const formatCrossingName = ({ roads }: Crossing) => [...new Set(roads.map(({ name }) => name))].join(' and ');

/** Metres per degree of longitude at the equator. */
const metresPerDegree = 6_378_137 * (Math.PI / 180);

/**
 * Returns a circular zone around a position, in the format the app sends. Its radius is slightly less than 500 metres,
 * because a degree of longitude is shorter at the school's latitude than at the equator.
 */
const buildCircle = ({ lat, lng }: Position) => formatBounds({ lat, lng }, { lat, lng: lng + 500 / metresPerDegree });

/** Returns a time like "07:15". */
const formatMinutes = (minutesSinceMidnight: number) =>
  [minutesSinceMidnight / 60, minutesSinceMidnight % 60]
    .map(part => String(Math.floor(part)).padStart(2, '0'))
    .join(':');

/** Adds the school's initial data: classes, parents, trips, students, messages and so on. */
export function addSchoolData(world: World) {
  const { school } = world;
  const [westernBus, easternBus, freeBus] = world.fleet(school.companyId);
  addClasses(school);
  addUnusedTags(school);
  addGates(school);
  addNamedParents(school);

  const fromWest = addTrip(school, { trip: 'PickUp', routeName: 'BUS-Z', bus: westernBus, places: westernStops });
  const fromEast = addTrip(school, { trip: 'PickUp', routeName: 'BUS-A', bus: easternBus, places: easternStops });
  const toWest = addTrip(school, {
    trip: 'Drop',
    routeName: 'BUS-Z',
    bus: westernBus,
    places: westernStops.toReversed(),
  });
  addTrip(school, { trip: 'PickUp', routeName: 'BUS-Q', tripName: '2', places: [] });

  startBetweenStops(world, westernBus, fromWest);
  startBetweenStops(world, easternBus, fromEast);
  turnIntoSchoolBus(world, freeBus);

  addNamedStudents(school, { fromWest, fromEast, toWest });
  addImportedStudent(school);
  addStudents(world, 24);

  addDriverStops(school, westernBus);
  addCalendarDates(school);
  addMessages(school);
}

/** Adds random students with their parents and tags, and assigns most of them to random stops. */
export function addStudents({ school }: World, count: number) {
  const random = new Random(school.students.length);
  const listStopIds = (kind: TripKind) =>
    school.trips
      .filter(({ trip }) => trip === kind)
      .flatMap(trip => school.listStops(trip))
      .map(({ stopPointId }) => stopPointId);
  const [pickUpStops, dropStops] = [listStopIds('PickUp'), listStopIds('Drop')];
  const addFamily = () => {
    const lastName = random.pick(lastNames);
    const parentId = `98${random.digits(8)}`;
    addParent(school, parentId, random.pick([...girlsNames, ...boysNames]), lastName);
    return { lastName, parentId };
  };

  let family = addFamily();
  for (let i = 0; i < count; i++) {
    const isNewFamily = i > 0 && random.chance(0.6);
    if (isNewFamily) family = addFamily();
    const { lastName, parentId } = family;
    const isGirl = random.chance(0.5);
    const { classId, sectionId } = random.pick(school.classes);
    addStudent(school, {
      studentName1: `${random.pick(isGirl ? girlsNames : boysNames)} ${lastName}`,
      sex: isGirl ? 'Female' : 'Male',
      parentId,
      classId,
      sectionId,
      pickupStop: random.chance(0.9) ? random.pick(pickUpStops) : '',
      dropStop: random.chance(0.8) ? random.pick(dropStops) : '',
      absenceInterval: random.integer(7, 40),
    });
  }
}

const girlsNames = ['Anika', 'Diya', 'Ishita', 'Kavya', 'Leela', 'Nisha', 'Pooja', 'Riya', 'Sara', 'Zoya'];
const boysNames = ['Aarav', 'Arjun', 'Dev', 'Farhan', 'Ishaan', 'Kiran', 'Nikhil', 'Rohan', 'Samir', 'Vivek'];
const lastNames = ['Bose', 'Das', 'Fernandes', 'Gupta', 'Iyer', 'Khan', 'Menon', 'Patel', 'Reddy', 'Sharma', 'Singh'];

interface TripStop {
  stop: SchoolStop;
  crossing: Crossing;
}

/**
 * Adds students with fixed names. Tests rely on some of them. One name is very long, and some of the students have
 * incomplete data.
 */
function addNamedStudents(school: School, trips: Record<'fromWest' | 'fromEast' | 'toWest', TripStop[]>) {
  const getStopIds = (tripStops: TripStop[]) => tripStops.map(({ stop }) => stop.stopPointId);
  const stopsFromWest = getStopIds(trips.fromWest);
  const stopsFromEast = getStopIds(trips.fromEast);
  const stopsToWest = getStopIds(trips.toWest);
  const [sunitaRao, imranDas] = ['9000000001', '9000000003'];
  const students: (Partial<StoredStudent> & { name: string })[] = [
    {
      name: 'Asha Rao',
      parentId: sunitaRao,
      pickupStop: stopsFromWest[2],
      dropStop: stopsToWest[1],
      absenceInterval: 5,
    },
    { name: 'Ravi Rao', parentId: sunitaRao, pickupStop: stopsFromEast[3], sex: 'Male', classId: '10', sectionId: 'A' },
    { name: 'Meera Das', parentId: imranDas, pickupStop: stopsFromWest[0], tagId: '' },
    { name: 'Kabir Das', parentId: imranDas, dropStop: stopsToWest[2], sex: 'Male', sectionId: '' },
    { name: 'Leela Nair', alerts: undefined, classId: 'LKG' },
    { name: 'Tara', pickupStop: stopsFromWest[1], tagId: '83002954167' },
    { name: 'Venkatanarasimharajuvaripeta Subrahmanyeswara Krishnamoorthy', sex: 'Male', address: '' },
    { name: 'Om', sex: 'Male', classId: '2', sectionId: 'B' },
  ];
  for (const { name, ...student } of students) addStudent(school, { studentName1: name, ...student });
}

/** Adds a student. Most fields default to sample data. */
function addStudent(school: School, fields: Partial<StoredStudent>) {
  const number = school.students.length + 1;
  const { tagId } = school.addStudent({
    rollNo: String(number),
    sex: 'Female',
    parentId: '9000000004',
    classId: '5',
    sectionId: 'B',
    tagId: String(8_300_100_000 + number),
    dob: `${2020 - (number % 10)}-0${1 + (number % 9)}-14`,
    address: `${number} Jasmine Street`,
    district: 'Suvarnapur',
    state: 'Karnataka',
    pincode: '560001',
    alerts: { alertmode: '1', alerts: ['BOARDED', 'LEFT'] },
    ...fields,
  });
  if (tagId) school.tags.add({ tagId, tagType: 'Passive' });
}

/**
 * Adds a student and a parent as if they had been imported from a spreadsheet, which leaves most of their details
 * empty.
 */
function addImportedStudent(school: School) {
  const parentId = school.findOrAddParentId({
    ParentName: 'Bina Sen',
    ParentMobileNumber: '9000000005',
    ParentEmail: '',
  });
  const { tagId } = school.tags.add({ tagId: '8300200003', tagType: '' });
  school.addStudent({
    studentName1: 'Charu Sen',
    rollNo: '9',
    sex: 'F',
    classId: '5',
    sectionId: 'A',
    tagId,
    parentId,
  });
}

/** One class has no tutor and no description yet. */
function addClasses({ classes }: School) {
  for (const [classId, sectionId, tutor] of [
    ['LKG', 'Rose', 'Anita Bose'],
    ['10', 'A', 'Suresh Iyer'],
    ['10', 'B', ''],
    ['2', 'B', 'Grace Fernandes'],
    ['5', 'A', 'Mohammed Khan'],
    ['5', 'B', 'Lakshmi Menon'],
  ]) {
    const hasDetails = tutor !== '';
    classes.push({ classId, sectionId, tutor, classDescription: hasDetails ? `Class ${classId}, ${sectionId}` : '' });
  }
}

function addUnusedTags({ tags }: School) {
  for (const tagId of ['8300200001', '8300200002']) tags.add({ tagId, tagType: 'Passive' });
}

function addGates({ gates }: School) {
  gates.add({
    gateid: '1',
    gateName: 'Main gate',
    location: 'Fort Road',
    description: 'Reads the tags of all who come and go',
    deviceimei: '356938035643809',
  });
  gates.add({ gateid: '2', gateName: 'Playground', location: '', description: '', deviceimei: '' });
}

/**
 * The mobile number is also the parent's ID, which the app keeps in `emailAddress`. The actual e-mail address is in
 * `fax`.
 */
function addParent(
  school: School,
  mobileNo: string,
  firstName: string,
  lastName: string,
  email = `${firstName.toLowerCase()}${Number(mobileNo) % 1000}@mail.example`,
) {
  school.parents.add({
    emailAddress: mobileNo,
    parentFsName: firstName,
    parentLsName: lastName,
    address: `${Number(mobileNo) % 180} Market Road`,
    fax: email,
    contactNo: mobileNo,
    city: 'Suvarnapur',
    state: 'Karnataka',
    pin: '560001',
  });
}

/** Adds parents with fixed names. Tests rely on some of them. */
function addNamedParents(school: School) {
  addParent(school, '9000000001', 'Sunita', 'Rao');
  addParent(school, '9000000002', 'Joseph', 'Mathew');
  addParent(school, '9000000003', 'Imran', 'Das', '');
  addParent(school, '9000000004', 'Gita', 'Nair');
}

interface NewTrip {
  trip: TripKind;
  routeName: string;
  tripName?: string;
  bus?: Vehicle;
  /** Roughly where the stops should be. Each one is placed at the nearest crossing in `namedCrossings`. */
  places: Point[];
}

/** Adds a trip with its stops. Arrival times are based on how long the bus takes to drive the route. */
function addTrip(school: School, { trip: kind, routeName, tripName, bus, places }: NewTrip): TripStop[] {
  const tripId = school.nextId();
  const isToSchool = kind === 'PickUp';
  const startMinutes = isToSchool ? 7 * 60 + 10 : 15 * 60 + 40;
  const crossings = places.map(place => findNearest(place, namedCrossings));
  const route = isToSchool ? [...crossings, schoolGate] : [schoolGate, ...crossings];
  const arrivals = calculateArrivals(route, startMinutes);
  const arrivalsAtStops = isToSchool ? arrivals.slice(0, -1) : arrivals.slice(1);

  const tripStops = crossings.map((crossing, i) => {
    const position = toPosition(crossing);
    const lacksPosition = isToSchool && places[i] === stopWithoutPosition;
    const stop = school.stops.add({
      stopPointId: school.nextId(),
      tripId,
      stopName: formatCrossingName(crossing),
      arrivalTime: formatMinutes(arrivalsAtStops[i]),
      latlng: lacksPosition ? '' : `${position.lat},${position.lng}`,
      editlatlng: lacksPosition ? '' : buildCircle(position),
    });
    return { stop, crossing };
  });

  const endMinutes = Math.max(arrivals.at(-1)!, startMinutes + 30);
  school.trips.add({
    tripId,
    routeName,
    vin: bus?.record.vin,
    trip: kind,
    tripName: tripName ?? (isToSchool ? 'Morning' : 'Afternoon'),
    tripStarttime: formatMinutes(startMinutes),
    tripEndtime: formatMinutes(endMinutes),
  });
  return tripStops;
}

/**
 * Returns when a bus arrives at each crossing on its route, in minutes since midnight. The first arrival is at
 * `startMinutes`.
 */
function calculateArrivals(route: Crossing[], startMinutes: number) {
  const minutesAtStop = 1;
  const arrivals = [startMinutes];
  for (const [i, crossing] of route.slice(1).entries()) {
    const drivingMinutes = Math.ceil(calculateDrivingSeconds(route[i], crossing) / 60);
    arrivals.push(arrivals[i] + minutesAtStop + drivingMinutes);
  }
  return arrivals;
}

/** Places a bus about halfway between the second and third stops of its trip, as if it were already on its way. */
function startBetweenStops(world: World, bus: Vehicle, tripStops: TripStop[]) {
  const thirdStopIndex = 2;
  const route = findRoute(tripStops[thirdStopIndex - 1].crossing, tripStops[thirdStopIndex].crossing);
  const middleLeg = route[Math.floor(route.length / 2)];
  const drivenPart = { ...middleLeg, to: pointBetween(middleLeg.from, middleLeg.to, 0.5) };
  turnIntoSchoolBus(world, bus, drivenPart, thirdStopIndex);

  const { driver, record, reports } = bus;
  bus.initialLeg = driver.currentLeg;
  reports[0].point = driver.point;
  Object.assign(record, buildPositionFields(driver, new Date(reports[0].time)));
}

/** Adds stops that the driver recorded along the way, one of them without an address. */
function addDriverStops({ driverStops }: School, { record: { vin } }: Vehicle) {
  const places = [
    { x: -3500, y: 2200 },
    { x: -2500, y: 1700 },
    { x: -1300, y: 1100 },
  ];
  for (const [i, place] of places.entries()) {
    const crossing = findNearest(place, namedCrossings);
    const { lat, lng } = toPosition(crossing);
    const isAddressKnown = i !== 1;
    driverStops.push({
      id: String(901 + i),
      stopname: formatCrossingName(crossing),
      arrivaltime: formatMinutes(7 * 60 + 14 + 7 * i),
      latlng: `${lat},${lng}`,
      address: isAddressKnown ? addressAt({ lat, lng }) : '',
      vin,
      trip: 'PickUp',
    });
  }
}

function addCalendarDates(school: School) {
  const month = dateDaysAgo(0).slice(0, 7);
  const addPeriod = (fromDate: string, toDate: string, type: string, reason: string) =>
    school.dates.add({ id: school.nextId(), fromDate, toDate, type, reason });
  addPeriod(`${month}-02`, `${month}-02`, 'Disable', "Founder's day");
  addPeriod(`${month}-16`, `${month}-17`, 'Disable', 'Harvest festival');
  addPeriod(formatDate(daysFromNow(40)), formatDate(daysFromNow(60)), 'Enable', '');
}

/** Adds sample messages to parents. Some have no sender, and the last one has no text either. */
function addMessages({ messages }: School) {
  const commonFields = { category: 'SKT', fromMobile: '9000000100', toMobile: '9000000001' };
  const sampleMessages = [
    { ...commonFields, msg: 'Dear Parent, the school bus is late by ten minutes today.' },
    { ...commonFields, fromMobile: '', msg: 'Tomorrow the school is closed.' },
    { ...commonFields, fromMobile: missingValue, msg: '' },
  ];
  for (const [i, message] of sampleMessages.entries()) {
    const time = formatDateTime(daysFromNow(-i - 0.2));
    messages.push({ ...message, eventTimeStamp: time, serverTimeStamp: time });
  }
}
