import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { GridviewCardComponent } from '@app/components/gridview-card/gridview-card.component';
import { VehicleMapComponent } from '@app/components/vehicle-map/vehicle-map.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { serverResource } from '@app/services/server-resource';
import { VehicleDay } from '../vehicle-day';
import { DaySummaryComponent } from './day-summary.component';
import { ScheduleMaintenanceComponent } from './schedule-maintenance/schedule-maintenance.component';
import { VehicleHistoryComponent } from './vehicle-history.component';

/** Overview of the selected vehicle, mainly for phones. Desktops usually show `DetailPanelComponent` instead. */
@Component({
  selector: 'app-detail-view',
  imports: [
    AlertsComponent,
    ResourceStatusComponent,
    DaySummaryComponent,
    GridviewCardComponent,
    NodataImageComponent,
    PageComponent,
    RouterLink,
    ScheduleMaintenanceComponent,
    VehicleHistoryComponent,
    VehicleMapComponent,
  ],
  templateUrl: './detail-view.page.html',
  styleUrl: './detail-view.page.css',
})
export class DetailViewPage {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly vehicleDay = inject(VehicleDay);

  /** The selected vehicle's live data. Falls back to the record from when the vehicle was selected. */
  protected readonly vehicle = this.selectedVehicle.liveRecord;
  private readonly vin = computed(() => this.vehicle()?.vin);
  protected readonly isColdStore = computed(() => !this.vehicleDay.hasSummary(this.vehicle()?.icon ?? ''));

  protected readonly alerts = serverResource(() => {
    const vin = this.vin();
    return vin ? this.vehicleDay.todayAlerts(vin, { withAddresses: true }) : undefined;
  }, []);
  protected readonly summary = serverResource(() => {
    const vin = this.vin();
    return vin && !this.isColdStore() ? this.vehicleDay.executiveSummary(vin) : undefined;
  }, undefined);
}
