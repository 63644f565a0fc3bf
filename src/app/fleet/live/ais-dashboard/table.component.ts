import { Component, input } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { formatStatus } from '@app/components/vehicle-card/vehicle-readings';
import { roundToOneDecimal } from '@app/services/distance';
import { LiveRecord } from '@app/services/live/live-record';

/** Popup that lists the vehicles behind a chart column. */
@Component({
  selector: 'app-table',
  imports: [DataGridComponent, PopupComponent],
  template: `
    <app-popup size="large" [heading]="heading()">
      <app-data-grid [rows]="vehicles()" [columns]="columns" />
    </app-popup>
  `,
  styles: `
    app-data-grid {
      flex: none;
      height: min(480px, 64vh);
    }
  `,
})
export class TableComponent {
  readonly heading = input('Vehicles');
  readonly vehicles = input<LiveRecord[]>([]);

  protected readonly columns: Column<LiveRecord>[] = [
    { field: 'plateNo', title: 'Vehicle' },
    { field: 'status', title: 'Status', text: formatStatus },
    { field: 'speed', title: 'km/h', kind: 'number' },
    { field: 'odometer', title: 'Odometer (km)', kind: 'number', text: ({ odometer }) => roundToOneDecimal(odometer) },
    { field: 'lastUpdDate', title: 'Last report', kind: 'date' },
  ];
}
