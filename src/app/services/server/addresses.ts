import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { parseJson } from '../json';
import { Session } from '../session/session';
import { get, toPathSegments } from './request';
import { Server } from './server';

/** What the server may send if there's no address for a position. */
const emptyResponses = ['', '""', '{}', 'null'];

/** Looks up the address for a pair of coordinates. */
@Injectable({ providedIn: 'root' })
export class Addresses {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /**
   * Falls back to the coordinates if the position has no address. Returns `undefined` if there's no usable response or
   * the server reports an error.
   */
  async findAddressOrCoordinates(latitude: number, longitude: number) {
    const address = await this.findAddress(latitude, longitude);
    return address === '' ? `${latitude},${longitude}` : address;
  }

  /**
   * Returns an empty string if the position has no address, and `undefined` if there's no usable response or the server
   * reports an error.
   */
  async findAddress(latitude: number, longitude: number): Promise<string | undefined> {
    const parameters = toPathSegments(latitude, longitude, this.session.user().companyId);
    const address = await firstValueFrom(this.server.loadText(get(`/login/company/latlngtoaddress${parameters}`)));
    if (address === null) return undefined;
    if (emptyResponses.includes(address.trim())) return '';
    // The server sends errors as JSON objects, but addresses as text.
    const isError = typeof parseJson<unknown>(address) === 'object';
    return isError ? undefined : address;
  }
}
