import { Component, computed, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { parseDay, toIsoDate, getMonthRange } from '@app/services/dates';
import { serverResource, mapResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';
import { CardQuery, getInitialDealer } from '../../card-figures';
import { toFileColumns, RenewalYear, clearZeros, buildYearColumns, YearlyRenewals } from './renewal-years';

/**
 * Shows how many cards were renewed and how many are active, by year and provider. Used both in the card end dashboard
 * and as a page with its own route.
 */
@Component({
  selector: 'app-card-end-grid',
  imports: [ListPage],
  template: `<app-list-page heading="Renewals by year" [part]="!!dashboardQuery()" [table]="table()" />`,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class CardEndGridComponent {
  private readonly server = inject(Server);

  /** The dashboard's query, or `undefined` if this component is a page of its own. */
  readonly asked = input<CardQuery>();
  protected readonly dashboardQuery = this.asked;
  private readonly initialDealer = getInitialDealer();
  /** Fallback for when this component is a page of its own: the current month up to today. */
  private readonly defaultQuery = computed((): CardQuery => {
    const firstOfMonth = getMonthRange(parseDay(today())).from;
    return { dealer: this.initialDealer, fromdate: toIsoDate(firstOfMonth), todate: today() };
  });

  private readonly yearlyRenewals = serverResource<YearlyRenewals>(() => {
    const query = this.dashboardQuery() ?? this.defaultQuery();
    const request = get('/esim/getCurrentMonthRenewalCount', { ...query });
    return this.server.loadRecordWithList<YearlyRenewals>(request, 'data');
  }, {});
  private readonly rows = mapResource(this.yearlyRenewals, ({ data = [] }) => clearZeros(data));

  protected readonly table = computed((): Table<RenewalYear> => {
    const columns = buildYearColumns(this.yearlyRenewals.value());
    return {
      rows: this.rows,
      emptyMessage: 'No cards',
      emptyCells: { text: '--' },
      columns,
      exports: [
        {
          kind: 'sheet',
          title: 'Renewal_Analysis_Overall_Dashboard',
          sheetName: 'Renewal Analysis',
          fileColumns: toFileColumns(columns),
          emptyMessage: 'No Data Available For Export.',
        },
      ],
    };
  });
}
