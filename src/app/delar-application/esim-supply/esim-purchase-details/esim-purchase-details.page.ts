import { Component, inject } from '@angular/core';
import { knownWords } from '@app/blocks/answers';
import { documentBody } from '@app/blocks/document-field/document-body';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { dayText } from '@app/services/dates';
import { latest, listed } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { StoredDocuments } from '../../shared/supply/stored-documents';
import { DetailsComponent } from './details.component';
import { PayDetailsComponent } from './pay-details.component';
import { PurchaseInvoice } from './purchase-invoices';

const notSaved = 'Purchase Invoice Detail Not Saved Successfully';

/** The invoices of the SIM providers, and what was paid for them. */
@Component({
  selector: 'app-esim-purchase-details',
  imports: [ListPage, recordParts],
  template: `
    @let entries = invoice.entries;
    <app-list-page heading="eSIM purchases" [of]="table">
      <app-record-form noun="invoice" [about]="invoice.edited()?.invoiceno" [record]="invoice">
        <app-choice-field label="Service provider" [choices]="providers" [formField]="entries.serviceprovider" />
        <app-input label="Invoice number" [formField]="entries.invoiceno" />
        <app-input label="Invoice date" type="date" [formField]="entries.invoicedate" />
        <app-input label="Amount" inputmode="decimal" [formField]="entries.invoiceamount" />
        <app-input label="Quantity" inputmode="numeric" [formField]="entries.totalquantity" />
        <app-document-field label="Invoice document" [(value)]="invoice.document" />
      </app-record-form>
    </app-list-page>
  `,
})
export class EsimPurchaseDetailsPage {
  private readonly documents = inject(StoredDocuments);
  private readonly popups = inject(Popups);
  private readonly createdby = inject(DealerSession).dealer.userId;
  private readonly lists = inject(DealerLists);

  protected readonly providers = latest(() => this.lists.simProviders(), []);
  protected readonly invoices = listed<PurchaseInvoice>(() => get('/esim/getAllEsimInvoice'));

  protected readonly invoice = recordForm({
    fresh: () => ({
      serviceprovider: '',
      invoiceno: '',
      invoicedate: dayText(),
      totalquantity: '',
      invoiceamount: '',
    }),
    keepsGaps: true,
    rules: invoice => upToToday(invoice.invoicedate),
    numbers: ['invoiceamount', 'totalquantity'],
    request: (entries, edited?: PurchaseInvoice, document?: File) => {
      const header = { headerid: String(edited?.headerid ?? ''), ...entries, createdby: this.createdby };
      return post('/esim/saveEsimPurchaseInvoiceHeader', documentBody({ invoicedocument: document }, header));
    },
    accepted: knownWords('Purchase Invoice Saved Successfully', notSaved),
    refused: { [notSaved]: notSaved, else: 'Invoice No is already persiste' },
  });

  protected readonly table: Table<PurchaseInvoice> = {
    rows: this.invoices,
    key: 'headerid',
    empty: { text: '0' },
    columns: [
      { field: 'serviceprovider', title: 'Service Provider', folds: true },
      { field: 'invoiceno', title: 'Invoice No', names: true },
      { field: 'invoicedate', title: 'Invoice Date', kind: 'day' },
      { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount', folds: true },
      { field: 'totalamountpaid', title: 'Total Paid Amount', kind: 'amount', folds: true },
      { field: 'balanceamount', title: 'Balance Amount', kind: 'amount', folds: true },
      { field: 'totalquantity', title: 'Total Quantity', kind: 'number', folds: true },
      { field: 'createdby', title: 'Created by' },
      { button: 'Payment Amt', press: invoice => this.pay(invoice) },
      { button: 'Edit', edits: true, press: invoice => this.invoice.edit(invoice) },
      { button: 'Details', press: ({ headerid }) => void this.popups.open(DetailsComponent, { value: headerid }) },
      { button: 'Invoice', press: ({ uploaddocument }) => this.documents.open(uploaddocument) },
    ],
    exports: [sheet('Esim Purchase Details')],
  };

  /** The server may have taken a payment that it did not answer. */
  private async pay({ headerid }: PurchaseInvoice) {
    await this.popups.open(PayDetailsComponent, { value: headerid });
    this.invoices.reload();
  }
}
