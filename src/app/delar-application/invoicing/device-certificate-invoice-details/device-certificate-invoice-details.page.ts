import { Component } from '@angular/core';
import { DealerInvoicesComponent } from '../dealer-invoices.component';
import { createInvoiceRegisterPage } from '../invoice-register';
import { invoiceRegisters } from '../register-kinds';

@Component({
  selector: 'app-device-certificate-invoice-details',
  imports: [DealerInvoicesComponent],
  template: '<app-dealer-invoices [invoicePage]="invoices" />',
})
export class DeviceCertificateInvoiceDetailsPage {
  protected readonly invoices = createInvoiceRegisterPage(invoiceRegisters.certificate);
}
