import { Component, computed, inject, input } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { LiveFleet } from '@app/services/live-fleet';
import { LiveRecord } from '@app/services/live-record';

/** The vehicles of one status, or all of them. */
@Component({
  selector: 'app-gridview-tab',
  imports: [DataGridComponent, PageComponent],
  template: `
    <app-page heading="Vehicles" fills>
      <app-data-grid [rows]="vehicles()" [columns]="columns" [loading]="!fleet.known()" />
    </app-page>
  `,
})
export class GridviewTabPage {
  protected readonly fleet = inject(LiveFleet);

  /** A status, or "All". */
  readonly type = input.required<string>();

  protected readonly vehicles = computed(() =>
    this.fleet.records().filter(({ status }) => this.type() === 'All' || status === this.type()),
  );

  protected readonly columns: Column<LiveRecord>[] = [
    { field: 'plateNo', title: 'Plate No' },
    { field: 'status', title: 'Status' },
    { field: 'speed', title: 'Speed (km/h)' },
    { field: 'odometer', title: 'Odometer (km)' },
    { field: 'lastUpdDate', title: 'Last update' },
    { field: 'location', title: 'Location' },
  ];
}
