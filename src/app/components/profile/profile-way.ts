import { Injectable } from '@angular/core';

/** What applications do differently when somebody changes the own profile. */
@Injectable({ providedIn: 'root' })
export class ProfileWay {
  /** How many characters a contact number has, where that is fixed. */
  readonly contactLength?: number;
  /** Whether the present password holds while none is typed. */
  readonly keepsPassword: boolean = false;
}
