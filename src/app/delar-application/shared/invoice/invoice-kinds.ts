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

/** What a dealer can be billed for the SIM cards of one provider, as the accounts name it. */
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
  /** The servers' word for it. */
  pagename: string;
  /** Answers a header with priced lines. */
  pricing: string;
  /** Answers the changed header of a saved invoice in the same way. */
  repricing?: string;
  /** The lines of a saved invoice, where they are not priced anew. */
  saved?: string;
  /** Takes the changed lines of a saved invoice. */
  change: string;
  columns: readonly FieldColumn<InvoiceLine>[];
  /** What can be done with a line. */
  actions: readonly ('Edit' | 'Delete')[];
  sent: Keys;
  /** What is sent of a line that was saved before. */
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
        // The total is not sent, so the lines that wait for their invoice may lack it.
        emptyText: ({ rate, noofunits }) => formatAmount(Number(toNumberText(rate)) * Number(toNumberText(noofunits))),
      },
    ],
    actions: [],
    sent: sale,
    sentAgain: sale,
  },
} satisfies Record<string, InvoiceKind>;

/** Some refusals come as a list too, with their words in its first record. A line may lack its rate, but not all. */
export const arePriced = (answer: unknown, refusal: string): answer is InvoiceLine[] =>
  isRecordList<InvoiceLine>(answer) &&
  !refusal &&
  answer.every(line => [line.imei, line.productname, line.rate].some(value => value !== undefined));

/** What stands in an empty cell depends on the page that shows the lines. */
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

const counted: Keys = ['purchaserate', 'rate', 'noofunits'];

/** The accounts take rates and units as whole numbers, and nothing for one that is no number. */
export const sentLines = (lines: readonly InvoiceLine[], keys: Keys, pagename: string) =>
  lines.map(line => {
    const entries = keys.map(key => [key, counted.includes(key) ? wholeNumber(line[key]) : line[key]]);
    return { ...Object.fromEntries(entries), pagename } as SentLine;
  });

export function wholeNumber(value: unknown) {
  const number = parseInt(toNumberText(value), 10);
  return Number.isNaN(number) ? null : number;
}
