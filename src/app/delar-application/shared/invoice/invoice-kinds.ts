import { EmptyCells, FieldColumn } from '@app/blocks/data-grid/column';

/** Names the dealer and the devices of an invoice, for which the server proposes priced lines. */
export interface InvoiceHeader {
  /** Empty for a new invoice. */
  headerid: string;
  dealerid: string;
  invoiceno: string;
  invoicedate: string;
  invoiceamount: string;
  noofunits: number | string;
  imeinos: { imei: string; renewalno?: number | string }[];
  createdby: string;
}

export interface InvoiceLine {
  /** The request that the line comes from. */
  requestid?: string;
  serviceprovider: string;
  imei: string;
  renewalno?: number | string;
  cardstatus: string;
  productid: string;
  productname: string;
  purchaserate: number | string;
  rate: number | string;
  description: string;
  validityperiod: string;
}

/** What a dealer can be billed for the SIM cards of one provider, as the accounts name it. */
export interface DealerProduct {
  itemid: string;
  itemname: string;
  rate: number | string;
  purchaserate: number | string;
  description: string;
  validityperiod: string;
}

/** How the invoice popup shows and sends the lines of one kind of invoice. */
export interface InvoiceKind {
  pagename: string;
  columns: readonly FieldColumn<InvoiceLine>[];
  empty: EmptyCells;
  /** Whether a line can be given another product. */
  changes: boolean;
  sent: readonly (keyof InvoiceLine)[];
}

const columns: FieldColumn<InvoiceLine>[] = [
  { field: 'imei', title: 'IMEI', width: 140 },
  { field: 'serviceprovider', title: 'Service Provider', width: 130 },
  { field: 'validityperiod', title: 'Validity Period', width: 120 },
  { field: 'productname', title: 'Product Name', width: 150 },
  { field: 'purchaserate', title: 'Purchase Rate', width: 115, kind: 'number' },
  { field: 'rate', title: 'Rate', width: 70, kind: 'number' },
];
const status: FieldColumn<InvoiceLine> = { field: 'cardstatus', title: 'Card Status', width: 100 };

const sent: (keyof InvoiceLine)[] = [
  'requestid',
  'serviceprovider',
  'imei',
  'cardstatus',
  'productid',
  'productname',
  'purchaserate',
  'rate',
  'description',
  'validityperiod',
];

const service = { columns, empty: { text: '--' }, changes: true, sent };

export const invoiceKinds = {
  renewal: {
    ...service,
    pagename: 'Renewal',
    columns: columns.toSpliced(3, 0, status),
    sent: sent.toSpliced(3, 0, 'renewalno'),
  },
  topup: { ...service, pagename: 'Topup' },
  extension: { ...service, pagename: 'Extend' },
  certificate: {
    pagename: 'BSNL Certificate',
    columns,
    empty: { text: '0', also: [','] },
    changes: false,
    sent,
  },
} satisfies Record<string, InvoiceKind>;

export interface ApprovedLine extends Partial<Omit<InvoiceLine, 'purchaserate' | 'rate'>> {
  purchaserate: number | null;
  rate: number | null;
  pagename: string;
}

/** What is sent of the lines. The accounts take rates as whole numbers, and nothing for one that is no number. */
export const approvedLines = (lines: readonly InvoiceLine[], { pagename, sent }: InvoiceKind) =>
  lines.map((line): ApprovedLine => ({
    ...Object.fromEntries(sent.map(key => [key, line[key]])),
    purchaserate: wholeNumber(line.purchaserate),
    rate: wholeNumber(line.rate),
    pagename,
  }));

function wholeNumber(value: unknown) {
  const number = parseInt(String(value), 10);
  return Number.isNaN(number) ? null : number;
}
