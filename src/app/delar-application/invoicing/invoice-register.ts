import { inject } from '@angular/core';
import { ButtonColumn } from '@app/blocks/data-grid/column';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { recordForm } from '@app/blocks/record-form/record-form';
import { toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { InvoiceFormValue, InvoicePageOptions } from './dealer-invoices.component';
import { createInvoiceList } from './invoice-list';
import { createDeviceUpload } from './invoice-sheet';
import { InvoiceRegister } from './register-kinds';

/** Creates the options for a page that records invoices issued to dealers. `app-dealer-invoices` displays the page. */
export function createInvoiceRegisterPage(register: InvoiceRegister): InvoicePageOptions {
  const createdby = inject(DealerSession).dealer.userId;
  // Safe to assert, because `createDeviceUpload` only returns `undefined` for sales, which have no register.
  const deviceUpload = createDeviceUpload(register.kind)!;
  const form: InvoicePageOptions['form'] = recordForm<SavedInvoice, InvoiceFormValue>({
    defaults: () => ({ dealerid: '', invoiceno: '', invoicedate: toIsoDate(), invoiceamount: '', noofunits: '' }),
    numberFields: ['invoiceamount', 'noofunits'],
    validate: (_entries, areEntriesValid) => (areEntriesValid ? deviceUpload.validate() : undefined),
    sheet: deviceUpload,
    request: (entries, _, document) => {
      const header = { headerid: '', ...entries, imeinos: deviceUpload.records(), createdby };
      return post(register.savePath, buildDocumentBody({ InvoiceDocument: document }, header));
    },
    successResponse: register.successText,
  });
  const copyButton: ButtonColumn<SavedInvoice> = { button: 'Copy', onClick: invoice => form.copy(invoice) };
  const { table } = createInvoiceList(register.kind, register.exportTitle, copyButton);

  return { heading: register.heading, submitLabel: 'Save', form, deviceUpload, table, hasDocument: true };
}
