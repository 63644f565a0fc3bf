import { inject, Injectable } from '@angular/core';
import { Session } from './session';

/** Stores the users that were added on this device, newest first. Screens load users with `Server` instead. */
@Injectable({ providedIn: 'root' })
export class UserDetailService {
  private readonly session = inject(Session);

  addUser(user: Record<string, unknown>) {
    this.session.write('gridDataa', [user, ...(this.session.getData('gridDataa') ?? [])]);
  }
}
