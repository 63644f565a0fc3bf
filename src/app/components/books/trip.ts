/** A journey of one vehicle. While it is under way, all about its end is empty. */
export interface Trip {
  id: string;
  /** What people call the vehicle: its plate. */
  vin: string;
  /** A company has each name once: entries name their trip by it. */
  tripname: string;
  startlocation: string;
  /** "yyyy-MM-dd HH:mm" */
  startdate: string;
  startodometer: string;
  endlocation: string;
  enddate: string;
  endodometer: string;
  distance: string;
  duration: string;
  /** What it has earned (+) or lost (-); empty before its first entry. */
  cost: string;
  status: string;
}
