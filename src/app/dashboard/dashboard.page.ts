import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { PageComponent } from '@app/blocks/page/page.component';
import { FleetChartsComponent, PickedVehicles } from '@app/components/fleet-charts/fleet-charts.component';
import { LiveStateComponent } from '@app/components/live-state/live-state.component';
import { StatusTilesComponent } from '@app/components/status-tiles/status-tiles.component';
import { CommonService } from '@app/services/common.service';
import { ExitQuestion } from '@app/services/exit-question';
import { FleetSession } from '@app/services/fleet-session';
import { Session } from '@app/services/session';

/** The state of the fleet now, and what it did before. */
@Component({
  selector: 'app-dashboard',
  imports: [FleetChartsComponent, LiveStateComponent, PageComponent, StatusTilesComponent],
  template: `
    <app-page heading="Dashboard">
      <app-live-state bar />
      <app-status-tiles />
      <app-fleet-charts wide="Alert Count Summery" (picked)="openVehicles($event)" />
    </app-page>
  `,
  styles: `
    app-status-tiles {
      margin-bottom: var(--gap);
    }
  `,
})
export class DashboardPage {
  private readonly common = inject(CommonService);
  private readonly router = inject(Router);
  private readonly session = inject(Session);

  constructor() {
    const fleetSession = inject(FleetSession);
    fleetSession.resume();
    void fleetSession.refresh(30_000);
    inject(ExitQuestion).askOnBackButton();
  }

  protected openVehicles({ count, vins }: PickedVehicles) {
    if (!count) return void this.common.presentToast("You don't have any vehicles.");
    this.session.write('vinGridViewData', { type: 'Vin', count, data: vins });
    this.session.write('statusChanger', 'Vin');
    void this.router.navigateByUrl('/tabs/gridview/Vin');
  }
}
