import { SubmitOptions } from '@app/blocks/server-actions';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { get, post, Request } from '@app/services/server/request';
import { emptyCells, InvoiceHeader, InvoiceKind, InvoiceLine, sentLines } from './invoice-kinds';

/** The login of the accounts, typed anew for each invoice. */
interface AccountLogin {
  userid: string;
  password: string;
}

/** Lines that are looked through and changed, and what becomes of them. */
export interface InvoiceDraft {
  kind: InvoiceKind;
  dealerid: string;
  invoicedate: string;
  /** They may have to be asked for. */
  lines: readonly InvoiceLine[] | Request;
  empty: EmptyCells;
  save: (lines: readonly InvoiceLine[], login: AccountLogin) => Request;
  /** Where the server has no known word for yes. */
  accepted?: SubmitOptions<unknown>['accepted'];
  /** Said when the server does not answer: sent again, an invoice that it has taken after all would count twice. */
  howToCheck: string;
}

/** Approves the lines that the server has proposed. The invoice then waits as pending. */
export const approval = (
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
    post('/esim/saveEsimInvoiceApproved', sentLines(lines, kind.sent, kind.pagename), {
      dealername: dealerid,
      username,
      password,
    }),
  howToCheck: 'Please check the pending invoices to see whether this one was saved.',
});

/** Names a saved invoice. */
interface SavedHeader extends Pick<InvoiceHeader, 'dealerid' | 'invoiceno' | 'invoicedate'> {
  headerid: number | string;
}

/** Changes a saved invoice, whose lines come along where they have been priced anew. */
export const change = (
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
    post(kind.change, sentLines(changed, kind.sentAgain, kind.pagename), {
      dealerid,
      headerid,
      invoicedate,
      ...(!lines && { noofunits: changed.length }),
      createdby,
      ...login,
    }),
  howToCheck: 'Please open the invoice again to see whether your changes were saved.',
});
