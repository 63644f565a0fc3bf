import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { SelectedVehicle } from './selected-vehicle';
import { Dialogs } from '../dialogs';
import { looksLikeError } from '../server/response-meaning';
import { Reply } from '../server/server';
import { LiveRecord } from './live-record';

type Watchmode = LiveRecord['watchmode'];

/**
 * Changes watch modes. Sends the requests of all screens one after another, so that the latest change wins on the
 * server.
 */
@Injectable({ providedIn: 'root' })
export class WatchChanges {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);

  /** VIN → the latest change, until the server has responded to it. */
  private readonly pendingChanges = signal<Record<string, { watchmode: Watchmode } | undefined>>({});
  private lastResponse: Promise<unknown> = Promise.resolve();

  /** Returns the watch mode of a vehicle. A pending change is included already. */
  watchmode(vehicle: LiveRecord | undefined): Watchmode {
    return (this.pendingChanges()[vehicle?.vin ?? ''] ?? vehicle)?.watchmode;
  }

  /**
   * Sends a change and returns whether the server accepted it. If not, a toast says so. A response of a single
   * character counts as a refusal, unless `mayBeShort`.
   */
  async change(vin: string, watchmode: Watchmode, request: () => Observable<Reply>, mayBeShort = false) {
    const change = { watchmode };
    this.pendingChanges.update(changes => ({ ...changes, [vin]: change }));
    const response = this.lastResponse.then(() => firstValueFrom(request()));
    this.lastResponse = response;
    try {
      const reply = await response;
      const accepted =
        reply.isUsable &&
        !looksLikeError(reply.value) &&
        (mayBeShort || typeof reply.value === 'object' || reply.text.length > 1);
      if (accepted) this.selectedVehicle.update(vin, { watchmode });
      else if (reply.value === undefined) void this.dialogs.presentNoResponse();
      else void this.dialogs.presentToast('Invalid credential', 'refusal');
      return accepted;
    } finally {
      if (this.pendingChanges()[vin] === change) {
        this.pendingChanges.update(changes => ({ ...changes, [vin]: undefined }));
      }
      // At the end of a session, all waiting requests fail. Reset the queue, or the requests of the next session would
      // too.
      if (this.lastResponse === response) this.lastResponse = Promise.resolve();
    }
  }
}
