import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { ModelStatusComponent } from '@app/components/model-status/model-status.component';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { signalBars, formatStatus, getTemperatures } from '@app/components/vehicle-card/vehicle-readings';
import { formatTimeOrDate } from '@app/services/dates';
import { VehiclePlaceComponent } from '@app/components/vehicle-card/vehicle-place.component';
import { VehicleSignsComponent } from '@app/components/vehicle-card/vehicle-signs.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { LiveRecord } from '@app/services/live/live-record';
import { getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';

/**
 * Vehicle card for desktops, laid out as a row so its columns line up with those of the cards around it. The map view
 * and live tracking also use it on phones.
 */
@Component({
  selector: 'app-grid-card-website',
  imports: [DistancePipe, ModelStatusComponent, VehicleFactsComponent, VehiclePlaceComponent, VehicleSignsComponent],
  templateUrl: './grid-card-website.component.html',
  styleUrl: './grid-card-website.component.css',
  host: { class: 'panel', '[class.chosen]': 'isHighlighted()' },
})
export class GridCardWebsiteComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);

  readonly commonData = input.required<LiveRecord>();
  /** Name of the screen that shows the card. Only the grid ("gridview") highlights the selected vehicle. */
  readonly pageName = input('gridview');
  readonly temperatureView = input(false);

  protected readonly isHighlighted = computed(
    () => this.pageName() === 'gridview' && this.selectedVehicle.vin() === this.commonData().vin,
  );
  protected readonly outline = computed(() => getVehicleOutline(this.commonData().icon));
  protected readonly color = computed(() => statusColor[this.commonData().status]);
  protected readonly status = computed(() => formatStatus(this.commonData()));
  protected readonly lastUpdate = computed(() => formatTimeOrDate(this.commonData().lastUpdDate, today()));
  protected readonly signalBars = computed(() => signalBars(this.commonData()));
  protected readonly temperatures = computed(() => getTemperatures(this.commonData()));

  /**
   * Whether the card shows detailed readings. They appear with the first record that has a `type`, as in live tracking,
   * and then stay. Refrigerated vehicles are the exception: their records never make the readings appear, and hide them
   * if the `type` is missing.
   */
  protected readonly showsFacts = linkedSignal<LiveRecord, boolean>({
    source: this.commonData,
    computation: ({ icon, type }, previous) => {
      const wereFactsShown = previous?.value ?? false;
      const isTracked = !!type;
      if (icon === 'REFRIGERATOR') return wereFactsShown && isTracked;
      return wereFactsShown || isTracked;
    },
  });
}
