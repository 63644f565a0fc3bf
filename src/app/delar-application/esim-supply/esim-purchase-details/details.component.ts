/*
 * Turns an invoice id into a list of payments with two requests in sequence: the first yields the
 * invoice number, the second the payments for that number. Both are part of one stream, so the
 * table's resource sees a single load.
 */
import { Component, inject, input } from '@angular/core';
import { of, switchMap } from 'rxjs';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { PurchaseBalance, buildBalanceRequest } from './purchase-invoices';

export interface PaidAmount {
  paiddate: string;
  paidamount: string;
  utrno: string;
  createdby: string;
}

/** Lists the payments made on a SIM provider's invoice. */
@Component({
  selector: 'app-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="View Details" [table]="payments" />`,
})
export class DetailsComponent {
  private readonly server = inject(Server);

  /**
   * The invoice's `headerid`, not its invoice number.
   */
  readonly value = input.required<number>();
  private readonly invoiceId = this.value;

  protected readonly payments: Table<PaidAmount> = {
    rows: serverResource(() => this.loadPayments(), []),
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: [
      { field: 'paiddate', title: 'Paid Date', kind: 'day' },
      { field: 'paidamount', title: 'Paid Amount', kind: 'amount' },
      { field: 'utrno', title: 'UTR No' },
      { field: 'createdby', title: 'Created By' },
    ],
  };

  /** Loads the invoice first, because the request for its payments needs the invoice number. */
  private loadPayments() {
    const invoice = this.server.loadRecord<PurchaseBalance>(buildBalanceRequest(this.invoiceId()), {
      requiredField: 'invoiceno',
    });
    // If the first request fails, its error goes straight to the resource and the second request
    // is never sent.
    return invoice.pipe(
      switchMap(loadedInvoice => {
        // Without an invoice there is no number to ask with. `null` keeps this case apart from an
        // empty array, which stands for an invoice without payments.
        if (!loadedInvoice) return of(null);
        const { invoiceno } = loadedInvoice;
        return this.server.loadList<PaidAmount>(get('/esim/getInvoiceDetails', { invoiceno }));
      }),
    );
  }
}
