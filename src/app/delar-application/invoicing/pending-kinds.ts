import { anySuccess } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { isoDate } from '@app/services/dates';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get, post, Request } from '@app/services/server/request';
import { Login } from '../shared/invoice/accounts-login';
import { InvoiceDraft } from '../shared/invoice/invoice-draft';
import { emptyCells, InvoiceKind, invoiceKinds, InvoiceLine, toSentLines } from '../shared/invoice/invoice-kinds';
import { PricedKind, pricedKinds } from './priced-kinds';

/** States of an approved invoice: not generated yet, generated ("Close"), or deleted. */
export const statuses = ['Pending', 'Close', 'Deleted'] as const;
export type Status = (typeof statuses)[number];

interface Approved {
  approvedid: number | string;
}

export interface ApprovedInvoice extends Approved {
  dealername: string;
  noofunits: number | string;
  invoiceamount: number | string;
  approveddate: string;
}

/** An approved bill from the provider. */
export interface ApprovedBill extends Approved {
  billno: string;
  billdate: string;
  actionname: string;
  productname: string;
  noofunits: number | string;
}

/** Texts, columns and requests for one kind of approved invoices. */
export interface PendingKind<R extends Approved = Approved> {
  heading: string;
  /** Path of the page on which these invoices are approved. */
  page?: string;
  count: (status: Status) => Request;
  list: (status: Status) => Request;
  columns: readonly FieldColumn<R>[];
  details: (approved: R) => Request;
  detailColumns: readonly FieldColumn<Detail>[];
  /** Returns a draft of the invoice, if the user can check and change the lines before it is generated. */
  draft?: (approved: R, createdby: string) => InvoiceDraft;
  /** Set instead of `draft` if the invoice is generated from the bill without changes. */
  generate?: { request: (approved: R, login: Login) => Request; done: string };
  remove: { path: string; done: string };
  restore: { path: string; done: string };
}

/** A line of an invoice, or a bill from the provider. */
export type Detail = Partial<InvoiceLine & ApprovedBill>;

export const countOf = (pagename: string, status: Status) => get('/esim/getesimInvoiceCount', { pagename, status });

const linesOf = (pagename: string, { approvedid: approveid }: Approved) =>
  get(provisionalPaths.approvedLines, { pagename, approveid });

/** Returns a function that drafts an invoice from the approved lines. The user can change them before saving. */
const pendingDraft =
  (lines: InvoiceKind) =>
  (approved: ApprovedInvoice, createdby: string): InvoiceDraft => {
    const { approvedid: approveid, dealername: dealerid } = approved;
    const invoicedate = isoDate();
    return {
      kind: lines,
      dealerid,
      invoicedate,
      lines: linesOf(lines.pagename, approved),
      empty: emptyCells.dashes,
      save: (changed, login) =>
        post(provisionalPaths.pendingInvoice, toSentLines(changed, lines.sent, lines.pagename), {
          approveid,
          dealerid,
          invoicedate,
          createdby,
          ...login,
        }),
      successResponse: anySuccess(''),
      howToCheck: 'Please check the list to see whether the invoice is still pending.',
    };
  };

const units: FieldColumn<Pick<ApprovedInvoice, 'noofunits'>> = {
  field: 'noofunits',
  title: 'No Of Units',
  kind: 'number',
  text: ({ noofunits }) => (noofunits === '0.0' ? '0' : String(noofunits)),
};

const invoices = (pagename: string, priced?: PricedKind): PendingKind<ApprovedInvoice> => ({
  heading: priced?.pending ?? 'Pending invoices',
  page: priced?.page,
  count: status => countOf(pagename, status),
  list: status => get('/esim/getesimInvoiceDetail', { pagename, status }),
  columns: [
    { field: 'approvedid', title: 'Approval No', rowHeader: true },
    { field: 'dealername', title: 'Dealer' },
    { field: 'approveddate', title: 'Approved On', kind: 'date' },
    units,
    { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount' },
  ],
  details: approved => linesOf(pagename, approved),
  detailColumns: (priced?.lines ?? invoiceKinds.renewal).columns as readonly FieldColumn<Detail>[],
  draft: priced && pendingDraft(priced.lines),
  remove: { path: '/esim/deletePendingZohoInvoice', done: 'Pending Invoice Deleted Successfully' },
  restore: { path: '/esim/restoredeleteZohoInvoice', done: 'Deleted Invoice Restored Successfully' },
});

const billColumns: FieldColumn<ApprovedBill>[] = [
  { field: 'billno', title: 'Bill No', rowHeader: true },
  { field: 'billdate', title: 'Bill Date', kind: 'date' },
  { field: 'actionname', title: 'Action' },
  { field: 'productname', title: 'Product' },
  units,
];

/** Approved bills from the provider. */
const bills: PendingKind<ApprovedBill> = {
  heading: 'Pending provider bills',
  page: '/tabs-login/sensorise-invoice-detail-new',
  // The server expects two leading slashes in this path, but only for the pending bills.
  count: status =>
    get(status === 'Pending' ? '//sensorise/getSensoriseBillsCount' : '/sensorise/getSensoriseBillsCount', { status }),
  list: status => get('/sensorise/getSensorisePendingBills', { status }),
  columns: billColumns,
  details: ({ approvedid: approveid }) => get(provisionalPaths.approvedBill, { approveid }),
  detailColumns: billColumns as FieldColumn<Detail>[],
  generate: {
    request: ({ billno, billdate, approvedid: approveid, actionname, productname, noofunits }, login) =>
      post(
        '/sensorise/saveZohoSensoriseInvoiceDetails',
        { actionname, productname, quantity: String(noofunits ?? '') },
        { billno, billdate, approveid, ...login },
      ),
    done: 'Sensorise Invoice Saved Successfully',
  },
  remove: { path: '/sensorise/deletePendingSensoriseBills', done: 'Pending Bills Deleted Successfully' },
  restore: { path: '/sensorise/restoredeleteSensoriseBills', done: 'Deleted Bills Restored Successfully' },
};

/** Returns the kind of approved invoices for the page name in the URL. */
export function pendingKind(pageName: string) {
  const priced = Object.values(pricedKinds).find(({ lines }) => lines.pagename === pageName);
  return (pageName === 'Sensorise' ? bills : invoices(pageName, priced)) as unknown as PendingKind;
}
