import { Injectable } from '@angular/core';

/** What applications do differently with a company's drivers. */
@Injectable({ providedIn: 'root' })
export class OperatorWay {
  /** What the licence expiry of a new driver starts with. */
  readonly licenceExpiry: () => string = () => '';
  /** Whether the server is told the former contact number, which it knows as the fax number. */
  readonly sendsFormerContact: boolean = true;
}
