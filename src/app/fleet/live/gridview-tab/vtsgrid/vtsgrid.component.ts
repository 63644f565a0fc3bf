import { Component, computed, effect, inject, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { ChunkErrorComponent } from '@app/blocks/chunk-error/chunk-error.component';
import { Addresses } from '@app/services/server/addresses';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { today } from '@app/services/today';
import { Progress } from '@app/services/progress';
import { isCardView, VehicleList } from '../vehicle-list';
import { NoVehiclesComponent } from './no-vehicles.component';
import { SidePanelComponent } from './side-panel.component';
import { StatusBarComponent } from './status-bar.component';
import { VehicleCardsComponent } from './vehicle-cards.component';
import { buildVehicleColumns } from './vehicle-columns';

/**
 * Shows the vehicles as cards on phones and in some editions, and otherwise as a table with the selected vehicle beside
 * it.
 */
@Component({
  selector: 'app-vtsgrid',
  imports: [
    DataGridComponent,
    IonIcon,
    ChunkErrorComponent,
    NoVehiclesComponent,
    SidePanelComponent,
    StatusBarComponent,
    VehicleCardsComponent,
  ],
  templateUrl: './vtsgrid.component.html',
  styleUrl: './vtsgrid.component.css',
})
export class VtsgridComponent {
  private readonly addresses = inject(Addresses);
  private readonly selectedVehicle = inject(SelectedVehicle);
  protected readonly fleet = inject(LiveFleet);
  protected readonly list = inject(VehicleList);
  private readonly progress = inject(Progress);

  protected readonly isCardView = isCardView;

  protected readonly currentVehicle = computed(() => this.list.findVehicle(this.selectedVehicle.vin()));
  protected readonly columns = computed(() => {
    // Rebuild the columns at midnight so that the grid renders all cells again. Yesterday's reports then show a date
    // instead of a time.
    today();
    return buildVehicleColumns({
      showsTemperatures: this.list.showsTemperatures(),
      sortKey: this.list.sortedBy(),
      loadAddress: vehicle => void this.loadAddress(vehicle),
    });
  });

  constructor() {
    // The side panel should always show a vehicle. Select the first one if none is selected, if the selected vehicle
    // has left the fleet, or if a search has exactly one result.
    effect(() => {
      const vehicles = this.list.shownVehicles();
      const isOnlyResult = !!this.list.searchText() && vehicles.length === 1;
      const mustSelect = isOnlyResult || !untracked(this.currentVehicle);
      if (!this.isCardView() && vehicles.length && mustSelect) this.selectVehicle(vehicles[0]);
    });
  }

  protected selectVehicle(vehicle: LiveRecord | undefined) {
    if (vehicle && vehicle.vin !== this.selectedVehicle.vin()) this.selectedVehicle.select(vehicle);
  }

  private async loadAddress(vehicle: LiveRecord) {
    if (vehicle.location) return;
    const location = await this.progress.track(
      this.addresses.findAddressOrCoordinates(vehicle.latitude, vehicle.longitude),
    );
    if (location) this.fleet.setAddress(vehicle, location);
  }
}
