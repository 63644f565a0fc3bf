import { DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';

/** Options for a page that records one kind of invoice issued to dealers. */
export interface InvoiceRegister {
  heading: string;
  kind: DealerInvoiceKind;
  savePath: string;
  successText: string;
  exportTitle: string;
}

export const invoiceRegisters = {
  extension: {
    heading: 'Extension register',
    kind: 'extension',
    savePath: '/esim/saveEsimExtendOneYearInvoiceHeader',
    successText: 'Extend One Year Invoice Saved Successfully',
    exportTitle: 'Device Extend One Year Invoice Details',
  },
  renewal: {
    heading: 'Renewal register',
    kind: 'renewal',
    savePath: '/esim/saveEsimRenewalInvoiceHeader',
    successText: 'Renewal Invoice Saved Successfully',
    exportTitle: 'Device Renewal Invoice Details',
  },
  topup: {
    heading: 'Top-up register',
    kind: 'topup',
    savePath: '/esim/saveEsimTopupInvoiceHeader',
    successText: 'Topup Invoice Saved Successfully',
    exportTitle: 'Device Topup Invoice Details',
  },
  certificate: {
    heading: 'BSNL certificate register',
    kind: 'certificate',
    savePath: '/esim/saveEsimCertificateInvoiceHeader',
    successText: 'Certificate Invoice Saved Successfully',
    exportTitle: 'BSNL Certificate Invoice Register',
  },
} satisfies Record<string, InvoiceRegister>;
