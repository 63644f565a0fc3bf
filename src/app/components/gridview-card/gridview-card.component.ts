import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { ModelStatusComponent } from '@app/components/model-status/model-status.component';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { createTemperatureLimits } from '@app/components/vehicle-card/temperature-limits';
import { dateTime, signalBars, formatStatus, getTemperatures } from '@app/components/vehicle-card/vehicle-readings';
import { formatTimeOrDate } from '@app/services/dates';
import { VehiclePlaceComponent } from '@app/components/vehicle-card/vehicle-place.component';
import { VehicleSignsComponent } from '@app/components/vehicle-card/vehicle-signs.component';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';

/** If a vehicle sends nothing for this many milliseconds, its card shows the time of the last message. */
const reportTimeout = 20 * 60_000;

/** Vehicle card for the grid on phones. Also used at the top of the detail page. */
@Component({
  selector: 'app-gridview-card',
  host: { class: 'panel' },
  imports: [DistancePipe, ModelStatusComponent, VehicleFactsComponent, VehiclePlaceComponent, VehicleSignsComponent],
  templateUrl: './gridview-card.component.html',
  styleUrl: './gridview-card.component.css',
})
export class GridviewCardComponent {
  private readonly fleet = inject(LiveFleet);

  readonly commonData = input.required<LiveRecord>();
  /** Screen that shows the card. All screens except the grid ("gridview") also show detailed readings. */
  readonly pageName = input('gridview');
  readonly temperatureView = input(false);

  protected readonly outline = computed(() => getVehicleOutline(this.commonData().icon));
  protected readonly color = computed(() => statusColor[this.commonData().status]);
  protected readonly status = computed(() => formatStatus(this.commonData()));
  protected readonly lastUpdate = computed(() => formatTimeOrDate(this.commonData().lastUpdDate, today()));
  protected readonly signalBars = computed(() => signalBars(this.commonData()));
  private readonly temperatureLimits = createTemperatureLimits(this.commonData, this.temperatureView);
  protected readonly temperatures = computed(() => getTemperatures(this.commonData(), this.temperatureLimits()));

  /** Time of the vehicle's last message; `undefined` if the message is more recent than `reportTimeout`. */
  protected readonly lastReportTime = signal<string | undefined>(undefined);

  constructor() {
    // Each live message changes `commonData`, which restarts the timeout.
    effect(onCleanup => {
      const reportTime = dateTime(this.fleet.getVehicleTime(this.commonData().vin));
      this.lastReportTime.set(undefined);
      const timer = setTimeout(() => this.lastReportTime.set(reportTime), reportTimeout);
      onCleanup(() => clearTimeout(timer));
    });
  }
}
