import { formatAmount } from '@app/blocks/data-grid/column';
import { parseJson } from '@app/services/json';
import { assumedPaths } from '@app/services/server/assumed-paths';

/** An invoice as the lists of all kinds tell it. */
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
  /** The same of certificates, where the server writes it here. */
  imei?: string;
}

/** An invoice with its totals, as the servers keep them. */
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

/** How the invoices of one kind are listed, and their payments and devices told and changed. */
interface DealerInvoices {
  list: string;
  balance: string;
  /** What the invoice is for, beside its amounts. */
  shown: Partial<Record<keyof InvoiceBalance, string>>;
  payments: string;
  save: string;
  saved: string;
  notSaved: string;
  /** Whether units are supplied with a payment. */
  supplies: boolean;
  /** The devices that an invoice is for, and what takes one off it. Sales are for units. */
  devices?: { remove: string; haveRenewals?: boolean };
}

export const dealerInvoices = {
  sales: {
    list: assumedPaths.salesInvoices,
    balance: '/esim/getSingleSalesEsimInvoice',
    shown: { totalsuppliedunits: 'Supplied units', balanceunits: 'Units to supply' },
    payments: '/esim/getSalesInvoiceDetails',
    save: '/esim/saveEsimSalesInvoiceDetails',
    saved: 'Sales Invoice Detail Saved Successfully',
    notSaved: 'Sales Invoice Detail Not Saved Successfully',
    supplies: true,
  },
  topup: {
    list: assumedPaths.topupInvoices,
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
    list: assumedPaths.renewalInvoices,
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
    list: assumedPaths.extensionInvoices,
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
    list: assumedPaths.certificateInvoices,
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

/** Sent again, a payment that the server has taken after all would count twice. */
export const paymentUnsure = 'Please check Details to see whether the payment was saved.';

export type DealerInvoiceKind = keyof typeof dealerInvoices;

export const invoicesOf = (kind: DealerInvoiceKind): DealerInvoices => dealerInvoices[kind];

/** What the user reads of an invoice, by its title. */
export function getInvoiceTotals(balance: InvoiceBalance | undefined, shown: DealerInvoices['shown']) {
  const titles = {
    dealerid: 'Dealer',
    invoiceno: 'Invoice number',
    invoiceamount: 'Invoice amount',
    totalamountreceived: 'Received so far',
    balanceamount: 'Balance',
    ...shown,
  };
  const known = { ...balance, imei: getFirstImei(balance?.imei) };
  return Object.fromEntries(
    Object.entries(titles).map(([key, title]) => {
      const value = known[key as keyof InvoiceBalance];
      return [title, value && key.includes('amount') ? formatAmount(value) : value];
    }),
  );
}

/** The devices in a JSON text; nothing where it is none. */
export function parseDevices(text = '') {
  const devices = parseJson<{ imei: string; renewalno?: string }[]>(text);
  return Array.isArray(devices) ? devices : undefined;
}

function getFirstImei(text?: string) {
  const devices = parseDevices(text);
  return devices ? devices[0]?.imei : text;
}
