import { DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';

/** Options for one kind of invoices that are recorded after they have been sent to dealers. */
export interface RegisterKind {
  heading: string;
  invoices: DealerInvoiceKind;
  save: string;
  saved: string;
  /** Title of the exported file. */
  file: string;
}

export const registerKinds = {
  extension: {
    heading: 'Extension register',
    invoices: 'extension',
    save: '/esim/saveEsimExtendOneYearInvoiceHeader',
    saved: 'Extend One Year Invoice Saved Successfully',
    file: 'Device Extend One Year Invoice Details',
  },
  renewal: {
    heading: 'Renewal register',
    invoices: 'renewal',
    save: '/esim/saveEsimRenewalInvoiceHeader',
    saved: 'Renewal Invoice Saved Successfully',
    file: 'Device Renewal Invoice Details',
  },
  topup: {
    heading: 'Top-up register',
    invoices: 'topup',
    save: '/esim/saveEsimTopupInvoiceHeader',
    saved: 'Topup Invoice Saved Successfully',
    file: 'Device Topup Invoice Details',
  },
  certificate: {
    heading: 'BSNL certificate register',
    invoices: 'certificate',
    save: '/esim/saveEsimCertificateInvoiceHeader',
    saved: 'Certificate Invoice Saved Successfully',
    file: 'BSNL Certificate Invoice Register',
  },
} satisfies Record<string, RegisterKind>;
