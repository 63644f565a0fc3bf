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
import { listAlerts as busAlerts } from '../world/incidents.ts';
import type { AttendanceMark, StoredStudent, School, SchoolTrip } from '../world/school.ts';
import { SchoolBusDriver } from '../world/school-buses.ts';
import { logoPathOf } from '../world/users.ts';
import type { Vehicle, World } from '../world.ts';
import { alertTypes } from './students.ts';

/** Parents who follow the school buses of their children. */
export function parents({ web }: Routes, world: World) {
  const { school } = world;
  const find = (mobileNo: string) => school.parents.findBy('contactNo', mobileNo);
  const childrenOf = (mobileNo: string) => school.students.filterBy('parentId', find(mobileNo)?.emailAddress);

  web.get('/parentapp/checkUser', ({ query }) => ({ message: find(query.parentId) ? 'Available' : 'Not Available' }));

  web.get('/parentapp/otp', ({ query }) => {
    if (!find(query.contact)) return { message: 'failed' };
    sendSms(world, query.contact, query.message);
    return { message: 'sent' };
  });

  web.get('/parentapp/login', ({ query }): ParentSession[] => {
    if (!find(query.parentId)) return [];
    const { companyId } = school;
    const mainmenu = JSON.stringify(['Log out']);
    return [{ mainmenu, logo: logoPathOf(companyId, world), companyId, entryPoint: 'VTS' }];
  });

  web.get('/parentapp/dashboard', ({ query }) =>
    childrenOf(query.parentId).map((pupil, i): Child => {
      const bus = busOf(world, pupil)?.record;
      const [pickUp, drop] = [school.findRide(pupil, 'PickUp'), school.findRide(pupil, 'Drop')];
      return {
        stin: pupil.stin,
        studentName1: pupil.studentName1,
        classId: pupil.classId,
        sectionId: pupil.sectionId,
        pickupStop: pickUp?.stop.stopName ?? '',
        dropStop: drop?.stop.stopName ?? '',
        pickupRoute: pickUp && routeNameOf(pickUp.trip),
        dropRoute: drop && routeNameOf(drop.trip),
        SelectedVin: bus ? { ...(i === 1 ? named(bus) : bus), dashboardVin: bus.vin } : null,
      };
    }),
  );

  /** Some requests name no child: the one whose pages were opened last is meant. */
  let opened: StoredStudent | undefined;

  web.get('/parentapp/routeMap', ({ query }) => {
    const pupil = childrenOf(query.parentId).find(({ stin }) => stin === query.stin);
    opened = pupil;
    const bus = pupil && busOf(world, pupil);
    return bus ? routesOf(bus) : [];
  });

  web.get('/parentapp/attendanceReport', () => {
    const month = opened && monthOf(school, opened, today().slice(0, 7));
    return { present: month?.present.length ?? 0, absent: month?.absent.length ?? 0 };
  });

  web.get('/parentapp/attendance', ({ query: { stin, period } }): AttendanceMonth | object => {
    const pupil = school.students.findBy('stin', stin);
    return pupil ? monthOf(school, pupil, period) : { message: 'No such student' };
  });

  web.get('/parentapp/getPreferences', ({ query }) => {
    const keys = childrenOf(query.companyId).flatMap(({ alerts }) => alerts?.alerts ?? []);
    const labels = alertTypes.filter(({ key }) => keys.includes(key)).map(({ label }) => label);
    return query.key === 'ParentappAlerts' && labels.length ? labels : '"No Data"';
  });

  web.get('/parentapp/routes', ({ query }) => [
    ...new Set(school.trips.filterBy('vin', query.vin).map(({ routeName }) => routeName)),
  ]);

  web.get('/parentapp/about', ({ query }) => {
    const company = world.company(query.companyId);
    return JSON.stringify(company?.id === school.companyId ? about(company.name) : {});
  });

  /** Those of the bus, and those of the child that the parent is told. */
  web.post<'vin' | 'stin' | 'toDate'>('/parentapp/mobileAlert', ({ body: { vin, stin, toDate: day } }) => {
    const bus = world.visibleVehicle(vin);
    const pupil = school.students.findBy('stin', stin);
    if (!bus) return [];
    const ofBus = busAlerts(bus, Date.parse(day), Date.parse(day) + 86_400_000);
    return pupil ? [...ofBus, ...alertsOf(school, pupil, bus, day)] : ofBus;
  });
}

/** Servers may tell no more of a bus. */
const named = ({ vin, make, model, imeiNo }: LiveRecord) => ({ vin, make, model, imeiNo });

/** The one that brings the child to school, or else the one that brings it home. */
function busOf(world: World, pupil: StoredStudent) {
  const { school } = world;
  return (
    world.visibleVehicle(school.findRide(pupil, 'PickUp')?.trip.vin) ??
    world.visibleVehicle(school.findRide(pupil, 'Drop')?.trip.vin)
  );
}

/** A bus goes both ways under one name. */
const routeNameOf = ({ routeName, tripName }: SchoolTrip) => `${routeName}, ${tripName}`;

/** Trip by trip, as the bus drives them. */
function routesOf({ driver }: Vehicle): BusRoute[] {
  const calls = driver instanceof SchoolBusDriver ? driver.describeProgress() : [];
  return [...new Set(calls.map(({ trip }) => trip))].map(trip => ({
    routeName: routeNameOf(trip),
    routesDatas: calls.flatMap(({ stop, metres, seconds, hasPassed, isHere, ...call }) => {
      if (call.trip !== trip || !stop) return [];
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

function monthOf(school: School, pupil: StoredStudent, month: string): AttendanceMonth {
  const [year, number] = month.split('-').map(Number);
  const days = listDates(`${month}-01`, formatDate(new Date(year, number, 0)));
  const marked = (mark: AttendanceMark) => days.filter(day => school.attendanceOn(pupil, day) === mark);
  return { month, absent: marked('absent'), present: marked('present'), holiday: marked('holiday') };
}

/** What the tag readers have noticed on a day, if the parent wants to know. */
function alertsOf(school: School, pupil: StoredStudent, { record: { plateNo } }: Vehicle, day: string) {
  const mark = school.attendanceOn(pupil, day);
  const { boarded, left } = school.busTimes(pupil);
  const noticed = mark === 'present' ? { BOARDED: boarded, LEFT: left } : mark === 'absent' ? { ABSENT: boarded } : {};
  return alertTypes.flatMap(({ key, label }): Alert[] => {
    const time = noticed[key as keyof typeof noticed];
    if (!time || !pupil.alerts?.alerts.includes(key) || new Date(`${day}T${time}`) > new Date()) return [];
    const description = `${pupil.studentName1}: ${label}`;
    return [{ plateNo, alertTypes: key, timeStamp: `${day} ${time.slice(0, 5)}:00`, description, additionalInfo: '' }];
  });
}

const about = (schoolName: string): AboutSchool => ({
  schoolName,
  mailId: 'office@lotus.example',
  contactNo: '08040001200',
  address: '12 Fort Road, Suvarnapur 560001',
  describe: 'From the lower kindergarten to class 10. The office is open on school days from 8:00 to 16:00.',
});
