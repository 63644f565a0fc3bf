import { Component, inject, input } from '@angular/core';
import { map } from 'rxjs';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { ViewSerialDetailsComponent } from './view-serial-details.component';

interface SoldBox {
  serialno: string;
}

/** Shows the boxes on an invoice. */
@Component({
  selector: 'app-view-serialdetail',
  imports: [ListPage],
  template: `<app-list-page popup heading="Invoice {{ invoiceNumber() }}" [table]="boxes" />`,
})
export class ViewSerialdetailComponent {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly value = input.required<string>();
  protected readonly invoiceNumber = this.value;

  protected readonly boxes: Table<SoldBox> = {
    rows: serverResource(() => this.loadBoxes(), []),
    columns: [
      { field: 'serialno', title: 'Serial Number' },
      {
        button: 'View Detail',
        title: 'View Detail',
        onClick: ({ serialno }) => this.popups.open(ViewSerialDetailsComponent, { value: serialno }),
      },
    ],
  };

  private loadBoxes() {
    const request = get('/sensorise/getInvoiceSerial', { companyid: this.companyId, invoiceno: this.invoiceNumber() });
    return this.server
      .loadChoicesByKey(request, 'serialno')
      .pipe(map(boxNumbers => boxNumbers && boxNumbers.map((serialno): SoldBox => ({ serialno }))));
  }
}
