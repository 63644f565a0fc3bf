import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerInvoiceKind, getInvoiceKindOptions } from './dealer-invoices';

export interface ReceivedPayment {
  invoiceno: string;
  receiveddate: string;
  receivedamount: string;
  createdby: string;
}

/** Lists the payments for an invoice. */
@Component({
  selector: 'app-view-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Details" [table]="payments" />`,
})
export class ViewDetailsComponent {
  readonly kind = input.required<DealerInvoiceKind>();
  readonly value = input.required<string>();
  private readonly invoiceNumber = this.value;

  protected readonly payments: Table<ReceivedPayment> = {
    rows: listResource<ReceivedPayment>(() =>
      get(getInvoiceKindOptions(this.kind()).paymentsPath, { invoiceno: this.invoiceNumber() }),
    ),
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: [
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'receiveddate', title: 'Received Date', kind: 'day' },
      { field: 'receivedamount', title: 'Paid Amount', kind: 'amount' },
      { field: 'createdby', title: 'Created by' },
    ],
  };
}
