import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Delivery, deliveryExports } from './deliveries';
import { EsimAddSaleComponent } from './esim-add-sale.component';
import { EsimPrintPopupComponent } from './esim-print-popup.component';
import { EsimViewSerialDeatilsComponent } from './esim-view-serial-deatils.component';

/** Lists box deliveries to dealers. Searching for an IMEI shows which delivery that device came in. */
@Component({
  selector: 'app-esim-sales-detail',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="eSIM deliveries" [table]="table">
      <app-search search [resource]="deliveries" />
    </app-list-page>
  `,
})
export class EsimSalesDetailPage {
  private readonly popups = inject(Popups);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly deliveries = searchResource<Delivery, 'imei'>({
    fields: { imei: { label: 'IMEI', kind: 'number', required: true } },
    request: ({ imei }) => get('/esim/getEsimSalesBoximei', { imei }),
    fullListRequest: () => get(serverPaths.deliveries, { companyid: this.companyId }),
    nothingFoundMessage: 'Invalid IMEI Number',
    keepRowsUntil: 'resultsFound',
  });

  protected readonly table: Table<Delivery> = {
    rows: this.deliveries,
    emptyCells: { text: '----' },
    columns: [
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'saledistributor', title: 'Sales Distributor' },
      { field: 'saledate', title: 'Sales Date', kind: 'date' },
      { field: 'slotno', title: 'Slot No', kind: 'number' },
      { field: 'totalbox', title: 'Total Box', kind: 'number' },
      { field: 'totalquantity', title: 'Sales Quantity', kind: 'number' },
      { field: 'createdby', title: 'Created by' },
      {
        button: 'View Detail',
        title: 'View Detail',
        onClick: delivery => this.popups.open(EsimViewSerialDeatilsComponent, { value: delivery }),
      },
      {
        button: 'Print',
        title: 'Print',
        onClick: delivery => this.popups.open(EsimPrintPopupComponent, { value: delivery }),
      },
    ],
    actions: [{ label: 'Add delivery', icon: 'add-outline', primary: true, run: () => this.addDelivery() }],
    exports: deliveryExports,
  };

  private async addDelivery() {
    const isSaved = await this.popups.open(EsimAddSaleComponent);
    if (isSaved) this.deliveries.clear();
  }
}
