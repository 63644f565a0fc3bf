import { Injectable } from '@angular/core';

/** Settings for the profile page. These are the defaults, which the hauliers' profile page overrides. */
@Injectable({ providedIn: 'root' })
export class ProfileConfig {
  /** Required length of a contact number. If `undefined`, any length will do. */
  readonly contactLength?: number;
  /** Whether the user can leave the password empty to keep the current one. */
  readonly emptyPasswordKeepsCurrent: boolean = false;
}
