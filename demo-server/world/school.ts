import type { SentSms } from '@app/skt/messages/sent-sms';
import type { SchoolClass } from '@app/skt/classes/school-class';
import type { SchoolDate } from '@app/skt/days/school-date';
import type { Gate } from '@app/skt/gate/gate';
import type { Parent } from '@app/skt/parent/parent';
import type { BusStop, DriverStop, Trip, TripKind } from '@app/skt/route/trip';
import type { UploadedStudent } from '@app/skt/skt-excell/uploaded-student';
import type { AlertSubscription, StudentInfo } from '@app/skt/student/student';
import type { Tag } from '@app/skt/tag/tag';
import { formatDate } from '../dates.ts';
import { createTable } from './table.ts';

/** A school with buses, as its office keeps it and the parents see it. */
export class School {
  /** Its buses are this company's vehicles. */
  readonly companyId = 'lotus';

  readonly students = createTable({
    stin: (pupil: StoredStudent) => pupil.stin,
    parentId: ({ parentId }) => parentId,
    tagId: ({ tagId }) => tagId,
    pickupStop: ({ pickupStop }) => pickupStop,
    dropStop: ({ dropStop }) => dropStop,
  });
  readonly parents = createTable({
    id: (parent: Kept<Parent, 'emailAddress' | 'contactNo'>) => parent.emailAddress,
    contactNo: ({ contactNo }) => contactNo,
  });
  readonly trips = createTable({
    id: (trip: SchoolTrip) => trip.tripId,
    vin: ({ vin }) => vin,
    routeName: ({ routeName }) => routeName,
  });
  readonly stops = createTable({ id: (stop: SchoolStop) => stop.stopPointId, tripId: ({ tripId }) => tripId });
  readonly tags = createTable({ id: (tag: Kept<Tag, 'tagId'>) => tag.tagId });
  readonly gates = createTable({ id: (gate: Kept<Gate, 'gateid'>) => gate.gateid });
  readonly classes: SchoolClass[] = [];
  readonly dates = createTable({ id: (date: Kept<SchoolDate, 'id'>) => date.id });
  /** What drivers have noted on their trips. */
  readonly driverStops: (DriverStop & { vin: string; trip: TripKind })[] = [];
  /** Messages to parents, newest first. */
  readonly messages: SentSms[] = [];

  private lastId = 100;
  private lastPupil = 100;

  nextId() {
    return String(++this.lastId);
  }

  /** Takes a pupil in, of whom little needs to be known. */
  addStudent(known: Partial<StoredStudent>) {
    return this.students.add({ ...unknown, stin: `ST${++this.lastPupil}`, ...known });
  }

  /** The parent that a row of a spreadsheet names, who may be new. */
  findOrAddParent({
    ParentName: parentFsName,
    ParentMobileNumber: contactNo,
    ParentEmail: fax,
  }: Pick<UploadedStudent, 'ParentName' | 'ParentMobileNumber' | 'ParentEmail'>) {
    if (!contactNo) return '';
    const unknown = { parentLsName: '', address: '', city: '', state: '', pin: '' };
    const parent =
      this.parents.findBy('contactNo', contactNo) ??
      this.parents.add({ ...unknown, emailAddress: contactNo, contactNo, parentFsName, fax });
    return parent.emailAddress;
  }

  /** In the order in which the bus calls at them. */
  stopsOf({ tripId }: SchoolTrip) {
    return this.stops.filterBy('tripId', tripId).sort((a, b) => a.arrivalTime.localeCompare(b.arrivalTime));
  }

  /** The trip and the stop of a pupil in a direction. */
  findRide(pupil: StoredStudent, kind: TripKind) {
    const stop = this.stops.findBy('id', pupil[stopKeys[kind]]);
    const trip = this.trips.findBy('id', stop?.tripId);
    return stop && trip && { stop, trip };
  }

  /** Whoever gets on or off there. */
  studentsAtStop({ stopPointId, tripId }: SchoolStop) {
    const kind = this.trips.findBy('id', tripId)?.trip;
    return kind ? this.students.filterBy(stopKeys[kind], stopPointId) : [];
  }

  /** When a pupil gets on the first bus of the day and off the last one. */
  busTimes(pupil: StoredStudent) {
    const [pickUp, drop] = [this.findRide(pupil, 'PickUp'), this.findRide(pupil, 'Drop')];
    return {
      boarded: pickUp?.stop.arrivalTime ?? drop?.trip.tripStarttime ?? '08:30',
      left: drop?.stop.arrivalTime ?? pickUp?.trip.tripEndtime ?? '15:30',
    };
  }

  isHoliday(day: string) {
    return this.dates.some(({ type, fromDate, toDate }) => type === 'Disable' && fromDate <= day && day <= toDate);
  }

  isSchoolDay(day: string) {
    return new Date(`${day}T00:00`).getDay() !== 0 && !this.isHoliday(day);
  }

  /** What the tag readers tell of a pupil's day. They know nothing of Sundays, nor of what is still to come. */
  attendanceOn(pupil: StoredStudent, day: string, now = new Date()): AttendanceMark | undefined {
    if (this.isHoliday(day)) return 'holiday';
    if (!pupil.tagId || !this.isSchoolDay(day) || day > formatDate(now)) return undefined;
    if (now < new Date(`${day}T${this.busTimes(pupil).boarded}`)) return undefined;
    const dayNumber = Date.parse(day) / 86_400_000 + Number(pupil.stin.slice(2));
    return pupil.absenceInterval && dayNumber % pupil.absenceInterval === 0 ? 'absent' : 'present';
  }
}

const unknown: Omit<StoredStudent, 'stin'> = {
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

export const stopKeys = { PickUp: 'pickupStop', Drop: 'dropStop' } as const;

/** Keys of a table change by its `change` only. */
type Kept<T, Key extends keyof T> = Omit<T, Key> & Readonly<Pick<T, Key>>;

/** A pupil as the school's form sends him. */
export type SentStudent = StudentInfo & Record<'studentName2' | 'schoolId' | 'updateBy' | 'branchId', string>;

export interface StoredStudent extends Kept<SentStudent, 'parentId' | 'tagId'> {
  readonly stin: string;
  /** Empty where no bus carries the pupil in that direction. */
  readonly pickupStop: string;
  readonly dropStop: string;
  alerts?: AlertSubscription;
  /** How many days lie between those that the pupil misses. */
  absenceInterval?: number;
}

export interface SchoolTrip extends Kept<
  Omit<Trip, 'plateNo' | 'showtripStarttime' | 'showtripEndtime'>,
  'tripId' | 'routeName'
> {
  /** Its bus, if it has one. */
  readonly vin?: string;
}

export interface SchoolStop extends Kept<BusStop, 'stopPointId'> {
  readonly tripId: string;
}
