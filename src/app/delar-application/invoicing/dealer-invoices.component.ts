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

export type InvoiceEntries = Record<'dealerid' | 'invoiceno' | 'invoicedate' | 'invoiceamount' | 'noofunits', string> &
  Pick<InvoiceHeader, 'serviceprovider'>;

/** Options of a page that shows a form for invoices to dealers, and the saved invoices below it. */
export interface InvoicePage {
  heading: string;
  /** Label of the submit button. */
  verb: string;
  invoice: RecordForm<SavedInvoice, InvoiceEntries>;
  /** Upload for the invoiced devices. Missing if the invoice only contains a number of units. */
  sheet?: SheetUpload;
  hasDocument?: boolean;
  table: Table<SavedInvoice>;
  /** Link to the approved invoices that have not been generated yet, and how many there are. */
  pending?: { pageName: string; count: ServerResource<string> };
}

@Component({
  selector: 'app-dealer-invoices',
  imports: [ListPage, PendingButtonComponent, recordParts, SheetRowsComponent],
  template: `
    @let page = invoicePage();
    @let entries = page.invoice.entries;
    <app-list-page [heading]="page.heading" [table]="page.table">
      <app-record-form
        noun="invoice"
        [subject]="page.invoice.editedRecord()?.invoiceno"
        [submitLabel]="page.verb"
        [record]="page.invoice"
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
          <app-document-field label="Invoice document" [(value)]="page.invoice.document" />
        }
        @if (page.sheet; as sheet) {
          <app-sheet-rows [upload]="sheet" />
        }
      </app-record-form>
      @if (page.pending; as pending) {
        <app-pending-button search [pageName]="pending.pageName" [count]="pending.count.value()" />
      }
    </app-list-page>
  `,
})
export class DealerInvoicesComponent {
  private readonly lists = inject(DealerLists);

  readonly invoicePage = input.required<InvoicePage>();

  protected readonly dealers = serverResource(() => this.lists.loadEsimBuyers(), []);
  protected readonly providers = serverResource(
    () => (this.invoicePage().sheet ? undefined : this.lists.loadSimProviders()),
    [],
  );
}
