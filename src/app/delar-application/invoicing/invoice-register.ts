import { inject } from '@angular/core';
import { documentBody } from '@app/blocks/document-field/document-body';
import { recordForm } from '@app/blocks/record-form/record-form';
import { isoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { InvoiceEntries, InvoicePage } from './dealer-invoices.component';
import { invoiceList } from './invoice-list';
import { invoiceSheet } from './invoice-sheet';
import { RegisterKind } from './register-kinds';

/** Creates a page that records invoices which were already sent to dealers. `app-dealer-invoices` shows it. */
export function invoiceRegister({ heading, invoices: kind, save, saved, file }: RegisterKind): InvoicePage {
  const createdby = inject(DealerSession).dealer.userId;
  const sheet = invoiceSheet(kind)!;
  const { table } = invoiceList(kind, file, { button: 'Copy', onClick: saved => invoice.copy(saved) });

  const invoice: InvoicePage['invoice'] = recordForm<SavedInvoice, InvoiceEntries>({
    defaults: () => ({ dealerid: '', invoiceno: '', invoicedate: isoDate(), invoiceamount: '', noofunits: '' }),
    numberFields: ['invoiceamount', 'noofunits'],
    validate: (_, isValid) => isValid && sheet.validate(),
    sheet,
    request: (entries, _, document) =>
      post(
        save,
        documentBody({ InvoiceDocument: document }, { headerid: '', ...entries, imeinos: sheet.records(), createdby }),
      ),
    successResponse: saved,
  });

  return { heading, verb: 'Save', invoice, sheet, table, hasDocument: true };
}
