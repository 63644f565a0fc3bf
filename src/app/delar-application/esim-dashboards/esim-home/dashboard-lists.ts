import { ButtonColumn, Column, FieldColumn, getFieldNames } from '@app/blocks/data-grid/column';
import { Table, genericTable } from '@app/blocks/list-page/table';
import { get, Request } from '@app/services/server/request';
import { manufacturer } from '@app/services/session/manufacturer';

/** A device with a pending service request. Each list only includes some of the optional fields. */
export interface PendingDevice {
  imei: string;
  iccidno1: string;
  serviceprovider?: string;
  slotno?: string;
  /** Box number, not the device's serial number. */
  serialno?: string;
  /** When the activation was requested. */
  carequestdate?: string;
  /** When the renewal, extension or top-up was requested. */
  renewalrequestdate?: string;
  priviouscardstatus?: string;
  contactno?: string;
  renewalno?: string;
  /** The latest comment. */
  purcomment?: string;
  /** The comments, as a JSON-encoded array. */
  comment?: string;
}

/** How many services of each kind a dealer has been invoiced for. */
export interface DealerInvoiceSummary {
  dealername: string;
  renewal1: number;
  renewal2: number;
  renewal3: number;
  renewal4: number;
  renewal5: number;
  topup: number;
  extendoneyear: number;
  bsnlcertificate: number;
}

/**
 * How many services a dealer requested and was invoiced for in each month. The key of each count is the month followed
 * by "request" or "invoice".
 */
export interface DealerMonthlySummary {
  dealername: string;
  [requests: `${string}request`]: number;
  [invoices: `${string}invoice`]: number;
}

interface NumberedList extends Table<object> {
  buildRequest: (dealer: string) => Request;
}

const deviceColumns: Column<PendingDevice>[] = [
  { field: 'imei', title: 'Imei No' },
  { field: 'iccidno1', title: 'ICCID No' },
  { field: 'serviceprovider', title: 'Service Provider' },
];

/**
 * Builds the lists that are selected by number: a dealer's pending requests, and the invoice summary for all dealers.
 * `commentsButton` is the column with the button that opens a device's comments.
 */
export const buildNumberedLists = (
  commentsButton: ButtonColumn<PendingDevice>,
): Record<number | string, NumberedList | undefined> => ({
  1: {
    buildRequest: dealer =>
      get('/esim/getDealerCAStatusPending', { companyid: manufacturer.companyId, invoiceno: '', serialno: '', dealer }),
    ...genericTable<PendingDevice>({
      columns: [
        { field: 'imei', title: 'IMEI No' },
        { field: 'iccidno1', title: 'ICCID No' },
        { field: 'serviceprovider', title: 'Service Provider' },
        { field: 'carequestdate', title: 'CA Requested Date', kind: 'date' },
        { field: 'slotno', title: 'Slot No' },
        { field: 'serialno', title: 'Box Number' },
        { field: 'purcomment', title: 'Comments' },
        commentsButton,
      ],
    }),
  },
  2: {
    buildRequest: dealer => get('/esim/getDealerRenewalPending', { companyid: manufacturer.companyId, dealer }),
    ...genericTable<PendingDevice>({
      columns: [
        { field: 'imei', title: 'IMEI No' },
        { field: 'iccidno1', title: 'ICCID No' },
        { field: 'serviceprovider', title: 'Service Provider' },
        { field: 'renewalrequestdate', title: 'Renewal Requested Date', kind: 'date' },
        { field: 'priviouscardstatus', title: 'Previous Card Status' },
        { field: 'contactno', title: 'Contact Number' },
        { field: 'renewalno', title: 'Stage', kind: 'number' },
        { field: 'purcomment', title: 'Comments' },
        commentsButton,
      ],
    }),
  },
  3: {
    buildRequest: dealer => get('/esim/getDealerExtendOneYearPending', { companyid: manufacturer.companyId, dealer }),
    ...genericTable<PendingDevice>({
      columns: [...deviceColumns, { field: 'renewalrequestdate', title: 'Requested Date', kind: 'date' }],
    }),
  },
  4: {
    buildRequest: dealer => get('/esim/getDealerTopupPending', { companyid: manufacturer.companyId, dealer }),
    ...genericTable<PendingDevice>({
      columns: [...deviceColumns, { field: 'renewalrequestdate', title: 'Topup Requested Date', kind: 'date' }],
    }),
  },
  5: {
    buildRequest: () => get('/esim/getDealerInvoiceSummary'),
    ...genericTable<DealerInvoiceSummary>({
      columns: [
        { field: 'dealername', title: 'Dealer Name' },
        { field: 'renewal1', title: 'Renewal 1', kind: 'number' },
        { field: 'renewal2', title: 'Renewal 2', kind: 'number' },
        { field: 'renewal3', title: 'Renewal 3', kind: 'number' },
        { field: 'renewal4', title: 'Renewal 4', kind: 'number' },
        { field: 'renewal5', title: 'Renewal 5', kind: 'number' },
        { field: 'topup', title: 'Topup', kind: 'number' },
        { field: 'extendoneyear', title: 'Extend One Year', kind: 'number' },
        { field: 'bsnlcertificate', title: 'BSNL Certificate', kind: 'number' },
      ],
    }),
  },
});

/** Endpoints for the monthly summaries, which cover all dealers. */
export const monthlySummaryPaths: Record<string, string | undefined> = {
  renewal: '/esim/getDealerInvoiceRenewalMonthSummary',
  topup: '/esim/getDealerInvoiceTopupMonthSummary',
  extend: '/esim/getDealerInvoiceExtendMonthSummary',
  bsnl: '/esim/getDealerInvoiceBSNLMonthSummary',
};

export interface MonthlySummary {
  month?: string[] | null;
  data?: DealerMonthlySummary[];
}

/**
 * Builds the columns of a monthly summary: the dealer, then the requests and invoices for each month. Within a month,
 * the columns follow the order of the fields in the rows.
 */
export function buildMonthlyColumns({
  month: months,
  data = [],
}: {
  month?: string[] | null;
  data?: object[];
}): Column<DealerMonthlySummary>[] {
  const fields: string[] = getFieldNames(data);
  const buildColumnsOfMonth = (month: string) => {
    const columns: FieldColumn<DealerMonthlySummary>[] = [
      { field: `${month}request`, title: 'Request', kind: 'number', group: month },
      { field: `${month}invoice`, title: 'Invoice', kind: 'number', group: month },
    ];
    return fields.flatMap(field => columns.filter(column => column.field === field));
  };
  const monthColumns = (months ?? []).flatMap(buildColumnsOfMonth);
  return [{ field: 'dealername', title: 'Dealer Name' }, ...monthColumns];
}
