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
  isSubDealerStock,
  buildStockRequest,
  stockColumns,
  StockRecord,
} from './details.component';

type SubDealerStock = DealerStock & Pick<SubDealer, 'id'>;

/**
 * Lists the current dealer's sub-dealers with their device counts. "Details" shows the same counts for the dealers
 * below one of these sub-dealers.
 */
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
    rows: serverResource(() => this.loadSubDealerStock(), []),
    emptyCells: { text: '0' },
    columns: [
      ...stockColumns,
      { button: 'Details', onClick: dealer => this.popups.open(DetailsComponent, { value: dealer }) },
    ],
    exports: [excelFile('Dealer Stock List')],
  };

  private loadSubDealerStock() {
    const { companyId, companySuffix } = this.dealer;
    const stock = this.server.loadList<StockRecord>(buildStockRequest(companyId, companySuffix));
    return forkJoin([this.dealerLists.loadSubDealers(), stock]).pipe(
      map(([dealers, records]) => {
        const hasFailed = !dealers || !records;
        return hasFailed ? null : addDeviceCounts(dealers, records.filter(isSubDealerStock));
      }),
    );
  }
}

const unknownCounts = { TotalDevices: '–', Stocks: '–', Online: '–', Offline: '–', Expiry: '–' };

/** Adds device counts to the dealers. We match them by name, so dealers who share a name don't get any counts. */
function addDeviceCounts(dealers: readonly SubDealer[], stock: readonly DealerStock[]): SubDealerStock[] {
  const stockByName = new Map(stock.map(record => [record.DealerName, record]));
  const sharedNames = new Set([
    ...findDuplicates(dealers.map(({ name }) => name)),
    ...findDuplicates(stock.map(({ DealerName }) => DealerName)),
  ]);
  return dealers.map(({ id, name }) => {
    const counts = sharedNames.has(name) ? undefined : stockByName.get(name);
    return { id, DealerName: name, ...(counts ?? unknownCounts) };
  });
}

function findDuplicates(names: readonly string[]) {
  const sortedNames = names.toSorted();
  return sortedNames.filter((name, i) => name === sortedNames[i - 1]);
}
