/** A trip as the server lists it. Until it ends, most of it is unknown. */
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
