/** Direction of a trip: to school, or back home. */
export type TripKind = 'PickUp' | 'Drop';

/** A school bus trip in one direction. Several trips can share a route. */
export interface Trip {
  tripId: string;
  routeName: string;
  /** "-" if the trip has no bus. */
  plateNo: string;
  trip: TripKind;
  tripName: string;
  tripStarttime: string;
  tripEndtime: string;
  /** Start and end times, formatted for display. */
  showtripStarttime: string;
  showtripEndtime: string;
}

export interface BusStop {
  stopPointId: string;
  stopName: string;
  arrivalTime: string;
  /** Latitude and longitude, separated by a comma. Empty if the stop has no position yet. */
  latlng: string;
  /**
   * Circular zone around the stop, in the servers' format (see `formatBounds`). For stops recorded by a driver, it's
   * just the position. Sent as `latlng` in requests.
   */
  editlatlng: string;
}

/** A stop that was recorded by a bus driver. The server sends more fields than we list here. */
export interface DriverStop {
  id: string;
  stopname: string;
  arrivaltime: string;
  latlng: string;
  address: string;
}
