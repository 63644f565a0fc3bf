import { Component, computed, inject, input } from '@angular/core';
import { map } from 'rxjs';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table, genericTable } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { serverResource, mapResource } from '@app/services/server-resource';
import { CommentComponent } from '../../shared/cards/comment.component';
import { buildMonthlyColumns, buildNumberedLists, monthlySummaryPaths, MonthlySummary } from './dashboard-lists';

/**
 * Shows a list of pending service requests or an invoice summary. This component also opens itself in a popup to show
 * the comments on a request.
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

  /**
   * The dealer whose requests we list. Nothing loads without a dealer, not even the summaries that cover all dealers.
   */
  readonly dealer = input<string | undefined>('');
  /** Selects one of the `numberedLists`, from 1 to 5. Takes precedence over `tab`. */
  readonly grid = input<number | string>('');
  /** The monthly summary to show: "renewal", "topup", "extend" or "bsnl". */
  readonly tab = input('');
  /** The comments to show in the popup, as a JSON-encoded array. */
  readonly value = input('');
  readonly popHeader = input('');

  private readonly numberedLists = buildNumberedLists({
    button: 'Comments',
    onClick: ({ comment }) => void this.popups.open(DashboardgridComponent, { value: comment, popHeader: 'enable' }),
  });
  private readonly selectedNumberedList = computed(() => this.numberedLists[this.grid()]);
  private readonly loadedData = serverResource<{ month?: string[] | null; data?: object[] }>(
    () => this.loadSelectedList(),
    {},
  );
  private readonly rows = mapResource(this.loadedData, ({ data = [] }) => data);

  protected readonly table = computed((): Table<object> => ({
    ...(this.selectedNumberedList() ?? genericTable({ columns: buildMonthlyColumns(this.loadedData.value()) })),
    rows: this.rows,
    prompt: 'Choose a dealer to see the devices.',
    emptyCells: { text: '--', alsoEmpty: [0] },
  }));

  private loadSelectedList() {
    const dealer = this.dealer();
    if (!dealer) return undefined;

    const numberedList = this.selectedNumberedList();
    if (numberedList) {
      const rows = this.server.loadList(numberedList.buildRequest(dealer));
      // Wrap the rows in `data` to match the monthly summaries.
      return rows.pipe(map(data => data && { data }));
    }

    const monthlySummaryPath = monthlySummaryPaths[this.tab()];
    if (!monthlySummaryPath) return undefined;
    return this.server.loadRecordWithList<MonthlySummary>(get(monthlySummaryPath), 'data');
  }
}
