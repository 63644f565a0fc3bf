import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { ServerCheck } from '@app/services/server/server-check';
import { Progress } from '@app/services/progress';
import { VehicleList } from './vehicle-list';

/** How often to check whether an unresponsive server is back, in milliseconds. */
const checkInterval = 10_000;

/** Number of failed checks before we tell the user that the server is down. */
const maxFailedChecks = 4;

/**
 * Reloads the whole fleet when the user presses "Refresh" or pulls down the list of cards. If that fails, checks
 * whether the user is offline or the server is down.
 */
@Injectable()
export class GridRefresh {
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly list = inject(VehicleList);
  private readonly serverCheck = inject(ServerCheck);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly progress = inject(Progress);

  readonly isRefreshing = signal(false);
  private failedCheckCount = 0;

  async refreshFleet() {
    this.isRefreshing.set(true);
    const isRefreshed = await this.progress.track(this.list.refresh(() => this.snapshot.refresh()));
    this.isRefreshing.set(false);
    if (isRefreshed) return;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    if (navigator.onLine) await this.informIfServerIsDown();
    else await this.dialogs.showConnectionError();
  }

  /**
   * Keeps checking until the server is running again. After too many failed checks, it gives up and alerts the user.
   */
  private async informIfServerIsDown() {
    do {
      if ((await this.serverCheck.isRunning()) || this.destroyRef.destroyed) return;
      await this.waitForNextCheck();
      this.failedCheckCount++;
    } while (this.failedCheckCount < maxFailedChecks);
    this.failedCheckCount = 0;
    await this.serverCheck.showMaintenanceAlert();
  }

  /** Never resolves if the page closes while we're waiting, so there won't be any further checks. */
  private waitForNextCheck() {
    return new Promise<void>(resolve => {
      const timer = setTimeout(resolve, checkInterval);
      this.destroyRef.onDestroy(() => clearTimeout(timer));
    });
  }
}
