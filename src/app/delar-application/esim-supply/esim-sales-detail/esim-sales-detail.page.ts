import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { findRows } from '../../shared/find-rows';
import { SearchEntryComponent } from '../../shared/search-entry.component';
import { Delivery, deliveryExport } from './deliveries';
import { EsimAddSaleComponent } from './esim-add-sale.component';
import { EsimPrintPopupComponent } from './esim-print-popup.component';
import { EsimViewSerialDeatilsComponent } from './esim-view-serial-deatils.component';

/** The deliveries of boxes to dealers. The delivery of one device is found by its IMEI. */
@Component({
  selector: 'app-esim-sales-detail',
  imports: [IonButton, ListPage, SearchEntryComponent],
  template: `
    <app-list-page heading="eSIM deliveries" [of]="table">
      <app-search-entry search [(text)]="imei" (sent)="search()">
        @if (found()) {
          <ion-button class="tool" fill="outline" (click)="clear()">Clear</ion-button>
        }
      </app-search-entry>
    </app-list-page>
  `,
})
export class EsimSalesDetailPage {
  private readonly find = findRows();
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  protected readonly deliveries = latest(
    () => this.server.list<Delivery>(get(openPaths.deliveries, { companyid: this.companyid })),
    [],
  );
  protected readonly imei = signal('');
  /** The deliveries of one device, in place of all. */
  protected readonly found = signal<readonly Delivery[] | undefined>(undefined);

  protected readonly table: Table<Delivery> = {
    rows: () => this.found() ?? this.deliveries,
    empty: { text: '----' },
    columns: [
      { field: 'invoiceno', title: 'Invoice No', width: 130 },
      { field: 'saledistributor', title: 'Sales Distributor', width: 130 },
      { field: 'saledate', title: 'Sales Date', width: 130, kind: 'date' },
      { field: 'slotno', title: 'Slot No', width: 130, kind: 'number' },
      { field: 'totalbox', title: 'Total Box', width: 130, kind: 'number' },
      { field: 'totalquantity', title: 'Sales Quantity', width: 130, kind: 'number' },
      { field: 'createdby', title: 'Created by', width: 130 },
      {
        button: 'View Detail',
        title: 'View Detail',
        press: value => this.popups.open(EsimViewSerialDeatilsComponent, { value }),
      },
      { button: 'Print', title: 'Print', press: value => this.popups.open(EsimPrintPopupComponent, { value }) },
    ],
    actions: [{ label: 'Add delivery', icon: 'add-outline', main: true, run: () => this.add() }],
    exports: deliveryExport,
  };

  protected async search() {
    const request = get('/esim/getEsimSalesBoximei', { imei: this.imei() });
    const deliveries = await this.find<Delivery>(request, 'Invalid IMEI Number');
    if (deliveries?.length) this.found.set(deliveries);
  }

  protected clear() {
    this.imei.set('');
    this.found.set(undefined);
    this.deliveries.reload();
  }

  private async add() {
    if (await this.popups.open(EsimAddSaleComponent)) this.clear();
  }
}
