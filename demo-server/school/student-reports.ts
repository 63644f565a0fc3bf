import type { AttendanceRow } from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/open-paths.ts';
import type { RequestData, Routes } from '../routes.ts';
import type { StoredStudent } from '../world/school.ts';
import type { World } from '../world.ts';

type Wanted = RequestData<Record<'vin' | 'companyId' | 'fromDate' | 'routetype', string>>;

/** Who rode on a route's buses on a day, and which parents were told so. */
export function studentReports({ web, fms }: Routes, world: World) {
  const { school } = world;
  const ridersOn = ({ body: { vin, companyId, routetype } }: Wanted) =>
    companyId === school.companyId
      ? school.students.flatMap(pupil => {
          const trips = (['PickUp', 'Drop'] as const).flatMap(kind => school.findRide(pupil, kind)?.trip ?? []);
          const trip = trips.find(trip => trip.routeName === routetype && ['All', trip.vin].includes(vin));
          return trip ? [{ pupil, trip }] : [];
        })
      : [];
  /** When the pupil got on and off, as far as it has come to that. */
  const times = (pupil: StoredStudent, day: string) => {
    const isPresent = school.attendanceOn(pupil, day) === 'present';
    const { boarded, left } = school.busTimes(pupil);
    const known = (time: string) => (isPresent && new Date(`${day}T${time}`) <= new Date() ? time : '');
    return { boarded: known(boarded), left: known(left) };
  };

  for (const server of [web, fms]) {
    server.post<Wanted['body']>(reportPaths.attendance, asked =>
      ridersOn(asked)
        .map(({ pupil, trip }): AttendanceRow => ({
          studentName: pupil.studentName1,
          plateNo: world.vehicle(trip.vin)?.record.plateNo ?? '-',
          date: asked.body.fromDate,
          ...times(pupil, asked.body.fromDate),
        }))
        .filter(({ boarded }) => boarded),
    );

    server.post<Wanted['body']>(reportPaths.studentAlerts, asked => ({
      header: ['Student Id', 'Student', 'Boarded', 'Left'],
      data: ridersOn(asked).map(({ pupil }) => {
        const { boarded, left } = times(pupil, asked.body.fromDate);
        const sign = (key: string, time: string) => (time && pupil.alerts?.alerts.includes(key) ? 'sent' : 'notsent');
        return {
          'Student Id': pupil.stin,
          Student: pupil.studentName1,
          Boarded: sign('BOARDED', boarded),
          Left: sign('LEFT', left),
        };
      }),
    }));
  }
}
