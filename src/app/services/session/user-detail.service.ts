import { inject, Injectable } from '@angular/core';
import { Session } from './session';

/** Keeps a list of the users added on this device, newest first. Screens ask the server with `Server`. */
@Injectable({ providedIn: 'root' })
export class UserDetailService {
  private readonly session = inject(Session);

  addUser(user: Record<string, unknown>) {
    this.session.write('gridDataa', [user, ...(this.session.data('gridDataa') ?? [])]);
  }
}
