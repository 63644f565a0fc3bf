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

/**
 * ID of the company whose preferences contain the alert modes for all schools. Must match `alertModeCompany` in the
 * app's environment.
 */
const alertModeCompanyId = 'demo';

const alertModes: AlertMode[] = [
  { name: 'SMS', code: 1 },
  { name: 'Notification', code: 2 },
  { name: 'SMS and notification', code: 3 },
];

const noData = '"No Data"';

/** Endpoints for a school's students, the stops they use and the alerts their parents receive. */
export function addStudentRoutes(routes: Routes, world: World) {
  addStudentRecordRoutes(routes, world);
  addFormOptionRoutes(routes, world);
  addStudentAlertRoutes(routes, world);
  addRideRoutes(routes, world);
  addCombinedFormRoutes(routes, world);
  addSpreadsheetRoutes(routes, world);
}

function addStudentRecordRoutes({ web }: Routes, { school }: World) {
  web.get('/student/getStudent', ({ query }) =>
    (query.SchoolId === school.companyId ? school.students : []).map((student): StudentRow => ({
      stin: student.stin,
      rollNo: student.rollNo,
      studentName: student.studentName1,
      tagId: student.tagId || null,
      sex: student.sex,
      contactNo: school.parents.findBy('id', student.parentId)?.contactNo ?? '',
      classId: student.classId,
      sectionId: student.sectionId,
    })),
  );

  web.get('/student/get/studentdetails', ({ query }) => {
    const student = school.students.findBy('stin', query.stin);
    return student ? toStudentDetails(school, student) : { message: 'No such student' };
  });

  web.post<SentStudent & { messageAlert: number }>('/student/add/studentdetails', ({ body }) => {
    const error = findStudentError(school, body);
    if (error) return { message: error };
    const { messageAlert: alertmode, ...info } = body;
    school.addStudent({ ...info, alerts: { alertmode, alerts: [] } });
    return { message: 'success' };
  });

  web.post<SentStudent & { stin: string }>('/student/update/studentdetails', ({ body }) => {
    const student = school.students.findBy('stin', body.stin);
    if (!student) return { message: 'No such student' };
    const error = findStudentError(school, body, student);
    if (error) return { message: error };
    school.students.update(student, body);
    return { message: 'Updated' };
  });

  web.delete('/student/deletestudent', ({ query }) => {
    const student = school.students.findBy('stin', query.stin);
    if (!student) return 'No such student';
    school.students.remove(student);
    return 'Success';
  });
}

/** Endpoints for dropdown options in the student forms and in the form for messages to parents. */
function addFormOptionRoutes({ web }: Routes, { school }: World) {
  const isSchool = (id: string) => id === school.companyId;

  web.get('/student/getParentname', ({ query }) =>
    (isSchool(query.companyId) ? school.parents : []).map((parent): ParentChoice => ({
      parentId: parent.emailAddress,
      parentName: `${parent.parentFsName} ${parent.parentLsName}`.trim(),
      contactNo: parent.contactNo,
    })),
  );

  web.get('/tag/tagId', ({ query }): readonly Tag[] => (isSchool(query.schoolId) ? school.tags : []));

  web.get('/student/classIds', ({ query }): ClassSections => {
    if (!isSchool(query.schoolId)) return {};
    const sectionsByClass: ClassSections = {};
    for (const { classId, sectionId } of school.classes) (sectionsByClass[classId] ??= []).push(sectionId);
    return sectionsByClass;
  });

  web.get('/student/getPreferences', ({ query: { key, companyId } }) => {
    if (key === 'Sktalert' && companyId === alertModeCompanyId) return alertModes;
    if (key === 'Triptype' && isSchool(companyId)) return ['PickUp', 'Drop', 'Both'];
    if (key === 'trip' && isSchool(companyId)) return removeDuplicates(school.trips.map(({ tripName }) => tripName));
    return noData;
  });
}

function addStudentAlertRoutes({ web }: Routes, { school }: World) {
  web.get('/report/getAlerttype', () => alertTypes);

  web.post<{ stin: string; alertMode: string; alertList: string[] }>('/student/config/studentalert', ({ body }) => {
    const student = school.students.findBy('stin', body.stin);
    if (!student) return { message: 'No such student' };
    const isKnownMode = alertModes.some(({ code }) => String(code) === body.alertMode);
    if (!isKnownMode) return { message: 'No such alert mode' };
    student.alerts = { alertmode: body.alertMode, alerts: body.alertList };
    return { message: 'success' };
  });
}

/** Endpoints for choosing which stops a student uses on the way to school and back. */
function addRideRoutes({ web }: Routes, { school }: World) {
  /** Returns all stops, grouped by direction, then by trip name, then by route name. */
  web.get('/student/route/details', ({ query }) => {
    const tripTree: TripTree = { PickUp: {}, Drop: {} };
    if (query.schoolId !== school.companyId) return tripTree;
    for (const trip of school.trips) {
      const { trip: kind, tripName, routeName } = trip;
      const stops = school
        .listStops(trip)
        .map(({ stopPointId, stopName, arrivalTime, latlng }) => ({ stopPointId, stopName, arrivalTime, latlng }));
      const stopsByRoute = (tripTree[kind][tripName] ??= {});
      stopsByRoute[routeName] = [...(stopsByRoute[routeName] ?? []), ...stops];
    }
    return tripTree;
  });

  web.get('/student/getstudent/geofence', ({ query }) => ({
    latlng: school.stops.findBy('id', query.routeid)?.editlatlng || null,
  }));

  web.post<'stin' | 'pickupId' | 'dropIp'>('/student/config/studentroute', ({ body }) => {
    const { stin, pickupId: pickupStop, dropIp: dropStop } = body;
    const student = school.students.findBy('stin', stin);
    const isValidStop = (stopId: string, kind: TripKind) => {
      // Students don't need a stop in both directions.
      if (!stopId) return true;
      const tripId = school.stops.findBy('id', stopId)?.tripId;
      return school.trips.findBy('id', tripId)?.trip === kind;
    };
    if (!student || !isValidStop(pickupStop, 'PickUp') || !isValidStop(dropStop, 'Drop'))
      return { message: 'No such stop' };
    school.students.update(student, { pickupStop, dropStop });
    return { message: 'success' };
  });

  web.get('/student/delete/studenttrip', ({ query: { stin, trip: kind, tripid: stopId } }) => {
    const student = school.students.findBy('stin', stin);
    const stopKey = stopKeys[kind as TripKind];
    if (!student || !stopId || student[stopKey] !== stopId) return { message: 'There is no such trip' };
    school.students.update(student, { [stopKey]: '' });
    return { message: 'Successfully Deleted' };
  });
}

function toStudentDetails(school: School, student: StoredStudent): StudentDetails {
  const pickUp = school.findRide(student, 'PickUp');
  const drop = school.findRide(student, 'Drop');
  return {
    studentinfo: selectFormFields(student),
    routeinfo: {
      pickupTrip: pickUp?.trip.tripName ?? '',
      pickupRoute: pickUp?.trip.routeName ?? '',
      pickupStop: pickUp?.stop.stopPointId ?? '',
      dropTrip: drop?.trip.tripName ?? '',
      dropRoute: drop?.trip.routeName ?? '',
      dropStop: drop?.stop.stopPointId ?? '',
    },
    ...(student.alerts && { alertinfo: student.alerts }),
  };
}

/** Returns a student's personal data for the form, without the ID, the stops and the alert settings. */
function selectFormFields(student: StoredStudent): StudentInfo {
  const {
    stin: _stin,
    pickupStop: _pickupStop,
    dropStop: _dropStop,
    alerts: _alerts,
    absenceInterval: _absenceInterval,
    ...formFields
  } = student;
  return formFields;
}

/** Returns an error message if the student can't be saved, or `undefined` if the data is valid. */
function findStudentError(
  school: School,
  { studentName1, parentId, classId, sectionId, tagId }: Partial<StudentInfo>,
  editedStudent?: StoredStudent,
) {
  if (!studentName1?.trim()) return 'The student has no name';
  if (parentId && !school.parents.findBy('id', parentId)) return 'No such parent';

  const isKnownClass = school.classes.some(
    schoolClass => schoolClass.classId === classId && (!sectionId || schoolClass.sectionId === sectionId),
  );
  if (classId && !isKnownClass) return `There is no class ${classId} ${sectionId}`;

  if (!tagId) return undefined;
  if (!school.tags.findBy('tagId', tagId)) return `There is no tag ${tagId}`;
  const isTagTaken = school.students.filterBy('tagId', tagId).some(student => student !== editedStudent);
  return isTagTaken ? `Tag ${tagId} is in use` : undefined;
}

/** Endpoints for the form that saves a student and their trips in a single request. */
function addCombinedFormRoutes({ web }: Routes, { school }: World) {
  const listOptions = (schoolId: string, names: string[]) =>
    schoolId === school.companyId ? removeDuplicates(names) : [];

  web.get('/student/SectionIds', ({ query }) => {
    const sections = school.classes.map(({ sectionId }) => sectionId);
    return listOptions(query.schoolId, sections);
  });
  web.get('/student/stop', ({ query }) => {
    const stopNames = school.stops.map(({ stopName }) => stopName);
    return listOptions(query.schoolId, stopNames);
  });
  web.get('/student/route', ({ query }) => {
    const routeNames = school.trips.map(({ routeName }) => routeName);
    return listOptions(query.schoolId, routeNames);
  });

  /** Returns the stop's ID, an empty string if no stop was chosen, or `undefined` if the trip has no such stop. */
  const findStopId = (kind: TripKind, tripName: string, routeName: string, stopName: string) => {
    if (!stopName) return '';
    return school.trips
      .filter(trip => trip.trip === kind && trip.tripName === tripName && trip.routeName === routeName)
      .flatMap(trip => school.listStops(trip))
      .find(stop => stop.stopName === stopName)?.stopPointId;
  };

  /** Saves a new or edited student. Returns an error message if the data is invalid, or `undefined` on success. */
  const saveStudent = (body: StudentWithTrips, editedStudent?: StoredStudent) => {
    const { rollNo, studentName: studentName1, sex, parentName: parentId, classId, sectionId, tagId } = body;
    const info = { rollNo, studentName1, sex, parentId, classId, sectionId, tagId };
    const error = findStudentError(school, info, editedStudent);
    if (error) return error;

    const pickupStop = findStopId('PickUp', body.pickupTrip, body.pickupRoute, body.pickupStop);
    const dropStop = findStopId('Drop', body.dropTrip, body.dropRoute, body.dropStop);
    const isStopUnknown = pickupStop === undefined || dropStop === undefined;
    if (isStopUnknown) return 'This stop is not on this route and trip';

    const alerts = { alertmode: body.messageAlert ?? '', alerts: editedStudent?.alerts?.alerts ?? [] };
    const values = { ...info, pickupStop, dropStop, alerts };
    if (editedStudent) school.students.update(editedStudent, values);
    else school.addStudent({ ...values, address: school.parents.findBy('id', parentId)?.address });
    return undefined;
  };

  web.post<StudentWithTrips>('/student/addStudent', ({ body }) => ({
    message: saveStudent(body) ?? 'Added Successfully',
  }));

  web.post<StudentWithTrips & { stin: string }>('/student/updateStudent', ({ body }) => {
    const student = school.students.findBy('stin', body.stin);
    if (!student) return { message: 'No such student' };
    return { message: saveStudent(body, student) ?? 'Updated Successfully' };
  });
}

interface SpreadsheetUpload {
  companyId: string;
  value: UploadedStudent[];
  /**
   * Names of the routes that all students in the spreadsheet take to school (`PickUp`) and back (`Drop`). Only sent if
   * the students should be assigned to routes.
   */
  PickUp: string;
  Drop: string;
}

/** Endpoints for importing students from a spreadsheet. If any row has an error, none of the students are added. */
function addSpreadsheetRoutes({ web }: Routes, { school }: World) {
  web.get('/student/school/routename', ({ query }) => {
    if (query.schoolId !== school.companyId) return [];
    const tripsOfKind = school.trips.filter(({ trip }) => trip === query.trip);
    return removeDuplicates(tripsOfKind.map(({ routeName }) => routeName));
  });

  web.post<SpreadsheetUpload>('/student/upload/new/excel', ({ body: { value: rows } }) => {
    const error = findSpreadsheetError(school, rows);
    if (error) return { message: error };
    addUploadedStudents(school, rows);
    return { message: `${rows.length} students added` };
  });

  web.post<SpreadsheetUpload>('/student/upload/old/excel', ({ body: { value: rows, PickUp, Drop } }) => {
    // The spreadsheet doesn't contain stops, so assign everyone to the first stop of each route. The school office can
    // change this later.
    const pickupStop = findFirstStopId(school, 'PickUp', PickUp);
    if (!pickupStop) return { message: `Route ${PickUp} has no stops` };
    const dropStop = findFirstStopId(school, 'Drop', Drop);
    if (!dropStop) return { message: `Route ${Drop} has no stops` };

    const error = findSpreadsheetError(school, rows);
    if (error) return { message: error };
    addUploadedStudents(school, rows, { pickupStop, dropStop });
    return { message: 'Addded Successfully' };
  });
}

function findFirstStopId(school: School, kind: TripKind, routeName: string) {
  const tripsOnRoute = school.trips.filterBy('routeName', routeName).filter(({ trip }) => trip === kind);
  const [firstStop] = tripsOnRoute.flatMap(trip => school.listStops(trip));
  return firstStop?.stopPointId;
}

/** Returns an error message if any student in the spreadsheet can't be saved, or `undefined` if they're all valid. */
function findSpreadsheetError(school: School, rows: UploadedStudent[]) {
  const tagIds = rows.map(({ TagId }) => TagId).filter(Boolean);
  const hasDuplicateTag = removeDuplicates(tagIds).length < tagIds.length;
  if (hasDuplicateTag) return 'Two students have the same tag';

  for (const [i, row] of rows.entries()) {
    const info = toStudentInfo(row);
    // Don't reject tags that the school doesn't have yet, because they're added together with the students.
    const isNewTag = !school.tags.findBy('tagId', info.tagId);
    const error = findStudentError(school, isNewTag ? { ...info, tagId: '' } : info);
    // Spreadsheet rows are numbered from 1, and the first row contains the headings.
    const rowNumber = i + 2;
    if (error) return `Row ${rowNumber}: ${error}`;
  }
  return undefined;
}

function addUploadedStudents(
  school: School,
  rows: UploadedStudent[],
  stops?: Pick<StoredStudent, 'pickupStop' | 'dropStop'>,
) {
  for (const row of rows) {
    const info = toStudentInfo(row);
    const isNewTag = info.tagId && !school.tags.findBy('tagId', info.tagId);
    if (isNewTag) school.tags.add({ tagId: info.tagId, tagType: '' });
    school.addStudent({ ...info, parentId: school.findOrAddParentId(row), ...stops });
  }
}

const toStudentInfo = (row: UploadedStudent) => ({
  studentName1: row.StudentName,
  rollNo: row.RollNo,
  sex: row.Sex,
  classId: row.ClassId,
  sectionId: row.SecId,
  tagId: row.TagId,
});

const removeDuplicates = <T>(list: T[]) => [...new Set(list)];
