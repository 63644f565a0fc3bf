/*
 * Lists provider invoices and ties three tasks to the rows: editing an invoice, recording a
 * payment and viewing earlier payments. One form serves for both adding and editing, and the id in
 * the request body tells the two apart. The payment popups get only an invoice's id and load what
 * they need themselves. `invoices` is the shared state: the table shows it, and it is loaded again
 * once the popup for a new payment closes.
 */
import { Component, inject } from '@angular/core';
import { knownResponses } from '@app/blocks/server-actions';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource, listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { StoredDocuments } from '../../shared/supply/stored-documents';
import { DetailsComponent } from './details.component';
import { PayDetailsComponent } from './pay-details.component';
import { PurchaseInvoice } from './purchase-invoices';
import { showAsReceived } from '../../shared/show-as-received';

/**
 * Has two uses in the form: it recognises a refusal among the server's responses, and it selects
 * the message for it. It has to match the server's wording, so don't rephrase it.
 */
const notSavedText = 'Purchase Invoice Detail Not Saved Successfully';

/** Lists the invoices from SIM providers. Users can add and edit invoices, and record payments. */
@Component({
  selector: 'app-esim-purchase-details',
  imports: [ListPage, recordParts],
  template: `
    @let entries = invoiceForm.entries;
    <app-list-page heading="eSIM purchases" [table]="table">
      <app-record-form noun="invoice" [subject]="invoiceForm.editedRecord()?.invoiceno" [record]="invoiceForm">
        <app-choice-field label="Service provider" [choices]="providers" [formField]="entries.serviceprovider" />
        <app-input label="Invoice number" [formField]="entries.invoiceno" />
        <app-input label="Invoice date" type="date" [formField]="entries.invoicedate" />
        <app-input label="Amount" inputmode="decimal" [formField]="entries.invoiceamount" />
        <app-input label="Quantity" inputmode="numeric" [formField]="entries.totalquantity" />
        <app-document-field label="Invoice document" [(value)]="invoiceForm.document" />
      </app-record-form>
    </app-list-page>
  `,
})
export class EsimPurchaseDetailsPage {
  private readonly documents = inject(StoredDocuments);
  private readonly popups = inject(Popups);
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly lists = inject(DealerLists);

  /**
   * Starts as an empty list, so the form can be shown before the providers have arrived.
   */
  protected readonly providers = serverResource(() => this.lists.loadSimProviders(), []);
  /**
   * Sends no company id, unlike the requests for cards and boxes.
   */
  protected readonly invoices = listResource<PurchaseInvoice>(() => get('/esim/getAllEsimInvoice'));

  protected readonly invoiceForm = recordForm({
    // A function, so the invoice date is worked out again on each call. With a fixed object, a
    // page left open overnight would keep offering the previous day.
    defaults: () => ({
      serviceprovider: '',
      invoiceno: '',
      invoicedate: toIsoDate(),
      totalquantity: '',
      invoiceamount: '',
    }),
    allowMissingStoredValues: true,
    rules: invoice => upToToday(invoice.invoicedate),
    numberFields: ['invoiceamount', 'totalquantity'],
    // `editedInvoice` is missing when an invoice is added, and `document` when there is no file to
    // send.
    request: (entries, editedInvoice?: PurchaseInvoice, document?: File) => {
      // A new invoice gets an empty `headerid`, and an edited one with id 42 gets '42'.
      // `createdby` comes after the spread and is the current user, so editing an invoice sends
      // the editor's id, not that of the user who first entered it.
      const invoice = { headerid: String(editedInvoice?.headerid ?? ''), ...entries, createdby: this.userId };
      // The file is passed apart from the text fields, under the name `invoicedocument`.
      return post('/esim/saveEsimPurchaseInvoiceHeader', buildDocumentBody({ invoicedocument: document }, invoice));
    },
    // If the server sends any plain text other than these two, we can't tell whether the invoice was saved.
    successResponse: knownResponses({ success: 'Purchase Invoice Saved Successfully', refusal: notSavedText }),
    refusalMessages: { ...showAsReceived(notSavedText), else: 'Invoice No is already persiste' },
  });

  /**
   * Edit hands the whole row to the form, so it asks for refreshed rows first: saving outdated
   * entries could undo someone else's change. The two payment buttons pass on only `headerid`, so
   * the age of the row's other fields doesn't matter to them.
   */
  protected readonly table: Table<PurchaseInvoice> = {
    rows: this.invoices,
    key: 'headerid',
    emptyCells: { text: '0' },
    columns: [
      { field: 'serviceprovider', title: 'Service Provider', wrapTitle: true },
      { field: 'invoiceno', title: 'Invoice No', rowHeader: true },
      { field: 'invoicedate', title: 'Invoice Date', kind: 'day' },
      { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount', wrapTitle: true },
      { field: 'totalamountpaid', title: 'Total Paid Amount', kind: 'amount', wrapTitle: true },
      { field: 'balanceamount', title: 'Balance Amount', kind: 'amount', wrapTitle: true },
      { field: 'totalquantity', title: 'Total Quantity', kind: 'number', wrapTitle: true },
      { field: 'createdby', title: 'Created by' },
      { button: 'Payment Amt', onClick: invoice => this.openPayment(invoice) },
      { button: 'Edit', refreshRowsFirst: true, onClick: invoice => this.invoiceForm.edit(invoice) },
      { button: 'Details', onClick: ({ headerid }) => void this.popups.open(DetailsComponent, { value: headerid }) },
      { button: 'Invoice', onClick: ({ uploaddocument }) => this.documents.open(uploaddocument) },
    ],
    exports: [excelFile('Esim Purchase Details')],
  };

  /**
   * Always reloads the invoices after the popup closes, because a payment can be saved even if the response gets lost.
   */
  private async openPayment({ headerid }: PurchaseInvoice) {
    // The `await` matters: without it, the reload would start while the popup is still open, and
    // the table would miss the payment.
    await this.popups.open(PayDetailsComponent, { value: headerid });
    this.invoices.reload();
  }
}
