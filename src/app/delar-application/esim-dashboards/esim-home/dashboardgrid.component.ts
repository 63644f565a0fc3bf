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

/** One of the lists of pending requests and of invoices; as a popup of itself, the comments on a request. */
@Component({
  selector: 'app-dashboardgrid',
  imports: [CommentComponent, ListPage],
  template: `
    @if (popHeader() === 'enable') {
      <app-comment heading="Comments" [value]="{ comment: value() }" />
    } @else {
      <app-list-page heading="eSIM home" [of]="table()">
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

  /** Nothing loads without one, though the summaries are those of all dealers. */
  readonly dealer = input<string | undefined>('');
  /** 1 to 5 choose a fixed list, which goes before `tab`. */
  readonly grid = input<number | string>('');
  /** "renewal", "topup", "extend" or "bsnl" choose a monthly summary. */
  readonly tab = input('');
  /** JSON text of the comments to show in the popup. */
  readonly value = input('');
  readonly popHeader = input('');

  private readonly lists = fixedLists({
    button: 'Comments',
    press: ({ comment }) => void this.popups.open(DashboardgridComponent, { value: comment, popHeader: 'enable' }),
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
      const rows = this.server.list(get(path, ofDealer && { ...ofDealer, dealer }));
      return rows.pipe(map(data => data && { data }));
    }
    return dealer && monthly ? this.server.recordWithList<MonthlySummary>(get(monthly), 'data') : undefined;
  }
}
