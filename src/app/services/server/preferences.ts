import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { environment } from '@env/environment';
import { AjaxService } from './ajax.service';
import { Session } from '../session/session';

/** How the server writes "every company". */
export const everyCompany = '""';

/** Lists and settings that the server keeps by name, for one company or for all. */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);

  /** Nothing where the server keeps no value, or does not answer. */
  read<T>(key: string, companyId = this.ownCompany()) {
    const answer = this.ajax.ajaxGetPerference<T | 'No Data'>(address(key, companyId));
    return answer.pipe(map(value => (value === 'No Data' ? null : value)));
  }

  readText(key: string, companyId = this.ownCompany()) {
    return this.ajax.ajaxGetWithString(address(key, companyId));
  }

  private ownCompany() {
    return this.session.text('corpId') ?? '';
  }
}

const address = (key: string, companyId: string) =>
  `${environment.serverUrl.web}/login/getPreferences?key=${key}&companyId=${encodeURIComponent(companyId)}`;
