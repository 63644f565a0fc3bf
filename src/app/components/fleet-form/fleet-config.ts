import { Injectable } from '@angular/core';
import { get, Request, toPathSegments } from '@app/services/server/request';
import type { User } from '@app/services/session/session';

/**
 * Settings of the form and the table for a company's vehicles. These are the defaults; the pages for hauliers provide
 * other values.
 */
@Injectable({ providedIn: 'root' })
export class FleetConfig {
  readonly buildVehiclesRequest: (user: User) => Request = ({ companyId, userId }) =>
    get(`/api/vts/company/assets/info${toPathSegments(companyId, userId)}`);
  readonly defaultOdometer: string = '0';
  /** Operator id that the server expects for a vehicle without an operator. */
  readonly noOperatorId: string = '0';
  /** Whether the inventory expects the IMEI of a new device under both keys, `imei` and `imeiNo`. */
  readonly sendsImeiTwice: boolean = true;
  /** Whether a message tells the user that the device was assigned to the company. */
  readonly showsAssignmentMessage: boolean = true;
}
