import { Component, inject } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { DataWhitelist, dataWhitelistColumns, whitelistPaths } from '../../shared/cards/whitelisting';
import { createSimSearch, FoundSim } from '../sim-search';
import { EditDetailComponent } from './edit-detail.component';

/** Shows which servers a SIM may send data to. To change them, users move the SIM to another whitelisting group. */
@Component({
  selector: 'app-whitelisting-data-details',
  imports: [ListPage, SearchComponent],
  template: `<app-list-page heading="Data whitelisting" [table]="table"
    ><app-search search [resource]="sims"
  /></app-list-page>`,
})
export class WhitelistingDataDetailsPage {
  private readonly popups = inject(Popups);

  protected readonly sims = createSimSearch<DataWhitelist>(whitelistPaths.data, { simcheck: 1 });

  protected readonly table: Table<FoundSim<DataWhitelist>> = {
    rows: this.sims,
    key: 'simno',
    prompt: 'Search for a SIM to see where it may send data.',
    columns: [
      ...dataWhitelistColumns,
      { button: 'Edit', title: 'Action', refreshRowsFirst: true, onClick: sim => void this.changeGroup(sim) },
    ],
    exports: [{ ...excelFile('Data Whitelisting Detail'), emptyMessage: 'No Data to Download' }],
  };

  private async changeGroup(sim: DataWhitelist) {
    await this.popups.open(EditDetailComponent, { rowData: sim });
    this.sims.reload();
  }
}
