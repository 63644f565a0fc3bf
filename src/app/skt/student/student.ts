import type { Parent } from '../parent/parent';
import type { BusStop, TripKind } from '../route/trip';

/** A pupil in the school's list. */
export interface StudentRow {
  stin: string;
  rollNo: string;
  studentName: string;
  tagId: string | null;
  sex: string;
  /** The parent's. */
  contactNo: string;
  classId: string;
  sectionId: string | null;
}

/** A pupil as the school keeps him. Imported ones may lack everything but the name. */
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

/** What carries a pupil in each direction. A direction without a trip holds empty texts; stops are ids. */
export interface StudentTrips {
  pickupTrip: string;
  pickupRoute: string;
  pickupStop: string;
  dropTrip: string;
  dropRoute: string;
  dropStop: string;
}

/** How a pupil's parent is told, by the code of an alert mode, and of what, by the keys of alert types. */
export interface AlertSubscription {
  alertmode: number | string;
  /** Some servers join the list to a text. */
  alerts: AlertType['key'][] | string;
}

export interface StudentDetails {
  studentinfo: StudentInfo;
  /** Of pupils who have trips, or had some. */
  routeinfo?: StudentTrips;
  /** Of pupils who were ever subscribed. */
  alertinfo?: AlertSubscription;
}

/** A parent to choose for a pupil. Servers choose the keys; some write those of the school's list of parents. */
export type ParentChoice = Partial<
  Record<'parentId' | 'parentid' | 'id' | 'parentName' | 'parentname' | 'name', string> &
    Pick<Parent, 'emailAddress' | 'parentFsName' | 'parentLsName' | 'contactNo'>
>;

/** Class → its sections. */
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

/** Trip → route → its stops. */
export type TripTree = Record<TripKind, Record<string, Record<string, Omit<BusStop, 'editlatlng'>[]>>>;

/** A pupil and his trips in one record, as one form sends it. Trips and routes go by their names in it. */
export interface StudentWithTrips
  extends Pick<StudentInfo, 'rollNo' | 'sex' | 'classId' | 'sectionId' | 'tagId'>, StudentTrips {
  studentName: string;
  contactNo: string;
  /** The parent's id. */
  parentName: string;
  messageAlert: number | null;
}
