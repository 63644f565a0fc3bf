import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { AjaxService } from './ajax.service';
import { Session } from '../session/session';

/** Tells addresses for positions. */
@Injectable({ providedIn: 'root' })
export class Addresses {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);

  /** A place without an address is named by its coordinates; nothing when the server does not answer. */
  async at(latitude: number, longitude: number): Promise<string | undefined> {
    const path = [latitude, longitude, this.session.text('corpId') ?? ''].map(encodeURIComponent).join('/');
    const answer = await firstValueFrom(
      this.ajax.ajaxGetObject(`${environment.serverUrl.web}/login/company/latlngtoaddress/${path}`),
    );
    if (answer === null) return undefined;
    return typeof answer === 'string' ? answer : `${latitude},${longitude}`;
  }
}
