import { anySuccess } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { isoDate } from '@app/services/dates';
import { assumedPaths } from '@app/services/server/assumed-paths';
import { get, post, Request } from '@app/services/server/request';
import { Login } from '../shared/invoice/accounts-login';
import { InvoiceDraft } from '../shared/invoice/invoice-draft';
import { emptyCells, InvoiceKind, invoiceKinds, InvoiceLine, toSentLines } from '../shared/invoice/invoice-kinds';
import { PricedKind, pricedKinds } from './priced-kinds';

/** What becomes of an approved invoice: it waits, its invoice is made, or it is deleted. */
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

/** What the provider has billed. */
export interface ApprovedBill extends Approved {
  billno: string;
  billdate: string;
  actionname: string;
  productname: string;
  noofunits: number | string;
}

/** How one kind of approved invoices is counted, listed and carried on. */
export interface PendingKind<R extends Approved = Approved> {
  heading: string;
  /** Where they are approved. */
  page?: string;
  count: (status: Status) => Request;
  list: (status: Status) => Request;
  columns: readonly FieldColumn<R>[];
  details: (approved: R) => Request;
  detailColumns: readonly FieldColumn<Detail>[];
  /** The lines are looked through once more, and become the invoice. */
  draft?: (approved: R, createdby: string) => InvoiceDraft;
  /** The invoice is made of the bill as it is. */
  generate?: { request: (approved: R, login: Login) => Request; done: string };
  remove: { path: string; done: string };
  restore: { path: string; done: string };
}

/** A line of an invoice, or a bill. */
export type Detail = Partial<InvoiceLine & ApprovedBill>;

export const countOf = (pagename: string, status: Status) => get('/esim/getesimInvoiceCount', { pagename, status });

const linesOf = (pagename: string, { approvedid: approveid }: Approved) =>
  get(assumedPaths.approvedLines, { pagename, approveid });

/** Makes the invoice of the lines that were approved, as they are changed now. */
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
        post(assumedPaths.pendingInvoice, toSentLines(changed, lines.sent, lines.pagename), {
          approveid,
          dealerid,
          invoicedate,
          createdby,
          ...login,
        }),
      accepted: anySuccess(''),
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

/** The provider's bills. */
const bills: PendingKind<ApprovedBill> = {
  heading: 'Pending provider bills',
  page: '/tabs-login/sensorise-invoice-detail-new',
  // The server knows the first of the three counts by this address.
  count: status =>
    get(status === 'Pending' ? '//sensorise/getSensoriseBillsCount' : '/sensorise/getSensoriseBillsCount', { status }),
  list: status => get('/sensorise/getSensorisePendingBills', { status }),
  columns: billColumns,
  details: ({ approvedid: approveid }) => get(assumedPaths.approvedBill, { approveid }),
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

/** The kind that an address names. */
export function pendingKind(pageName: string) {
  const priced = Object.values(pricedKinds).find(({ lines }) => lines.pagename === pageName);
  return (pageName === 'Sensorise' ? bills : invoices(pageName, priced)) as unknown as PendingKind;
}
