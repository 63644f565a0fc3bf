import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '../dialogs';
import { get } from './request';
import { Server } from './server';

/** Finds out why a request brought no answer, and tells the user. */
@Injectable({ providedIn: 'root' })
export class ServerCheck {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);

  async isRunning() {
    const answer = await firstValueFrom(this.server.text(get('/login/test')));
    return answer === '["Hi Web....!"]';
  }

  tellMaintenance() {
    return this.dialogs.presentAlert(
      'Server maintanance error',
      'Sorry for the inconvenience please try after some times',
      'refusal',
    );
  }

  /** The alert comes with a delay, whatever screen is open by then. */
  async explain(alertAfter: number) {
    if (!navigator.onLine) return this.dialogs.networkChecker();
    if (await this.isRunning()) return;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    setTimeout(() => void this.tellMaintenance(), alertAfter);
  }
}
