import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';
import { readChoices } from './choices';
import { isObject } from './response-meaning';
import { get } from './request';
import { isEmptyResponse, isRecordList, noData, Server } from './server';

/** The company id for settings that apply to all companies. */
export const everyCompany = '""';

/**
 * Loads lists and settings that the server stores under a key, for one company or for all. If nothing is stored, the
 * server sends the same empty response for lists, records and texts.
 */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  choices(key: string, companyId?: string) {
    return this.loadList(key, companyId, value => readChoices(value));
  }

  list<T extends object>(key: string, companyId?: string) {
    return this.loadList(key, companyId, value => (isRecordList<T>(value) ? value : undefined));
  }

  record<T extends object>(key: string, companyId?: string) {
    return this.server.record<T>(this.request(key, companyId));
  }

  /** Delivers "No Data" if nothing is stored. An empty string is a stored value. */
  text(key: string, companyId?: string) {
    return this.server.parsed(this.request(key, companyId), value => {
      if (value !== '' && isEmptyResponse(value)) return noData;
      return isObject(value) ? undefined : String(value);
    });
  }

  private loadList<T>(key: string, companyId: string | undefined, read: (list: unknown) => T | undefined) {
    return this.server.parsed(this.request(key, companyId), value => read(isEmptyResponse(value) ? [] : value));
  }

  private request(key: string, companyId = this.session.user().companyId) {
    return get('/login/getPreferences', { key, companyId });
  }
}
