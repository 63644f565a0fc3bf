import { Component, computed, DestroyRef, effect, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { VehicleMapComponent } from '@app/components/vehicle-map/vehicle-map.component';
import { VtsInfoComponent } from './vts-info/vts-info.component';
import { serverResource } from '@app/services/server-resource';
import { LiveRecord } from '@app/services/live/live-record';
import { VehicleDay } from '../vehicle-day';
import { VehicleList } from '../vehicle-list';
import { DaySummaryComponent } from './day-summary.component';
import { VehicleHistoryComponent } from './vehicle-history.component';

/**
 * Side panel with an overview of the selected vehicle, including its position, today's alerts and yesterday's summary.
 */
@Component({
  selector: 'app-detail-panel',
  imports: [
    AlertsComponent,
    ResourceStatusComponent,
    DaySummaryComponent,
    VehicleFactsComponent,
    VehicleHistoryComponent,
    VehicleMapComponent,
    VtsInfoComponent,
  ],
  template: `
    <app-vehicle-map markerId="gridview" [vehicle]="vehicle()" />
    <app-vehicle-facts [vehicle]="vehicle()" />
    <section [class.growing]="alerts.loading()">
      <h2>Alerts today</h2>
      <app-resource-status emptyMessage="None" [resource]="alerts"
        ><app-alerts mode="given" [commonData]="alerts.value()"
      /></app-resource-status>
    </section>
    @if (hasSummary()) {
      <section [class.growing]="summary.loading()">
        <h2>Yesterday</h2>
        <app-resource-status [resource]="summary">
          @if (summary.value(); as summary) {
            <app-day-summary [summary]="summary" />
          } @else {
            <p>No data available</p>
          }
        </app-resource-status>
      </section>
    }
    <section><app-vehicle-history [vin]="vin()" [isColdStore]="!hasSummary()" /></section>
    <section>
      <h2>Vehicle</h2>
      <app-vts-info [vin]="vin()" />
    </section>
  `,
  styleUrl: './detail-panel.component.css',
})
export class DetailPanelComponent {
  private readonly vehicleDay = inject(VehicleDay);
  private readonly list = inject(VehicleList);

  readonly vehicle = input.required<LiveRecord>();

  protected readonly vin = computed(() => this.vehicle().vin);
  protected readonly hasSummary = computed(() => this.vehicleDay.hasSummary(this.vehicle().icon));

  protected readonly alerts = serverResource(() => {
    // Read this signal so that the alerts reload after a manual refresh.
    this.list.refreshCount();
    return this.vehicleDay.todayAlerts(this.vin(), { withAddresses: false });
  }, []);
  protected readonly summary = serverResource(
    () => (this.hasSummary() ? this.vehicleDay.executiveSummary(this.vin()) : undefined),
    undefined,
  );

  constructor() {
    effect(() => this.list.alertCount.set(this.alerts.value().length));
    // Other panels don't load alerts. Without this reset, the "Alerts" button would show this vehicle's alert count for
    // the next vehicle, too.
    inject(DestroyRef).onDestroy(() => this.list.alertCount.set(0));
  }
}
