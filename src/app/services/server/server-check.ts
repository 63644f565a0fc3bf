import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '../dialogs';
import { get } from './request';
import { Server } from './server';

const expectedTestResponse = '["Hi Web....!"]';

/** Finds out why a request got no response, and informs the user. */
@Injectable({ providedIn: 'root' })
export class ServerCheck {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);

  async isRunning() {
    const response = await firstValueFrom(this.server.loadText(get('/login/test')));
    return response === expectedTestResponse;
  }

  showMaintenanceAlert() {
    return this.dialogs.presentAlert(
      'Server maintanance error',
      'Sorry for the inconvenience please try after some times',
      'error',
    );
  }

  /**
   * Tells the user if they're offline or the server is down. The alert about the server only opens after `alertDelay`
   * milliseconds.
   */
  async explainMissingResponse(alertDelay: number) {
    if (!navigator.onLine) return this.dialogs.showConnectionError();
    if (await this.isRunning()) return;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    setTimeout(() => void this.showMaintenanceAlert(), alertDelay);
  }
}
