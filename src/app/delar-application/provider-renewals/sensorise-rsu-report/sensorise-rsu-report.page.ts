import { Component } from '@angular/core';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { lookUp } from '@app/blocks/list-page/look-up';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { dayText } from '@app/services/dates';
import { get } from '@app/services/server/request';
import { today } from '@app/services/today';
import { BatchLine, lineColumns } from '../renewal-batch';

/** The cards that were sent for renewal on a day. */
@Component({
  selector: 'app-sensorise-rsu-report',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Renewal report" [of]="table">
      <app-search search [of]="lines" />
    </app-list-page>
  `,
})
export class SensoriseRsuReportPage {
  protected readonly lines = lookUp<BatchLine, 'rsudate'>({
    fields: { rsudate: { label: 'RSU date', kind: 'day', max: today, fresh: dayText, required: true } },
    request: ({ rsudate }) => get('/sensorise/getSensoriseRSUReport', { rsudate }),
    former: 'go',
  });

  protected readonly table: Table<BatchLine> = {
    rows: this.lines,
    first: 'Choose a day and press Search to see the cards that were sent for renewal.',
    none: 'No cards were sent for renewal on this day',
    empty: { text: '---', also: [0, ','] },
    columns: lineColumns,
    exports: [sheet<BatchLine>('Sensorise RSU Report', undefined, '')],
  };
}
