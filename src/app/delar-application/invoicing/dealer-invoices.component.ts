import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { RecordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { SheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serverResource, ServerResource } from '@app/services/server-resource';
import { DealerLists } from '../shared/dealers/dealer-lists';
import { SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { InvoiceHeader } from '../shared/invoice/invoice-kinds';
import { PendingButtonComponent } from '../shared/invoice/pending-button.component';

export interface InvoiceFormValue extends Pick<InvoiceHeader, 'serviceprovider'> {
  dealerid: string;
  invoiceno: string;
  invoicedate: string;
  invoiceamount: string;
  noofunits: string;
}

/** The form, table and labels that `app-dealer-invoices` needs to show a page. */
export interface InvoicePageOptions {
  heading: string;
  submitLabel: string;
  form: RecordForm<SavedInvoice, InvoiceFormValue>;
  /** Spreadsheet upload for the invoiced devices. Missing if the invoice only states a number of units. */
  deviceUpload?: SheetUpload;
  hasDocument?: boolean;
  table: Table<SavedInvoice>;
  /** Link to the approved invoices that haven't been generated yet, with their count. */
  pendingInvoices?: { pageName: string; count: ServerResource<string> };
}

/** Form for invoices to dealers, with a list of the saved invoices below it. */
@Component({
  selector: 'app-dealer-invoices',
  imports: [ListPage, PendingButtonComponent, recordParts, SheetRowsComponent],
  template: `
    @let page = invoicePage();
    @let entries = page.form.entries;
    <app-list-page [heading]="page.heading" [table]="page.table">
      <app-record-form
        noun="invoice"
        [subject]="page.form.editedRecord()?.invoiceno"
        [submitLabel]="page.submitLabel"
        [record]="page.form"
      >
        <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealerid" />
        @if (entries.serviceprovider; as provider) {
          <app-choice-field label="Service provider" [choices]="providers" [formField]="provider" />
        }
        <app-input label="Invoice number" [formField]="entries.invoiceno" />
        <app-input label="Invoice date" type="date" [formField]="entries.invoicedate" />
        <app-input label="Amount" inputmode="decimal" [formField]="entries.invoiceamount" />
        <app-input label="Units" inputmode="numeric" [formField]="entries.noofunits" />
        @if (page.hasDocument) {
          <app-document-field label="Invoice document" [(value)]="page.form.document" />
        }
        @if (page.deviceUpload; as upload) {
          <app-sheet-rows [upload]="upload" />
        }
      </app-record-form>
      @if (page.pendingInvoices; as pending) {
        <app-pending-button search [pageName]="pending.pageName" [count]="pending.count.value()" />
      }
    </app-list-page>
  `,
})
export class DealerInvoicesComponent {
  private readonly dealerLists = inject(DealerLists);

  readonly invoicePage = input.required<InvoicePageOptions>();

  protected readonly dealers = serverResource(() => this.dealerLists.loadEsimBuyers(), []);
  protected readonly providers = serverResource(() => {
    const isInvoicedByUnits = !this.invoicePage().deviceUpload;
    return isInvoicedByUnits ? this.dealerLists.loadSimProviders() : undefined;
  }, []);
}
