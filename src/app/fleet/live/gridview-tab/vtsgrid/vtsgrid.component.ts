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
import { hasCards, VehicleList } from '../vehicle-list';
import { NoVehiclesComponent } from './no-vehicles.component';
import { SidePanelComponent } from './side-panel.component';
import { StatusBarComponent } from './status-bar.component';
import { VehicleCardsComponent } from './vehicle-cards.component';
import { vehicleColumns } from './vehicle-columns';

/** The vehicles as cards on phones. On desktops: as a table, with the selected vehicle beside it. */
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

  protected readonly hasCards = hasCards();

  protected readonly chosenVehicle = computed(() => this.list.record(this.selectedVehicle.vin()));
  protected readonly columns = computed(() => {
    // New columns make the grid render all cells again. At midnight, the dates in them change their format.
    today();
    return vehicleColumns(
      this.list.showsTemperatures(),
      this.list.sortedBy(),
      vehicle => void this.findAddress(vehicle),
    );
  });

  constructor() {
    // A vehicle is always selected beside the table. Select the first one if the selected vehicle has left the fleet,
    // or if a search has found exactly one vehicle.
    effect(() => {
      const [first, ...others] = this.list.shown();
      const isFound = !!this.list.search() && !others.length;
      if (!this.hasCards && first && (isFound || !untracked(this.chosenVehicle))) this.choose(first);
    });
  }

  protected choose(vehicle: LiveRecord | undefined) {
    if (vehicle && vehicle.vin !== this.selectedVehicle.vin()) this.selectedVehicle.select(vehicle);
  }

  private async findAddress(vehicle: LiveRecord) {
    if (vehicle.location) return;
    const location = await this.progress.track(
      this.addresses.addressOrCoordinates(vehicle.latitude, vehicle.longitude),
    );
    if (location) this.fleet.setAddress(vehicle, location);
  }
}
