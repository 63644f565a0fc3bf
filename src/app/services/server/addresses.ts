import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { parseJson } from '../json';
import { Session } from '../session/session';
import { get, pathSegments } from './request';
import { Server } from './server';

/** Tells addresses for positions. */
@Injectable({ providedIn: 'root' })
export class Addresses {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** A place without an address is named by its coordinates; nothing when the server does not answer. */
  async addressOrCoordinates(latitude: number, longitude: number) {
    const address = await this.findAddress(latitude, longitude);
    return address === '' ? `${latitude},${longitude}` : address;
  }

  /** An empty text for a place without an address, for which servers have words of their own. */
  async findAddress(latitude: number, longitude: number): Promise<string | undefined> {
    const place = pathSegments(latitude, longitude, this.session.user().companyId);
    const address = await firstValueFrom(this.server.text(get(`/login/company/latlngtoaddress${place}`)));
    if (address === null) return undefined;
    if (['', '""', '{}', 'null'].includes(address.trim())) return '';
    // A refusal comes as a record.
    return typeof parseJson<unknown>(address) === 'object' ? undefined : address;
  }
}
