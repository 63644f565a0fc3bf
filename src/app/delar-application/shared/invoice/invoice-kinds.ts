import { formatAmount, EmptyCells, FieldColumn } from '@app/blocks/data-grid/column';
import { toNumberText } from '@app/blocks/form/numbers';
import { isRecordList } from '@app/services/server/server';
import { loneComma } from '../lone-comma';

/** An invoice without its lines. We send this header to the server to get the priced lines. */
export interface InvoiceHeader {
  /** Empty for a new invoice. */
  headerid: string;
  dealerid: string;
  /** Only set for sales invoices. All others list devices, and the server knows each device's provider. */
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

/** A line of an invoice, either for a service on a single device or for a number of units sold. */
export interface InvoiceLine {
  /** ID of the service request being billed. */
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

/** A product in the accounting system, priced for a particular dealer. */
export interface DealerProduct {
  itemid: string;
  itemname: string;
  rate: number | string;
  purchaserate: number | string;
  description: string;
  validityperiod: string;
}

type LineKeys = readonly (keyof InvoiceLine)[];

/** Defines how to price, display and send the lines of one kind of invoice. */
export interface InvoiceLineOptions {
  /** The server's name for this kind of invoice. */
  pagename: string;
  /** Endpoint that returns the priced lines for a new invoice. */
  pricingPath: string;
  /** Endpoint that prices the lines again after the user has edited the header of a saved invoice. */
  repricingPath?: string;
  /** Endpoint that returns the lines of a saved invoice. Omitted for kinds that have a `repricingPath` instead. */
  savedLinesPath?: string;
  /** Endpoint that updates the lines of a saved invoice. */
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

/** Defaults for service invoices. Some kinds override them. */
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
        // Calculate the total if it's missing. We don't send it with new lines, so pending invoices may lack it.
        emptyText: ({ rate, noofunits }) => formatAmount(Number(toNumberText(rate)) * Number(toNumberText(noofunits))),
      },
    ],
    lineButtons: [],
    newLineKeys: salesKeys,
    savedLineKeys: salesKeys,
  },
} satisfies Record<string, InvoiceLineOptions>;

/**
 * Whether a response is a list of priced lines, which may be empty. Some refusals are lists too, with a message in the
 * first record. Each line must have at least an IMEI, a product name or a rate.
 */
export function isPricedLineList(response: unknown, refusalText: string): response is InvoiceLine[] {
  if (refusalText || !isRecordList<InvoiceLine>(response)) return false;
  const isLine = ({ imei, productname, rate }: InvoiceLine) =>
    imei !== undefined || productname !== undefined || rate !== undefined;
  return response.every(isLine);
}

/** Placeholders for empty cells in invoice lines. Each `InvoiceDraft` says which one to use. */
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
 * Picks the given keys from each line. The accounting system expects whole numbers for rates and units, or `null` if
 * the value isn't a number.
 */
export const toSentLines = (lines: readonly InvoiceLine[], keys: LineKeys, pagename: string) =>
  lines.map(line => {
    const toSentValue = (key: keyof InvoiceLine) =>
      wholeNumberKeys.includes(key) ? parseWholeNumber(line[key]) : line[key];
    const sentFields = Object.fromEntries(keys.map(key => [key, toSentValue(key)]));
    return { ...sentFields, pagename } as SentLine;
  });

/** Returns the whole number that a value starts with, or `null` if there is none. */
export function parseWholeNumber(value: unknown) {
  const wholeNumber = parseInt(toNumberText(value), 10);
  return Number.isNaN(wholeNumber) ? null : wholeNumber;
}
