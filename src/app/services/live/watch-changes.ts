import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { SelectedVehicle } from './selected-vehicle';
import { Dialogs } from '../dialogs';
import { looksLikeError } from '../server/response-meaning';
import { Reply } from '../server/server';
import { LiveRecord } from './live-record';

type Watchmode = LiveRecord['watchmode'];

/** Changes watch modes one after another, whatever screen asks, so that the server ends with the newest wish. */
@Injectable({ providedIn: 'root' })
export class WatchChanges {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);

  /** VIN → the newest wish, until the server has answered it. */
  private readonly wishes = signal<Record<string, { watchmode: Watchmode } | undefined>>({});
  private lastAnswer: Promise<unknown> = Promise.resolve();

  /** What is wished for a vehicle, or else what holds. */
  watchmode(vehicle: LiveRecord | undefined): Watchmode {
    return (this.wishes()[vehicle?.vin ?? ''] ?? vehicle)?.watchmode;
  }

  /** Tells whether the server accepted; the user has heard of a refusal. Mostly a single character is one. */
  async change(vin: string, watchmode: Watchmode, request: () => Observable<Reply>, mayBeShort = false) {
    const wish = { watchmode };
    this.wishes.update(wishes => ({ ...wishes, [vin]: wish }));
    const answer = this.lastAnswer.then(() => firstValueFrom(request()));
    this.lastAnswer = answer;
    try {
      const reply = await answer;
      const accepted =
        reply.answered &&
        !looksLikeError(reply.value) &&
        (mayBeShort || typeof reply.value === 'object' || reply.text.length > 1);
      if (accepted) this.selectedVehicle.update(vin, { watchmode });
      else if (reply.value === undefined) void this.dialogs.presentNoResponse();
      else void this.dialogs.presentToast('Invalid credential', 'refusal');
      return accepted;
    } finally {
      if (this.wishes()[vin] === wish) this.wishes.update(wishes => ({ ...wishes, [vin]: undefined }));
      // The end of a session ends all that wait, and the next one begins anew.
      if (this.lastAnswer === answer) this.lastAnswer = Promise.resolve();
    }
  }
}
