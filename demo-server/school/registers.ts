import type { SchoolClass } from '@app/skt/classes/school-class';
import type { SchoolDate } from '@app/skt/days/school-date';
import type { Gate } from '@app/skt/gate/gate';
import type { Parent } from '@app/skt/parent/parent';
import type { Tag } from '@app/skt/tag/tag';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';

const addedMessage = { message: 'Added Successfully' };
const updatedMessage = { message: 'Updated Successfully' };
const deletedMessage = { message: 'Deleted Successfully' };

/** Endpoints for a school's parents, classes, gates and tags, and for special dates such as holidays. */
export function addSchoolRegisterRoutes(routes: Routes, world: World) {
  addParentRoutes(routes, world);
  addClassRoutes(routes, world);
  addGateRoutes(routes, world);
  addTagRoutes(routes, world);
  addSchoolDateRoutes(routes, world);
}

function addParentRoutes({ web }: Routes, { school }: World) {
  const { parents } = school;

  /** Parents log in with their contact number, so it must be unique. */
  const findContactNumberError = (contactNo: string, editedParent?: object) => {
    if (!/^\d{10}$/.test(contactNo)) return 'The contact number needs ten digits';
    const isTaken = parents.filterBy('contactNo', contactNo).some(parent => parent !== editedParent);
    return isTaken ? 'Contact number already exists' : undefined;
  };

  web.post<'companyId'>('/parent/parentdetails', ({ body }): readonly Parent[] =>
    body.companyId === school.companyId ? parents : [],
  );

  web.post<
    | 'parentContactNo'
    | 'parentFname'
    | 'parentLname'
    | 'parentEmail'
    | 'parentAddress'
    | 'parentCity'
    | 'parentState'
    | 'pinCode'
  >('/parent/addparent', ({ body }) => {
    const error = findContactNumberError(body.parentContactNo);
    if (error) return { message: error };
    parents.add({
      emailAddress: body.parentContactNo,
      parentFsName: body.parentFname,
      parentLsName: body.parentLname,
      address: body.parentAddress,
      fax: body.parentEmail,
      contactNo: body.parentContactNo,
      city: body.parentCity,
      state: body.parentState,
      pin: body.pinCode,
    });
    return addedMessage;
  });

  web.post<'emailAddress' | 'firstName' | 'lastName' | 'addressLine1' | 'fax' | 'contactNo'>(
    '/parent/updateparent',
    ({ body }) => {
      const parent = parents.findBy('id', body.emailAddress);
      if (!parent) return { message: 'No such parent' };
      const error = findContactNumberError(body.contactNo, parent);
      if (error) return { message: error };
      parents.update(parent, {
        parentFsName: body.firstName,
        parentLsName: body.lastName,
        address: body.addressLine1,
        fax: body.fax,
        contactNo: body.contactNo,
      });
      return updatedMessage;
    },
  );

  web.delete('/parent/deleteParent', ({ query }) => {
    const parent = parents.findBy('id', query.emailAddress);
    if (!parent) return { message: 'No such parent' };
    const hasChildren = !!school.students.findBy('parentId', parent.emailAddress);
    if (hasChildren) return { message: 'The parent has children at the school' };
    parents.remove(parent);
    return { message: 'success' };
  });
}

/** Each section of a class has its own record, so we need both fields to identify one. */
type ClassKey = Pick<SchoolClass, 'classId' | 'sectionId'>;

function addClassRoutes({ web }: Routes, { school }: World) {
  const { classes } = school;
  const isSameClass = (a: ClassKey, b: ClassKey) => a.classId === b.classId && a.sectionId === b.sectionId;
  const findClass = (key: ClassKey) => classes.find(schoolClass => isSameClass(schoolClass, key));

  web.get('/class/getClass', ({ query }) => (query.schoolId === school.companyId ? classes : []));

  web.post<SchoolClass>(serverPaths.classAddition, ({ body: { classId, sectionId, tutor, classDescription } }) => {
    if (!classId || !sectionId) return { message: 'A class needs its id and a section' };
    if (findClass({ classId, sectionId })) return { message: 'This class already has this section' };
    classes.push({ classId, sectionId, tutor, classDescription });
    return addedMessage;
  });

  web.post<SchoolClass>(serverPaths.classUpdate, ({ body }) => {
    const schoolClass = findClass(body);
    if (!schoolClass) return { message: 'No such class' };
    Object.assign(schoolClass, { tutor: body.tutor, classDescription: body.classDescription });
    return updatedMessage;
  });

  web.delete('/class/deleteClass', ({ query: { classId, sectionId } }) => {
    const schoolClass = findClass({ classId, sectionId });
    if (!schoolClass) return { message: 'No such class' };
    const hasStudents = school.students.some(student => isSameClass(schoolClass, student));
    if (hasStudents) return { message: 'The class has students' };
    classes.splice(classes.indexOf(schoolClass), 1);
    return deletedMessage;
  });
}

function addGateRoutes({ web }: Routes, { school }: World) {
  const { gates } = school;
  /** Drops the extra fields that the app sends. */
  const selectGateFields = ({ gateName, location, description, deviceimei }: Gate) => ({
    gateName,
    location,
    description,
    deviceimei,
  });
  const findGateError = ({ gateName, deviceimei }: Gate) => {
    if (!gateName) return 'The gate has no name';
    // Gates don't need a device, so the IMEI can be empty.
    const isImeiValid = !deviceimei || /^\d{15}$/.test(deviceimei);
    return isImeiValid ? undefined : 'An IMEI has 15 digits';
  };

  web.get('/gate/getGate', () => gates);

  web.post<Gate>(serverPaths.gateAddition, ({ body }) => {
    const error = findGateError(body);
    if (error) return { message: error };
    gates.add({ gateid: school.nextId(), ...selectGateFields(body) });
    return addedMessage;
  });

  web.post<Gate>(serverPaths.gateUpdate, ({ body }) => {
    const gate = gates.findBy('id', body.gateid);
    if (!gate) return { message: 'No such gate' };
    const error = findGateError(body);
    if (error) return { message: error };
    gates.update(gate, selectGateFields(body));
    return updatedMessage;
  });

  web.delete('/gate/deleteGate', ({ query }) => {
    const gate = gates.findBy('id', query.gateid);
    if (!gate) return { message: 'No such gate' };
    gates.remove(gate);
    return 'Deleted';
  });
}

/** Endpoints for the tags that students carry, which are detected by readers on buses and at gates. */
function addTagRoutes({ web }: Routes, { school }: World) {
  const { tags } = school;

  web.get('/tag/getTag', ({ query }) => (query.schoolId === school.companyId ? tags : []));

  web.post<Tag>(serverPaths.tagAddition, ({ body: { tagId, tagType } }) => {
    if (!tagId) return { message: 'The tag has no id' };
    if (tags.findBy('tagId', tagId)) return { message: 'Tag already exists' };
    tags.add({ tagId, tagType });
    return addedMessage;
  });

  web.post<Tag>(serverPaths.tagUpdate, ({ body: { tagId, tagType } }) => {
    const tag = tags.findBy('tagId', tagId);
    if (!tag) return { message: 'No such tag' };
    tags.update(tag, { tagType });
    return updatedMessage;
  });

  web.delete('/tag/deletetag', ({ query }) => {
    const tag = tags.findBy('tagId', query.tagId);
    if (!tag) return { message: 'No such tag' };
    const isInUse = !!school.students.findBy('tagId', tag.tagId);
    if (isInUse) return { message: 'Tag in use' };
    tags.remove(tag);
    return deletedMessage;
  });
}

function addSchoolDateRoutes({ web }: Routes, { school }: World) {
  const { dates } = school;
  const findDateError = (date: Omit<SchoolDate, 'id'>) => {
    if (!date.fromDate || !date.toDate || !date.type) return 'Something is missing';
    return date.toDate < date.fromDate ? 'The last day is before the first' : undefined;
  };

  web.get('/schoolEnableDisable/getschooldisabledate', () => dates);

  web.post<'schoolDateType' | 'schoolDateReason' | 'fromDate' | 'toDate'>(
    '/schoolEnableDisable/addschooldisabledate',
    ({ body: { fromDate, toDate, schoolDateType: type, schoolDateReason: reason } }) => {
      const date = { fromDate, toDate, type, reason };
      const error = findDateError(date);
      if (error) return error;
      dates.add({ id: school.nextId(), ...date });
      return 'Success';
    },
  );

  web.post<SchoolDate>(
    '/schoolEnableDisable/updateschooldisabledate',
    ({ body: { id, fromDate, toDate, type, reason } }) => {
      const date = dates.findBy('id', id);
      if (!date) return { message: 'No such date' };
      const values = { fromDate, toDate, type, reason };
      const error = findDateError(values);
      if (error) return { message: error };
      dates.update(date, values);
      return updatedMessage;
    },
  );

  web.delete('/schoolEnableDisable/deleteschooldisabledate', ({ query }) => {
    const date = dates.findBy('id', query.id);
    if (!date) return { message: 'No such date' };
    dates.remove(date);
    return 'Deleted';
  });
}
