import { certificateSaved, extensionSaved, renewalSaved, topupSaved } from '../service-requests/request-lines';
import { InvoiceKind, invoiceKinds } from './invoice-kinds';

/** A device that a service was asked for, and the dealer who pays. */
export interface InvoicedDevice {
  imei: string;
  dealerid: string;
  /** The renewals that it has had. */
  renewalno?: string;
}

/** How one kind of service goes from its saved request to its invoice. */
export interface InvoicedService {
  /** Confirms the saved request. */
  saved: string;
  /** Answers with the priced lines of the devices. */
  pricing: string;
  kind: InvoiceKind;
  /** Which renewal of the devices it is. */
  renewalno?: string | ((device: InvoicedDevice) => number);
  /** The number of devices goes as a text. */
  countsInText?: boolean;
  /** Whoever leaves the invoice finds the list as it was. */
  staysWhenLeft?: boolean;
}

const renewal = {
  saved: renewalSaved,
  pricing: '/esim/getrenewalzohobookproductdetails',
  kind: invoiceKinds.renewal,
  renewalno: '1',
};
const certificates = {
  saved: certificateSaved,
  pricing: '/esim/getcertificatezohobookproductdetails',
  kind: invoiceKinds.certificate,
};

export const invoicedServices = {
  renewal,
  /** Each device is invoiced for the renewal after the one that it has had. */
  nextRenewal: { ...renewal, renewalno: ({ renewalno }) => Number(renewalno) + 1 },
  bulkRenewal: { ...renewal, staysWhenLeft: true },
  topup: { saved: topupSaved, pricing: '/esim/gettopupzohobookproductdetails', kind: invoiceKinds.topup },
  extension: {
    saved: extensionSaved,
    pricing: '/esim/getextendoneyearzohobookproductdetails',
    kind: invoiceKinds.extension,
  },
  certificate: { ...certificates, countsInText: true },
  certificates,
} satisfies Record<string, InvoicedService>;
