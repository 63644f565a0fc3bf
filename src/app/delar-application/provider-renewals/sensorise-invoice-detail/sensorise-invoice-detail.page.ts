import { Component, inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { upToToday } from '@app/blocks/form/days';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { BilledProductComponent } from '../billed-product.component';
import { ProviderInvoice, createProviderInvoiceTable, invoiceSavedText } from '../provider-invoices';
import { buildProductsRequest } from '../provider-products';

/** Lists the provider's invoices. Users can add and edit them, and upload the invoice documents. */
@Component({
  selector: 'app-sensorise-invoice-detail',
  imports: [BilledProductComponent, ListPage, recordParts],
  template: `
    <app-list-page heading="Provider invoices" [table]="table">
      @let entries = invoiceForm.entries;
      <app-record-form noun="invoice" [subject]="invoiceForm.editedRecord()?.invoiceno" [record]="invoiceForm">
        <app-input label="Invoice number" [formField]="entries.invoiceno" />
        <app-input label="Invoice date" type="date" [formField]="entries.invoicedate" />
        <app-input label="Amount" inputmode="decimal" [formField]="entries.invoiceamount" />
        <app-input label="Units" inputmode="numeric" [formField]="entries.noofunits" />
        <app-billed-product [fields]="entries" />
        <app-document-field label="Invoice document" [(value)]="invoiceForm.document" />
      </app-record-form>
    </app-list-page>
  `,
})
export class SensoriseInvoiceDetailPage {
  private readonly serverActions = inject(ServerActions);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly table = createProviderInvoiceTable('Sensorise Invoice Detail', {
    button: 'Edit',
    refreshRowsFirst: true,
    onClick: invoice => void this.editInvoice(invoice),
  });

  protected readonly invoiceForm = recordForm({
    defaults: () => ({
      invoiceno: '',
      invoicedate: toIsoDate(),
      noofunits: '',
      invoiceamount: '',
      actionname: '',
      productname: '',
    }),
    allowMissingStoredValues: true,
    rules: invoice => upToToday(invoice.invoicedate),
    numberFields: ['noofunits', 'invoiceamount'],
    disableUntilValid: true,
    request: (entries, editedInvoice?: ProviderInvoice, document?: File) => {
      const invoice = { headerid: String(editedInvoice?.headerid ?? ''), ...entries, createdby: this.userId };
      return post('/sensorise/saveSensoriseInvoiceDetails', buildDocumentBody({ invoicedocument: document }, invoice));
    },
    successResponse: invoiceSavedText,
  });

  /** Opens an invoice for editing if its action has products to choose from. */
  private async editInvoice(invoice: ProviderInvoice) {
    const hasProducts = await this.serverActions.submit(buildProductsRequest(invoice.actionname), {
      successResponse: { isSuccess: products => isRecordList(products) && products.length > 0, message: noMessage },
      refusalMessages: `${invoice.actionname || 'This action'} has no products, so this invoice can’t be edited.`,
      isIdempotent: true,
    });
    if (hasProducts) await this.invoiceForm.edit(invoice);
  }
}
