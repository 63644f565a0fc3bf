import { Component, computed, effect, inject, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { MissingPartComponent } from '@app/blocks/missing-part/missing-part.component';
import { Addresses } from '@app/services/server/addresses';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { today } from '@app/services/today';
import { UnderWay } from '@app/services/under-way';
import { hasCards, VehicleList } from '../vehicle-list';
import { NoVehiclesComponent } from './no-vehicles.component';
import { SidePanelComponent } from './side-panel.component';
import { StatusBarComponent } from './status-bar.component';
import { VehicleCardsComponent } from './vehicle-cards.component';
import { vehicleColumns } from './vehicle-columns';

/** The vehicles: on phones as cards, on desktops as a table with the chosen one beside it. */
@Component({
  selector: 'app-vtsgrid',
  imports: [
    DataGridComponent,
    IonIcon,
    MissingPartComponent,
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
  private readonly chosen = inject(ChosenVehicle);
  protected readonly fleet = inject(LiveFleet);
  protected readonly list = inject(VehicleList);
  private readonly underWay = inject(UnderWay);

  protected readonly hasCards = hasCards();

  protected readonly chosenVehicle = computed(() => this.list.record(this.chosen.vin()));
  protected readonly columns = computed(() => {
    // The grid draws a cell anew when its vehicle reports, or with all the others.
    today();
    return vehicleColumns(
      this.list.showsTemperatures(),
      this.list.sortedBy(),
      vehicle => void this.findAddress(vehicle),
    );
  });

  constructor() {
    // Beside the table there is always a vehicle. The user's own choice stays as long as the fleet has it, or until a
    // search has found another.
    effect(() => {
      const [first, ...others] = this.list.shown();
      const isFound = !!this.list.search() && !others.length;
      if (!this.hasCards && first && (isFound || !untracked(this.chosenVehicle))) this.choose(first);
    });
  }

  protected choose(vehicle: LiveRecord | undefined) {
    if (vehicle && vehicle.vin !== this.chosen.vin()) this.chosen.choose(vehicle);
  }

  private async findAddress(vehicle: LiveRecord) {
    if (vehicle.location) return;
    const location = await this.underWay.follow(this.addresses.at(vehicle.latitude, vehicle.longitude));
    if (location) this.fleet.locate(vehicle, location);
  }
}
