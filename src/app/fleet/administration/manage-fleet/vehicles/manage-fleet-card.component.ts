import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { Table } from '@app/blocks/list-page/table';
import { vehicleColumns, vehicleSection } from './vehicle-list';

/** The company's vehicles on a phone. */
@Component({
  selector: 'app-manage-fleet-card',
  imports: [ListPage],
  template: `<app-list-page heading="Vehicles" [of]="table" />`,
})
export class ManageFleetCardComponent {
  protected readonly section = vehicleSection();

  protected readonly table: Table<FleetRow> = {
    rows: this.section.vehicles,
    none: 'No vehicles',
    columns: vehicleColumns,
    actions: this.section.actions,
    card: this.section.card,
  };
}
