/**
 * A trip made by one vehicle. Until the trip is over, servers leave the end fields empty or send a placeholder, such as
 * a space or 0.
 */
export interface Trip {
  id: string;
  /** Despite its name, this is the vehicle's plate number. */
  vin: string;
  /** Unique within a company, because entries refer to trips by name. */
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
  /** Income minus expenses, such as "+12.50" or "-12.50". Empty if the trip has no entries. */
  cost: string;
  status: string;
}
