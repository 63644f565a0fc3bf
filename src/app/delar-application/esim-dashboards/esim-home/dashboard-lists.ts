import { ButtonColumn, Column, FieldColumn, getFieldNames } from '@app/blocks/data-grid/column';
import { Table, genericTable } from '@app/blocks/list-page/table';
import { manufacturer } from '@app/services/session/manufacturer';

/** A device whose requested service is pending. Each list contains only some of the optional fields. */
export interface PendingDevice {
  imei: string;
  iccidno1: string;
  serviceprovider?: string;
  slotno?: string;
  /** The box number. */
  serialno?: string;
  /** When the activation was requested. */
  carequestdate?: string;
  /** When the renewal, extension or top-up was requested. */
  renewalrequestdate?: string;
  priviouscardstatus?: string;
  contactno?: string;
  /** Number of the renewal. */
  renewalno?: string;
  /** The latest comment. */
  purcomment?: string;
  /** All comments, as a JSON array in a string. */
  comment?: string;
}

/** The services that a dealer was invoiced for. */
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
 * What a dealer requested and was invoiced for, by month. The keys are the name of the month followed by "request" or
 * "invoice".
 */
export interface DealerMonthlySummary {
  dealername: string;
  [requests: `${string}request`]: number;
  [invoices: `${string}invoice`]: number;
}

interface FixedList extends Table<object> {
  path: string;
  /** Query parameters that are sent together with the dealer. Omitted if the list covers all dealers. */
  dealerQuery?: Record<string, string>;
}

const deviceColumns: Column<PendingDevice>[] = [
  { field: 'imei', title: 'Imei No' },
  { field: 'iccidno1', title: 'ICCID No' },
  { field: 'serviceprovider', title: 'Service Provider' },
];

/**
 * Returns the lists whose columns are always the same, by number. `commentsButton` is the column with a button that
 * shows all comments on a device.
 */
export const buildFixedLists = (
  commentsButton: ButtonColumn<PendingDevice>,
): Record<number | string, FixedList | undefined> => ({
  1: {
    path: '/esim/getDealerCAStatusPending',
    dealerQuery: { companyid: manufacturer.companyId, invoiceno: '', serialno: '' },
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
    path: '/esim/getDealerRenewalPending',
    dealerQuery: { companyid: manufacturer.companyId },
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
    path: '/esim/getDealerExtendOneYearPending',
    dealerQuery: { companyid: manufacturer.companyId },
    ...genericTable<PendingDevice>({
      columns: [...deviceColumns, { field: 'renewalrequestdate', title: 'Requested Date', kind: 'date' }],
    }),
  },
  4: {
    path: '/esim/getDealerTopupPending',
    dealerQuery: { companyid: manufacturer.companyId },
    ...genericTable<PendingDevice>({
      columns: [...deviceColumns, { field: 'renewalrequestdate', title: 'Topup Requested Date', kind: 'date' }],
    }),
  },
  5: {
    path: '/esim/getDealerInvoiceSummary',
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

/** Paths of the monthly summaries of all dealers. */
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
 * Returns the columns of a monthly summary: the dealer, then the requests and invoices of each month. Within a month,
 * the columns have the same order as the fields of the rows.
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
    const columnsByField: Record<string, FieldColumn<DealerMonthlySummary> | undefined> = {
      [`${month}request`]: { field: `${month}request`, title: 'Request', kind: 'number', group: month },
      [`${month}invoice`]: { field: `${month}invoice`, title: 'Invoice', kind: 'number', group: month },
    };
    return fields.map(field => columnsByField[field]).filter(column => !!column);
  };
  const monthColumns = (months ?? []).flatMap(buildColumnsOfMonth);
  return [{ field: 'dealername', title: 'Dealer Name' }, ...monthColumns];
}
