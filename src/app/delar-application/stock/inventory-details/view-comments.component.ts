import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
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
  template: `<app-list-page popup heading="Comments on {{ value().imeino }}" [of]="comments" />`,
})
export class ViewCommentsComponent {
  readonly value = input.required<IccidDetail>();

  protected readonly comments: Table<Comment> = {
    rows: listed<Comment>(() => get(openPaths.iccidComments, { imeino: this.value().imeino })),
    columns: [
      { field: 'date', title: 'Date', kind: 'date' },
      { field: 'userid', title: 'By' },
      { field: 'comment', title: 'Comment', lines: true },
    ],
  };
}
