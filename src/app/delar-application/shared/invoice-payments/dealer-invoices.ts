import { parseJson } from '@app/services/json';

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

/** How the payments of one kind of dealer invoice are told and recorded. */
interface DealerInvoices {
  balance: string;
  /** What the invoice is for, beside its amounts. */
  shown: Partial<Record<keyof InvoiceBalance, string>>;
  payments: string;
  save: string;
  saved: string;
  notSaved: string;
  /** Whether units are supplied with a payment. */
  supplies: boolean;
}

export const dealerInvoices = {
  sales: {
    balance: '/esim/getSingleSalesEsimInvoice',
    shown: { totalsuppliedunits: 'Supplied units', balanceunits: 'Units to supply' },
    payments: '/esim/getSalesInvoiceDetails',
    save: '/esim/saveEsimSalesInvoiceDetails',
    saved: 'Sales Invoice Detail Saved Successfully',
    notSaved: 'Sales Invoice Detail Not Saved Successfully',
    supplies: true,
  },
  topup: {
    balance: '/esim/getSingleTopupEsimInvoice',
    shown: { noofunits: 'Units' },
    payments: '/esim/getTopupInvoiceDetails',
    save: '/esim/saveEsimTopupInvoiceDetails',
    saved: 'Topup Invoice Detail Saved Successfully',
    notSaved: 'Topup Invoice Detail Not Saved Successfully',
    supplies: true,
  },
  renewal: {
    balance: '/esim/getSingleRenewalEsimInvoice',
    shown: { noofunits: 'Units' },
    payments: '/esim/getRenewalInvoiceDetails',
    save: '/esim/saveEsimRenewalInvoiceDetails',
    saved: 'Renewal Invoice Detail Saved Successfully',
    notSaved: 'Renewal Invoice Detail Not Saved Successfully',
    supplies: true,
  },
  extension: {
    balance: '/esim/getSingleExtendOneYearEsimInvoice',
    shown: { noofunits: 'Units' },
    payments: '/esim/getExtendOneYearInvoiceDetails',
    save: '/esim/saveEsimExtendOneYearInvoiceDetails',
    saved: 'Extend One Year Invoice Detail Saved Successfully',
    notSaved: 'Extend One Year Invoice Detail Not Saved Successfully',
    supplies: true,
  },
  certificate: {
    balance: '/esim/getSingleCertificateEsimInvoice',
    shown: { imei: 'IMEI' },
    payments: '/esim/getCertificateInvoiceDetails',
    save: '/esim/saveEsimCertificateInvoiceDetails',
    saved: 'Certificate Invoice Detail Saved Successfully',
    notSaved: 'Certificate Invoice Detail Not Saved Successfully',
    supplies: false,
  },
} satisfies Record<string, DealerInvoices>;

/** Sent again, a payment that the server has taken after all would count twice. */
export const paymentUnsure = 'The server did not answer. Please see in Details whether it has the payment.';

export type DealerInvoiceKind = keyof typeof dealerInvoices;

export const invoicesOf = (kind: DealerInvoiceKind): DealerInvoices => dealerInvoices[kind];

/** What the user reads of an invoice, by its title. */
export function totalsOf(balance: InvoiceBalance | undefined, shown: DealerInvoices['shown']) {
  const titles = {
    dealerid: 'Dealer',
    invoiceno: 'Invoice number',
    invoiceamount: 'Invoice amount',
    totalamountreceived: 'Received so far',
    balanceamount: 'Balance',
    ...shown,
  };
  const known = { ...balance, imei: firstImei(balance?.imei) };
  return Object.fromEntries(Object.entries(titles).map(([key, title]) => [title, known[key as keyof InvoiceBalance]]));
}

function firstImei(text = '') {
  const devices = parseJson<{ imei: string }[]>(text);
  return Array.isArray(devices) ? devices[0]?.imei : text;
}
