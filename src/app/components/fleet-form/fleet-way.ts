import { Injectable } from '@angular/core';
import { get, Request, pathSegments } from '@app/services/server/request';
import type { User } from '@app/services/session/session';

/** What applications do differently with the vehicles of a company. */
@Injectable({ providedIn: 'root' })
export class FleetWay {
  /** Lists them. */
  readonly vehicles: (user: User) => Request = ({ companyId, userId }) =>
    get(`/api/vts/company/assets/info${pathSegments(companyId, userId)}`);
  /** What the odometer of a new vehicle starts with. */
  readonly odometer: string = '0';
  /** What the servers are sent for a vehicle that has no operator any more. */
  readonly noOperator: string = '0';
  /** Whether the inventory gets the IMEI of a new device under both of its names. */
  readonly repeatsImei: boolean = true;
  readonly tellsAssignment: boolean = true;
}
