import type { AttendanceRow } from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import type { StoredStudent } from '../world/school.ts';
import type { World } from '../world.ts';

type ReportRequest = Record<'vin' | 'companyId' | 'fromDate' | 'routetype', string>;

/** Endpoints for reports about the students on a bus route, each covering a single day. */
export function addStudentReportRoutes({ web, fms }: Routes, world: World) {
  const { school } = world;

  /**
   * Finds the students who ride on the requested route and bus, each with one matching trip. If the trips in both
   * directions match, that's the trip to school.
   */
  const findRiders = ({ vin, companyId, routetype: routeName }: ReportRequest) => {
    if (companyId !== school.companyId) return [];
    return school.students.flatMap(student => {
      const trips = [school.findRide(student, 'PickUp')?.trip, school.findRide(student, 'Drop')?.trip];
      const tripOnRoute = trips.find(trip => trip?.routeName === routeName && (vin === 'All' || vin === trip.vin));
      return tripOnRoute ? [{ student, trip: tripOnRoute }] : [];
    });
  };

  /**
   * Returns when a student boarded the first bus of the day and got off the last one. Both times are empty unless the
   * student is marked as present. Times in the future are left empty too.
   */
  const findBusTimes = (student: StoredStudent, day: string) => {
    const isPresent = school.findAttendance(student, day) === 'present';
    if (!isPresent) return { boarded: '', left: '' };
    const hideFutureTime = (time: string) => (new Date(`${day}T${time}`) <= new Date() ? time : '');
    const { boarded, left } = school.getBusTimes(student);
    return { boarded: hideFutureTime(boarded), left: hideFutureTime(left) };
  };

  const buildAttendanceRows = (request: ReportRequest) =>
    findRiders(request)
      .map(({ student, trip }): AttendanceRow => ({
        studentName: student.studentName1,
        plateNo: world.vehicle(trip.vin)?.record.plateNo ?? '-',
        date: request.fromDate,
        ...findBusTimes(student, request.fromDate),
      }))
      .filter(({ boarded }) => boarded);

  const buildAlertReport = (request: ReportRequest) => ({
    header: ['Student Id', 'Student', 'Boarded', 'Left'],
    data: findRiders(request).map(({ student }) => {
      const { boarded, left } = findBusTimes(student, request.fromDate);
      const getAlertStatus = (alertType: string, time: string) => {
        const isSubscribed = student.alerts?.alerts.includes(alertType);
        return time && isSubscribed ? 'sent' : 'notsent';
      };
      return {
        'Student Id': student.stin,
        Student: student.studentName1,
        Boarded: getAlertStatus('BOARDED', boarded),
        Left: getAlertStatus('LEFT', left),
      };
    }),
  });

  for (const server of [web, fms]) {
    server.post<ReportRequest>(reportPaths.attendance, ({ body }) => buildAttendanceRows(body));
    server.post<ReportRequest>(reportPaths.studentAlerts, ({ body }) => buildAlertReport(body));
  }
}
