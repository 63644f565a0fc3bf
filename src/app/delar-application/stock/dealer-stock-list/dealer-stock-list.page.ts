import { Component, inject } from '@angular/core';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { DealerSession } from '@app/services/session/dealer-session';
import { listed } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { DealerStock, DetailsComponent, stockColumns } from './details.component';

export interface SubDealerStock extends DealerStock {
  /** The dealer's suffix. */
  id: string;
}

/** The dealers below this one, with the numbers of their devices; behind each, the dealers below that one. */
@Component({
  selector: 'app-dealer-stock-list',
  imports: [ListPage],
  template: `<app-list-page heading="Dealer stock" [of]="dealers" />`,
})
export class DealerStockListPage {
  private readonly popups = inject(Popups);
  private readonly suffix = inject(DealerSession).dealer.companySuffix;

  protected readonly dealers: Table<SubDealerStock> = {
    rows: listed<SubDealerStock>(() => get(openPaths.dealerStock, { suffix: this.suffix })),
    empty: { text: '0' },
    columns: [...stockColumns, { button: 'Details', press: value => this.popups.open(DetailsComponent, { value }) }],
    exports: [sheet('Dealer Stock List')],
  };
}
