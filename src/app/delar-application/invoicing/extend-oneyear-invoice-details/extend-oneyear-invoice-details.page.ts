import { Component } from '@angular/core';
import { DealerInvoicesComponent } from '../dealer-invoices.component';
import { pricedInvoices } from '../priced-invoices';
import { pricedKinds } from '../priced-kinds';

@Component({
  selector: 'app-extend-oneyear-invoice-details',
  imports: [DealerInvoicesComponent],
  template: '<app-dealer-invoices [invoicePage]="invoices" />',
})
export class ExtendOneyearInvoiceDetailsPage {
  protected readonly invoices = pricedInvoices(pricedKinds.extension);
}
