import { formatAmount, EmptyCells, FieldColumn } from '@app/blocks/data-grid/column';
import { toNumberText } from '@app/blocks/form/numbers';
import { isRecordList } from '@app/services/server/server';

/** Names the dealer and what an invoice is for, so that the server can propose priced lines. */
export interface InvoiceHeader {
  /** Empty for a new invoice. */
  headerid: string;
  dealerid: string;
  /** For sales, which name no devices. */
  serviceprovider?: string;
  invoiceno: string;
  invoicedate: string;
  invoiceamount: string;
  noofunits: number | string;
  imeinos?: readonly InvoicedImei[];
  createdby: string;
}

export interface InvoicedImei {
  imei: string;
  renewalno?: number | string;
}

/** What is billed for one device, or for a number of units sold. */
export interface InvoiceLine {
  /** The request that the line comes from. */
  requestid?: string;
  serviceprovider: string;
  imei?: string;
  renewalno?: number | string;
  cardstatus: string;
  productid: string;
  productname: string;
  purchaserate: number | string;
  rate: number | string;
  noofunits?: number | string;
  totalrate?: number | string;
  description: string;
  validityperiod?: string;
}

/** A product of the accounting system that a dealer can be billed for the SIM cards of one provider. */
export interface DealerProduct {
  itemid: string;
  itemname: string;
  rate: number | string;
  purchaserate: number | string;
  description: string;
  validityperiod: string;
}

type Keys = readonly (keyof InvoiceLine)[];

/** How the lines of one kind of invoice are priced, shown and sent. */
export interface InvoiceKind {
  /** The server's name for this kind. */
  pagename: string;
  /** Path that returns the priced lines for an invoice header. */
  pricing: string;
  /** Path that does the same for the changed header of a saved invoice. */
  repricing?: string;
  /** Path of the lines of a saved invoice. Missing for kinds whose lines are priced again instead. */
  saved?: string;
  /** Path that saves the changed lines of a saved invoice. */
  change: string;
  columns: readonly FieldColumn<InvoiceLine>[];
  /** The buttons of each line. */
  actions: readonly ('Edit' | 'Delete')[];
  /** Keys to send for each line of a new invoice. */
  sent: Keys;
  /** Keys to send for each line of a saved invoice. */
  sentAgain: Keys;
}

const columns: FieldColumn<InvoiceLine>[] = [
  { field: 'imei', title: 'IMEI' },
  { field: 'serviceprovider', title: 'Service Provider' },
  { field: 'validityperiod', title: 'Validity Period' },
  { field: 'productname', title: 'Product Name' },
  { field: 'purchaserate', title: 'Purchase Rate', kind: 'amount' },
  { field: 'rate', title: 'Rate', kind: 'amount' },
];
const status: FieldColumn<InvoiceLine> = { field: 'cardstatus', title: 'Card Status' };

const product: Keys = ['cardstatus', 'productid', 'productname', 'purchaserate', 'rate'];
const sent: Keys = ['requestid', 'serviceprovider', 'imei', ...product, 'description', 'validityperiod'];
const sentAgain: Keys = ['serviceprovider', 'imei', 'renewalno', ...product, 'description', 'validityperiod'];
const sale: Keys = ['serviceprovider', ...product, 'noofunits', 'description'];

const service = { columns, actions: ['Edit', 'Delete'], sent, sentAgain } as const;

export const invoiceKinds = {
  renewal: {
    ...service,
    pagename: 'Renewal',
    pricing: '/esim/getrenewalzohobookproductdetails',
    saved: '/esim/geteditrenewalzohobookproductdetails',
    change: '/esim/saveZohoRenewalInvoiceHeader',
    columns: columns.toSpliced(3, 0, status),
    sent: sent.toSpliced(3, 0, 'renewalno'),
  },
  topup: {
    ...service,
    pagename: 'Topup',
    pricing: '/esim/gettopupzohobookproductdetails',
    saved: '/esim/getedittopupzohobookproductdetails',
    change: '/esim/saveZohoTopupInvoiceHeader',
  },
  extension: {
    ...service,
    pagename: 'Extend',
    pricing: '/esim/getextendoneyearzohobookproductdetails',
    saved: '/esim/geteditextendoneyearzohobookproductdetails',
    change: '/esim/saveZohoExtendOneYearInvoiceHeader',
  },
  certificate: {
    ...service,
    pagename: 'BSNL Certificate',
    pricing: '/esim/getcertificatezohobookproductdetails',
    saved: '/esim/geteditcertificatezohobookproductdetails',
    change: '/esim/saveZohoCertificateInvoiceHeader',
    actions: ['Delete'],
  },
  sales: {
    pagename: 'Sales',
    pricing: '/esim/getsaleszohobookproductdetails',
    repricing: '/esim/geteditsaleszohobookproductdetails',
    change: '/esim/saveZohoSalesInvoiceHeader',
    columns: [
      { field: 'serviceprovider', title: 'Service Provider' },
      { field: 'productname', title: 'Product Name' },
      { field: 'purchaserate', title: 'Purchase Rate', kind: 'amount' },
      { field: 'rate', title: 'Rate', kind: 'amount' },
      { field: 'noofunits', title: 'No of Units', kind: 'number' },
      {
        field: 'totalrate',
        title: 'Total Rate',
        kind: 'amount',
        // The total is not sent with new lines, so pending invoices may lack it.
        emptyText: ({ rate, noofunits }) => formatAmount(Number(toNumberText(rate)) * Number(toNumberText(noofunits))),
      },
    ],
    actions: [],
    sent: sale,
    sentAgain: sale,
  },
} satisfies Record<string, InvoiceKind>;

/**
 * Whether a response contains priced lines. Some refusals are lists too, with their text in the first record. A line
 * may lack its rate, but then has an IMEI or a product.
 */
export const isPricedLineList = (response: unknown, refusal: string): response is InvoiceLine[] =>
  isRecordList<InvoiceLine>(response) &&
  !refusal &&
  response.every(line => [line.imei, line.productname, line.rate].some(value => value !== undefined));

/** The texts for empty cells, which differ between the pages that show the lines. */
export const emptyCells = {
  dashes: { text: '--', alsoEmpty: [0] },
  zeros: { text: '0', alsoEmpty: [','] },
} satisfies Record<string, EmptyCells>;

export interface SentLine extends Partial<Omit<InvoiceLine, 'purchaserate' | 'rate' | 'noofunits'>> {
  purchaserate: number | null;
  rate: number | null;
  noofunits?: number | null;
  pagename: string;
}

const wholeNumberKeys: Keys = ['purchaserate', 'rate', 'noofunits'];

/**
 * Reduces lines to the given keys. The accounting system expects whole rates and units, and `null` for invalid numbers.
 */
export const toSentLines = (lines: readonly InvoiceLine[], keys: Keys, pagename: string) =>
  lines.map(line => {
    const entries = keys.map(key => [key, wholeNumberKeys.includes(key) ? wholeNumber(line[key]) : line[key]]);
    return { ...Object.fromEntries(entries), pagename } as SentLine;
  });

export function wholeNumber(value: unknown) {
  const number = parseInt(toNumberText(value), 10);
  return Number.isNaN(number) ? null : number;
}
