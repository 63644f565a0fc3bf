import { Injectable } from '@angular/core';
import { get, Request, pathSegments } from '@app/services/server/request';
import type { User } from '@app/services/session/session';

/** Differences between the applications in how they manage a company's vehicles. */
@Injectable({ providedIn: 'root' })
export class FleetWay {
  /** Returns the request for the list of vehicles. */
  readonly vehicles: (user: User) => Request = ({ companyId, userId }) =>
    get(`/api/vts/company/assets/info${pathSegments(companyId, userId)}`);
  /** Default odometer reading of a new vehicle. */
  readonly odometer: string = '0';
  /** Operator id that the server expects for a vehicle without an operator. */
  readonly noOperator: string = '0';
  /** Whether the inventory expects the IMEI of a new device under both keys, `imei` and `imeiNo`. */
  readonly repeatsImei: boolean = true;
  /** Whether a message tells the user that the device was assigned to the company. */
  readonly tellsAssignment: boolean = true;
}
