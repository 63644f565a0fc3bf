import { inject, Injectable } from '@angular/core';
import { Session } from './session';

/** Keeps a list of newly added users in the session, newest first. Our own screens load users with `Server` instead. */
@Injectable({ providedIn: 'root' })
export class UserDetailService {
  private readonly session = inject(Session);

  addUser(user: Record<string, unknown>) {
    this.session.write('gridDataa', [user, ...(this.session.getData('gridDataa') ?? [])]);
  }
}
