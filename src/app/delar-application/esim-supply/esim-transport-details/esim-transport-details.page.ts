import { Component, inject } from '@angular/core';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { StoredDocuments } from '../../shared/supply/stored-documents';
import { AddTransportDetailsComponent, Transport } from './add-transport-details.component';
import { loneComma } from '../../shared/lone-comma';

const emptyCells: EmptyCells = { text: '--', alsoEmpty: [0, loneComma] };

/** Lists device shipments to dealers. Users can add and edit shipments, and attach a document to each. */
@Component({
  selector: 'app-esim-transport-details',
  imports: [ListPage],
  template: `<app-list-page heading="eSIM transports" [table]="table" />`,
})
export class EsimTransportDetailsPage {
  private readonly documents = inject(StoredDocuments);
  private readonly popups = inject(Popups);

  protected readonly transports = listResource<Transport>(() => get('/esim/getAllEsimTrasnsportDetails'));

  protected readonly table: Table<Transport> = {
    rows: this.transports,
    key: 'id',
    deselectOnReload: true,
    emptyCells,
    columns: [
      { field: 'dealer', title: 'Dealer' },
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'transportno', title: 'Transport No', rowHeader: true },
      { field: 'transportdate', title: 'Transport Date', kind: 'day' },
      { field: 'transportamount', title: 'Transport Amount', kind: 'amount' },
      { field: 'createdby', title: 'Created by' },
      { button: 'Edit', refreshRowsFirst: true, onClick: transport => this.openTransportForm(transport) },
      { button: 'Download', onClick: ({ uploaddocument }) => this.documents.open(uploaddocument) },
    ],
    actions: [{ label: 'Add', icon: 'add-outline', primary: true, run: () => this.openTransportForm() }],
    exports: [excelFile('Device Transport Details')],
  };

  private async openTransportForm(transport?: Transport) {
    const isSaved = await this.popups.open(AddTransportDetailsComponent, { value: transport });
    if (isSaved) this.transports.reload();
  }
}
