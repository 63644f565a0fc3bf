import { inject, Injectable } from '@angular/core';
import { environment } from '@env/environment';
import { AjaxService } from './ajax.service';
import { Session } from './session';

/** How the server writes "every company". */
export const everyCompany = '""';

/** Lists and settings that the server keeps by name, for one company or for all. */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);

  read<T>(key: string, companyId = this.ownCompany()) {
    return this.ajax.ajaxGetPerference<T>(address(key, companyId));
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
