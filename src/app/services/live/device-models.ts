import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';

/** What differs from one model of tracking device to another. */
@Injectable({ providedIn: 'root' })
export class DeviceModels {
  private readonly session = inject(Session);

  /** The text to send to a device, or the texts of which one must occur in its answer. */
  command(model: string, key: 'immobilizeOn' | 'immobilizeOff' | 'immobilizeSuccess') {
    return this.session.data('commandsData')?.[model]?.[key];
  }

  /** Some models have labels of their own for a status. */
  label(model: string, status = '') {
    return this.session.data('TesqalCommandsData')?.[model]?.[status] ?? status;
  }
}
