import { Injectable } from '@angular/core';

/**
 * Settings of the form for a company's operators. These are the defaults; the pages for hauliers provide other values.
 */
@Injectable({ providedIn: 'root' })
export class OperatorConfig {
  readonly getDefaultLicenceExpiry: () => string = () => '';
  /**
   * Whether the request for an edited operator also contains the previous contact number, which the server stores as
   * the fax number.
   */
  readonly sendsPreviousContact: boolean = true;
}
