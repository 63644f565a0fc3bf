import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { ServerCheck } from '@app/services/server/server-check';
import { Progress } from '@app/services/progress';
import { VehicleList } from './vehicle-list';

/** Milliseconds between two checks of a server that doesn't respond. */
const checkInterval = 10_000;

/** The user is informed only after this number of failed checks. */
const maxFailedChecks = 4;

/** Reloads the whole fleet when the user presses "Refresh", and finds the cause if that fails. */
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

  /** Repeats the check until the server is running, or until the user has been informed. */
  private async informIfServerIsDown() {
    do {
      if ((await this.serverCheck.isRunning()) || this.destroyRef.destroyed) return;
      await this.waitForNextCheck();
      this.failedCheckCount++;
    } while (this.failedCheckCount < maxFailedChecks);
    this.failedCheckCount = 0;
    await this.serverCheck.showMaintenanceAlert();
  }

  /** Never resolves after the page has closed, so that no more checks run. */
  private waitForNextCheck() {
    return new Promise<void>(resolve => {
      const timer = setTimeout(resolve, checkInterval);
      this.destroyRef.onDestroy(() => clearTimeout(timer));
    });
  }
}
