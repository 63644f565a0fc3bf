import { Component, computed, inject, input } from '@angular/core';
import { map } from 'rxjs';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table, genericTable } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { serverResource, mapResource } from '@app/services/server-resource';
import { CommentComponent } from '../../shared/cards/comment.component';
import { fixedLists, monthlyColumns, monthlyLists, MonthlySummary } from './dashboard-lists';

/**
 * Shows one of the lists of pending requests or invoices. To show the comments on a request, the component opens itself
 * in a popup.
 */
@Component({
  selector: 'app-dashboardgrid',
  imports: [CommentComponent, ListPage],
  template: `
    @if (popHeader() === 'enable') {
      <app-comment heading="Comments" [value]="{ comment: value() }" />
    } @else {
      <app-list-page heading="eSIM home" [table]="table()">
        <ng-content ngProjectAs="[search]" />
      </app-list-page>
    }
  `,
  styles: `
    app-comment {
      display: contents;
    }
  `,
})
export class DashboardgridComponent {
  private readonly server = inject(Server);
  private readonly popups = inject(Popups);

  /** The dealer whose requests are listed. Without a dealer nothing loads, not even the summaries of all dealers. */
  readonly dealer = input<string | undefined>('');
  /** Number of a list in `fixedLists`, from 1 to 5. Takes precedence over `tab`. */
  readonly grid = input<number | string>('');
  /** The monthly summary to show: "renewal", "topup", "extend" or "bsnl". */
  readonly tab = input('');
  /** The comments to show in the popup, as a JSON array in a string. */
  readonly value = input('');
  readonly popHeader = input('');

  private readonly lists = fixedLists({
    button: 'Comments',
    onClick: ({ comment }) => void this.popups.open(DashboardgridComponent, { value: comment, popHeader: 'enable' }),
  });
  private readonly fixed = computed(() => this.lists[this.grid()]);
  private readonly answer = serverResource<{ month?: string[] | null; data?: object[] }>(() => this.load(), {});

  private readonly rows = mapResource(this.answer, ({ data = [] }) => data);

  protected readonly table = computed((): Table<object> => ({
    ...(this.fixed() ?? genericTable({ columns: monthlyColumns(this.answer.value()) })),
    rows: this.rows,
    prompt: 'Choose a dealer to see the devices.',
    emptyCells: { text: '--', alsoEmpty: [0] },
  }));

  private load() {
    const dealer = this.dealer();
    const fixed = this.fixed();
    const monthly = monthlyLists[this.tab()];
    if (dealer && fixed) {
      const { path, ofDealer } = fixed;
      const rows = this.server.loadList(get(path, ofDealer && { ...ofDealer, dealer }));
      return rows.pipe(map(data => data && { data }));
    }
    return dealer && monthly ? this.server.loadRecordWithList<MonthlySummary>(get(monthly), 'data') : undefined;
  }
}
