import type { Parent } from '../parent/parent';
import type { BusStop, TripKind } from '../route/trip';

/** A student as listed on the "Students" page. */
export interface StudentRow {
  stin: string;
  rollNo: string;
  studentName: string;
  tagId: string | null;
  sex: string;
  /** The parent's phone number. */
  contactNo: string;
  classId: string;
  sectionId: string | null;
}

/** A student's personal data. Imported students may only have a name. */
export interface StudentInfo {
  rollNo: string;
  studentName1: string;
  sex: string;
  parentId: string;
  classId: string;
  sectionId: string;
  tagId: string;
  dob: string;
  address: string;
  district: string;
  state: string;
  pincode: string;
}

/**
 * A student's trip, route and stop in each direction. Trips and routes are names, and stops are normally IDs. If
 * there's no trip in a direction, its fields are empty.
 */
export interface StudentTrips {
  pickupTrip: string;
  pickupRoute: string;
  pickupStop: string;
  dropTrip: string;
  dropRoute: string;
  dropStop: string;
}

/** Which alerts a student's parent gets (the keys of alert types), and how they're sent (the code of an alert mode). */
export interface AlertSubscription {
  alertmode: number | string;
  /** Some servers send all keys in a single comma-separated string. */
  alerts: AlertType['key'][] | string;
}

export interface StudentDetails {
  studentinfo: StudentInfo;
  /** May be missing if the student has never had any trips. */
  routeinfo?: StudentTrips;
  /** Missing if the student has never had a subscription. */
  alertinfo?: AlertSubscription;
}

/** A parent who can be assigned to a student. The keys depend on the server, and some servers use those of `Parent`. */
export type ParentChoice = Partial<
  Record<'parentId' | 'parentid' | 'id' | 'parentName' | 'parentname' | 'name', string> &
    Pick<Parent, 'emailAddress' | 'parentFsName' | 'parentLsName' | 'contactNo'>
>;

/** Each class's sections, keyed by class ID. */
export type ClassSections = Record<string, string[]>;

export interface AlertMode {
  name: string;
  code?: number;
}

export interface AlertType {
  key: string | number;
  label: string;
}

export type StopChoice = Pick<BusStop, 'stopPointId' | 'stopName'>;

/** All bus stops, grouped by direction, then by trip name, then by route name. */
export type TripTree = Record<TripKind, Record<string, Record<string, Omit<BusStop, 'editlatlng'>[]>>>;

/**
 * A student's personal data and bus trips in a single record. The stops may be names instead of IDs, because some
 * servers only list their names.
 */
export interface StudentWithTrips
  extends Pick<StudentInfo, 'rollNo' | 'sex' | 'classId' | 'sectionId' | 'tagId'>, StudentTrips {
  studentName: string;
  contactNo: string;
  /** The parent's ID, despite the key's name. */
  parentName: string;
  messageAlert: number | null;
}
