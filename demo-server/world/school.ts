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

/** A school with its own buses. Both the school office and the parents use this data. */
export class School {
  /** The company whose vehicles are the school's buses. */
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
  /** Tags that students carry, so that readers on buses and at gates can identify them. */
  readonly tags = createTable({ tagId: (tag: WithReadonly<Tag, 'tagId'>) => tag.tagId });
  readonly gates = createTable({ id: (gate: WithReadonly<Gate, 'gateid'>) => gate.gateid });
  readonly classes: SchoolClass[] = [];
  /** Holidays and other exceptions, such as days without notifications. */
  readonly dates = createTable({ id: (date: WithReadonly<SchoolDate, 'id'>) => date.id });
  /** Stops that drivers have recorded on their trips. */
  readonly driverStops: (DriverStop & { vin: string; trip: TripKind })[] = [];
  /** Messages to parents, newest first. */
  readonly messages: SentSms[] = [];

  private lastId = 100;
  private lastStudentNumber = 100;

  nextId() {
    return String(++this.lastId);
  }

  /** Adds a student with a new ID. Missing fields get default values, most of which are empty. */
  addStudent(fields: Partial<StoredStudent>) {
    return this.students.add({ ...emptyStudent, stin: `ST${++this.lastStudentNumber}`, ...fields });
  }

  /**
   * Returns the ID of the parent in a spreadsheet row, and adds the parent if necessary. Returns an empty string if the
   * row has no mobile number.
   */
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

  /** Returns the stops of a trip, sorted by arrival time. */
  listStops({ tripId }: SchoolTrip) {
    return this.stops.filterBy('tripId', tripId).sort((a, b) => a.arrivalTime.localeCompare(b.arrivalTime));
  }

  /**
   * Returns the stop and trip that a student uses to get to school or back home, or `undefined` if the student doesn't
   * take the bus in that direction.
   */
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

  /**
   * Returns when a student boards the first bus of the day and gets off the last one. Students who don't take the bus
   * get the usual school hours.
   */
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
   * Returns `'holiday'` on holidays, and otherwise whether a student was at school. The result is `undefined` on
   * Sundays, for students without a tag, and until the student is due to board the bus or arrive at school.
   */
  findAttendance(student: StoredStudent, date: string, now = new Date()): AttendanceMark | undefined {
    if (this.isHoliday(date)) return 'holiday';
    if (!student.tagId || !this.isSchoolDay(date) || date > formatDate(now)) return undefined;
    if (now < new Date(`${date}T${this.getBusTimes(student).boarded}`)) return undefined;
    if (!student.absenceInterval) return 'present';
    // Include the student's number, so that classmates aren't all absent on the same days.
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

/** Maps each kind of trip to the student field that contains the stop. */
export const stopKeys = { PickUp: 'pickupStop', Drop: 'dropStop' } as const;

/**
 * Makes a record's table keys read-only. They must be changed with the table's `update` method, which keeps the indexes
 * in sync.
 */
type WithReadonly<T, Key extends keyof T> = Omit<T, Key> & Readonly<Pick<T, Key>>;

/** A student's details, as submitted by the app's `AddStudentComponent`. */
export type SentStudent = StudentInfo & Record<'studentName2' | 'schoolId' | 'updateBy' | 'branchId', string>;

export interface StoredStudent extends WithReadonly<SentStudent, 'parentId' | 'tagId'> {
  readonly stin: string;
  /** Empty if the student doesn't take the bus to school. */
  readonly pickupStop: string;
  /** Empty if the student doesn't take the bus home. */
  readonly dropStop: string;
  alerts?: AlertSubscription;
  /** The number of days from one absence to the next. If this is missing, the student is never absent. */
  absenceInterval?: number;
}

export interface SchoolTrip extends WithReadonly<
  Omit<Trip, 'plateNo' | 'showtripStarttime' | 'showtripEndtime'>,
  'tripId' | 'routeName'
> {
  /** Missing if the trip has no bus. */
  readonly vin?: string;
}

export interface SchoolStop extends WithReadonly<BusStop, 'stopPointId'> {
  readonly tripId: string;
}
