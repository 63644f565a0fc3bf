import { Component, inject, input } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { DealerSession } from '@app/services/session/dealer-session';
import { listResource, mapResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { SubDealer } from '../../shared/dealers/dealer-lists';

/** A dealer's device counts, broken down by status. */
export interface DealerStock {
  DealerName: string;
  TotalDevices: number | string;
  Stocks: number | string;
  Online: number | string;
  Offline: number | string;
  Expiry: number | string;
}

/** The stock of a sub-dealer if `show` is "Yes", or the dealer's own stock if it's "No". */
export type StockRecord = DealerStock & { show: string };
export const isSubDealerStock = ({ show }: StockRecord) => show === 'Yes';

/**
 * Builds the request for the stock of a dealer and its sub-dealers. `companyId` is always the logged-in dealer's, even
 * if the suffix is a sub-dealer's.
 */
export const buildStockRequest = (companyId: string, dealerSuffix: SubDealer['id']) =>
  get('/global/getDealerStockList', { company: companyId, suffix: dealerSuffix });

export const stockColumns: FieldColumn<DealerStock>[] = [
  { field: 'DealerName', title: 'Dealer' },
  { field: 'TotalDevices', title: 'Total Devices', kind: 'number' },
  { field: 'Stocks', title: 'Stocks', kind: 'number' },
  { field: 'Online', title: 'Online', kind: 'number' },
  { field: 'Offline', title: 'Offline', kind: 'number' },
  { field: 'Expiry', title: 'Expiry', kind: 'number' },
];

/** Shows the stock of a dealer's sub-dealers, followed by the dealer's own stock. */
@Component({
  selector: 'app-details',
  imports: [ListPage],
  template: `<app-list-page popup [heading]="dealer().DealerName" [table]="dealers" />`,
})
export class DetailsComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly value = input.required<{ id: SubDealer['id']; DealerName: string }>();
  protected readonly dealer = this.value;

  private readonly stock = listResource<StockRecord>(() => buildStockRequest(this.companyId, this.dealer().id));

  protected readonly dealers: Table<DealerStock> = {
    rows: mapResource(this.stock, records => records.filter(isSubDealerStock)),
    totals: () => this.stock.value().findLast(({ show }) => show === 'No'),
    emptyMessage: 'No sub-dealers',
    emptyCells: { text: '0' },
    columns: stockColumns,
    exports: [excelFile('Dealer Stock List')],
  };
}
