import { Component } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { SimOrder, simOrderColumns, whitelistPaths } from '../../shared/cards/whitelisting';
import { createSimSearch, FoundSim } from '../sim-search';

/** Lists the orders placed with the provider for a SIM, along with their status. */
@Component({
  selector: 'app-whitelisting-details',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Whitelisting orders" [table]="table"
      ><app-search search [resource]="orders"
    /></app-list-page>
  `,
})
export class WhitelistingDetailsPage {
  protected readonly orders = createSimSearch<SimOrder>(whitelistPaths.orders);

  protected readonly table: Table<FoundSim<SimOrder>> = {
    rows: this.orders,
    prompt: 'Search for a SIM to see its orders.',
    columns: simOrderColumns,
    exports: [{ ...excelFile('WhitelistingDetails'), emptyMessage: 'No Data to Download' }],
  };
}
