import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { ModelStatusComponent } from '@app/components/model-status/model-status.component';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { signalBars, statusWord, temperatures } from '@app/components/vehicle-card/vehicle-readings';
import { formatTimeOrDate } from '@app/services/dates';
import { VehiclePlaceComponent } from '@app/components/vehicle-card/vehicle-place.component';
import { VehicleSignsComponent } from '@app/components/vehicle-card/vehicle-signs.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { LiveRecord } from '@app/services/live/live-record';
import { outlineOf, statusColor } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';

/** One vehicle on a desktop: a row whose columns stand beneath those of its neighbours. */
@Component({
  selector: 'app-grid-card-website',
  imports: [DistancePipe, ModelStatusComponent, VehicleFactsComponent, VehiclePlaceComponent, VehicleSignsComponent],
  templateUrl: './grid-card-website.component.html',
  styleUrl: './grid-card-website.component.css',
  host: { class: 'panel', '[class.chosen]': 'isChosen()' },
})
export class GridCardWebsiteComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);

  readonly commonData = input.required<LiveRecord>();
  /** The screen that shows the card: in the grid the chosen vehicle stands out. */
  readonly pageName = input('gridview');
  readonly temperatureView = input(false);

  protected readonly isChosen = computed(
    () => this.pageName() === 'gridview' && this.selectedVehicle.vin() === this.commonData().vin,
  );
  protected readonly outline = computed(() => outlineOf(this.commonData().icon));
  protected readonly color = computed(() => statusColor[this.commonData().status]);
  protected readonly status = computed(() => statusWord(this.commonData()));
  protected readonly lastUpdate = computed(() => formatTimeOrDate(this.commonData().lastUpdDate, today()));
  protected readonly signalBars = computed(() => signalBars(this.commonData()));
  protected readonly temperatures = computed(() => temperatures(this.commonData()));

  /** Whether the vehicle is followed or replayed, which asks for more facts. A cold store leaves it as it was. */
  protected readonly hasFacts = linkedSignal<LiveRecord, boolean>({
    source: this.commonData,
    computation: ({ icon, type }, before) => {
      if (icon !== 'REFRIGERATOR') return !!type || !!before?.value;
      return !!type && !!before?.value;
    },
  });
}
