import { Component } from '@angular/core';
import { DealerInvoicesComponent } from '../dealer-invoices.component';
import { createPricedInvoicePage } from '../priced-invoices';
import { pricedInvoiceOptions } from '../priced-kinds';

@Component({
  selector: 'app-certificate-invoice-details',
  imports: [DealerInvoicesComponent],
  template: '<app-dealer-invoices [invoicePage]="invoices" />',
})
export class CertificateInvoiceDetailsPage {
  protected readonly invoices = createPricedInvoicePage(pricedInvoiceOptions.certificate);
}
