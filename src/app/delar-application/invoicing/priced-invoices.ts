import { DestroyRef, inject } from '@angular/core';
import { ButtonColumn } from '@app/blocks/data-grid/column';
import { upToToday } from '@app/blocks/form/days';
import { Popups } from '@app/blocks/popup/popups';
import { recordForm } from '@app/blocks/record-form/record-form';
import { noMessage } from '@app/blocks/server-actions';
import { toIsoDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { GenerateInvoiceComponent, invoiceSuccessText } from '../shared/invoice/generate-invoice.component';
import {
  createApprovalDraft,
  createCorrectionDraft,
  createRepricedDraft,
  InvoiceDraft,
} from '../shared/invoice/invoice-draft';
import { isPricedLineList, InvoiceHeader, InvoiceLine } from '../shared/invoice/invoice-kinds';
import { createInvoiceList } from './invoice-list';
import { createDeviceUpload } from './invoice-sheet';
import { InvoiceFormValue, InvoicePageOptions } from './dealer-invoices.component';
import { createInvoiceCountResource } from '../shared/invoice/pending-count';
import { buildInvoiceCountRequest } from './pending-kinds';
import { PricedInvoiceOptions } from './priced-kinds';

/**
 * Creates the options for a page where the accounting system prices invoices before the user approves them.
 * `app-dealer-invoices` displays the page.
 */
export function createPricedInvoicePage(options: PricedInvoiceOptions): InvoicePageOptions {
  const { kind, lineOptions } = options;
  const dialogs = inject(Dialogs);
  const destroyRef = inject(DestroyRef);
  const popups = inject(Popups);
  const createdby = inject(DealerSession).dealer.userId;
  const deviceUpload = createDeviceUpload(kind);
  const isInvoicedByUnits = !deviceUpload;

  const reviewDraft = async (draft: InvoiceDraft) => {
    const isSaved = await popups.open(GenerateInvoiceComponent, { draft });
    invoices.reload();
    pendingCount.reload();
    if (isSaved) void dialogs.showAlert(invoiceSuccessText, 'success');
  };

  const editButton: ButtonColumn<SavedInvoice> = {
    button: 'Edit',
    refreshRowsFirst: true,
    onClick: invoice => {
      const mustBePricedAgain = !!lineOptions.repricingPath;
      if (mustBePricedAgain) return pricingForm.edit(invoice);
      return void reviewDraft(createCorrectionDraft(lineOptions, invoice, createdby));
    },
  };
  const { invoices, table } = createInvoiceList(kind, options.exportTitle, editButton);
  const pendingCount = createInvoiceCountResource(() => buildInvoiceCountRequest(lineOptions.pagename, 'Pending'));

  const buildPricingRequest = (entries: InvoiceFormValue, editedInvoice?: SavedInvoice) => {
    const header: InvoiceHeader = {
      headerid: String(editedInvoice?.headerid ?? ''),
      ...entries,
      ...(deviceUpload && { imeinos: deviceUpload.records() }),
      createdby,
    };
    const path = editedInvoice ? lineOptions.repricingPath! : lineOptions.pricingPath;
    return post(path, header);
  };
  const createDraft = (pricedLines: InvoiceLine[], entries: InvoiceFormValue, editedInvoice?: SavedInvoice) => {
    if (!editedInvoice) return createApprovalDraft(lineOptions, entries, pricedLines, options.emptyCells);
    const header = { ...entries, headerid: editedInvoice.headerid };
    return createRepricedDraft(lineOptions, header, createdby, pricedLines);
  };

  const pricingForm: InvoicePageOptions['form'] = recordForm<SavedInvoice, InvoiceFormValue, InvoiceLine[]>({
    defaults: () => ({
      dealerid: '',
      ...(isInvoicedByUnits && { serviceprovider: '' }),
      invoiceno: '',
      invoicedate: toIsoDate(),
      invoiceamount: '',
      noofunits: '',
    }),
    optionalFields: ['invoiceno', 'invoicedate', 'invoiceamount'],
    rules: ({ invoicedate }) => upToToday(invoicedate),
    numberFields: ['invoiceamount', 'noofunits'],
    disableUntilValid: true,
    sheet: deviceUpload,
    request: buildPricingRequest,
    successResponse: { isSuccess: isPricedLineList, message: noMessage },
    isIdempotent: true,
    // Submitting the form only fetches the prices. The invoice is saved once the user has reviewed the draft.
    afterSaving: (pricedLines, entries, editedInvoice) => {
      if (!destroyRef.destroyed) void reviewDraft(createDraft(pricedLines, entries, editedInvoice));
    },
  });

  return {
    heading: options.heading,
    submitLabel: 'Get prices',
    form: pricingForm,
    deviceUpload,
    table,
    pendingInvoices: { pageName: lineOptions.pagename, count: pendingCount },
  };
}
