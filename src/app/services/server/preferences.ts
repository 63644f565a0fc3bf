import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';
import { get } from './request';
import { Server } from './server';

/** How the server writes "every company". */
export const everyCompany = '""';

/** Lists and settings that the server keeps by name, for one company or for all. It may keep none. */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  words(key: string, companyId?: string) {
    return this.server.words(this.request(key, companyId));
  }

  list<T extends object>(key: string, companyId?: string) {
    return this.server.list<T>(this.request(key, companyId));
  }

  record<T extends object>(key: string, companyId?: string) {
    return this.server.record<T>(this.request(key, companyId));
  }

  word(key: string, companyId?: string) {
    return this.server.word(this.request(key, companyId));
  }

  private request(key: string, companyId = this.session.user().companyId) {
    return get('/login/getPreferences', { key, companyId });
  }
}
