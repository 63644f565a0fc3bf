/** A trip of one vehicle. Until it ends, the fields about its end are empty. */
export interface Trip {
  id: string;
  /** Plate number of the vehicle, in spite of the name. */
  vin: string;
  /** Unique within a company, because entries refer to their trip by its name. */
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
  /** Income less expenses, with the sign "+" or "-"; empty until the trip has an entry. */
  cost: string;
  status: string;
}
