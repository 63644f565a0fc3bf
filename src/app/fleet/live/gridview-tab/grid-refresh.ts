import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { ServerCheck } from '@app/services/server/server-check';
import { Progress } from '@app/services/progress';
import { VehicleList } from './vehicle-list';

/** Milliseconds between two checks of a server that doesn't respond. */
const checkInterval = 10_000;

/** Reloads the whole fleet when the user presses "Refresh", and finds the cause if that fails. */
@Injectable()
export class GridRefresh {
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly list = inject(VehicleList);
  private readonly server = inject(ServerCheck);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly progress = inject(Progress);

  readonly isAsking = signal(false);
  private failedChecks = 0;

  async start() {
    this.isAsking.set(true);
    const isRefreshed = await this.progress.track(this.list.refresh(() => this.snapshot.refresh()));
    this.isAsking.set(false);
    if (isRefreshed) return;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    return navigator.onLine ? this.findCause() : this.dialogs.networkChecker();
  }

  /** Checks whether the server is running, and informs the user only after four failed checks. */
  private async findCause(): Promise<void> {
    if ((await this.server.isRunning()) || this.destroyRef.destroyed) return;
    await new Promise(resolve => {
      const timer = setTimeout(resolve, checkInterval);
      this.destroyRef.onDestroy(() => clearTimeout(timer));
    });
    if (this.failedChecks++ < 3) return this.findCause();
    this.failedChecks = 0;
    await this.server.tellMaintenance();
  }
}
