import type { Alert } from '@app/components/alert-card/alert';
import type { School as AboutSchool } from '@app/parent-app/about/school';
import type { AttendanceMonth } from '@app/parent-app/attendence-report/attendance-month';
import type { BusRoute } from '@app/parent-app/rout-map/bus-route';
import type { Child } from '@app/parent-app/shared/child';
import type { LiveRecord } from '@app/services/live/live-record';
import type { ParentSession } from '@app/shell/login/student-login.component';
import type { Routes } from '../routes.ts';
import { addressAt } from '../city/places.ts';
import { sendSms } from '../third-party/sms.ts';
import { formatDate, listDates, today } from '../dates.ts';
import { listAlerts as findBusAlerts } from '../world/incidents.ts';
import type { AttendanceMark, StoredStudent, School, SchoolTrip } from '../world/school.ts';
import { SchoolBusDriver } from '../world/school-buses.ts';
import { getLogoPath } from '../world/users.ts';
import type { Vehicle, World } from '../world.ts';
import { alertTypes } from './students.ts';

/** Serves the parents' app. Parents log in with their phone number, which most requests contain as `parentId`. */
export function parents({ web }: Routes, world: World) {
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
      // Servers may omit most of a bus's data, so the second child's bus has only the required keys.
      const dataOfBus = i === 1 ? 'required' : 'all';
      return toChild(world, student, dataOfBus);
    }),
  );

  /** The child whose route was opened last. Requests that don't contain a child refer to this one. */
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
    return JSON.stringify(company?.id === school.companyId ? buildSchoolInfo(company.name) : {});
  });

  /** Lists the alerts of a bus and, if the request contains a child, those that the parent subscribed to for the child. */
  web.post<'vin' | 'stin' | 'toDate'>('/parentapp/mobileAlert', ({ body: { vin, stin, toDate: day } }) => {
    const bus = world.visibleVehicle(vin);
    const student = school.students.findBy('stin', stin);
    if (!bus) return [];
    const busAlerts = findBusAlerts(bus, Date.parse(day), Date.parse(day) + 86_400_000);
    return student ? [...busAlerts, ...findStudentAlerts(school, student, bus, day)] : busAlerts;
  });
}

function toChild(world: World, student: StoredStudent, dataOfBus: 'all' | 'required'): Child {
  const { school } = world;
  const pickUp = school.findRide(student, 'PickUp');
  const drop = school.findRide(student, 'Drop');
  const bus = findBus(world, student)?.record;
  const busData = bus && (dataOfBus === 'all' ? bus : selectRequiredData(bus));
  return {
    stin: student.stin,
    studentName1: student.studentName1,
    classId: student.classId,
    sectionId: student.sectionId,
    pickupStop: pickUp?.stop.stopName ?? '',
    dropStop: drop?.stop.stopName ?? '',
    pickupRoute: pickUp && formatRouteName(pickUp.trip),
    dropRoute: drop && formatRouteName(drop.trip),
    SelectedVin: busData ? { ...busData, dashboardVin: busData.vin } : null,
  };
}

const selectRequiredData = ({ vin, make, model, imeiNo }: LiveRecord) => ({ vin, make, model, imeiNo });

/** Finds the bus that takes a student to school. If there is none, finds the one that takes the student home. */
const findBus = (world: World, student: StoredStudent) =>
  world.visibleVehicle(world.school.findRide(student, 'PickUp')?.trip.vin) ??
  world.visibleVehicle(world.school.findRide(student, 'Drop')?.trip.vin);

/** Adds the name of the trip, because the trips to school and back have the same route name. */
const formatRouteName = ({ routeName, tripName }: SchoolTrip) => `${routeName}, ${tripName}`;

/** Lists the routes of a bus in the order in which it drives them, with its progress at each stop. */
function listRoutes({ driver }: Vehicle): BusRoute[] {
  const busStops = driver instanceof SchoolBusDriver ? driver.describeProgress() : [];
  const trips = [...new Set(busStops.map(({ trip }) => trip))];
  return trips.map(trip => ({
    routeName: formatRouteName(trip),
    routesDatas: busStops
      .filter(busStop => busStop.trip === trip)
      .flatMap(({ stop, metres, seconds, hasPassed, isHere }) => {
        const isAtSchool = !stop;
        if (isAtSchool) return [];
        const [lat, lng] = stop.latlng.split(',').map(Number);
        return [
          {
            stop: stop.stopName,
            adderss: stop.latlng && addressAt({ lat, lng }),
            distanceTravelled: metres === undefined ? '' : `${(metres / 1000).toFixed(1)} km`,
            approximateReachTime: seconds === undefined || isHere ? '' : `${Math.ceil(seconds / 60)} min`,
            crossedStatus: hasPassed ? 'Yes' : isHere ? 'The bus is here' : 'No',
          },
        ];
      }),
  }));
}

/** Returns the days on which a student was present or absent, and the holidays. The month is "yyyy-MM". */
function buildAttendanceMonth(school: School, student: StoredStudent, month: string): AttendanceMonth {
  const [year, monthNumber] = month.split('-').map(Number);
  const lastDay = new Date(year, monthNumber, 0);
  const days = listDates(`${month}-01`, formatDate(lastDay));
  const findDays = (mark: AttendanceMark) => days.filter(day => school.findAttendance(student, day) === mark);
  return { month, absent: findDays('absent'), present: findDays('present'), holiday: findDays('holiday') };
}

/** Returns what the tag readers on the bus have noticed on a day, as far as the parent subscribed to it. */
function findStudentAlerts(school: School, student: StoredStudent, bus: Vehicle, day: string): Alert[] {
  const timeByType = findNoticedTimes(school, student, day);
  return alertTypes.flatMap(({ key, label }): Alert[] => {
    const time = timeByType[key];
    const isSubscribed = student.alerts?.alerts.includes(key);
    if (!time || !isSubscribed || new Date(`${day}T${time}`) > new Date()) return [];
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

function findNoticedTimes(school: School, student: StoredStudent, day: string): Record<string, string | undefined> {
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
