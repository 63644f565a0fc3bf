import { Component, input } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { Request } from '@app/services/server/request';
import { DetailRow } from '../pending-kinds';

/** Shows the details of an approved invoice or bill. */
@Component({
  selector: 'app-view-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Details" [table]="details" />`,
})
export class ViewDetailsComponent {
  readonly value = input.required<Request>();
  private readonly detailsRequest = this.value;
  readonly columns = input.required<readonly FieldColumn<DetailRow>[]>();

  protected readonly details: Table<DetailRow> = {
    rows: listResource<DetailRow>(() => this.detailsRequest()),
    emptyCells: { text: '0' },
    columns: () => this.columns(),
  };
}
