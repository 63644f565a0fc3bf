import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { SelectedVehicle } from './selected-vehicle';
import { Dialogs } from '../dialogs';
import { looksLikeError } from '../server/response-meaning';
import { Reply } from '../server/server';
import { LiveRecord } from './live-record';

type Watchmode = LiveRecord['watchmode'];

/**
 * Changes the watch mode of vehicles. Requests from all screens go through one queue, so that the latest change wins on
 * the server.
 */
@Injectable({ providedIn: 'root' })
export class WatchChanges {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);

  /** Changes that the server hasn't responded to yet, keyed by VIN. Only holds the latest change for each vehicle. */
  private readonly pendingChanges = signal<Record<string, { watchmode: Watchmode } | undefined>>({});
  /** The reply to the latest change. The next request waits for it. */
  private lastReply: Promise<unknown> = Promise.resolve();

  /** Returns a vehicle's watch mode, including any change that's still pending. */
  watchmode(vehicle: LiveRecord | undefined): Watchmode {
    return (this.pendingChanges()[vehicle?.vin ?? ''] ?? vehicle)?.watchmode;
  }

  /**
   * Sends a change and returns whether the server accepted it. If it didn't, a toast tells the user. An empty or
   * single-character response counts as a refusal, unless `acceptsSingleCharacter` is set.
   */
  async changeWatchmode(
    vin: string,
    watchmode: Watchmode,
    request: () => Observable<Reply>,
    acceptsSingleCharacter = false,
  ) {
    const change = { watchmode };
    this.pendingChanges.update(changes => ({ ...changes, [vin]: change }));
    const pendingReply = this.enqueue(request);
    try {
      const reply = await pendingReply;
      const wasAccepted = isAccepted(reply, acceptsSingleCharacter);
      const hasNoResponse = reply.value === undefined;
      if (wasAccepted) this.selectedVehicle.update(vin, { watchmode });
      else if (hasNoResponse) void this.dialogs.presentNoResponse();
      else void this.dialogs.presentToast('Invalid credential', 'error');
      return wasAccepted;
    } finally {
      const isLatestChange = this.pendingChanges()[vin] === change;
      if (isLatestChange) this.pendingChanges.update(changes => ({ ...changes, [vin]: undefined }));
      // Reset the queue once it's empty. When a session ends, its pending requests fail, and every request queued
      // behind them would fail too, even in the next session.
      if (this.lastReply === pendingReply) this.lastReply = Promise.resolve();
    }
  }

  /** Sends a request as soon as the server has responded to the previous one. */
  private enqueue(request: () => Observable<Reply>) {
    const pendingReply = this.lastReply.then(() => firstValueFrom(request()));
    this.lastReply = pendingReply;
    return pendingReply;
  }
}

function isAccepted(reply: Reply, acceptsSingleCharacter: boolean) {
  if (!reply.isUsable || looksLikeError(reply.value)) return false;
  const hasAtMostOneCharacter = typeof reply.value !== 'object' && reply.text.length <= 1;
  return acceptsSingleCharacter || !hasAtMostOneCharacter;
}
