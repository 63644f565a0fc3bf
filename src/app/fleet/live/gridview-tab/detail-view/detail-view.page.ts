import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { GridviewCardComponent } from '@app/components/gridview-card/gridview-card.component';
import { VehicleMapComponent } from '@app/components/vehicle-map/vehicle-map.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { VehicleDay } from '../vehicle-day';
import { DaySummaryComponent } from './day-summary.component';
import { ScheduleMaintenanceComponent } from './schedule-maintenance/schedule-maintenance.component';
import { VehicleHistoryComponent } from './vehicle-history.component';

/** The chosen vehicle at a glance, on a phone. */
@Component({
  selector: 'app-detail-view',
  imports: [
    AlertsComponent,
    AnswerComponent,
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
  private readonly chosen = inject(ChosenVehicle);
  private readonly day = inject(VehicleDay);

  /** As it is now, or as it was when it was chosen. */
  protected readonly vehicle = this.chosen.now;
  private readonly vin = computed(() => this.vehicle()?.vin);
  protected readonly isColdStore = computed(() => !this.day.hasSummary(this.vehicle()?.icon ?? ''));

  protected readonly alerts = latest(() => (this.vin() ? this.day.todayAlerts(this.vin()!, 'true') : undefined), []);
  protected readonly summary = latest(
    () => (this.vin() && !this.isColdStore() ? this.day.executiveSummary(this.vin()!) : undefined),
    undefined,
  );
}
