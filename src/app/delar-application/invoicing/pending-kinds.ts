import { anySuccess, noMessage } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { toIsoDate } from '@app/services/dates';
import { serverPaths } from '@app/services/server/server-paths';
import { get, post, Request } from '@app/services/server/request';
import { AccountsLogin } from '../shared/invoice/accounts-login';
import { InvoiceDraft } from '../shared/invoice/invoice-draft';
import {
  emptyCells,
  InvoiceLineOptions,
  invoiceLineOptions,
  InvoiceLine,
  toSentLines,
} from '../shared/invoice/invoice-kinds';
import { PricedInvoiceOptions, pricedInvoiceOptions } from './priced-kinds';

/** States of an approved invoice: not generated yet, generated ("Close"), or deleted. */
export const approvalStatuses = ['Pending', 'Close', 'Deleted'] as const;
export type ApprovalStatus = (typeof approvalStatuses)[number];

/** An approved invoice to a dealer, or an approved bill from the provider. */
export interface ApprovedRecord {
  approvedid: number | string;
}

export interface ApprovedInvoice extends ApprovedRecord {
  dealername: string;
  noofunits: number | string;
  invoiceamount: number | string;
  approveddate: string;
}

/** An approved bill from the provider. */
export interface ApprovedBill extends ApprovedRecord {
  billno: string;
  billdate: string;
  actionname: string;
  productname: string;
  noofunits: number | string;
}

/** Labels, columns and requests for one kind of approved invoice or bill. */
export interface ApprovedRecordKind<R extends ApprovedRecord = ApprovedRecord> {
  heading: string;
  /** Path of the page where users approve these invoices. The back arrow leads there. */
  approvalPagePath?: string;
  buildCountRequest: (status: ApprovalStatus) => Request;
  buildListRequest: (status: ApprovalStatus) => Request;
  columns: readonly FieldColumn<R>[];
  buildDetailsRequest: (approved: R) => Request;
  detailColumns: readonly FieldColumn<DetailRow>[];
  /** Creates a draft, so that the user can review the lines before the invoice is generated. */
  createDraft?: (approved: R, createdby: string) => InvoiceDraft;
  /** Set instead of `createDraft` if the invoice is generated straight from the bill, without a review. */
  directGeneration?: { buildRequest: (approved: R, login: AccountsLogin) => Request; successText: string };
  deletion: { path: string; successText: string };
  restoration: { path: string; successText: string };
}

/** A line of an invoice, or a bill from the provider. */
export type DetailRow = Partial<InvoiceLine & ApprovedBill>;

export const buildInvoiceCountRequest = (pagename: string, status: ApprovalStatus) =>
  get('/esim/getesimInvoiceCount', { pagename, status });

const buildApprovedLinesRequest = (pagename: string, { approvedid: approveid }: ApprovedRecord) =>
  get(serverPaths.approvedLines, { pagename, approveid });

/** Creates a draft of an approved invoice for the user to review. Saving the draft generates the invoice. */
function createGenerationDraft(
  lineOptions: InvoiceLineOptions,
  approvedInvoice: ApprovedInvoice,
  createdby: string,
): InvoiceDraft {
  // Despite its name, `dealername` contains the dealer's ID.
  const { approvedid: approveid, dealername: dealerid } = approvedInvoice;
  const { pagename, newLineKeys } = lineOptions;
  const invoicedate = toIsoDate();
  return {
    lineOptions,
    dealerid,
    invoicedate,
    lines: buildApprovedLinesRequest(pagename, approvedInvoice),
    emptyCells: emptyCells.dashes,
    buildSaveRequest: (lines, login) =>
      post(serverPaths.pendingInvoice, toSentLines(lines, newLineKeys, pagename), {
        approveid,
        dealerid,
        invoicedate,
        createdby,
        ...login,
      }),
    successResponse: anySuccess({ message: noMessage }),
    noResponseHint: 'Please check the list to see whether the invoice is still pending.',
  };
}

const unitsColumn: FieldColumn<Pick<ApprovedInvoice, 'noofunits'>> = {
  field: 'noofunits',
  title: 'No Of Units',
  kind: 'number',
  text: ({ noofunits }) => (noofunits === '0.0' ? '0' : String(noofunits)),
};

/**
 * Creates the options for a kind of invoice that the app doesn't know. Users can view such invoices, with the same line
 * columns as for renewals, but can't generate them. The known kinds of dealer invoices build on these options.
 */
const createUnknownInvoiceKind = (pagename: string): ApprovedRecordKind<ApprovedInvoice> => ({
  heading: 'Pending invoices',
  buildCountRequest: status => buildInvoiceCountRequest(pagename, status),
  buildListRequest: status => get('/esim/getesimInvoiceDetail', { pagename, status }),
  columns: [
    { field: 'approvedid', title: 'Approval No', rowHeader: true },
    { field: 'dealername', title: 'Dealer' },
    { field: 'approveddate', title: 'Approved On', kind: 'date' },
    unitsColumn,
    { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount' },
  ],
  buildDetailsRequest: approvedInvoice => buildApprovedLinesRequest(pagename, approvedInvoice),
  detailColumns: invoiceLineOptions.renewal.columns as readonly FieldColumn<DetailRow>[],
  deletion: { path: '/esim/deletePendingZohoInvoice', successText: 'Pending Invoice Deleted Successfully' },
  restoration: { path: '/esim/restoredeleteZohoInvoice', successText: 'Deleted Invoice Restored Successfully' },
});

const createPricedInvoiceKind = ({
  lineOptions,
  pendingHeading,
  pagePath,
}: PricedInvoiceOptions): ApprovedRecordKind<ApprovedInvoice> => ({
  ...createUnknownInvoiceKind(lineOptions.pagename),
  heading: pendingHeading,
  approvalPagePath: pagePath,
  detailColumns: lineOptions.columns as readonly FieldColumn<DetailRow>[],
  createDraft: (approvedInvoice, createdby) => createGenerationDraft(lineOptions, approvedInvoice, createdby),
});

const billColumns: FieldColumn<ApprovedBill>[] = [
  { field: 'billno', title: 'Bill No', rowHeader: true },
  { field: 'billdate', title: 'Bill Date', kind: 'date' },
  { field: 'actionname', title: 'Action' },
  { field: 'productname', title: 'Product' },
  unitsColumn,
];

const billsCountPath = '/sensorise/getSensoriseBillsCount';
/**
 * The double slash is intentional: the server expects it when the "Pending provider bills" page loads the pending
 * count.
 */
const pendingBillsCountPath = '//sensorise/getSensoriseBillsCount';

const providerBills: ApprovedRecordKind<ApprovedBill> = {
  heading: 'Pending provider bills',
  approvalPagePath: '/tabs-login/sensorise-invoice-detail-new',
  buildCountRequest: status => get(status === 'Pending' ? pendingBillsCountPath : billsCountPath, { status }),
  buildListRequest: status => get('/sensorise/getSensorisePendingBills', { status }),
  columns: billColumns,
  buildDetailsRequest: ({ approvedid: approveid }) => get(serverPaths.approvedBill, { approveid }),
  detailColumns: billColumns as FieldColumn<DetailRow>[],
  directGeneration: {
    buildRequest: ({ billno, billdate, approvedid: approveid, actionname, productname, noofunits }, login) =>
      post(
        '/sensorise/saveZohoSensoriseInvoiceDetails',
        { actionname, productname, quantity: String(noofunits ?? '') },
        { billno, billdate, approveid, ...login },
      ),
    successText: 'Sensorise Invoice Saved Successfully',
  },
  deletion: { path: '/sensorise/deletePendingSensoriseBills', successText: 'Pending Bills Deleted Successfully' },
  restoration: { path: '/sensorise/restoredeleteSensoriseBills', successText: 'Deleted Bills Restored Successfully' },
};

/**
 * Looks up the kind of approved invoice or bill by the page name in the URL. Falls back to generic options if the name
 * is unknown.
 */
export function getApprovedRecordKind(pageName: string) {
  return findKind(pageName) as unknown as ApprovedRecordKind;
}

function findKind(pageName: string) {
  if (pageName === 'Sensorise') return providerBills;
  const options = Object.values(pricedInvoiceOptions).find(({ lineOptions }) => lineOptions.pagename === pageName);
  return options ? createPricedInvoiceKind(options) : createUnknownInvoiceKind(pageName);
}
