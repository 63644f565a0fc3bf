import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { parseJson } from '../json';
import { Session } from '../session/session';
import { get, toPathSegments } from './request';
import { Server } from './server';

/** Responses for a position without an address. */
const emptyResponses = ['', '""', '{}', 'null'];

/** Looks up the addresses of positions. */
@Injectable({ providedIn: 'root' })
export class Addresses {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Returns the coordinates if the position has no address, and `undefined` if the server does not respond. */
  async findAddressOrCoordinates(latitude: number, longitude: number) {
    const address = await this.findAddress(latitude, longitude);
    return address === '' ? `${latitude},${longitude}` : address;
  }

  /** Returns an empty string if the position has no address, and `undefined` if the server does not respond. */
  async findAddress(latitude: number, longitude: number): Promise<string | undefined> {
    const parameters = toPathSegments(latitude, longitude, this.session.user().companyId);
    const address = await firstValueFrom(this.server.loadText(get(`/login/company/latlngtoaddress${parameters}`)));
    if (address === null) return undefined;
    if (emptyResponses.includes(address.trim())) return '';
    // The server describes errors in a record.
    const isError = typeof parseJson<unknown>(address) === 'object';
    return isError ? undefined : address;
  }
}
