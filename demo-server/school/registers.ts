import type { SchoolClass } from '@app/skt/classes/school-class';
import type { SchoolDate } from '@app/skt/days/school-date';
import type { Gate } from '@app/skt/gate/gate';
import type { Parent } from '@app/skt/parent/parent';
import type { Tag } from '@app/skt/tag/tag';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';

const added = { message: 'Added Successfully' };
const updated = { message: 'Updated Successfully' };
const deleted = { message: 'Deleted Successfully' };

/** What else the school's office keeps: parents, classes, gates, tags, and the days on which it is closed. */
export function schoolRegisters(routes: Routes, world: World) {
  parents(routes, world);
  classes(routes, world);
  gates(routes, world);
  tags(routes, world);
  dates(routes, world);
}

function parents({ web }: Routes, { school }: World) {
  const { parents, students } = school;

  /** They log in with it. */
  const problemOf = (contactNo: string, before?: object) => {
    if (!/^\d{10}$/.test(contactNo)) return 'The contact number needs ten digits';
    return parents.filterBy('contactNo', contactNo).some(parent => parent !== before)
      ? 'Contact number already exists'
      : undefined;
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
    const message = problemOf(body.parentContactNo);
    if (message) return { message };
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
    return added;
  });

  web.post<'emailAddress' | 'firstName' | 'lastName' | 'addressLine1' | 'fax' | 'contactNo'>(
    '/parent/updateparent',
    ({ body }) => {
      const parent = parents.findBy('id', body.emailAddress);
      const message = parent ? problemOf(body.contactNo, parent) : 'No such parent';
      if (message) return { message };
      parents.update(parent!, {
        parentFsName: body.firstName,
        parentLsName: body.lastName,
        address: body.addressLine1,
        fax: body.fax,
        contactNo: body.contactNo,
      });
      return updated;
    },
  );

  web.delete('/parent/deleteParent', ({ query }) => {
    const parent = parents.findBy('id', query.emailAddress);
    if (!parent) return { message: 'No such parent' };
    if (students.findBy('parentId', parent.emailAddress)) return { message: 'The parent has children at the school' };
    parents.remove(parent);
    return { message: 'success' };
  });
}

function classes({ web }: Routes, { school }: World) {
  const { classes, students } = school;
  const isSame = (a: SchoolClass, b: Pick<SchoolClass, 'classId' | 'sectionId'>) =>
    a.classId === b.classId && a.sectionId === b.sectionId;
  const find = (wanted: Pick<SchoolClass, 'classId' | 'sectionId'>) => classes.find(known => isSame(known, wanted));

  web.get('/class/getClass', ({ query }) => (query.schoolId === school.companyId ? classes : []));

  web.post<SchoolClass>(openPaths.classAddition, ({ body: { classId, sectionId, tutor, classDescription } }) => {
    if (!classId || !sectionId) return { message: 'A class needs its id and a section' };
    if (find({ classId, sectionId })) return { message: 'This class already has this section' };
    classes.push({ classId, sectionId, tutor, classDescription });
    return added;
  });

  web.post<SchoolClass>(openPaths.classUpdate, ({ body }) => {
    const found = find(body);
    if (!found) return { message: 'No such class' };
    Object.assign(found, { tutor: body.tutor, classDescription: body.classDescription });
    return updated;
  });

  web.delete('/class/deleteClass', ({ query: { classId, sectionId } }) => {
    const found = find({ classId, sectionId });
    if (!found) return { message: 'No such class' };
    if (students.some(pupil => isSame(found, pupil))) return { message: 'The class has students' };
    classes.splice(classes.indexOf(found), 1);
    return deleted;
  });
}

function gates({ web }: Routes, { school }: World) {
  const { gates } = school;
  const told = ({ gateName, location, description, deviceimei }: Gate) => ({
    gateName,
    location,
    description,
    deviceimei,
  });
  const problemOf = ({ gateName, deviceimei }: Gate) => {
    if (!gateName) return 'The gate has no name';
    return deviceimei && !/^\d{15}$/.test(deviceimei) ? 'An IMEI has 15 digits' : undefined;
  };

  web.get('/gate/getGate', () => gates);

  web.post<Gate>(openPaths.gateAddition, ({ body }) => {
    const message = problemOf(body);
    if (message) return { message };
    gates.add({ gateid: school.nextId(), ...told(body) });
    return added;
  });

  web.post<Gate>(openPaths.gateUpdate, ({ body }) => {
    const gate = gates.findBy('id', body.gateid);
    const message = gate ? problemOf(body) : 'No such gate';
    if (message) return { message };
    gates.update(gate!, told(body));
    return updated;
  });

  web.delete('/gate/deleteGate', ({ query }) => {
    const gate = gates.findBy('id', query.gateid);
    if (!gate) return { message: 'No such gate' };
    gates.remove(gate);
    return 'Deleted';
  });
}

function tags({ web }: Routes, { school }: World) {
  const { tags, students } = school;

  web.get('/tag/getTag', ({ query }) => (query.schoolId === school.companyId ? tags : []));

  web.post<Tag>(openPaths.tagAddition, ({ body: { tagId, tagType } }) => {
    if (!tagId) return { message: 'The tag has no id' };
    if (tags.findBy('id', tagId)) return { message: 'Tag already exists' };
    tags.add({ tagId, tagType });
    return added;
  });

  web.post<Tag>(openPaths.tagUpdate, ({ body: { tagId, tagType } }) => {
    const tag = tags.findBy('id', tagId);
    if (!tag) return { message: 'No such tag' };
    tags.update(tag, { tagType });
    return updated;
  });

  web.delete('/tag/deletetag', ({ query }) => {
    const tag = tags.findBy('id', query.tagId);
    if (!tag) return { message: 'No such tag' };
    if (students.findBy('tagId', tag.tagId)) return { message: 'Tag in use' };
    tags.remove(tag);
    return deleted;
  });
}

function dates({ web }: Routes, { school }: World) {
  const { dates } = school;
  const problemOf = (date: Omit<SchoolDate, 'id'>) => {
    if (!date.fromDate || !date.toDate || !date.type) return 'Something is missing';
    return date.toDate < date.fromDate ? 'The last day is before the first' : undefined;
  };

  web.get('/schoolEnableDisable/getschooldisabledate', () => dates);

  web.post<'schoolDateType' | 'schoolDateReason' | 'fromDate' | 'toDate'>(
    '/schoolEnableDisable/addschooldisabledate',
    ({ body: { fromDate, toDate, schoolDateType: type, schoolDateReason: reason } }) => {
      const date = { fromDate, toDate, type, reason };
      const problem = problemOf(date);
      if (!problem) dates.add({ id: school.nextId(), ...date });
      return problem ?? 'Success';
    },
  );

  web.post<SchoolDate>(
    '/schoolEnableDisable/updateschooldisabledate',
    ({ body: { id, fromDate, toDate, type, reason } }) => {
      const found = dates.findBy('id', id);
      const message = found ? problemOf({ fromDate, toDate, type, reason }) : 'No such date';
      if (message) return { message };
      dates.update(found!, { fromDate, toDate, type, reason });
      return updated;
    },
  );

  web.delete('/schoolEnableDisable/deleteschooldisabledate', ({ query }) => {
    const date = dates.findBy('id', query.id);
    if (!date) return { message: 'No such date' };
    dates.remove(date);
    return 'Deleted';
  });
}
