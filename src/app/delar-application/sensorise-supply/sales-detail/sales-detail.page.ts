import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { AddSaleComponent } from './add-sale.component';
import { ViewSerialdetailComponent } from './view-serialdetail.component';

export interface ProviderSale {
  invoiceno: string;
  saledistributor: string;
  saledate: string;
  totalquantity: string;
}

/** Lists sales of boxes to dealers. The devices inside have SIM cards from the provider Sensorise. */
@Component({
  selector: 'app-sales-detail',
  imports: [ListPage],
  template: `<app-list-page heading="Provider box sales" [table]="table" />`,
})
export class SalesDetailPage {
  private readonly popups = inject(Popups);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly sales = listResource<ProviderSale>(() =>
    get('/sensorise/getSensoriseSalesAll', { companyid: this.companyId }),
  );

  protected readonly table: Table<ProviderSale> = {
    rows: this.sales,
    columns: [
      { field: 'invoiceno', title: 'Invoice Number' },
      { field: 'saledistributor', title: 'Sales Distributor' },
      { field: 'saledate', title: 'Sales Date', kind: 'date' },
      { field: 'totalquantity', title: 'Sales Quantity', kind: 'number' },
      {
        button: 'View Detail',
        title: 'View Detail',
        onClick: ({ invoiceno }) => this.popups.open(ViewSerialdetailComponent, { value: invoiceno }),
      },
    ],
    actions: [{ label: 'Add sale', icon: 'add-outline', primary: true, run: () => this.addSale() }],
  };

  private async addSale() {
    await this.popups.open(AddSaleComponent);
    this.sales.reload();
  }
}
