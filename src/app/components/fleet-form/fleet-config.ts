import { Injectable } from '@angular/core';
import { get, Request, toPathSegments } from '@app/services/server/request';
import type { User } from '@app/services/session/session';

/** Differences between the applications in how they manage a company's vehicles. */
@Injectable({ providedIn: 'root' })
export class FleetConfig {
  /** Returns the request for the list of vehicles. */
  readonly buildVehiclesRequest: (user: User) => Request = ({ companyId, userId }) =>
    get(`/api/vts/company/assets/info${toPathSegments(companyId, userId)}`);
  /** Default odometer reading of a new vehicle. */
  readonly defaultOdometer: string = '0';
  /** Operator id that the server expects for a vehicle without an operator. */
  readonly noOperatorId: string = '0';
  /** Whether the inventory expects the IMEI of a new device under both keys, `imei` and `imeiNo`. */
  readonly sendsImeiTwice: boolean = true;
  /** Whether a message tells the user that the device was assigned to the company. */
  readonly showsAssignmentMessage: boolean = true;
}
