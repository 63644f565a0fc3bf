import { Component, computed, inject } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { exhaustMap, map, timer } from 'rxjs';
import type { Chart } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { FleetChartsComponent, PickedVehicles } from '@app/components/fleet-charts/fleet-charts.component';
import { hasFigures } from '@app/components/fleet-charts/fleet-charts';
import { LiveStateComponent } from '@app/components/live-state/live-state.component';
import { createStatusSummary } from '@app/components/status-tiles/status-summary';
import { StatusTilesComponent } from '@app/components/status-tiles/status-tiles.component';
import { Dialogs } from '@app/services/dialogs';
import { ExitQuestion } from '@app/services/exit-question';
import { FleetSession } from '@app/services/session/fleet-session';
import { serverResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { parseWholeNumber } from '@app/services/numbers';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { utcToday } from '@app/services/today';
import { TableComponent } from './table.component';

const alertRefreshInterval = 5 * 60_000;

const unusedVehiclesChart = 'Unused Vehicles Summary';

/**
 * Fleet dashboard with today's alert count and a ring chart of the vehicle statuses. In charts that count vehicles,
 * clicking a column lists the vehicles behind it.
 */
@Component({
  selector: 'app-ais-dashboard',
  imports: [
    ChartPanelComponent,
    FleetChartsComponent,
    IonIcon,
    LiveStateComponent,
    PageComponent,
    RouterLink,
    StatusTilesComponent,
  ],
  template: `
    <app-page heading="AIS dashboard">
      <a bar routerLink="/tabs/alerts/All" [attr.aria-label]="alertCount() + ' ' + alertLabel()">
        <ion-icon name="notifications-outline" aria-hidden="true" /> {{ alertCount() }} <span>{{ alertLabel() }}</span>
      </a>
      <app-live-state bar />
      <app-status-tiles />
      <app-fleet-charts [chartOptions]="chartOptions" (vehiclesPicked)="openVehicles($event)">
        <app-chart-panel heading="Current Vehicle Status" [chart]="statusRing()" />
      </app-fleet-charts>
    </app-page>
  `,
  styles: `
    app-status-tiles {
      margin-bottom: var(--gap);
    }

    a {
      display: flex;
      align-items: center;
      gap: 4px;
      margin-right: 8px;
      font-size: var(--text-note);
      text-decoration: none;
    }

    @media (max-width: 767px) {
      a span {
        display: none;
      }
    }
  `,
})
export class AisDashboardPage {
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly popups = inject(Popups);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly alertCountsByType = serverResource(() => {
    const today = utcToday();
    return timer(0, alertRefreshInterval).pipe(exhaustMap(() => this.loadAlertCounts(today)));
  }, {});
  protected readonly alertCount = computed(() => {
    if (!this.alertCountsByType.loaded()) return '–';
    const counts = Object.values(this.alertCountsByType.value()).map(parseWholeNumber);
    return counts.reduce((sum, count) => sum + count, 0);
  });
  protected readonly alertLabel = computed(() => (this.alertCount() === 1 ? 'alert today' : 'alerts today'));

  private readonly statusSummary = createStatusSummary();
  protected readonly statusRing = computed<Chart>(() => {
    const statuses = this.statusSummary();
    return {
      kind: 'ring',
      categories: this.fleet.loaded() ? statuses.map(({ label }) => label) : [],
      series: [{ name: 'Vehicles', values: statuses.map(({ count }) => count) }],
      colours: statuses.map(({ color }) => color),
      centreText: `VEHICLES\n${this.fleet.counts()['Total']}`,
      onCategoryClick: index => this.openGrid(statuses[index]),
    };
  });

  /** Overrides for the default chart options, keyed by chart title. */
  protected readonly chartOptions: Record<string, Partial<Chart>> = {
    [unusedVehiclesChart]: { is3d: true, colours: ['#00b359', '#ff3399', '#80aaff', '#ff751a', '#00b3b3'] },
  };

  constructor() {
    this.session.write('statusChanger', 'All');
    inject(FleetSession).prepareDashboard(10_000);
    inject(ExitQuestion).askOnBackButton();
  }

  /**
   * Opens a popup with the vehicles behind the clicked column. Unused vehicles open in the grid instead. If the column
   * is empty, shows a message.
   */
  protected openVehicles({ chart, category, count, vins }: PickedVehicles) {
    if (!count) {
      void this.dialogs.presentToast('There is no vehicle data to show');
    } else if (chart === unusedVehiclesChart) {
      this.session.write('vinGridViewData', { type: 'Vin', count, data: vins });
      void this.router.navigateByUrl('/tabs/gridview/Vin');
    } else {
      const vehicles = vins.map(vin => this.fleet.getRecord(vin)).filter(vehicle => vehicle !== undefined);
      void this.popups.open(TableComponent, { heading: `${chart}: ${category}`, vehicles });
    }
  }

  /** Opens the grid with all vehicles that have this status, or shows a message if there aren't any. */
  private openGrid({ type, count }: { type: string; count: number }) {
    if (count) void this.router.navigate(['/tabs/gridview', type]);
    else void this.dialogs.presentToast("You don't have any vehicles.");
  }

  private loadAlertCounts(today: string) {
    const { userId } = this.session.user();
    const query = { userId, fromDate: today, toDate: today };
    return this.server
      .loadRecord<Record<string, number | string>>(get('/alert/alertcounts', query))
      .pipe(map(counts => (counts && hasFigures(counts) ? counts : null)));
  }
}
