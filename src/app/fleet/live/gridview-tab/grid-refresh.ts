import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { CommonService } from '@app/services/common.service';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { ServerCheck } from '@app/services/server/server-check';
import { VehicleList } from './vehicle-list';

/** Milliseconds between two questions to a server that does not answer. */
const pause = 10_000;

/** Asks for the whole fleet by hand, and finds out why when nothing comes. */
@Injectable()
export class GridRefresh {
  private readonly common = inject(CommonService);
  private readonly left = inject(DestroyRef);
  private readonly list = inject(VehicleList);
  private readonly server = inject(ServerCheck);
  private readonly snapshot = inject(FleetSnapshot);

  readonly loader = signal(false);
  private serverTestcount = 0;

  async doRefresh() {
    this.loader.set(true);
    const isAnswered = await this.list.refresh(() => this.snapshot.refresh());
    this.loader.set(false);
    if (isAnswered) return;
    if (this.common.isLoading) void this.common.dismissLoader();
    return navigator.onLine ? this.serverTest() : this.common.networkChecker();
  }

  /** Bothers the user only after the fourth silence. */
  private async serverTest(): Promise<void> {
    if ((await this.server.isRunning()) || this.left.destroyed) return;
    await new Promise(later => {
      const timer = setTimeout(later, pause);
      this.left.onDestroy(() => clearTimeout(timer));
    });
    if (this.serverTestcount++ < 3) return this.serverTest();
    this.serverTestcount = 0;
    await this.server.tellMaintenance();
  }
}
