import { inject, Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { KeyValueStore } from '../phone/key-value-store';

const TOKEN_KEY = 'auth-token';

/**
 * Publishes whether a fleet user has logged in. Starts out as `false`, even if a session is stored. The state changes
 * asynchronously, after the login marker (`TOKEN_KEY`) has been saved or removed, so the session is complete by the
 * time listeners run. Storage errors are ignored, so that users can log in even if the marker can't be saved.
 */
@Injectable({ providedIn: 'root' })
export class AuthenticationService {
  private readonly store = inject(KeyValueStore);

  readonly authenticationState = new BehaviorSubject(false);

  constructor() {
    void this.checkToken();
  }

  /**
   * Saves an empty login marker, which `checkToken` ignores. After a restart, we rely on the session's own data to see
   * whether the user is still logged in.
   */
  async login() {
    await this.store.set(TOKEN_KEY, '').catch(() => undefined);
    this.authenticationState.next(true);
  }

  async logout() {
    await this.store.remove(TOKEN_KEY).catch(() => undefined);
    this.authenticationState.next(false);
  }

  isAuthenticated() {
    return this.authenticationState.value;
  }

  async checkToken() {
    if (await this.store.get(TOKEN_KEY).catch(() => undefined)) this.authenticationState.next(true);
  }
}
