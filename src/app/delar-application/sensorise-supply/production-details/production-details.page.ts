import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { AddProductionComponent } from './add-production.component';
import { ViewProductionComponent } from './view-production.component';
import { missingValueDashes } from '../empty-cells';

export interface ProviderBox {
  serialno: string;
  qty: number;
  date: string;
}

/** Lists the boxes of devices that use the provider's SIM cards. */
@Component({
  selector: 'app-production-details',
  imports: [ListPage],
  template: `<app-list-page heading="Provider boxes" [table]="table" />`,
})
export class ProductionDetailsPage {
  private readonly popups = inject(Popups);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly boxes = listResource<ProviderBox>(() =>
    get('/sensorise/getSensoriseProductionAll', { companyid: this.companyId }),
  );

  protected readonly table: Table<ProviderBox> = {
    rows: this.boxes,
    key: 'serialno',
    emptyCells: missingValueDashes,
    columns: [
      { field: 'serialno', title: 'Serial Number' },
      { field: 'qty', title: 'Quantity', kind: 'number' },
      { field: 'date', title: 'Date', kind: 'date' },
      {
        button: 'View Detail',
        title: 'View Detail',
        onClick: ({ serialno }) => this.popups.open(ViewProductionComponent, { value: serialno }),
      },
    ],
    actions: [{ label: 'Add box', icon: 'add-outline', primary: true, run: () => this.addBox() }],
  };

  private async addBox() {
    await this.popups.open(AddProductionComponent);
    this.boxes.reload();
  }
}
