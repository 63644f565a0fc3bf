import { Component } from '@angular/core';
import { DealerInvoicesComponent } from '../dealer-invoices.component';
import { pricedInvoices } from '../priced-invoices';
import { pricedKinds } from '../priced-kinds';

@Component({
  selector: 'app-sales-invoice-details',
  imports: [DealerInvoicesComponent],
  template: '<app-dealer-invoices [invoicePage]="invoices" />',
})
export class SalesInvoiceDetailsPage {
  protected readonly invoices = pricedInvoices(pricedKinds.sales);
}
