import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { createFleetVehicleTable } from './fleet-vehicles';

/** The company's vehicles as cards, for phones. */
@Component({
  selector: 'app-manage-fleet-card',
  imports: [ListPage],
  template: `<app-list-page heading="Vehicles" [table]="table" />`,
})
export class ManageFleetCardComponent {
  protected readonly table = createFleetVehicleTable();
}
