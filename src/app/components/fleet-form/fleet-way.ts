import { Injectable } from '@angular/core';

/** What applications do differently when a company's vehicle is registered. */
@Injectable({ providedIn: 'root' })
export class FleetWay {
  /** What the odometer of a new vehicle starts with. */
  readonly odometer: string = '0';
  /** What the servers are sent for a vehicle that has no operator any more. */
  readonly noOperator: string = '0';
  /** Whether the inventory gets the IMEI of a new device under both of its names. */
  readonly repeatsImei: boolean = true;
  readonly tellsAssignment: boolean = true;
}
