import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { ServerCheck } from '@app/services/server/server-check';
import { Progress } from '@app/services/progress';
import { VehicleList } from './vehicle-list';

/** Milliseconds between two questions to a server that does not answer. */
const pause = 10_000;

/** Asks for the whole fleet by hand, and finds out why when nothing comes. */
@Injectable()
export class GridRefresh {
  private readonly dialogs = inject(Dialogs);
  private readonly left = inject(DestroyRef);
  private readonly list = inject(VehicleList);
  private readonly server = inject(ServerCheck);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly progress = inject(Progress);

  readonly isAsking = signal(false);
  private silences = 0;

  async start() {
    this.isAsking.set(true);
    const isAnswered = await this.progress.track(this.list.refresh(() => this.snapshot.refresh()));
    this.isAsking.set(false);
    if (isAnswered) return;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    return navigator.onLine ? this.findCause() : this.dialogs.networkChecker();
  }

  /** Bothers the user only after the fourth silence. */
  private async findCause(): Promise<void> {
    if ((await this.server.isRunning()) || this.left.destroyed) return;
    await new Promise(later => {
      const timer = setTimeout(later, pause);
      this.left.onDestroy(() => clearTimeout(timer));
    });
    if (this.silences++ < 3) return this.findCause();
    this.silences = 0;
    await this.server.tellMaintenance();
  }
}
