import { DestroyRef, inject } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { Popups } from '@app/blocks/popup/popups';
import { recordForm } from '@app/blocks/record-form/record-form';
import { isoDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { GenerateInvoiceComponent, invoiceSaved } from '../shared/invoice/generate-invoice.component';
import { createApprovalDraft, createCorrectionDraft, InvoiceDraft } from '../shared/invoice/invoice-draft';
import { isPricedLineList, InvoiceHeader, InvoiceLine } from '../shared/invoice/invoice-kinds';
import { invoiceList } from './invoice-list';
import { invoiceSheet } from './invoice-sheet';
import { InvoiceEntries, InvoicePage } from './dealer-invoices.component';
import { createInvoiceCountResource } from '../shared/invoice/pending-count';
import { countOf } from './pending-kinds';
import { PricedKind } from './priced-kinds';

/** Creates a page for invoices that the accounting system prices before approval. `app-dealer-invoices` shows it. */
export function pricedInvoices({ heading, invoices: kind, lines, empty, file }: PricedKind): InvoicePage {
  const dialogs = inject(Dialogs);
  const place = inject(DestroyRef);
  const popups = inject(Popups);
  const createdby = inject(DealerSession).dealer.userId;
  const sheet = invoiceSheet(kind);

  const open = async (draft: InvoiceDraft) => {
    const isSaved = await popups.open(GenerateInvoiceComponent, { draft });
    invoices.reload();
    pending.reload();
    if (isSaved) void dialogs.showConfirm(invoiceSaved, 'success');
  };

  const { invoices, table } = invoiceList(kind, file, {
    button: 'Edit',
    edits: true,
    onClick: saved =>
      lines.repricing ? invoice.edit(saved) : void open(createCorrectionDraft(lines, saved, createdby)),
  });
  const pending = createInvoiceCountResource(() => countOf(lines.pagename, 'Pending'));

  const invoice: InvoicePage['invoice'] = recordForm<SavedInvoice, InvoiceEntries, InvoiceLine[]>({
    defaults: () => ({
      dealerid: '',
      ...(!sheet && { serviceprovider: '' }),
      invoiceno: '',
      invoicedate: isoDate(),
      invoiceamount: '',
      noofunits: '',
    }),
    optional: ['invoiceno', 'invoicedate', 'invoiceamount'],
    rules: header => upToToday(header.invoicedate),
    numberFields: ['invoiceamount', 'noofunits'],
    disableUntilValid: true,
    sheet,
    request: (entries, edited) => {
      const header: InvoiceHeader = {
        headerid: String(edited?.headerid ?? ''),
        ...entries,
        ...(sheet && { imeinos: sheet.records() }),
        createdby,
      };
      return post(edited ? lines.repricing! : lines.pricing, header);
    },
    successResponse: { isSuccess: isPricedLineList, message: '' },
    safeToRepeat: true,
    afterSaving: (priced, entries, edited) => {
      if (place.destroyed) return;
      void open(
        edited
          ? createCorrectionDraft(lines, { ...entries, headerid: edited.headerid }, createdby, priced)
          : createApprovalDraft(lines, entries, priced, empty),
      );
    },
  });

  return { heading, verb: 'Get prices', invoice, sheet, table, pending: { pageName: lines.pagename, count: pending } };
}
