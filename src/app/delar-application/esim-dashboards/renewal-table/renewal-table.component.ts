import { Component } from '@angular/core';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { FieldColumn } from '@app/blocks/data-grid/column';

type Renewal = Record<string, string>;

/** Titles of columns that stay empty for now, because this list doesn't load any data yet. */
const emptyColumnTitles = [
  'ICCID No',
  'Request date/time',
  'Sensorize SR No',
  'RSU Process',
  'RSU SR No',
  'SR Action',
  'Sensorise SR Status',
  'RSU SR Status',
  'Whitelisting Ticket No',
  'Validity Date',
  'Sim 1',
  'sim 2',
  'Final Status',
  'Download',
];

/** Mock-up of a renewal list that hasn't been built yet, with one sample row. */
@Component({
  selector: 'app-renewal-table',
  imports: [DataGridComponent],
  template: `<app-data-grid [rows]="rows" [columns]="columns" [emptyCells]="{ text: '' }" />`,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RenewalTableComponent {
  protected readonly rows: readonly Renewal[] = [{ plateNo: 'testing' }];
  protected readonly columns: readonly FieldColumn<Renewal>[] = [
    { field: 'plateNo', title: 'CR No' },
    ...emptyColumnTitles.map(title => ({ field: title, title })),
  ];
}
