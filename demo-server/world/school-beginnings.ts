import { boundsString } from '../../src/app/services/maps/geometry.ts';
import type { TripKind } from '@app/skt/route/trip';
import { addressAt } from '../city/places.ts';
import { Random } from '../city/random.ts';
import { streets, toPosition, type Crossing, type Point, type Position } from '../city/streets.ts';
import { buildPositionReport } from '../city/traffic.ts';
import { findRoute } from '../city/ways.ts';
import { formatDate, dateDaysAgo, daysFromNow, formatDateTime } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { nearestCrossing, driveSchoolTrips, schoolGate, drivingSeconds } from './school-buses.ts';
import type { StoredStudent, School } from './school.ts';

/** On the way to school nobody has put the first one on the map yet. */
const westernStops = [
  { x: -3900, y: 2900 },
  { x: -3000, y: 2500 },
  { x: -1900, y: 2100 },
  { x: -700, y: 1500 },
];
const easternStops = [
  { x: 4300, y: -1700 },
  { x: 3300, y: -1100 },
  { x: 2300, y: -300 },
  { x: 1500, y: 300 },
];

/** Streets that people know by their names. */
const corners = streets.crossings.filter(
  ({ roads }) => new Set(roads.filter(({ kind }) => kind !== 'lane').map(({ name }) => name)).size > 1,
);

const cornerName = ({ roads }: Crossing) => [...new Set(roads.map(({ name }) => name))].join(' and ');

/** A place with the usual circle around it, as the maps store both. */
const circleAround = ({ lat, lng }: Position) =>
  boundsString({ lat, lng }, { lat, lng: lng + 500 / (6_378_137 * (Math.PI / 180)) });

const clockAt = (minutes: number) =>
  [minutes / 60, minutes % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':');

export function fillSchool(world: World) {
  const { school } = world;
  const [first, second, third] = world.fleet(school.companyId);
  addClasses(school);
  addParents(school);

  const toSchool = addTrip(school, { trip: 'PickUp', routeName: 'BUS-Z', bus: first, places: westernStops });
  const fromEast = addTrip(school, { trip: 'PickUp', routeName: 'BUS-A', bus: second, places: easternStops });
  const home = addTrip(school, { trip: 'Drop', routeName: 'BUS-Z', bus: first, places: westernStops.toReversed() });
  addTrip(school, { trip: 'PickUp', routeName: 'BUS-Q', tripName: '2', places: [] });

  // Two buses are on their way to the third stop, the third one is free.
  for (const [bus, trip] of [
    [first, toSchool],
    [second, fromEast],
  ] as const) {
    const [from, to] = trip.slice(1).map(({ corner }) => corner);
    const way = findRoute(from, to);
    const leg = way[Math.floor(way.length / 2)];
    const middle = { x: (leg.from.x + leg.to.x) / 2, y: (leg.from.y + leg.to.y) / 2 };
    driveSchoolTrips(world, bus, { ...leg, to: middle }, 2);
    begin(bus);
  }
  driveSchoolTrips(world, third);

  const [west, east, back] = [toSchool, fromEast, home].map(stops => stops.map(({ stop }) => stop.stopPointId));
  const rao = '9000000001';
  const known: Partial<StoredStudent>[] = [
    { name: 'Asha Rao', parentId: rao, pickupStop: west[2], dropStop: back[1], missesEvery: 5 },
    { name: 'Ravi Rao', parentId: rao, pickupStop: east[3], sex: 'Male', classId: '10', sectionId: 'A' },
    { name: 'Meera Das', parentId: '9000000003', pickupStop: west[0], tagId: '' },
    { name: 'Kabir Das', parentId: '9000000003', dropStop: back[2], sex: 'Male', sectionId: '' },
    { name: 'Leela Nair', alerts: undefined, classId: 'LKG' },
    { name: 'Tara', pickupStop: west[1], tagId: '83002954167' },
    { name: 'Venkatanarasimharajuvaripeta Subrahmanyeswara Krishnamoorthy', sex: 'Male', address: '' },
    { name: 'Om', sex: 'Male', classId: '2', sectionId: 'B' },
  ].map(({ name, ...pupil }) => ({ studentName1: name, ...pupil }));
  known.forEach(pupil => addPupil(school, pupil));
  importPupil(school);
  addStudents(world, 24);

  addDriverStops(school, first);
  addDates(school);
  addMessages(school);
}

/** More pupils on all the stops, with their parents and tags. */
export function addStudents({ school }: World, count: number) {
  const random = new Random(school.students.length);
  const stopsOf = (kind: TripKind) =>
    school.trips
      .filter(({ trip }) => trip === kind)
      .flatMap(trip => school.stopsOf(trip))
      .map(({ stopPointId }) => stopPointId);
  const [pickUp, drop] = [stopsOf('PickUp'), stopsOf('Drop')];
  let family = '';
  let parentId = '';
  for (let i = 0; i < count; i++) {
    if (!parentId || random.chance(0.6)) {
      family = random.pick(families);
      parentId = `98${random.digits(8)}`;
      addParent(school, parentId, random.pick(givenNames.flat()), family);
    }
    const isGirl = random.chance(0.5);
    const { classId, sectionId } = random.pick(school.classes);
    addPupil(school, {
      studentName1: `${random.pick(givenNames[isGirl ? 0 : 1])} ${family}`,
      sex: isGirl ? 'Female' : 'Male',
      parentId,
      classId,
      sectionId,
      pickupStop: random.chance(0.9) ? random.pick(pickUp) : '',
      dropStop: random.chance(0.8) ? random.pick(drop) : '',
      absenceInterval: random.integer(7, 40),
    });
  }
}

/** Girls' names and boys'. */
const givenNames = [
  ['Anika', 'Diya', 'Ishita', 'Kavya', 'Leela', 'Nisha', 'Pooja', 'Riya', 'Sara', 'Zoya'],
  ['Aarav', 'Arjun', 'Dev', 'Farhan', 'Ishaan', 'Kiran', 'Nikhil', 'Rohan', 'Samir', 'Vivek'],
];
const families = ['Bose', 'Das', 'Fernandes', 'Gupta', 'Iyer', 'Khan', 'Menon', 'Patel', 'Reddy', 'Sharma', 'Singh'];

function addPupil(school: School, known: Partial<StoredStudent>) {
  const count = school.students.length + 1;
  const { tagId } = school.addStudent({
    rollNo: String(count),
    sex: 'Female',
    parentId: '9000000004',
    classId: '5',
    sectionId: 'B',
    tagId: String(8_300_100_000 + count),
    dob: `${2020 - (count % 10)}-0${1 + (count % 9)}-14`,
    address: `${count} Jasmine Street`,
    district: 'Suvarnapur',
    state: 'Karnataka',
    pincode: '560001',
    alerts: { alertmode: '1', alerts: ['BOARDED', 'LEFT'] },
    ...known,
  });
  if (tagId) school.tags.add({ tagId, tagType: 'Passive' });
}

/** As a spreadsheet leaves a family: little more than names and numbers. */
function importPupil(school: School) {
  const parentId = school.findOrAddParent({ ParentName: 'Bina Sen', ParentMobileNumber: '9000000005', ParentEmail: '' });
  const { tagId } = school.tags.add({ tagId: '8300200003', tagType: '' });
  school.addStudent({ studentName1: 'Charu Sen', rollNo: '9', sex: 'F', classId: '5', sectionId: 'A', tagId, parentId });
}

function addClasses({ classes, tags, gates }: School) {
  for (const [classId, sectionId, tutor] of [
    ['LKG', 'Rose', 'Anita Bose'],
    ['10', 'A', 'Suresh Iyer'],
    ['10', 'B', ''],
    ['2', 'B', 'Grace Fernandes'],
    ['5', 'A', 'Mohammed Khan'],
    ['5', 'B', 'Lakshmi Menon'],
  ])
    classes.push({ classId, sectionId, tutor, classDescription: tutor && `Class ${classId}, ${sectionId}` });
  for (const tagId of ['8300200001', '8300200002']) tags.add({ tagId, tagType: 'Passive' });
  const device = { description: 'Reads the tags of all who come and go', deviceimei: '356938035643809' };
  gates.add({ gateid: '1', gateName: 'Main gate', location: 'Fort Road', ...device });
  gates.add({ gateid: '2', gateName: 'Playground', location: '', description: '', deviceimei: '' });
}

function addParent(school: School, id: string, parentFsName: string, parentLsName: string, fax?: string) {
  school.parents.add({
    emailAddress: id,
    parentFsName,
    parentLsName,
    address: `${Number(id) % 180} Market Road`,
    fax: fax ?? `${parentFsName.toLowerCase()}${Number(id) % 1000}@mail.example`,
    contactNo: id,
    city: 'Suvarnapur',
    state: 'Karnataka',
    pin: '560001',
  });
}

function addParents(school: School) {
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
  places: Point[];
}

/** Its times are those that the bus needs. */
function addTrip(school: School, { trip, routeName, bus, places, ...named }: NewTrip) {
  const start = trip === 'PickUp' ? 7 * 60 + 10 : 15 * 60 + 40;
  const tripId = school.nextId();
  let minutes = start;
  let before = trip === 'Drop' ? schoolGate : undefined;
  const drive = (to: Crossing) => {
    if (before) minutes += 1 + Math.ceil(drivingSeconds(before, to) / 60);
    before = to;
  };
  const stops = places.map(place => {
    const corner = nearestCrossing(place, corners);
    drive(corner);
    const { lat, lng } = toPosition(corner);
    const isKnown = place !== westernStops[0] || trip === 'Drop';
    const stop = school.stops.add({
      stopPointId: school.nextId(),
      tripId,
      stopName: cornerName(corner),
      arrivalTime: clockAt(minutes),
      latlng: isKnown ? `${lat},${lng}` : '',
      editlatlng: isKnown ? circleAround({ lat, lng }) : '',
    });
    return { stop, corner };
  });
  if (trip === 'PickUp') drive(schoolGate);
  school.trips.add({
    tripId,
    routeName,
    vin: bus?.record.vin,
    trip,
    tripName: trip === 'PickUp' ? 'Morning' : 'Afternoon',
    tripStarttime: clockAt(start),
    tripEndtime: clockAt(Math.max(minutes, start + 30)),
    ...named,
  });
  return stops;
}

/** As if the vehicle had driven its round before the world began. */
function begin(bus: Vehicle) {
  const { driver, record, reports } = bus;
  reports[0].point = driver.point;
  Object.assign(bus, { approach: driver.currentLeg });
  Object.assign(record, buildPositionReport(driver, new Date(reports[0].time)));
}

function addDriverStops({ driverStops }: School, { record: { vin } }: Vehicle) {
  for (const [i, place] of [
    { x: -3500, y: 2200 },
    { x: -2500, y: 1700 },
    { x: -1300, y: 1100 },
  ].entries()) {
    const corner = nearestCrossing(place, corners);
    const { lat, lng } = toPosition(corner);
    driverStops.push({
      id: String(901 + i),
      stopname: cornerName(corner),
      arrivaltime: clockAt(7 * 60 + 14 + 7 * i),
      latlng: `${lat},${lng}`,
      address: i === 1 ? '' : addressAt({ lat, lng }),
      vin,
      trip: 'PickUp',
    });
  }
}

function addDates(school: School) {
  const month = dateDaysAgo(0).slice(0, 7);
  const add = (fromDate: string, toDate: string, type: string, reason: string) =>
    school.dates.add({ id: school.nextId(), fromDate, toDate, type, reason });
  add(`${month}-02`, `${month}-02`, 'Disable', "Founder's day");
  add(`${month}-16`, `${month}-17`, 'Disable', 'Harvest festival');
  add(formatDate(daysFromNow(40)), formatDate(daysFromNow(60)), 'Enable', '');
}

function addMessages({ messages }: School) {
  const sent = { category: 'SKT', fromMobile: '9000000100', toMobile: '9000000001' };
  for (const [i, message] of [
    { ...sent, msg: 'Dear Parent, the school bus is late by ten minutes today.' },
    { ...sent, fromMobile: '', msg: 'Tomorrow the school is closed.' },
    { ...sent, fromMobile: ',', msg: '' },
  ].entries()) {
    const time = formatDateTime(daysFromNow(-i - 0.2));
    messages.push({ ...message, eventTimeStamp: time, serverTimeStamp: time });
  }
}
