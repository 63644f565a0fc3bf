import { Component, inject } from '@angular/core';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource, listResource, choicesResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { getInvoiceKindOptions, SavedInvoice } from '../../shared/invoice-payments/dealer-invoices';
import { createInvoiceButtons } from '../../shared/invoice-payments/invoice-buttons';

export interface SalesInvoice extends SavedInvoice {
  productname: string;
}

/** Lists the invoices that dealers get for eSIM devices. Users can add and edit them. */
@Component({
  selector: 'app-esim-sales-invoice-details',
  imports: [ListPage, recordParts],
  template: `
    @let entries = invoiceForm.entries;
    <app-list-page heading="eSIM sales invoices" [table]="table">
      <app-record-form noun="invoice" [subject]="invoiceForm.editedRecord()?.invoiceno" [record]="invoiceForm">
        <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealerid" />
        <app-input label="Invoice number" [formField]="entries.invoiceno" />
        <app-input label="Invoice date" type="date" [formField]="entries.invoicedate" />
        <app-input label="Amount" inputmode="decimal" [formField]="entries.invoiceamount" />
        <app-input label="Units" inputmode="numeric" [formField]="entries.noofunits" />
        <app-choice-field label="Product" [choices]="products" [formField]="entries.productname" />
        <app-document-field label="Invoice document" [(value)]="invoiceForm.document" />
      </app-record-form>
    </app-list-page>
  `,
})
export class EsimSalesInvoiceDetailsPage {
  private readonly lists = inject(DealerLists);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly dealers = serverResource(() => this.lists.loadEsimBuyers(), []);
  protected readonly products = choicesResource(() => get('/esim/getModel'));
  protected readonly invoices = listResource<SalesInvoice>(() => get(getInvoiceKindOptions('sales').listPath));

  protected readonly invoiceForm = recordForm({
    defaults: () => ({
      dealerid: '',
      invoiceno: '',
      invoicedate: toIsoDate(),
      invoiceamount: '',
      noofunits: '',
      productname: '',
    }),
    allowMissingStoredValues: true,
    rules: invoice => upToToday(invoice.invoicedate),
    numberFields: ['invoiceamount', 'noofunits'],
    request: (entries, editedInvoice?: SalesInvoice, document?: File) => {
      const invoice = { headerid: String(editedInvoice?.headerid ?? ''), ...entries, createdby: this.userId };
      return post('/esim/saveEsimSalesInvoiceHeader', buildDocumentBody({ InvoiceDocument: document }, invoice));
    },
    successResponse: 'Sales Invoice Saved Successfully',
    loader: false,
  });

  protected readonly table: Table<SalesInvoice> = {
    rows: this.invoices,
    key: 'headerid',
    columns: [
      { field: 'dealerid', title: 'Dealer' },
      { field: 'invoiceno', title: 'Invoice No', rowHeader: true },
      { field: 'invoicedate', title: 'Invoice Date', kind: 'day' },
      { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount' },
      { field: 'noofunits', title: 'No Of Units', kind: 'number' },
      { field: 'productname', title: 'Product Name' },
      ...createInvoiceButtons('sales', this.invoices, {
        button: 'Edit',
        refreshRowsFirst: true,
        onClick: invoice => this.invoiceForm.edit(invoice),
      }),
    ],
    exports: [excelFile('Esim Sales Invoice Details')],
  };
}
