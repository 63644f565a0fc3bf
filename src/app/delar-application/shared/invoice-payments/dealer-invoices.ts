import { formatAmount } from '@app/blocks/data-grid/column';
import { parseJson } from '@app/services/json';
import { serverPaths } from '@app/services/server/server-paths';

/** An invoice of any kind, as the lists of invoices contain it. */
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
  /** JSON text of the invoiced devices: a list of objects with an `imei`, and for renewals also a `renewalno`. */
  imeinos?: string;
  /** For certificates, the server may send the devices in this field instead of `imeinos`. */
  imei?: string;
}

/** An invoice with its totals. */
export interface InvoiceBalance {
  dealerid: string;
  invoiceno: string;
  invoiceamount: string;
  totalamountreceived: string;
  balanceamount: string;
  totalsuppliedunits?: string;
  balanceunits?: string;
  noofunits?: string;
  /** One IMEI, or JSON text of a list of objects with an `imei`. */
  imei?: string;
}

/** The server's paths and texts for one kind of invoice. */
interface InvoiceKindOptions {
  listPath: string;
  balancePath: string;
  /** Titles of the totals that are shown in addition to the amounts. */
  extraTotals: Partial<Record<keyof InvoiceBalance, string>>;
  paymentsPath: string;
  savePaymentPath: string;
  paymentSuccessText: string;
  paymentRefusalText: string;
  /** Whether users also enter how many units they supply when they record a payment. */
  hasSuppliedUnits: boolean;
  /** Options for the list of invoiced devices. Missing for sales, which are invoiced by units. */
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

/** Message after no response. The payment may have been saved, and a retry would save it twice. */
export const checkPaymentHint = 'Please check Details to see whether the payment was saved.';

export type DealerInvoiceKind = keyof typeof invoiceKindOptions;

export const getInvoiceKindOptions = (kind: DealerInvoiceKind): InvoiceKindOptions => invoiceKindOptions[kind];

const amountKeys: readonly string[] = [
  'invoiceamount',
  'totalamountreceived',
  'balanceamount',
] satisfies (keyof InvoiceBalance)[];

/** Returns the dealer, the number and the totals of an invoice, as a record of titles and values. */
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
