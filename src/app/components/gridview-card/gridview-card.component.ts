import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { ModelStatusComponent } from '@app/components/model-status/model-status.component';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { createTemperatureLimits } from '@app/components/vehicle-card/temperature-limits';
import { dateTime, signalBars, statusWord, temperatures } from '@app/components/vehicle-card/vehicle-readings';
import { formatTimeOrDate } from '@app/services/dates';
import { VehiclePlaceComponent } from '@app/components/vehicle-card/vehicle-place.component';
import { VehicleSignsComponent } from '@app/components/vehicle-card/vehicle-signs.component';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { outlineOf, statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';

const silence = 1_200_000;

/** One vehicle on a phone. */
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
  /** The screen that shows the card: those that follow a single vehicle get more facts. */
  readonly pageName = input('gridview');
  readonly temperatureView = input(false);

  protected readonly outline = computed(() => outlineOf(this.commonData().icon));
  protected readonly color = computed(() => statusColor[this.commonData().status]);
  protected readonly status = computed(() => statusWord(this.commonData()));
  protected readonly lastUpdate = computed(() => formatTimeOrDate(this.commonData().lastUpdDate, today()));
  protected readonly signalBars = computed(() => signalBars(this.commonData()));
  private readonly limits = createTemperatureLimits(this.commonData, this.temperatureView);
  protected readonly temperatures = computed(() => temperatures(this.commonData(), this.limits()));

  /** Set when nothing was heard of the vehicle for twenty minutes. */
  protected readonly silentSince = signal<string | undefined>(undefined);

  constructor() {
    effect(leave => {
      const heard = dateTime(this.fleet.now(this.commonData().vin));
      this.silentSince.set(undefined);
      const timer = setTimeout(() => this.silentSince.set(heard), silence);
      leave(() => clearTimeout(timer));
    });
  }
}
