import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { latest } from '@app/services/latest';
import { Server } from '@app/services/server/server';
import { BatchLine, lineColumns, linesOf } from '../renewal-batch';

/** The cards of a renewal batch. */
@Component({
  selector: 'app-details',
  imports: [ListPage],
  template: `<app-list-page popup [heading]="'Renewal batch ' + value()" [of]="lines" />`,
})
export class DetailsComponent {
  private readonly server = inject(Server);

  /** The batch's RSU number. */
  readonly value = input.required<string>();

  protected readonly lines: Table<BatchLine> = {
    rows: latest(() => this.server.list<BatchLine>(linesOf(this.value())), []),
    none: 'No cards',
    empty: { text: '--', also: [0] },
    columns: lineColumns,
  };
}
