import { SubmitOptions } from '@app/blocks/server-actions';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { get, post, Request } from '@app/services/server/request';
import { emptyCells, InvoiceHeader, InvoiceKind, InvoiceLine, toSentLines } from './invoice-kinds';

/** The login for the accounting system, which the user enters for each invoice. */
interface AccountLogin {
  userid: string;
  password: string;
}

/** An invoice to review and change, and how to save it. */
export interface InvoiceDraft {
  kind: InvoiceKind;
  dealerid: string;
  invoicedate: string;
  /** The lines, or the request that loads them. */
  lines: readonly InvoiceLine[] | Request;
  empty: EmptyCells;
  save: (lines: readonly InvoiceLine[], login: AccountLogin) => Request;
  /** How to recognise success if the response is not the usual text. */
  successResponse?: SubmitOptions<unknown>['successResponse'];
  /** Message after no response. The invoice may have been saved, and a retry would save it twice. */
  howToCheck: string;
}

/** Returns a draft that approves the lines proposed by the server. Saving it adds a pending invoice. */
export const createApprovalDraft = (
  kind: InvoiceKind,
  { dealerid, invoicedate }: Pick<InvoiceHeader, 'dealerid' | 'invoicedate'>,
  lines: readonly InvoiceLine[],
  empty: EmptyCells,
): InvoiceDraft => ({
  kind,
  dealerid,
  invoicedate,
  lines,
  empty,
  save: (lines, { userid: username, password }) =>
    post('/esim/saveEsimInvoiceApproved', toSentLines(lines, kind.sent, kind.pagename), {
      dealername: dealerid,
      username,
      password,
    }),
  howToCheck: 'Please check the pending invoices to see whether this one was saved.',
});

/** Identifies a saved invoice. */
interface SavedHeader extends Pick<InvoiceHeader, 'dealerid' | 'invoiceno' | 'invoicedate'> {
  headerid: number | string;
}

/**
 * Returns a draft that changes a saved invoice. Pass `lines` if they were priced again; otherwise the draft loads them.
 */
export const createCorrectionDraft = (
  kind: InvoiceKind,
  { dealerid, headerid, invoiceno, invoicedate }: SavedHeader,
  createdby: string,
  lines?: readonly InvoiceLine[],
): InvoiceDraft => ({
  kind,
  dealerid,
  invoicedate,
  lines: lines ?? get(kind.saved!, { dealername: dealerid, headerid, invoiceno, invoicedate }),
  empty: lines ? emptyCells.zeros : emptyCells.dashes,
  save: (changed, login) =>
    post(kind.change, toSentLines(changed, kind.sentAgain, kind.pagename), {
      dealerid,
      headerid,
      invoicedate,
      ...(!lines && { noofunits: changed.length }),
      createdby,
      ...login,
    }),
  howToCheck: 'Please open the invoice again to see whether your changes were saved.',
});
