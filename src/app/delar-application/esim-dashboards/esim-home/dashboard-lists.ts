import { Column } from '@app/blocks/data-grid/column';

/** A row of any of the lists; each list fills its own part. */
export interface DashboardRow {
  imei?: string;
  iccidno1?: string;
  serviceprovider?: string;
  slotno?: string;
  /** The box number. */
  serialno?: string;
  /** When the commercial activation was asked for. */
  carequestdate?: string;
  /** When a renewal, an extension or a top-up was asked for. */
  renewalrequestdate?: string;
  priviouscardstatus?: string;
  contactno?: string;
  /** The renewal stage. */
  renewalno?: string;
  /** The latest comment. */
  purcomment?: string;
  /** All comments: JSON text of a list. */
  comment?: string;

  dealername?: string;
  renewal1?: number;
  renewal2?: number;
  renewal3?: number;
  renewal4?: number;
  renewal5?: number;
  topup?: number;
  extendoneyear?: number;
  bsnlcertificate?: number;
  [requests: `${string}request`]: number;
  [invoices: `${string}invoice`]: number;
}

export interface FixedList {
  path: string;
  /** Stands in the query before the dealer, where the list is one dealer's. */
  ofDealer?: Record<string, string>;
  columns: Column<DashboardRow>[];
  hasComments?: boolean;
}

const device: Column<DashboardRow>[] = [
  { field: 'imei', title: 'Imei No', width: 350 },
  { field: 'iccidno1', title: 'ICCID No', width: 350 },
  { field: 'serviceprovider', title: 'Service Provider', width: 160 },
];

export const fixedLists: Record<number | string, FixedList | undefined> = {
  1: {
    path: '/esim/getDealerCAStatusPending',
    ofDealer: { companyid: 'qenta', invoiceno: '', serialno: '' },
    columns: [
      { field: 'imei', title: 'IMEI No', width: 150 },
      { field: 'iccidno1', title: 'ICCID No', width: 180 },
      { field: 'serviceprovider', title: 'Service Provider', width: 160 },
      { field: 'carequestdate', title: 'CA Requested Date', width: 160 },
      { field: 'slotno', title: 'Slot No', width: 100 },
      { field: 'serialno', title: 'Box Number', width: 120 },
      { field: 'purcomment', title: 'Comments', width: 160 },
    ],
    hasComments: true,
  },
  2: {
    path: '/esim/getDealerRenewalPending',
    ofDealer: { companyid: 'qenta' },
    columns: [
      { field: 'imei', title: 'IMEI No', width: 150 },
      { field: 'iccidno1', title: 'ICCID No', width: 180 },
      { field: 'serviceprovider', title: 'Service Provider', width: 160 },
      { field: 'renewalrequestdate', title: 'Renewal Requested Date', width: 170 },
      { field: 'priviouscardstatus', title: 'Previous Card Status', width: 150 },
      { field: 'contactno', title: 'Contact Number', width: 130 },
      { field: 'renewalno', title: 'Stage', width: 90 },
      { field: 'purcomment', title: 'Comments', width: 120 },
    ],
    hasComments: true,
  },
  3: {
    path: '/esim/getDealerExtendOneYearPending',
    ofDealer: { companyid: 'qenta' },
    columns: [...device, { field: 'renewalrequestdate', title: 'Requested Date', width: 350 }],
  },
  4: {
    path: '/esim/getDealerTopupPending',
    ofDealer: { companyid: 'qenta' },
    columns: [...device, { field: 'renewalrequestdate', title: 'Topup Requested Date', width: 350 }],
  },
  5: {
    path: '/esim/getDealerInvoiceSummary',
    columns: [
      { field: 'dealername', title: 'Dealer Name', width: 110 },
      { field: 'renewal1', title: 'Renewal 1', width: 100 },
      { field: 'renewal2', title: 'Renewal 2', width: 100 },
      { field: 'renewal3', title: 'Renewal 3', width: 100 },
      { field: 'renewal4', title: 'Renewal 4', width: 100 },
      { field: 'renewal5', title: 'Renewal 5', width: 100 },
      { field: 'topup', title: 'Topup', width: 100 },
      { field: 'extendoneyear', title: 'Extend One Year', width: 150 },
      { field: 'bsnlcertificate', title: 'BSNL Certificate', width: 140 },
    ],
  },
};

export const monthlyLists: Record<string, string | undefined> = {
  renewal: '/esim/getDealerInvoiceRenewalMonthSummary',
  topup: '/esim/getDealerInvoiceTopupMonthSummary',
  extend: '/esim/getDealerInvoiceExtendMonthSummary',
  bsnl: '/esim/getDealerInvoiceBSNLMonthSummary',
};

export interface MonthlySummary {
  month?: string[] | null;
  data?: DashboardRow[];
}

/** Requests and invoices under each month, in the order of the first row's keys. */
export function monthlyColumns({ month, data = [] }: MonthlySummary): Column<DashboardRow>[] {
  const keys = Object.keys(data[0] ?? {});
  const ofMonth = (group: string) =>
    keys.flatMap((field): Column<DashboardRow>[] => {
      if (field === `${group}request`) return [{ field: `${group}request`, title: 'Request', width: 110, group }];
      if (field === `${group}invoice`) return [{ field: `${group}invoice`, title: 'Invoice', width: 110, group }];
      return [];
    });
  return [{ field: 'dealername', title: 'Dealer Name', width: 110 }, ...(month ?? []).flatMap(ofMonth)];
}
