import type { Parent } from '../parent/parent';
import type { BusStop, TripKind } from '../route/trip';

/** A student in the school's list. */
export interface StudentRow {
  stin: string;
  rollNo: string;
  studentName: string;
  tagId: string | null;
  sex: string;
  /** Phone number of the parent. */
  contactNo: string;
  classId: string;
  sectionId: string | null;
}

/** The personal data of a student. Imported students may have only a name. */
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
 * The bus trip, route and stop of a student in each direction. Trips and routes are names, stops are ids. Without a
 * trip, the fields of a direction are empty.
 */
export interface StudentTrips {
  pickupTrip: string;
  pickupRoute: string;
  pickupStop: string;
  dropTrip: string;
  dropRoute: string;
  dropStop: string;
}

/** Which alerts a student's parent gets, and how: the keys of alert types, and the code of an alert mode. */
export interface AlertSubscription {
  alertmode: number | string;
  /** Some servers send a single string with all keys. */
  alerts: AlertType['key'][] | string;
}

export interface StudentDetails {
  studentinfo: StudentInfo;
  /** Missing if the student never had any trips. */
  routeinfo?: StudentTrips;
  /** Missing if the student never had a subscription. */
  alertinfo?: AlertSubscription;
}

/** A parent who can be assigned to a student. The keys differ between servers; some use those of `Parent`. */
export type ParentChoice = Partial<
  Record<'parentId' | 'parentid' | 'id' | 'parentName' | 'parentname' | 'name', string> &
    Pick<Parent, 'emailAddress' | 'parentFsName' | 'parentLsName' | 'contactNo'>
>;

/** The sections of each class, by the id of the class. */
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

/** The stops of all routes, grouped by direction, then by the name of the trip, then by the name of the route. */
export type TripTree = Record<TripKind, Record<string, Record<string, Omit<BusStop, 'editlatlng'>[]>>>;

/** A student and the student's trips in one record. Trips and routes are identified by their names. */
export interface StudentWithTrips
  extends Pick<StudentInfo, 'rollNo' | 'sex' | 'classId' | 'sectionId' | 'tagId'>, StudentTrips {
  studentName: string;
  contactNo: string;
  /** Id of the parent. */
  parentName: string;
  messageAlert: number | null;
}
