import { formatAmount, EmptyCells, FieldColumn } from '@app/blocks/data-grid/column';
import { toNumberText } from '@app/blocks/form/numbers';
import { isRecordList } from '@app/services/server/server';
import { loneComma } from '../lone-comma';

/** An invoice without its lines. The server returns the priced lines for such a header. */
export interface InvoiceHeader {
  /** Empty for a new invoice. */
  headerid: string;
  dealerid: string;
  /** Only for sales. Other invoices list devices, and the server knows the provider of each device. */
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
  /** Number of the service request that the line bills. */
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

/** A product in the accounting system, with the price that a dealer pays for it. */
export interface DealerProduct {
  itemid: string;
  itemname: string;
  rate: number | string;
  purchaserate: number | string;
  description: string;
  validityperiod: string;
}

type LineKeys = readonly (keyof InvoiceLine)[];

/** How the lines of one kind of invoice are priced, shown and sent. */
export interface InvoiceLineOptions {
  /** The server's name for this kind. */
  pagename: string;
  /** Path that returns the priced lines for an invoice header. */
  pricingPath: string;
  /** Path that returns newly priced lines after the header of a saved invoice was changed. */
  repricingPath?: string;
  /** Path of the lines of a saved invoice. Missing for kinds whose lines are priced again instead. */
  savedLinesPath?: string;
  /** Path that saves the changed lines of a saved invoice. */
  updatePath: string;
  columns: readonly FieldColumn<InvoiceLine>[];
  lineButtons: readonly ('Edit' | 'Delete')[];
  /** Keys to send for each line of a new invoice. */
  newLineKeys: LineKeys;
  /** Keys to send for each line of a saved invoice. */
  savedLineKeys: LineKeys;
}

const deviceColumns: FieldColumn<InvoiceLine>[] = [
  { field: 'imei', title: 'IMEI' },
  { field: 'serviceprovider', title: 'Service Provider' },
  { field: 'validityperiod', title: 'Validity Period' },
];
const productColumns: FieldColumn<InvoiceLine>[] = [
  { field: 'productname', title: 'Product Name' },
  { field: 'purchaserate', title: 'Purchase Rate', kind: 'amount' },
  { field: 'rate', title: 'Rate', kind: 'amount' },
];
const productKeys: LineKeys = ['cardstatus', 'productid', 'productname', 'purchaserate', 'rate'];

/** Options that most invoices for services have in common. */
const serviceOptions = {
  columns: [...deviceColumns, ...productColumns],
  lineButtons: ['Edit', 'Delete'],
  newLineKeys: ['requestid', 'serviceprovider', 'imei', ...productKeys, 'description', 'validityperiod'],
  savedLineKeys: ['serviceprovider', 'imei', 'renewalno', ...productKeys, 'description', 'validityperiod'],
} satisfies Partial<InvoiceLineOptions>;

const salesKeys: LineKeys = ['serviceprovider', ...productKeys, 'noofunits', 'description'];

export const invoiceLineOptions = {
  renewal: {
    ...serviceOptions,
    pagename: 'Renewal',
    pricingPath: '/esim/getrenewalzohobookproductdetails',
    savedLinesPath: '/esim/geteditrenewalzohobookproductdetails',
    updatePath: '/esim/saveZohoRenewalInvoiceHeader',
    columns: [...deviceColumns, { field: 'cardstatus', title: 'Card Status' }, ...productColumns],
    newLineKeys: ['requestid', ...serviceOptions.savedLineKeys],
  },
  topup: {
    ...serviceOptions,
    pagename: 'Topup',
    pricingPath: '/esim/gettopupzohobookproductdetails',
    savedLinesPath: '/esim/getedittopupzohobookproductdetails',
    updatePath: '/esim/saveZohoTopupInvoiceHeader',
  },
  extension: {
    ...serviceOptions,
    pagename: 'Extend',
    pricingPath: '/esim/getextendoneyearzohobookproductdetails',
    savedLinesPath: '/esim/geteditextendoneyearzohobookproductdetails',
    updatePath: '/esim/saveZohoExtendOneYearInvoiceHeader',
  },
  certificate: {
    ...serviceOptions,
    pagename: 'BSNL Certificate',
    pricingPath: '/esim/getcertificatezohobookproductdetails',
    savedLinesPath: '/esim/geteditcertificatezohobookproductdetails',
    updatePath: '/esim/saveZohoCertificateInvoiceHeader',
    lineButtons: ['Delete'],
  },
  sales: {
    pagename: 'Sales',
    pricingPath: '/esim/getsaleszohobookproductdetails',
    repricingPath: '/esim/geteditsaleszohobookproductdetails',
    updatePath: '/esim/saveZohoSalesInvoiceHeader',
    columns: [
      { field: 'serviceprovider', title: 'Service Provider' },
      ...productColumns,
      { field: 'noofunits', title: 'No of Units', kind: 'number' },
      {
        field: 'totalrate',
        title: 'Total Rate',
        kind: 'amount',
        // Pending invoices may lack the total, because it is not sent with new lines.
        emptyText: ({ rate, noofunits }) => formatAmount(Number(toNumberText(rate)) * Number(toNumberText(noofunits))),
      },
    ],
    lineButtons: [],
    newLineKeys: salesKeys,
    savedLineKeys: salesKeys,
  },
} satisfies Record<string, InvoiceLineOptions>;

/**
 * Whether a response contains priced lines. Some refusals are lists too, with their text in the first record. A priced
 * line has at least an IMEI, a product or a rate.
 */
export function isPricedLineList(response: unknown, refusalText: string): response is InvoiceLine[] {
  if (refusalText || !isRecordList<InvoiceLine>(response)) return false;
  const isLine = ({ imei, productname, rate }: InvoiceLine) =>
    imei !== undefined || productname !== undefined || rate !== undefined;
  return response.every(isLine);
}

/** The texts for empty cells, which differ between the pages that show the lines. */
export const emptyCells = {
  dashes: { text: '--', alsoEmpty: [0] },
  zeros: { text: '0', alsoEmpty: [loneComma] },
} satisfies Record<string, EmptyCells>;

export interface SentLine extends Partial<Omit<InvoiceLine, 'purchaserate' | 'rate' | 'noofunits'>> {
  purchaserate: number | null;
  rate: number | null;
  noofunits?: number | null;
  pagename: string;
}

const wholeNumberKeys: LineKeys = ['purchaserate', 'rate', 'noofunits'];

/**
 * Reduces lines to the given keys. The accounting system expects whole rates and units, and `null` for invalid numbers.
 */
export const toSentLines = (lines: readonly InvoiceLine[], keys: LineKeys, pagename: string) =>
  lines.map(line => {
    const toSentValue = (key: keyof InvoiceLine) =>
      wholeNumberKeys.includes(key) ? parseWholeNumber(line[key]) : line[key];
    const sentFields = Object.fromEntries(keys.map(key => [key, toSentValue(key)]));
    return { ...sentFields, pagename } as SentLine;
  });

/** Returns the whole part of a number, or `null` if the value is not a number. */
export function parseWholeNumber(value: unknown) {
  const wholeNumber = parseInt(toNumberText(value), 10);
  return Number.isNaN(wholeNumber) ? null : wholeNumber;
}
