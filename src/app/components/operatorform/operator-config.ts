import { Injectable } from '@angular/core';

/** Settings for the operator form. These are the defaults, which the hauliers' form overrides. */
@Injectable({ providedIn: 'root' })
export class OperatorConfig {
  readonly getDefaultLicenceExpiry: () => string = () => '';
  /**
   * Whether to send the operator's previous contact number along with an edit. The server stores it as the fax number.
   */
  readonly sendsPreviousContact: boolean = true;
}
