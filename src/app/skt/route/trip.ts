/** Direction of a trip: to school, or back home. */
export type TripKind = 'PickUp' | 'Drop';

/** A trip of a school bus on its route. */
export interface Trip {
  tripId: string;
  routeName: string;
  /** "-" if the trip has no bus. */
  plateNo: string;
  trip: TripKind;
  tripName: string;
  tripStarttime: string;
  tripEndtime: string;
  /** Start and end time in the format for users. */
  showtripStarttime: string;
  showtripEndtime: string;
}

export interface BusStop {
  stopPointId: string;
  stopName: string;
  arrivalTime: string;
  /** Latitude and longitude, separated by a comma. Empty if the stop has no position yet. */
  latlng: string;
  /** Circular zone around the stop, in the servers' format (see `formatBounds`). Requests contain it as `latlng`. */
  editlatlng: string;
}

/** A stop that the driver of a bus has recorded. The server sends more fields than these. */
export interface DriverStop {
  id: string;
  stopname: string;
  arrivaltime: string;
  latlng: string;
  address: string;
}
