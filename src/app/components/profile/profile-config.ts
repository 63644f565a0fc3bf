import { Injectable } from '@angular/core';

/** Settings of the profile page. These are the defaults; the pages for hauliers provide other values. */
@Injectable({ providedIn: 'root' })
export class ProfileConfig {
  /** Required number of characters of a contact number. If `undefined`, any number will do. */
  readonly contactLength?: number;
  /** Whether the user can leave the password empty to keep the current one. */
  readonly emptyPasswordKeepsCurrent: boolean = false;
}
