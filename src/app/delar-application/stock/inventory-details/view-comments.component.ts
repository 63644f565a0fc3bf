import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { IccidDetail } from '../stock';

export interface Comment {
  date: string;
  userid: string;
  comment: string;
}

@Component({
  selector: 'app-view-comments',
  imports: [ListPage],
  template: `<app-list-page popup heading="Comments on {{ value().imeino }}" [table]="comments" />`,
})
export class ViewCommentsComponent {
  readonly value = input.required<IccidDetail>();

  protected readonly comments: Table<Comment> = {
    rows: listResource<Comment>(() => get(serverPaths.iccidComments, { imeino: this.value().imeino })),
    columns: [
      { field: 'date', title: 'Date', kind: 'date' },
      { field: 'userid', title: 'By' },
      { field: 'comment', title: 'Comment', multiline: true },
    ],
  };
}
