import { Component, computed, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { parseDay, isoDate, monthRange } from '@app/services/dates';
import { serverResource, mapResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';
import { Asked, ownCards } from '../../card-figures';
import { fileColumns, RenewalYear, withoutZeros, yearColumns, YearlyRenewals } from './renewal-years';

/**
 * Shows how many cards of each provider were renewed and how many are active, by year. Used in the dashboard of card
 * end dates and as a page with its own route.
 */
@Component({
  selector: 'app-card-end-grid',
  imports: [ListPage],
  template: `<app-list-page heading="Renewals by year" [part]="!!asked()" [table]="table()" />`,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class CardEndGridComponent {
  private readonly server = inject(Server);

  /** The dealer and the days that are selected in the dashboard; `undefined` if the component is a page of its own. */
  readonly asked = input<Asked>();
  private readonly own = ownCards();
  /** The selection if the component is a page of its own: the current month until today. */
  private readonly usual = computed((): Asked => {
    const fromdate = isoDate(monthRange(parseDay(today())).from);
    return { dealer: this.own, fromdate, todate: today() };
  });

  private readonly renewals = serverResource<YearlyRenewals>(() => {
    const asked = this.asked() ?? this.usual();
    return this.server.loadRecordWithList<YearlyRenewals>(
      get('/esim/getCurrentMonthRenewalCount', { ...asked }),
      'data',
    );
  }, {});
  private readonly rows = mapResource(this.renewals, ({ data = [] }) => withoutZeros(data));

  protected readonly table = computed((): Table<RenewalYear> => {
    const columns = yearColumns(this.renewals.value());
    return {
      rows: this.rows,
      emptyMessage: 'No cards',
      emptyCells: { text: '--' },
      columns,
      exports: [
        {
          kind: 'sheet',
          title: 'Renewal_Analysis_Overall_Dashboard',
          sheet: 'Renewal Analysis',
          columns: fileColumns(columns),
          whenEmpty: 'No Data Available For Export.',
        },
      ],
    };
  });
}
