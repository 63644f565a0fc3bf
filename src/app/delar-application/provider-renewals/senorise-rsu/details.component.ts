import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { BatchLine, batchLineColumns, buildBatchLinesRequest } from '../renewal-batch';

/** The cards of a renewal batch. */
@Component({
  selector: 'app-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="Renewal batch {{ value() }}" [table]="lines" />`,
})
export class DetailsComponent {
  /** The batch's RSU number. */
  readonly value = input.required<string>();

  protected readonly lines: Table<BatchLine> = {
    rows: listResource<BatchLine>(() => buildBatchLinesRequest(this.value())),
    emptyMessage: 'No cards',
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: batchLineColumns,
  };
}
