import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';

/** Looks up commands and status labels that differ between device models. */
@Injectable({ providedIn: 'root' })
export class DeviceModels {
  private readonly session = inject(Session);

  /**
   * Returns the command that switches a device model's immobilizer on or off, or `undefined` if it has none. For
   * `immobilizeSuccess`, returns the text or texts that mark a device's reply as successful.
   */
  findCommand(model: string, key: 'immobilizeOn' | 'immobilizeOff' | 'immobilizeSuccess') {
    return this.session.getData('commandsData')?.[model]?.[key];
  }

  /** Returns the label to show for a status: the device model's own label if it has one, or else the status itself. */
  getStatusLabel(model: string, status = '') {
    return this.session.getData('TesqalCommandsData')?.[model]?.[status] ?? status;
  }
}
