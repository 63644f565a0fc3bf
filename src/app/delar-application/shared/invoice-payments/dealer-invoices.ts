import { formatAmount } from '@app/blocks/data-grid/column';
import { parseJson } from '@app/services/json';
import { serverPaths } from '@app/services/server/server-paths';

/** An invoice to a dealer, as listed by the server. Used for every kind in `invoiceKindOptions`. */
export interface SavedInvoice {
  headerid: number;
  dealerid: string;
  invoiceno: string;
  invoicedate: string;
  invoiceamount: string;
  noofunits: string;
  totalamountreceived?: string;
  balanceamount?: string;
  uploadinvoice: string | null;
  serviceprovider?: string;
  /** The invoiced devices as JSON: a list of objects with an `imei` and, for renewals, a `renewalno`. */
  imeinos?: string;
  /** For certificate invoices, the server may send the devices here instead of in `imeinos`. */
  imei?: string;
}

/** An invoice's totals, including how much has been paid and how much is outstanding. */
export interface InvoiceBalance {
  dealerid: string;
  invoiceno: string;
  invoiceamount: string;
  totalamountreceived: string;
  balanceamount: string;
  totalsuppliedunits?: string;
  balanceunits?: string;
  noofunits?: string;
  /** Either a single IMEI, or a JSON list of objects with an `imei`. */
  imei?: string;
}

/** Options for one kind of invoice, such as server paths and response texts. */
interface InvoiceKindOptions {
  listPath: string;
  balancePath: string;
  /** Titles of the fields to show in addition to the amounts, keyed by field. */
  extraTotals: Partial<Record<keyof InvoiceBalance, string>>;
  paymentsPath: string;
  savePaymentPath: string;
  paymentSuccessText: string;
  paymentRefusalText: string;
  /** Whether the payment form also asks for the number of units supplied. */
  hasSuppliedUnits: boolean;
  /** Options for the list of invoiced devices. Missing for sales, which are billed by number of units. */
  deviceList?: { removalPath: string; hasRenewalNumbers?: boolean };
}

export const invoiceKindOptions = {
  sales: {
    listPath: serverPaths.salesInvoices,
    balancePath: '/esim/getSingleSalesEsimInvoice',
    extraTotals: { totalsuppliedunits: 'Supplied units', balanceunits: 'Units to supply' },
    paymentsPath: '/esim/getSalesInvoiceDetails',
    savePaymentPath: '/esim/saveEsimSalesInvoiceDetails',
    paymentSuccessText: 'Sales Invoice Detail Saved Successfully',
    paymentRefusalText: 'Sales Invoice Detail Not Saved Successfully',
    hasSuppliedUnits: true,
  },
  topup: {
    listPath: serverPaths.topupInvoices,
    balancePath: '/esim/getSingleTopupEsimInvoice',
    extraTotals: { noofunits: 'Units' },
    paymentsPath: '/esim/getTopupInvoiceDetails',
    savePaymentPath: '/esim/saveEsimTopupInvoiceDetails',
    paymentSuccessText: 'Topup Invoice Detail Saved Successfully',
    paymentRefusalText: 'Topup Invoice Detail Not Saved Successfully',
    hasSuppliedUnits: true,
    deviceList: { removalPath: '/esim/removeTopupInvoiceimei' },
  },
  renewal: {
    listPath: serverPaths.renewalInvoices,
    balancePath: '/esim/getSingleRenewalEsimInvoice',
    extraTotals: { noofunits: 'Units' },
    paymentsPath: '/esim/getRenewalInvoiceDetails',
    savePaymentPath: '/esim/saveEsimRenewalInvoiceDetails',
    paymentSuccessText: 'Renewal Invoice Detail Saved Successfully',
    paymentRefusalText: 'Renewal Invoice Detail Not Saved Successfully',
    hasSuppliedUnits: true,
    deviceList: { removalPath: '/esim/removeRenewalInvoiceIMEI', hasRenewalNumbers: true },
  },
  extension: {
    listPath: serverPaths.extensionInvoices,
    balancePath: '/esim/getSingleExtendOneYearEsimInvoice',
    extraTotals: { noofunits: 'Units' },
    paymentsPath: '/esim/getExtendOneYearInvoiceDetails',
    savePaymentPath: '/esim/saveEsimExtendOneYearInvoiceDetails',
    paymentSuccessText: 'Extend One Year Invoice Detail Saved Successfully',
    paymentRefusalText: 'Extend One Year Invoice Detail Not Saved Successfully',
    hasSuppliedUnits: true,
    deviceList: { removalPath: '/esim/removeExtendOneYearInvoiceimei' },
  },
  certificate: {
    listPath: serverPaths.certificateInvoices,
    balancePath: '/esim/getSingleCertificateEsimInvoice',
    extraTotals: { imei: 'IMEI' },
    paymentsPath: '/esim/getCertificateInvoiceDetails',
    savePaymentPath: '/esim/saveEsimCertificateInvoiceDetails',
    paymentSuccessText: 'Certificate Invoice Detail Saved Successfully',
    paymentRefusalText: 'Certificate Invoice Detail Not Saved Successfully',
    hasSuppliedUnits: false,
    deviceList: { removalPath: '/esim/removeCertificateInvoiceimei' },
  },
} satisfies Record<string, InvoiceKindOptions>;

/** Shown if we don't get a clear response. The payment may have been saved anyway, and retrying could save it twice. */
export const checkPaymentHint = 'Please check Details to see whether the payment was saved.';

export type DealerInvoiceKind = keyof typeof invoiceKindOptions;

export const getInvoiceKindOptions = (kind: DealerInvoiceKind): InvoiceKindOptions => invoiceKindOptions[kind];

const amountKeys: readonly string[] = [
  'invoiceamount',
  'totalamountreceived',
  'balanceamount',
] satisfies (keyof InvoiceBalance)[];

/** Returns an invoice's dealer, number, amounts and any extra fields, keyed by the titles to show. */
export function buildInvoiceSummary(
  balance: InvoiceBalance | undefined,
  extraTotals: InvoiceKindOptions['extraTotals'],
) {
  const titlesByKey = {
    dealerid: 'Dealer',
    invoiceno: 'Invoice number',
    invoiceamount: 'Invoice amount',
    totalamountreceived: 'Received so far',
    balanceamount: 'Balance',
    ...extraTotals,
  };
  const values = { ...balance, imei: getFirstImei(balance?.imei) };
  const titledValues = Object.entries(titlesByKey).map(([key, title]) => {
    const value = values[key as keyof InvoiceBalance];
    const isAmount = amountKeys.includes(key);
    return [title, value && isAmount ? formatAmount(value) : value];
  });
  return Object.fromEntries(titledValues);
}

/** Parses a list of devices. Returns `undefined` if the text is not a JSON list. */
export function parseDeviceList(json = '') {
  const devices = parseJson<{ imei: string; renewalno?: string }[]>(json);
  return Array.isArray(devices) ? devices : undefined;
}

function getFirstImei(imeiOrDeviceList?: string) {
  const devices = parseDeviceList(imeiOrDeviceList);
  return devices ? devices[0]?.imei : imeiOrDeviceList;
}
