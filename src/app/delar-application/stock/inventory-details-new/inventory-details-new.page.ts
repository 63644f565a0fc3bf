import { Component, inject } from '@angular/core';
import { ServerActions, anySuccess, removalOptions } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { GridExporter, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { serverResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { IccidDetail, Stock } from '../stock';

/**
 * Lists the company's devices along with their dealers. Users can export a single device or remove it from the
 * inventory.
 */
@Component({
  selector: 'app-inventory-details-new',
  imports: [ListPage],
  template: `<app-list-page heading="Inventory by dealer" [table]="table" />`,
})
export class InventoryDetailsNewPage {
  private readonly serverActions = inject(ServerActions);
  private readonly gridExporter = inject(GridExporter);
  private readonly stock = inject(Stock);

  protected readonly devices = serverResource(() => this.stock.loadInventory(), []);

  protected readonly columns: Column<IccidDetail>[] = [
    { field: 'imeino', title: 'Imei Number' },
    { field: 'simcardno1', title: 'Sim 1 Number' },
    { field: 'simcardno2', title: 'Sim 2 Number' },
    { field: 'vehiclenumber', title: 'Plate No' },
    { field: 'createddate', title: 'Created Date', kind: 'date' },
    { field: 'providername', title: 'Dealer Name' },
    { title: 'Download', button: 'Download', onClick: device => this.download(device) },
    { title: 'Remove', button: 'Remove', isDestructive: true, onClick: device => this.remove(device) },
  ];

  protected readonly table: Table<IccidDetail> = {
    rows: this.devices,
    key: 'imeino',
    emptyCells: { text: '---' },
    columns: this.columns,
  };

  private download(device: IccidDetail) {
    // Some servers send IMEIs as numbers.
    const fileName = String(device.imeino || 'Device');
    return this.gridExporter.export([device], this.columns, excelFile(fileName));
  }

  private async remove({ imeino, companyid }: IccidDetail) {
    const isRemoved = await this.serverActions.submit(post(serverPaths.iccidRemoval, { imeino, companyid }), {
      successResponse: anySuccess({ message: 'Removed Successfully' }),
      ...removalOptions,
      showMessageAs: 'toast',
    });
    if (isRemoved) this.devices.reload();
  }
}
