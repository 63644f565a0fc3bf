import { SubmitOptions } from '@app/blocks/server-actions';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { get, post, Request } from '@app/services/server/request';
import { emptyCells, InvoiceHeader, InvoiceLineOptions, InvoiceLine, toSentLines } from './invoice-kinds';

/** The login for the accounting system, which the user enters for each invoice. */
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
  /** How to recognise success if the response is not the usual text. */
  successResponse?: SubmitOptions<unknown>['successResponse'];
  /** Message after no response. The invoice may have been saved, and a retry would save it twice. */
  howToCheck: string;
}

/** Returns a draft to approve the lines that the server proposes. Saving it adds a pending invoice. */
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
  howToCheck: 'Please check the pending invoices to see whether this one was saved.',
});

/** Identifies a saved invoice. */
interface SavedInvoiceHeader extends Pick<InvoiceHeader, 'dealerid' | 'invoiceno' | 'invoicedate'> {
  headerid: number | string;
}

/** Returns a draft to change a saved invoice. It loads the saved lines, unless the lines were priced again. */
export function createCorrectionDraft(
  lineOptions: InvoiceLineOptions,
  { dealerid, headerid, invoiceno, invoicedate }: SavedInvoiceHeader,
  createdby: string,
  repricedLines?: readonly InvoiceLine[],
): InvoiceDraft {
  const savedLinesQuery = { dealername: dealerid, headerid, invoiceno, invoicedate };
  // Only sales are priced again. Their lines contain the numbers of units, so the query omits `noofunits`.
  const lineSource = repricedLines
    ? { lines: repricedLines, emptyCells: emptyCells.zeros, sendsUnitCount: false }
    : { lines: get(lineOptions.savedLinesPath!, savedLinesQuery), emptyCells: emptyCells.dashes, sendsUnitCount: true };

  return {
    lineOptions,
    dealerid,
    invoicedate,
    lines: lineSource.lines,
    emptyCells: lineSource.emptyCells,
    buildSaveRequest: (lines, login) => {
      const sentLines = toSentLines(lines, lineOptions.savedLineKeys, lineOptions.pagename);
      const unitCount = lineSource.sendsUnitCount ? { noofunits: lines.length } : {};
      return post(lineOptions.updatePath, sentLines, {
        dealerid,
        headerid,
        invoicedate,
        ...unitCount,
        createdby,
        ...login,
      });
    },
    howToCheck: 'Please open the invoice again to see whether your changes were saved.',
  };
}
