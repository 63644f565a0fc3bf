import { Component } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { toIsoDate } from '@app/services/dates';
import { get } from '@app/services/server/request';
import { today } from '@app/services/today';
import { BatchLine, batchLineColumns } from '../renewal-batch';
import { missingValueDashes } from '../empty-cells';

/** Lists the SIM cards that were sent for renewal on a given day. */
@Component({
  selector: 'app-sensorise-rsu-report',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Renewal report" [table]="table">
      <app-search search [resource]="lines" />
    </app-list-page>
  `,
})
export class SensoriseRsuReportPage {
  protected readonly lines = searchResource<BatchLine, 'rsudate'>({
    fields: { rsudate: { label: 'RSU date', kind: 'day', max: today, defaultValue: toIsoDate, required: true } },
    request: ({ rsudate }) => get('/sensorise/getSensoriseRSUReport', { rsudate }),
    keepRowsUntil: 'searchStarts',
  });

  protected readonly table: Table<BatchLine> = {
    rows: this.lines,
    prompt: 'Choose a day and press Search to see the cards that were sent for renewal.',
    emptyMessage: 'No cards were sent for renewal on this day',
    emptyCells: missingValueDashes,
    columns: batchLineColumns,
    exports: [{ ...excelFile('Sensorise RSU Report'), skipIfEmpty: true }],
  };
}
