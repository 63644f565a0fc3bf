import { Injectable } from '@angular/core';

/** Differences between the applications in how they manage a company's operators. */
@Injectable({ providedIn: 'root' })
export class OperatorConfig {
  /** Returns the default licence expiry of a new operator. */
  readonly getDefaultLicenceExpiry: () => string = () => '';
  /** Whether the server expects the operator's previous contact number too. It stores that as the fax number. */
  readonly sendsPreviousContact: boolean = true;
}
