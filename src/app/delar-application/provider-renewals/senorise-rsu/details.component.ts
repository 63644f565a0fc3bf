import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { BatchLine, batchLineColumns, buildBatchLinesRequest } from '../renewal-batch';

/** Popup that lists the cards in a renewal batch. */
@Component({
  selector: 'app-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="Renewal batch {{ batchNumber() }}" [table]="lines" />`,
})
export class DetailsComponent {
  /** The batch's RSU number. */
  readonly value = input.required<string>();
  protected readonly batchNumber = this.value;

  protected readonly lines: Table<BatchLine> = {
    rows: listResource<BatchLine>(() => buildBatchLinesRequest(this.batchNumber())),
    emptyMessage: 'No cards',
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: batchLineColumns,
  };
}
