import type { Alert } from '@app/components/alert-card/alert';
import type { School as AboutSchool } from '@app/parent-app/about/school';
import type { AttendanceMonth } from '@app/parent-app/attendence-report/attendance-month';
import type { BusRoute } from '@app/parent-app/rout-map/bus-route';
import type { Child } from '@app/parent-app/shared/child';
import type { LiveRecord } from '@app/services/live/live-record';
import type { ParentSession } from '@app/shell/login/student-login.component';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import { addressAt } from '../city/places.ts';
import { sendSms } from '../third-party/sms.ts';
import { formatDate, listDates, today } from '../dates.ts';
import { listAlerts } from '../world/incidents.ts';
import type { AttendanceMark, StoredStudent, School, SchoolStop, SchoolTrip } from '../world/school.ts';
import { SchoolBusDriver } from '../world/school-buses.ts';
import { getLogoPath } from '../world/users.ts';
import type { Vehicle, World } from '../world.ts';
import { alertTypes } from './students.ts';

/**
 * Endpoints for the parents' app. Parents log in with their phone number, which the app usually sends as `parentId`.
 */
export function addParentAppRoutes({ web }: Routes, world: World) {
  const { school } = world;
  const findParent = (phoneNumber: string) => school.parents.findBy('contactNo', phoneNumber);
  const findChildren = (phoneNumber: string) =>
    school.students.filterBy('parentId', findParent(phoneNumber)?.emailAddress);

  web.get('/parentapp/checkUser', ({ query }) => ({
    message: findParent(query.parentId) ? 'Available' : 'Not Available',
  }));

  web.get('/parentapp/otp', ({ query }) => {
    if (!findParent(query.contact)) return { message: 'failed' };
    sendSms(world, query.contact, query.message);
    return { message: 'sent' };
  });

  web.get('/parentapp/login', ({ query }): ParentSession[] => {
    if (!findParent(query.parentId)) return [];
    const { companyId } = school;
    const mainmenu = JSON.stringify(['Log out']);
    return [{ mainmenu, logo: getLogoPath(companyId, world), companyId, entryPoint: 'VTS' }];
  });

  web.get('/parentapp/dashboard', ({ query }) =>
    findChildren(query.parentId).map((student, i) => {
      // The real servers may send a bus without its last report. Simulate this for the second child.
      const includeLastReport = i !== 1;
      return toChild(world, student, { includeLastReport });
    }),
  );

  /**
   * The child whose route was opened last. The request for the attendance totals doesn't name a child, so we use this
   * one.
   */
  let lastOpenedChild: StoredStudent | undefined;

  web.get('/parentapp/routeMap', ({ query }) => {
    const child = findChildren(query.parentId).find(({ stin }) => stin === query.stin);
    lastOpenedChild = child;
    const bus = child && findBus(world, child);
    return bus ? listRoutes(bus) : [];
  });

  web.get('/parentapp/attendanceReport', () => {
    const thisMonth = today().slice(0, 7);
    const attendance = lastOpenedChild && buildAttendanceMonth(school, lastOpenedChild, thisMonth);
    return { present: attendance?.present.length ?? 0, absent: attendance?.absent.length ?? 0 };
  });

  web.get('/parentapp/attendance', ({ query: { stin, period } }): AttendanceMonth | object => {
    const student = school.students.findBy('stin', stin);
    return student ? buildAttendanceMonth(school, student, period) : { message: 'No such student' };
  });

  web.get('/parentapp/getPreferences', ({ query }) => {
    const subscribedKeys = findChildren(query.companyId).flatMap(({ alerts }) => alerts?.alerts ?? []);
    const labels = alertTypes.filter(({ key }) => subscribedKeys.includes(key)).map(({ label }) => label);
    return query.key === 'ParentappAlerts' && labels.length ? labels : '"No Data"';
  });

  web.get('/parentapp/routes', ({ query }) => [
    ...new Set(school.trips.filterBy('vin', query.vin).map(({ routeName }) => routeName)),
  ]);

  web.get('/parentapp/about', ({ query }) => {
    const company = world.company(query.companyId);
    return jsonAsPlainText(company?.id === school.companyId ? buildSchoolInfo(company.name) : {});
  });

  /** Returns a day's alerts for a bus. If the request also names a student, the student's own alerts are included. */
  web.post<'vin' | 'stin' | 'toDate'>('/parentapp/mobileAlert', ({ body: { vin, stin, toDate: day } }) => {
    const bus = world.visibleVehicle(vin);
    const student = school.students.findBy('stin', stin);
    if (!bus) return [];
    const dayStart = Date.parse(day);
    const busAlerts = listAlerts(bus, dayStart, dayStart + 86_400_000);
    const studentAlerts = student ? listStudentAlerts(school, student, bus, day) : [];
    return [...busAlerts, ...studentAlerts];
  });
}

function toChild(world: World, student: StoredStudent, { includeLastReport }: { includeLastReport: boolean }): Child {
  const { school } = world;
  const pickUp = school.findRide(student, 'PickUp');
  const drop = school.findRide(student, 'Drop');
  const liveRecord = findBus(world, student)?.record;
  const busRecord = liveRecord && !includeLastReport ? removeLastReport(liveRecord) : liveRecord;
  return {
    stin: student.stin,
    studentName1: student.studentName1,
    classId: student.classId,
    sectionId: student.sectionId,
    pickupStop: pickUp?.stop.stopName ?? '',
    dropStop: drop?.stop.stopName ?? '',
    pickupRoute: pickUp && formatRouteName(pickUp.trip),
    dropRoute: drop && formatRouteName(drop.trip),
    SelectedVin: busRecord ? { ...busRecord, dashboardVin: busRecord.vin } : null,
  };
}

const removeLastReport = ({ vin, make, model, imeiNo }: LiveRecord) => ({ vin, make, model, imeiNo });

/**
 * Returns the bus that takes a student to school or, failing that, the bus that takes them home. Skips buses whose
 * device is blocked.
 */
const findBus = (world: World, student: StoredStudent) =>
  world.visibleVehicle(world.school.findRide(student, 'PickUp')?.trip.vin) ??
  world.visibleVehicle(world.school.findRide(student, 'Drop')?.trip.vin);

/** Includes the trip name, because the trips to school and back can share a route name. */
const formatRouteName = ({ routeName, tripName }: SchoolTrip) => `${routeName}, ${tripName}`;

/** Returns a bus's routes in the order it drives them, with its progress at each stop. */
function listRoutes({ driver }: Vehicle): BusRoute[] {
  const progress = driver instanceof SchoolBusDriver ? driver.describeProgress() : [];
  const trips = [...new Set(progress.map(({ trip }) => trip))];
  return trips.map(trip => ({
    routeName: formatRouteName(trip),
    routesDatas: progress
      .filter(busStop => busStop.trip === trip)
      // Trips start or end at the school, which doesn't count as a stop.
      .flatMap(busStop => (busStop.stop ? toRouteStop(busStop.stop, busStop) : [])),
  }));
}

type BusStopProgress = ReturnType<SchoolBusDriver['describeProgress']>[number];

function toRouteStop(
  { stopName, latlng }: SchoolStop,
  { metresSinceFirstStop, secondsUntilArrival, hasPassed, isHere }: BusStopProgress,
) {
  const [lat, lng] = latlng.split(',').map(Number);
  const statusBeforePassing = isHere ? 'The bus is here' : 'No';
  return {
    stop: stopName,
    adderss: latlng && addressAt({ lat, lng }),
    distanceTravelled: metresSinceFirstStop === undefined ? '' : `${(metresSinceFirstStop / 1000).toFixed(1)} km`,
    approximateReachTime:
      secondsUntilArrival === undefined || isHere ? '' : `${Math.ceil(secondsUntilArrival / 60)} min`,
    crossedStatus: hasPassed ? 'Yes' : statusBeforePassing,
  };
}

/**
 * Returns the days of a month on which a student was present or absent, and the holidays. `month` has the format
 * "yyyy-MM".
 */
function buildAttendanceMonth(school: School, student: StoredStudent, month: string): AttendanceMonth {
  const [year, monthNumber] = month.split('-').map(Number);
  // `Date` counts months from 0, so `monthNumber` refers to the next month. Day 0 of that month is the last day of this
  // one.
  const lastDay = new Date(year, monthNumber, 0);
  const days = listDates(`${month}-01`, formatDate(lastDay));
  const findDays = (mark: AttendanceMark) => days.filter(day => school.findAttendance(student, day) === mark);
  return { month, absent: findDays('absent'), present: findDays('present'), holiday: findDays('holiday') };
}

/**
 * Returns alerts about whether and when a student took the bus on a given day. Only includes alerts that the school has
 * enabled for the student, and none for times in the future.
 */
function listStudentAlerts(school: School, student: StoredStudent, bus: Vehicle, day: string): Alert[] {
  const timeByType = findAlertTimes(school, student, day);
  return alertTypes.flatMap(({ key, label }): Alert[] => {
    const time = timeByType[key];
    const isSubscribed = student.alerts?.alerts.includes(key);
    // If `time` is missing, the date is invalid and the comparison returns `false`.
    const isInFuture = new Date(`${day}T${time}`) > new Date();
    if (!time || !isSubscribed || isInFuture) return [];
    return [
      {
        plateNo: bus.record.plateNo,
        alertTypes: key,
        timeStamp: `${day} ${time.slice(0, 5)}:00`,
        description: `${student.studentName1}: ${label}`,
        additionalInfo: '',
      },
    ];
  });
}

/**
 * Returns when a student boards and leaves the bus or, if they're absent, when they should have boarded. Keyed by alert
 * type.
 */
function findAlertTimes(school: School, student: StoredStudent, day: string): Record<string, string | undefined> {
  const { boarded, left } = school.getBusTimes(student);
  const mark = school.findAttendance(student, day);
  if (mark === 'present') return { BOARDED: boarded, LEFT: left };
  if (mark === 'absent') return { ABSENT: boarded };
  return {};
}

const buildSchoolInfo = (schoolName: string): AboutSchool => ({
  schoolName,
  mailId: 'office@lotus.example',
  contactNo: '08040001200',
  address: '12 Fort Road, Suvarnapur 560001',
  describe: 'From the lower kindergarten to class 10. The office is open on school days from 8:00 to 16:00.',
});
