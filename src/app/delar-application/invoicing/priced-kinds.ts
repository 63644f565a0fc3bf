import { EmptyCells } from '@app/blocks/data-grid/column';
import { DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';
import { emptyCells, InvoiceLineOptions, invoiceLineOptions } from '../shared/invoice/invoice-kinds';

/** Options for one kind of invoice that the accounting system prices. */
export interface PricedInvoiceOptions {
  heading: string;
  /** Heading of the page that shows the approved invoices. */
  pendingHeading: string;
  /** Path of the page where users approve these invoices. */
  pagePath: string;
  kind: DealerInvoiceKind;
  lineOptions: InvoiceLineOptions;
  emptyCells: EmptyCells;
  exportTitle: string;
}

export const pricedInvoiceOptions = {
  renewal: {
    heading: 'Invoice renewals',
    pendingHeading: 'Pending renewals',
    pagePath: '/tabs-login/renewal-invoice-details',
    kind: 'renewal',
    lineOptions: invoiceLineOptions.renewal,
    emptyCells: emptyCells.dashes,
    exportTitle: 'Renewal Invoice Details',
  },
  topup: {
    heading: 'Invoice top-ups',
    pendingHeading: 'Pending top-ups',
    pagePath: '/tabs-login/topup-invoice-details',
    kind: 'topup',
    lineOptions: invoiceLineOptions.topup,
    emptyCells: emptyCells.zeros,
    exportTitle: 'Topup Invoice Details',
  },
  extension: {
    heading: 'Invoice extensions',
    pendingHeading: 'Pending extensions',
    pagePath: '/tabs-login/extend-oneyear-invoice-details',
    kind: 'extension',
    lineOptions: invoiceLineOptions.extension,
    emptyCells: emptyCells.zeros,
    exportTitle: 'Extend One Year Invoice Details',
  },
  certificate: {
    heading: 'Invoice BSNL certificates',
    pendingHeading: 'Pending BSNL certificates',
    pagePath: '/tabs-login/certificate-invoice-details',
    kind: 'certificate',
    lineOptions: invoiceLineOptions.certificate,
    emptyCells: emptyCells.zeros,
    exportTitle: 'Device Certificate Invoice Details',
  },
  sales: {
    heading: 'Invoice sales',
    pendingHeading: 'Pending sales',
    pagePath: '/tabs-login/sales-invoice-details',
    kind: 'sales',
    lineOptions: invoiceLineOptions.sales,
    emptyCells: emptyCells.zeros,
    exportTitle: 'Sales Invoice Details',
  },
} satisfies Record<string, PricedInvoiceOptions>;
