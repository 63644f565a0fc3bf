import { SubmitOptions } from '@app/blocks/server-actions';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { get, post, Query, Request } from '@app/services/server/request';
import { emptyCells, InvoiceHeader, InvoiceLineOptions, InvoiceLine, toSentLines } from './invoice-kinds';

/** Login for the accounting system. The user enters it for each invoice. */
interface InvoiceLogin {
  userid: string;
  password: string;
}

/** An invoice whose lines the user reviews before it is saved. */
export interface InvoiceDraft {
  lineOptions: InvoiceLineOptions;
  dealerid: string;
  invoicedate: string;
  /** The lines, or the request that loads them. */
  lines: readonly InvoiceLine[] | Request;
  emptyCells: EmptyCells;
  buildSaveRequest: (lines: readonly InvoiceLine[], login: InvoiceLogin) => Request;
  /** How to recognise a successful save if the server doesn't respond with the usual text. */
  successResponse?: SubmitOptions<unknown>['successResponse'];
  /**
   * Tells the user where to check whether the invoice was saved if there's no clear response. Saving a new invoice
   * again without checking could create a duplicate.
   */
  noResponseHint: string;
}

/** Creates a draft for approving the lines that the server proposes. Saving it adds a pending invoice. */
export const createApprovalDraft = (
  lineOptions: InvoiceLineOptions,
  { dealerid, invoicedate }: Pick<InvoiceHeader, 'dealerid' | 'invoicedate'>,
  proposedLines: readonly InvoiceLine[],
  emptyCells: EmptyCells,
): InvoiceDraft => ({
  lineOptions,
  dealerid,
  invoicedate,
  lines: proposedLines,
  emptyCells,
  buildSaveRequest: (lines, { userid: username, password }) =>
    post('/esim/saveEsimInvoiceApproved', toSentLines(lines, lineOptions.newLineKeys, lineOptions.pagename), {
      dealername: dealerid,
      username,
      password,
    }),
  noResponseHint: 'Please check the pending invoices to see whether this one was saved.',
});

interface SavedInvoiceHeader extends Pick<InvoiceHeader, 'dealerid' | 'invoiceno' | 'invoicedate'> {
  headerid: number | string;
}

const checkCorrectionHint = 'Please open the invoice again to see whether your changes were saved.';

function buildUpdateRequest(
  lineOptions: InvoiceLineOptions,
  { dealerid, headerid, invoicedate }: SavedInvoiceHeader,
  lines: readonly InvoiceLine[],
  otherParameters: Query,
) {
  const sentLines = toSentLines(lines, lineOptions.savedLineKeys, lineOptions.pagename);
  return post(lineOptions.updatePath, sentLines, { dealerid, headerid, invoicedate, ...otherParameters });
}

/** Creates a draft for changing the lines of a saved invoice. */
export function createCorrectionDraft(
  lineOptions: InvoiceLineOptions,
  header: SavedInvoiceHeader,
  createdby: string,
): InvoiceDraft {
  const { dealerid, headerid, invoiceno, invoicedate } = header;
  return {
    lineOptions,
    dealerid,
    invoicedate,
    lines: get(lineOptions.savedLinesPath!, { dealername: dealerid, headerid, invoiceno, invoicedate }),
    emptyCells: emptyCells.dashes,
    buildSaveRequest: (lines, login) =>
      buildUpdateRequest(lineOptions, header, lines, { noofunits: lines.length, createdby, ...login }),
    noResponseHint: checkCorrectionHint,
  };
}

/** Creates a draft for updating a saved invoice with new prices. */
export const createRepricedDraft = (
  lineOptions: InvoiceLineOptions,
  header: SavedInvoiceHeader,
  createdby: string,
  repricedLines: readonly InvoiceLine[],
): InvoiceDraft => ({
  lineOptions,
  dealerid: header.dealerid,
  invoicedate: header.invoicedate,
  lines: repricedLines,
  emptyCells: emptyCells.zeros,
  // Only sales invoices are repriced. Their lines already contain the number of units, so we leave `noofunits` out of
  // the query.
  buildSaveRequest: (lines, login) => buildUpdateRequest(lineOptions, header, lines, { createdby, ...login }),
  noResponseHint: checkCorrectionHint,
});
