import { formatAmount } from '@app/blocks/data-grid/column';
import { parseJson } from '@app/services/json';
import { provisionalPaths } from '@app/services/server/provisional-paths';

/** An invoice in the lists of all kinds. */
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
  /** JSON text of a list of objects with an `imei`, for renewals with a `renewalno` too. */
  imeinos?: string;
  /** The same for certificates, whose devices the server may send in this field instead. */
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
  /** One number, or JSON text of a list of objects with an `imei`. */
  imei?: string;
}

/** The server's paths and texts for one kind of invoice. */
interface DealerInvoices {
  listPath: string;
  balance: string;
  /** Titles of the fields to show in addition to the amounts. */
  shown: Partial<Record<keyof InvoiceBalance, string>>;
  payments: string;
  save: string;
  saved: string;
  notSaved: string;
  /** Whether units are supplied with a payment. */
  supplies: boolean;
  /** How to remove a device from an invoice. Missing for sales, which are invoiced by units. */
  devices?: { remove: string; haveRenewals?: boolean };
}

export const dealerInvoices = {
  sales: {
    listPath: provisionalPaths.salesInvoices,
    balance: '/esim/getSingleSalesEsimInvoice',
    shown: { totalsuppliedunits: 'Supplied units', balanceunits: 'Units to supply' },
    payments: '/esim/getSalesInvoiceDetails',
    save: '/esim/saveEsimSalesInvoiceDetails',
    saved: 'Sales Invoice Detail Saved Successfully',
    notSaved: 'Sales Invoice Detail Not Saved Successfully',
    supplies: true,
  },
  topup: {
    listPath: provisionalPaths.topupInvoices,
    balance: '/esim/getSingleTopupEsimInvoice',
    shown: { noofunits: 'Units' },
    payments: '/esim/getTopupInvoiceDetails',
    save: '/esim/saveEsimTopupInvoiceDetails',
    saved: 'Topup Invoice Detail Saved Successfully',
    notSaved: 'Topup Invoice Detail Not Saved Successfully',
    supplies: true,
    devices: { remove: '/esim/removeTopupInvoiceimei' },
  },
  renewal: {
    listPath: provisionalPaths.renewalInvoices,
    balance: '/esim/getSingleRenewalEsimInvoice',
    shown: { noofunits: 'Units' },
    payments: '/esim/getRenewalInvoiceDetails',
    save: '/esim/saveEsimRenewalInvoiceDetails',
    saved: 'Renewal Invoice Detail Saved Successfully',
    notSaved: 'Renewal Invoice Detail Not Saved Successfully',
    supplies: true,
    devices: { remove: '/esim/removeRenewalInvoiceIMEI', haveRenewals: true },
  },
  extension: {
    listPath: provisionalPaths.extensionInvoices,
    balance: '/esim/getSingleExtendOneYearEsimInvoice',
    shown: { noofunits: 'Units' },
    payments: '/esim/getExtendOneYearInvoiceDetails',
    save: '/esim/saveEsimExtendOneYearInvoiceDetails',
    saved: 'Extend One Year Invoice Detail Saved Successfully',
    notSaved: 'Extend One Year Invoice Detail Not Saved Successfully',
    supplies: true,
    devices: { remove: '/esim/removeExtendOneYearInvoiceimei' },
  },
  certificate: {
    listPath: provisionalPaths.certificateInvoices,
    balance: '/esim/getSingleCertificateEsimInvoice',
    shown: { imei: 'IMEI' },
    payments: '/esim/getCertificateInvoiceDetails',
    save: '/esim/saveEsimCertificateInvoiceDetails',
    saved: 'Certificate Invoice Detail Saved Successfully',
    notSaved: 'Certificate Invoice Detail Not Saved Successfully',
    supplies: false,
    devices: { remove: '/esim/removeCertificateInvoiceimei' },
  },
} satisfies Record<string, DealerInvoices>;

/** Message after no response. The payment may have been saved, and a retry would save it twice. */
export const howToCheckPayment = 'Please check Details to see whether the payment was saved.';

export type DealerInvoiceKind = keyof typeof dealerInvoices;

export const getInvoiceKindOptions = (kind: DealerInvoiceKind): DealerInvoices => dealerInvoices[kind];

/** Returns the totals of an invoice as pairs of title and value. */
export function getInvoiceTotals(balance: InvoiceBalance | undefined, shown: DealerInvoices['shown']) {
  const titles = {
    dealerid: 'Dealer',
    invoiceno: 'Invoice number',
    invoiceamount: 'Invoice amount',
    totalamountreceived: 'Received so far',
    balanceamount: 'Balance',
    ...shown,
  };
  const fields = { ...balance, imei: getFirstImei(balance?.imei) };
  return Object.fromEntries(
    Object.entries(titles).map(([key, title]) => {
      const value = fields[key as keyof InvoiceBalance];
      return [title, value && key.includes('amount') ? formatAmount(value) : value];
    }),
  );
}

/** Parses a list of devices. Returns `undefined` if the text is not a JSON list. */
export function parseDevices(text = '') {
  const devices = parseJson<{ imei: string; renewalno?: string }[]>(text);
  return Array.isArray(devices) ? devices : undefined;
}

function getFirstImei(text?: string) {
  const devices = parseDevices(text);
  return devices ? devices[0]?.imei : text;
}
