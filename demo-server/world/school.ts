import type { SchoolClass } from '@app/skt/classes/school-class';
import type { SchoolDate } from '@app/skt/days/school-date';
import type { Gate } from '@app/skt/gate/gate';
import type { SentSms } from '@app/skt/messages/sent-sms';
import type { Parent } from '@app/skt/parent/parent';
import type { BusStop, DriverStop, Trip, TripKind } from '@app/skt/route/trip';
import type { UploadedStudent } from '@app/skt/skt-excell/uploaded-student';
import type { AlertSubscription, StudentInfo } from '@app/skt/student/student';
import type { Tag } from '@app/skt/tag/tag';
import { formatDate } from '../dates.ts';
import { createTable } from './table.ts';

/** The data of a school with buses, for the school office and the parents. */
export class School {
  /** The school's buses are the vehicles of this company. */
  readonly companyId = 'lotus';

  readonly students = createTable({
    stin: (student: StoredStudent) => student.stin,
    parentId: ({ parentId }) => parentId,
    tagId: ({ tagId }) => tagId,
    pickupStop: ({ pickupStop }) => pickupStop,
    dropStop: ({ dropStop }) => dropStop,
  });

  readonly parents = createTable({
    id: (parent: WithReadonly<Parent, 'emailAddress' | 'contactNo'>) => parent.emailAddress,
    contactNo: ({ contactNo }) => contactNo,
  });

  readonly trips = createTable({
    id: (trip: SchoolTrip) => trip.tripId,
    vin: ({ vin }) => vin,
    routeName: ({ routeName }) => routeName,
  });

  readonly stops = createTable({ id: (stop: SchoolStop) => stop.stopPointId, tripId: ({ tripId }) => tripId });
  /** Tags that students carry and that readers at the gates recognise. */
  readonly tags = createTable({ tagId: (tag: WithReadonly<Tag, 'tagId'>) => tag.tagId });
  readonly gates = createTable({ id: (gate: WithReadonly<Gate, 'gateid'>) => gate.gateid });
  readonly classes: SchoolClass[] = [];
  /** Holidays, and days with other notes. */
  readonly dates = createTable({ id: (date: WithReadonly<SchoolDate, 'id'>) => date.id });
  /** Stops that drivers have noted on their trips. */
  readonly driverStops: (DriverStop & { vin: string; trip: TripKind })[] = [];
  /** Messages to parents, newest first. */
  readonly messages: SentSms[] = [];

  private lastId = 100;
  private lastStudentNumber = 100;

  nextId() {
    return String(++this.lastId);
  }

  /** Adds a student with a new id. Missing fields stay empty. */
  addStudent(fields: Partial<StoredStudent>) {
    return this.students.add({ ...emptyStudent, stin: `ST${++this.lastStudentNumber}`, ...fields });
  }

  /** Returns the id of the parent in a row of an uploaded spreadsheet, or an empty string if the row has no parent. */
  findOrAddParentId(row: Pick<UploadedStudent, 'ParentName' | 'ParentMobileNumber' | 'ParentEmail'>) {
    const mobileNo = row.ParentMobileNumber;
    if (!mobileNo) return '';
    const parentId = mobileNo;
    const parent =
      this.parents.findBy('contactNo', mobileNo) ??
      this.parents.add({
        parentLsName: '',
        address: '',
        city: '',
        state: '',
        pin: '',
        emailAddress: parentId,
        contactNo: mobileNo,
        parentFsName: row.ParentName,
        fax: row.ParentEmail,
      });
    return parent.emailAddress;
  }

  /** Returns the stops of a trip in the order of their arrival times. */
  listStops({ tripId }: SchoolTrip) {
    return this.stops.filterBy('tripId', tripId).sort((a, b) => a.arrivalTime.localeCompare(b.arrivalTime));
  }

  /** Returns a student's stop and trip to school or back home; `undefined` if no bus carries the student. */
  findRide(student: StoredStudent, kind: TripKind) {
    const stop = this.stops.findBy('id', student[stopKeys[kind]]);
    const trip = this.trips.findBy('id', stop?.tripId);
    return stop && trip ? { stop, trip } : undefined;
  }

  /** Returns the students who get on or off at a stop. */
  listStudentsAtStop({ stopPointId, tripId }: SchoolStop) {
    const kind = this.trips.findBy('id', tripId)?.trip;
    return kind ? this.students.filterBy(stopKeys[kind], stopPointId) : [];
  }

  /** Returns when a student gets on the first bus of the day and off the last one, or the usual school hours. */
  getBusTimes(student: StoredStudent) {
    const [pickUp, drop] = [this.findRide(student, 'PickUp'), this.findRide(student, 'Drop')];
    return {
      boarded: pickUp?.stop.arrivalTime ?? drop?.trip.tripStarttime ?? '08:30',
      left: drop?.stop.arrivalTime ?? pickUp?.trip.tripEndtime ?? '15:30',
    };
  }

  isHoliday(date: string) {
    return this.dates.some(({ type, fromDate, toDate }) => type === 'Disable' && fromDate <= date && date <= toDate);
  }

  isSchoolDay(date: string) {
    const isSunday = new Date(`${date}T00:00`).getDay() === 0;
    return !isSunday && !this.isHoliday(date);
  }

  /**
   * Returns whether a student was at school. `undefined` means that there is no record: on Sundays, before the bus has
   * arrived, and for students without a tag.
   */
  findAttendance(student: StoredStudent, date: string, now = new Date()): AttendanceMark | undefined {
    if (this.isHoliday(date)) return 'holiday';
    if (!student.tagId || !this.isSchoolDay(date) || date > formatDate(now)) return undefined;
    if (now < new Date(`${date}T${this.getBusTimes(student).boarded}`)) return undefined;
    if (!student.absenceInterval) return 'present';
    // The number of the student spreads the absences of a class over different days.
    const studentNumber = Number(student.stin.slice('ST'.length));
    const dayNumber = Date.parse(date) / 86_400_000 + studentNumber;
    return dayNumber % student.absenceInterval === 0 ? 'absent' : 'present';
  }
}

const emptyStudent: Omit<StoredStudent, 'stin'> = {
  rollNo: '',
  studentName1: '',
  studentName2: '--',
  sex: '',
  parentId: '',
  classId: '',
  sectionId: '',
  tagId: '',
  dob: '',
  address: '',
  district: '',
  state: '',
  pincode: '',
  schoolId: 'lotus',
  updateBy: 'lotus',
  branchId: 'lotus',
  pickupStop: '',
  dropStop: '',
};

export type AttendanceMark = 'present' | 'absent' | 'holiday';

/** The field of a student that contains the stop for each kind of trip. */
export const stopKeys = { PickUp: 'pickupStop', Drop: 'dropStop' } as const;

/** Makes the keys of a table read-only, because only its `update` method may change them. */
type WithReadonly<T, Key extends keyof T> = Omit<T, Key> & Readonly<Pick<T, Key>>;

/** A student as sent by the school's form. */
export type SentStudent = StudentInfo & Record<'studentName2' | 'schoolId' | 'updateBy' | 'branchId', string>;

export interface StoredStudent extends WithReadonly<SentStudent, 'parentId' | 'tagId'> {
  readonly stin: string;
  /** Empty if no bus carries the student to school. */
  readonly pickupStop: string;
  /** Empty if no bus carries the student home. */
  readonly dropStop: string;
  alerts?: AlertSubscription;
  /** The student is absent once in this number of days. */
  absenceInterval?: number;
}

export interface SchoolTrip extends WithReadonly<
  Omit<Trip, 'plateNo' | 'showtripStarttime' | 'showtripEndtime'>,
  'tripId' | 'routeName'
> {
  /** Missing if the trip has no bus yet. */
  readonly vin?: string;
}

export interface SchoolStop extends WithReadonly<BusStop, 'stopPointId'> {
  readonly tripId: string;
}
