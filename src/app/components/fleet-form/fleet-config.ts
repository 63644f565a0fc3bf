import { Injectable } from '@angular/core';
import { get, Request, toPathSegments } from '@app/services/server/request';
import type { User } from '@app/services/session/session';

/**
 * Settings for the form and table of a company's vehicles. These are the defaults, which the pages for hauliers
 * override.
 */
@Injectable({ providedIn: 'root' })
export class FleetConfig {
  readonly buildVehiclesRequest: (user: User) => Request = ({ companyId, userId }) =>
    get(`/api/vts/company/assets/info${toPathSegments(companyId, userId)}`);
  readonly defaultOdometer: string = '0';
  /** Operator ID to send for a vehicle without an operator. */
  readonly noOperatorId: string = '0';
  /** Whether to send a new device's IMEI to the inventory as both `imei` and `imeiNo`. Otherwise, `imeiNo` is empty. */
  readonly sendsImeiTwice: boolean = true;
  /** Whether to show a message once the device has been assigned to the company. */
  readonly showsAssignmentMessage: boolean = true;
}
