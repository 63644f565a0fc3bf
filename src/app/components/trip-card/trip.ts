/** A trip, as the server lists it. The nullable fields may be empty until the trip ends. */
export interface Trip {
  id: string | number;
  vin: string;
  tripStartTime: string;
  tripEndTime: string | null;
  Idle: string | null;
  running: string | null;
  status: string;
  odometer: string | number | null;
}
