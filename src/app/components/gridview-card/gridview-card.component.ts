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

/** How long a card waits for a new report before it says "No report since …", in milliseconds. */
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
  /**
   * Name of the screen that shows the card. Everywhere except in the grid ("gridview"), the card includes detailed
   * readings.
   */
  readonly pageName = input('gridview');
  readonly temperatureView = input(false);

  protected readonly outline = computed(() => getVehicleOutline(this.commonData().icon));
  protected readonly color = computed(() => statusColor[this.commonData().status]);
  protected readonly status = computed(() => formatStatus(this.commonData()));
  protected readonly lastUpdate = computed(() => formatTimeOrDate(this.commonData().lastUpdDate, today()));
  protected readonly signalBars = computed(() => signalBars(this.commonData()));
  private readonly temperatureLimits = createTemperatureLimits(this.commonData, this.temperatureView);
  protected readonly temperatures = computed(() => getTemperatures(this.commonData(), this.temperatureLimits()));

  /**
   * The record of the vehicle's last report. While the whole fleet is silent or the live socket is down, the server
   * keeps sending us the same report in new records, which don't count.
   */
  private readonly lastReport = computed(() => this.commonData(), {
    equal: (a, b) => a.vin === b.vin && a.timeStamp === b.timeStamp && a.lastUpdDate === b.lastUpdDate,
  });
  /**
   * When this card last received a new report. Stays `undefined` until `reportTimeout` has passed without one. The
   * vehicle's own last report may be much older, so only show this time if `lastUpdate` is empty.
   */
  protected readonly silentSince = signal<string | undefined>(undefined);

  constructor() {
    // A new report changes `lastReport`, which reruns this effect and restarts the timeout.
    effect(onCleanup => {
      const reportTime = dateTime(this.fleet.getVehicleTime(this.lastReport().vin));
      this.silentSince.set(undefined);
      const timer = setTimeout(() => this.silentSince.set(reportTime), reportTimeout);
      onCleanup(() => clearTimeout(timer));
    });
  }
}
