import { EmptyCells } from '@app/blocks/data-grid/column';
import { DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';
import { emptyCells, InvoiceKind, invoiceKinds } from '../shared/invoice/invoice-kinds';

/** Options for one kind of invoices that are priced by the accounting system. */
export interface PricedKind {
  heading: string;
  /** Heading of the page that shows the approved invoices. */
  pending: string;
  /** Path of the page on which these invoices are created. */
  page: string;
  invoices: DealerInvoiceKind;
  lines: InvoiceKind;
  empty: EmptyCells;
  /** Title of the exported file. */
  file: string;
}

export const pricedKinds = {
  renewal: {
    heading: 'Invoice renewals',
    pending: 'Pending renewals',
    page: '/tabs-login/renewal-invoice-details',
    invoices: 'renewal',
    lines: invoiceKinds.renewal,
    empty: emptyCells.dashes,
    file: 'Renewal Invoice Details',
  },
  topup: {
    heading: 'Invoice top-ups',
    pending: 'Pending top-ups',
    page: '/tabs-login/topup-invoice-details',
    invoices: 'topup',
    lines: invoiceKinds.topup,
    empty: emptyCells.zeros,
    file: 'Topup Invoice Details',
  },
  extension: {
    heading: 'Invoice extensions',
    pending: 'Pending extensions',
    page: '/tabs-login/extend-oneyear-invoice-details',
    invoices: 'extension',
    lines: invoiceKinds.extension,
    empty: emptyCells.zeros,
    file: 'Extend One Year Invoice Details',
  },
  certificate: {
    heading: 'Invoice BSNL certificates',
    pending: 'Pending BSNL certificates',
    page: '/tabs-login/certificate-invoice-details',
    invoices: 'certificate',
    lines: invoiceKinds.certificate,
    empty: emptyCells.zeros,
    file: 'Device Certificate Invoice Details',
  },
  sales: {
    heading: 'Invoice sales',
    pending: 'Pending sales',
    page: '/tabs-login/sales-invoice-details',
    invoices: 'sales',
    lines: invoiceKinds.sales,
    empty: emptyCells.zeros,
    file: 'Sales Invoice Details',
  },
} satisfies Record<string, PricedKind>;
