import { EmptyCells } from '@app/blocks/data-grid/column';
import { certificateSaved, extensionSaved, renewalSaved, topupSaved } from '../service-requests/request-lines';
import { emptyCells, InvoiceKind, invoiceKinds } from './invoice-kinds';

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
  kind: InvoiceKind;
  empty: EmptyCells;
  /** Which renewal of the devices it is. */
  renewalno?: (device: InvoicedDevice) => string | number;
  /** The number of devices goes as a text. */
  countsInText?: boolean;
  /** Whoever leaves the invoice finds the list as it was. */
  staysWhenLeft?: boolean;
}

const empty = { text: '--' };
/** Each device is invoiced for the renewal after those that it has had. */
const nextRenewalOf = ({ renewalno }: InvoicedDevice) => (Number(renewalno) || 0) + 1;
const renewal = {
  saved: renewalSaved,
  kind: invoiceKinds.renewal,
  empty,
  renewalno: (device: InvoicedDevice) => String(nextRenewalOf(device)),
};
const certificates = {
  saved: certificateSaved,
  kind: invoiceKinds.certificate,
  empty: emptyCells.zeros,
};

export const invoicedServices = {
  renewal,
  nextRenewal: { ...renewal, empty: emptyCells.dashes, renewalno: nextRenewalOf },
  bulkRenewal: { ...renewal, staysWhenLeft: true },
  topup: { saved: topupSaved, kind: invoiceKinds.topup, empty },
  extension: { saved: extensionSaved, kind: invoiceKinds.extension, empty },
  certificate: { ...certificates, countsInText: true },
  certificates,
} satisfies Record<string, InvoicedService>;
