import { inject, Injectable } from '@angular/core';
import { Session } from '../session/session';

/** Commands and labels that depend on the model of a device. */
@Injectable({ providedIn: 'root' })
export class DeviceModels {
  private readonly session = inject(Session);

  /**
   * Returns the command to send to a device. For `immobilizeSuccess`, returns the texts by which the app recognizes a
   * successful response of the device.
   */
  findCommand(model: string, key: 'immobilizeOn' | 'immobilizeOff' | 'immobilizeSuccess') {
    return this.session.getData('commandsData')?.[model]?.[key];
  }

  /** Returns the label of a status. Some models have their own labels. */
  getStatusLabel(model: string, status = '') {
    return this.session.getData('TesqalCommandsData')?.[model]?.[status] ?? status;
  }
}
