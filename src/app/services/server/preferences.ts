import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';
import { readChoices } from './choices';
import { isObject } from './response-meaning';
import { get } from './request';
import { isEmptyResponse, isRecordList, noData, Server } from './server';

/** How the server writes "every company". */
export const everyCompany = '""';

/**
 * Lists and settings that the server keeps by name, for one company or for all. It may keep none, and has one answer for
 * that, whatever was asked for.
 */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  choices(key: string, companyId?: string) {
    return this.ask(key, companyId, value => readChoices(value));
  }

  list<T extends object>(key: string, companyId?: string) {
    return this.ask(key, companyId, value => (isRecordList<T>(value) ? value : undefined));
  }

  record<T extends object>(key: string, companyId?: string) {
    return this.server.record<T>(this.request(key, companyId));
  }

  /** Where there is none, it is "No Data"; an empty text is a value like others. */
  text(key: string, companyId?: string) {
    return this.server.parsed(this.request(key, companyId), value => {
      if (value !== '' && isEmptyResponse(value)) return noData;
      return isObject(value) ? undefined : String(value);
    });
  }

  private ask<T>(key: string, companyId: string | undefined, read: (list: unknown) => T | undefined) {
    return this.server.parsed(this.request(key, companyId), value => read(isEmptyResponse(value) ? [] : value));
  }

  private request(key: string, companyId = this.session.user().companyId) {
    return get('/login/getPreferences', { key, companyId });
  }
}
