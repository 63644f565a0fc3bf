import { Component } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { Table } from '@app/blocks/list-page/table';
import { vehicleColumns, vehicleSection } from './vehicle-list';

/** The company's vehicles. */
@Component({
  selector: 'app-manage-fleet-table',
  imports: [ListPage],
  template: `<app-list-page heading="Vehicles" [of]="table" />`,
})
export class ManageFleetTableComponent {
  protected readonly section = vehicleSection();

  protected readonly table: Table<FleetRow> = {
    rows: this.section.vehicles,
    none: 'No vehicles',
    empty: { text: '----No Data----', also: [0] },
    columns: vehicleColumns,
    actions: this.section.actions,
    exports: [sheet('Reports', vehicleColumns), pdf('Manage Fleets', vehicleColumns)],
    card: this.section.card,
  };
}
