import type { UploadedStudent } from '@app/skt/skt-excell/uploaded-student';
import type { TripKind } from '@app/skt/route/trip';
import type {
  AlertMode,
  AlertType,
  ClassSections,
  ParentChoice,
  StudentDetails,
  StudentInfo,
  StudentRow,
  StudentWithTrips,
  TripTree,
} from '@app/skt/student/student';
import type { Tag } from '@app/skt/tag/tag';
import type { Routes } from '../routes.ts';
import { stopKeys, type StoredStudent, type School, type SentStudent } from '../world/school.ts';
import type { World } from '../world.ts';

export const alertTypes = [
  { key: 'BOARDED', label: 'Boarded the bus' },
  { key: 'LEFT', label: 'Left the bus' },
  { key: 'ABSENT', label: 'Absent' },
  { key: 'NEARSTOP', label: 'The bus is about to arrive' },
  { key: 'DELAY', label: 'The bus is late' },
  { key: 'SCHOOL', label: 'Reached the school' },
] satisfies AlertType[];

const alertModes: AlertMode[] = [
  { name: 'SMS', code: 1 },
  { name: 'Notification', code: 2 },
  { name: 'SMS and notification', code: 3 },
];

interface Upload {
  companyId: string;
  value: UploadedStudent[];
  PickUp: string;
  Drop: string;
}

/** The school's pupils: what they ride on, and what their parents are told. */
export function students({ web }: Routes, world: World) {
  const { school } = world;
  const { students: pupils, parents, trips, stops, tags, classes } = school;
  const isHere = (id: string) => id === school.companyId;

  web.get('/student/getStudent', ({ query }) =>
    (isHere(query.SchoolId) ? pupils : []).map((pupil): StudentRow => ({
      stin: pupil.stin,
      rollNo: pupil.rollNo,
      studentName: pupil.studentName1,
      tagId: pupil.tagId || null,
      sex: pupil.sex,
      contactNo: parents.findBy('id', pupil.parentId)?.contactNo ?? '',
      classId: pupil.classId,
      sectionId: pupil.sectionId,
    })),
  );

  web.delete('/student/deletestudent', ({ query }) => {
    const pupil = pupils.findBy('stin', query.stin);
    if (!pupil) return 'No such student';
    pupils.remove(pupil);
    return 'Success';
  });

  web.get('/student/getParentname', ({ query }) =>
    (isHere(query.companyId) ? parents : []).map((parent): ParentChoice => ({
      parentId: parent.emailAddress,
      parentName: `${parent.parentFsName} ${parent.parentLsName}`.trim(),
      contactNo: parent.contactNo,
    })),
  );

  web.get('/tag/tagId', ({ query }): readonly Tag[] => (isHere(query.schoolId) ? tags : []));

  web.get('/student/classIds', ({ query }): ClassSections => {
    const sections: ClassSections = {};
    if (isHere(query.schoolId))
      for (const { classId, sectionId } of classes) (sections[classId] ??= []).push(sectionId);
    return sections;
  });

  web.get('/student/get/studentdetails', ({ query }) => {
    const pupil = pupils.findBy('stin', query.stin);
    return pupil ? detailsOf(school, pupil) : { message: 'No such student' };
  });

  web.post<SentStudent & { messageAlert: number }>('/student/add/studentdetails', ({ body }) => {
    const problem = problemOf(school, body);
    if (problem) return { message: problem };
    const { messageAlert: alertmode, ...info } = body;
    school.addStudent({ ...info, alerts: { alertmode, alerts: [] } });
    return { message: 'success' };
  });

  web.post<SentStudent & { stin: string }>('/student/update/studentdetails', ({ body }) => {
    const pupil = pupils.findBy('stin', body.stin);
    const problem = pupil ? problemOf(school, body, pupil) : 'No such student';
    if (problem) return { message: problem };
    pupils.update(pupil!, body);
    return { message: 'Updated' };
  });

  web.get('/student/getPreferences', ({ query }) => {
    if (query.key === 'Sktalert' && query.companyId === 'demo') return alertModes;
    if (query.key === 'Triptype' && isHere(query.companyId)) return ['PickUp', 'Drop', 'Both'];
    if (query.key === 'trip' && isHere(query.companyId)) return unique(trips.map(({ tripName }) => tripName));
    return '"No Data"';
  });

  web.get('/report/getAlerttype', () => alertTypes);

  web.post<{ stin: string; alertMode: string; alertList: string[] }>('/student/config/studentalert', ({ body }) => {
    const pupil = pupils.findBy('stin', body.stin);
    if (!pupil) return { message: 'No such student' };
    if (!alertModes.some(({ code }) => String(code) === body.alertMode)) return { message: 'No such alert mode' };
    pupil.alerts = { alertmode: body.alertMode, alerts: body.alertList };
    return { message: 'success' };
  });

  web.get('/student/route/details', ({ query }) => {
    const tree: TripTree = { PickUp: {}, Drop: {} };
    for (const trip of isHere(query.schoolId) ? trips : []) {
      const routes = (tree[trip.trip][trip.tripName] ??= {});
      const choices = school
        .stopsOf(trip)
        .map(({ stopPointId, stopName, arrivalTime, latlng }) => ({ stopPointId, stopName, arrivalTime, latlng }));
      routes[trip.routeName] = [...(routes[trip.routeName] ?? []), ...choices];
    }
    return tree;
  });

  web.get('/student/getstudent/geofence', ({ query }) => ({
    latlng: stops.findBy('id', query.routeid)?.editlatlng || null,
  }));

  web.post<'stin' | 'pickupId' | 'dropIp'>('/student/config/studentroute', ({ body: { stin, pickupId, dropIp } }) => {
    const pupil = pupils.findBy('stin', stin);
    const isOf = (id: string, kind: TripKind) => !id || trips.findBy('id', stops.findBy('id', id)?.tripId)?.trip === kind;
    if (!pupil || !isOf(pickupId, 'PickUp') || !isOf(dropIp, 'Drop')) return { message: 'No such stop' };
    pupils.update(pupil, { pickupStop: pickupId, dropStop: dropIp });
    return { message: 'success' };
  });

  web.get('/student/delete/studenttrip', ({ query }) => {
    const pupil = pupils.findBy('stin', query.stin);
    const key = stopKeys[query.trip as TripKind];
    if (!pupil || !query.tripid || pupil[key] !== query.tripid) return { message: 'There is no such trip' };
    pupils.update(pupil, { [key]: '' });
    return { message: 'Successfully Deleted' };
  });

  formWithTrips({ web }, school);
  upload({ web }, school);
}

const unique = <T>(list: T[]) => [...new Set(list)];

function detailsOf(school: School, pupil: StoredStudent): StudentDetails {
  const [pickUp, drop] = [school.findRide(pupil, 'PickUp'), school.findRide(pupil, 'Drop')];
  return {
    studentinfo: infoOf(pupil),
    routeinfo: {
      pickupTrip: pickUp?.trip.tripName ?? '',
      pickupRoute: pickUp?.trip.routeName ?? '',
      pickupStop: pickUp?.stop.stopPointId ?? '',
      dropTrip: drop?.trip.tripName ?? '',
      dropRoute: drop?.trip.routeName ?? '',
      dropStop: drop?.stop.stopPointId ?? '',
    },
    ...(pupil.alerts && { alertinfo: pupil.alerts }),
  };
}

/** What the form has sent of a pupil, as it was sent. */
function infoOf(pupil: StoredStudent): StudentInfo {
  const { stin: _stin, pickupStop: _pickup, dropStop: _drop, alerts: _alerts, absenceInterval: _misses, ...info } = pupil;
  return info;
}

/** Why the school cannot have a pupil like this. */
function problemOf(
  { students, parents, classes, tags }: School,
  { studentName1, parentId, classId, sectionId, tagId }: Partial<StudentInfo>,
  before?: StoredStudent,
) {
  if (!studentName1?.trim()) return 'The student has no name';
  if (parentId && !parents.findBy('id', parentId)) return 'No such parent';
  if (classId && !classes.some(known => known.classId === classId && (!sectionId || known.sectionId === sectionId)))
    return `There is no class ${classId} ${sectionId}`;
  if (tagId && !tags.findBy('id', tagId)) return `There is no tag ${tagId}`;
  if (tagId && students.filterBy('tagId', tagId).some(pupil => pupil !== before)) return `Tag ${tagId} is in use`;
  return undefined;
}

/** A form that keeps a pupil with his trips in one record. */
function formWithTrips({ web }: Pick<Routes, 'web'>, school: School) {
  const { students, parents, trips, stops, classes } = school;
  const here = (id: string, words: string[]) => (id === school.companyId ? unique(words) : []);

  web.get('/student/SectionIds', ({ query }) =>
    here(
      query.schoolId,
      classes.map(({ sectionId }) => sectionId),
    ),
  );
  web.get('/student/stop', ({ query }) =>
    here(
      query.schoolId,
      stops.map(({ stopName }) => stopName),
    ),
  );
  web.get('/student/route', ({ query }) =>
    here(
      query.schoolId,
      trips.map(({ routeName }) => routeName),
    ),
  );

  /** Nothing where the three do not belong together. */
  const stopOf = (kind: TripKind, tripName: string, routeName: string, stopName: string) => {
    if (!stopName) return '';
    const found = trips.filter(
      trip => trip.trip === kind && trip.tripName === tripName && trip.routeName === routeName,
    );
    return found.flatMap(trip => school.stopsOf(trip)).find(stop => stop.stopName === stopName)?.stopPointId;
  };

  const save = (body: StudentWithTrips, before?: StoredStudent) => {
    const { rollNo, studentName: studentName1, sex, parentName: parentId, classId, sectionId, tagId } = body;
    const pickupStop = stopOf('PickUp', body.pickupTrip, body.pickupRoute, body.pickupStop);
    const dropStop = stopOf('Drop', body.dropTrip, body.dropRoute, body.dropStop);
    const info = { rollNo, studentName1, sex, parentId, classId, sectionId, tagId };
    const problem = problemOf(school, info, before);
    if (problem) return problem;
    if (pickupStop === undefined || dropStop === undefined) return 'This stop is not on this route and trip';
    const alerts = { alertmode: body.messageAlert ?? '', alerts: before?.alerts?.alerts ?? [] };
    const student = { ...info, pickupStop, dropStop, alerts };
    if (before) students.update(before, student);
    else school.addStudent({ ...student, address: parents.findBy('id', parentId)?.address });
    return undefined;
  };

  web.post<StudentWithTrips>('/student/addStudent', ({ body }) => ({ message: save(body) ?? 'Added Successfully' }));

  web.post<StudentWithTrips & { stin: string }>('/student/updateStudent', ({ body }) => {
    const pupil = students.findBy('stin', body.stin);
    return { message: pupil ? (save(body, pupil) ?? 'Updated Successfully') : 'No such student' };
  });
}

/** Spreadsheets of pupils. One that has a fault anywhere adds nobody. */
function upload({ web }: Pick<Routes, 'web'>, school: School) {
  const { tags, trips } = school;

  web.get('/student/school/routename', ({ query }) =>
    query.schoolId === school.companyId
      ? unique(trips.filter(({ trip }) => trip === query.trip).map(({ routeName }) => routeName))
      : [],
  );

  const add = (rows: UploadedStudent[], rides?: Partial<StoredStudent>) => {
    const students = rows.map(row => ({
      row,
      info: {
        studentName1: row.StudentName,
        rollNo: row.RollNo,
        sex: row.Sex,
        classId: row.ClassId,
        sectionId: row.SecId,
        tagId: row.TagId,
      },
    }));
    const isRepeated = hasRepeats(rows.map(({ TagId }) => TagId).filter(Boolean));
    if (isRepeated) return 'Two students have the same tag';
    for (const [i, { info }] of students.entries()) {
      const isNewTag = !tags.findBy('id', info.tagId);
      const problem = problemOf(school, isNewTag ? { ...info, tagId: '' } : info);
      if (problem) return `Row ${i + 2}: ${problem}`;
    }
    for (const { row, info } of students) {
      if (info.tagId && !tags.findBy('id', info.tagId)) tags.add({ tagId: info.tagId, tagType: '' });
      school.addStudent({ ...info, parentId: school.findOrAddParent(row), ...rides });
    }
    return undefined;
  };

  web.post<Upload>('/student/upload/new/excel', ({ body: { value } }) => ({
    message: add(value) ?? `${value.length} students added`,
  }));

  web.post<Upload>('/student/upload/old/excel', ({ body: { value, PickUp, Drop } }) => {
    /** All get on at its first stop, until the school tells otherwise. */
    const stopOn = (kind: TripKind, routeName: string) =>
      trips
        .filterBy('routeName', routeName)
        .filter(({ trip }) => trip === kind)
        .flatMap(trip => school.stopsOf(trip))[0]?.stopPointId;
    const [pickupStop, dropStop] = [stopOn('PickUp', PickUp), stopOn('Drop', Drop)];
    if (!pickupStop || !dropStop) return { message: `Route ${pickupStop ? Drop : PickUp} has no stops` };
    return { message: add(value, { pickupStop, dropStop }) ?? 'Addded Successfully' };
  });
}

const hasRepeats = (words: string[]) => new Set(words).size < words.length;
