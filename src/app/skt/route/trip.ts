/** To school, or home again. */
export type TripKind = 'PickUp' | 'Drop';

/** A trip of a school bus on its route. */
export interface Trip {
  tripId: string;
  routeName: string;
  /** "-" while the trip has no bus. */
  plateNo: string;
  trip: TripKind;
  tripName: string;
  tripStarttime: string;
  tripEndtime: string;
  /** The times as people read them. */
  showtripStarttime: string;
  showtripEndtime: string;
}

export interface BusStop {
  stopPointId: string;
  stopName: string;
  arrivalTime: string;
  /** Latitude, a comma, longitude; empty while nobody has set the place. */
  latlng: string;
  /** The circle around it, as the maps store circles. It is sent back as `latlng`. */
  editlatlng: string;
}

/** A stop that the driver of a bus has noted. It carries more than is shown. */
export interface DriverStop {
  id: string;
  stopname: string;
  arrivaltime: string;
  latlng: string;
  address: string;
}
