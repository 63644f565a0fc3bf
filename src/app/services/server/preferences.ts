import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';
import { readChoices } from './choices';
import { isObject } from './response-meaning';
import { get } from './request';
import { isEmptyResponse, isRecordList, noData, readRecordOrEmpty, Server } from './server';

/** Company id for settings that apply to all companies. The server expects two literal quotation marks. */
export const everyCompany = '""';

/**
 * Loads preferences, which the server stores by key, either for one company or for all of them. If a preference isn't
 * set, the server sends the same empty response for lists, records and texts.
 */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  loadChoices(key: string, companyId?: string) {
    return this.loadParsedList(key, companyId, value => readChoices(value));
  }

  loadList<T extends object>(key: string, companyId?: string) {
    return this.loadParsedList(key, companyId, value => (isRecordList<T>(value) ? value : undefined));
  }

  loadRecord<T extends object>(key: string, companyId?: string) {
    const request = this.buildRequest(key, companyId);
    return this.server.loadParsed(request, readRecordOrEmpty<T>, `a record for the key "${key}"`);
  }

  /** Emits "No Data" if the preference isn't set. An empty string counts as a stored value. */
  loadText(key: string, companyId?: string) {
    const parseText = (value: unknown) => {
      const isNothingStored = isEmptyResponse(value) && value !== '';
      if (isNothingStored) return noData;
      return isObject(value) ? undefined : String(value);
    };
    return this.server.loadParsed(this.buildRequest(key, companyId), parseText, `a text for the key "${key}"`);
  }

  private loadParsedList<T>(key: string, companyId: string | undefined, parseList: (value: unknown) => T | undefined) {
    const parse = (value: unknown) => parseList(isEmptyResponse(value) ? [] : value);
    return this.server.loadParsed(this.buildRequest(key, companyId), parse, `a list for the key "${key}"`);
  }

  private buildRequest(key: string, companyId = this.session.user().companyId) {
    return get('/login/getPreferences', { key, companyId });
  }
}
