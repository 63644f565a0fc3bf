import { Component } from '@angular/core';
import { DealerInvoicesComponent } from '../dealer-invoices.component';
import { createInvoiceRegisterPage } from '../invoice-register';
import { invoiceRegisters } from '../register-kinds';

@Component({
  selector: 'app-device-extend-oneyear-invoice-details',
  imports: [DealerInvoicesComponent],
  template: '<app-dealer-invoices [invoicePage]="invoices" />',
})
export class DeviceExtendOneyearInvoiceDetailsPage {
  protected readonly invoices = createInvoiceRegisterPage(invoiceRegisters.extension);
}
