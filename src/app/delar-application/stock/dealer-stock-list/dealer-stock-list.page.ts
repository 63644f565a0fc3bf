import { Component, inject } from '@angular/core';
import { forkJoin, map } from 'rxjs';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { DealerSession } from '@app/services/session/dealer-session';
import { serverResource } from '@app/services/server-resource';
import { Server } from '@app/services/server/server';
import { DealerLists, SubDealer } from '../../shared/dealers/dealer-lists';
import {
  DealerStock,
  DetailsComponent,
  isRow,
  buildStockRequest,
  stockColumns,
  StockRecord,
} from './details.component';

type SubDealerStock = DealerStock & Pick<SubDealer, 'id'>;

/** Lists the dealers below this one with their device counts. Each opens the dealers below it. */
@Component({
  selector: 'app-dealer-stock-list',
  imports: [ListPage],
  template: `<app-list-page heading="Dealer stock" [table]="dealers" />`,
})
export class DealerStockListPage {
  private readonly dealerLists = inject(DealerLists);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly dealers: Table<SubDealerStock> = {
    rows: serverResource(() => this.stock(), []),
    emptyCells: { text: '0' },
    columns: [...stockColumns, { button: 'Details', onClick: value => this.popups.open(DetailsComponent, { value }) }],
    exports: [excelFile('Dealer Stock List')],
  };

  private stock() {
    const stock = this.server.loadList<StockRecord>(buildStockRequest(this.dealer.companySuffix, this.dealer));
    return forkJoin([this.dealerLists.loadSubDealers(), stock]).pipe(
      map(([dealers, stock]) => dealers && stock && addDeviceCounts(dealers, stock.filter(isRow))),
    );
  }
}

const unknown = { TotalDevices: '–', Stocks: '–', Online: '–', Offline: '–', Expiry: '–' };

/** Adds the device counts to the dealers. The counts are matched by name, so dealers who share a name get none. */
function addDeviceCounts(dealers: readonly SubDealer[], stock: readonly DealerStock[]): SubDealerStock[] {
  const numbers = new Map(stock.map(record => [record.DealerName, record]));
  const names = [dealers.map(({ name }) => name), stock.map(({ DealerName }) => DealerName)];
  const shared = new Set(names.flatMap(repeated));
  return dealers.map(({ id, name }) => ({
    id,
    DealerName: name,
    ...((!shared.has(name) && numbers.get(name)) || unknown),
  }));
}

const repeated = (names: readonly string[]) => names.toSorted().filter((name, i, sorted) => name === sorted[i - 1]);
