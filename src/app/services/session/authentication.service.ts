import { inject, Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { KeyValueStore } from '../phone/key-value-store';

const TOKEN_KEY = 'auth-token';

/**
 * The logged-in state of a fleet user. A new state is published only once the store has answered, so whoever
 * logs in or out has finished writing the session by the time the listeners hear of it. Nobody is kept out by a browser
 * that refuses its database.
 */
@Injectable({ providedIn: 'root' })
export class AuthenticationService {
  private readonly store = inject(KeyValueStore);

  readonly authenticationState = new BehaviorSubject(false);

  constructor() {
    void this.checkToken();
  }

  /** The marker is empty: it holds no credential, and a restart decides by the session's own flags. */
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
