import { EmptyCells } from '@app/blocks/data-grid/column';
import {
  certificateSuccessText,
  extensionSuccessText,
  renewalSuccessText,
  topupSuccessText,
} from '../service-requests/request-lines';
import { emptyCells, InvoiceKind, invoiceKinds } from './invoice-kinds';

/** A device in a service request, and the dealer who pays. */
export interface InvoicedDevice {
  imei: string;
  dealerid: string;
  /** The number of renewals so far. */
  renewalno?: string;
}

/** How to invoice one kind of service request. */
export interface InvoicedService {
  /** Message that confirms the saved request. */
  saved: string;
  kind: InvoiceKind;
  empty: EmptyCells;
  /** Returns the number of the renewal to invoice. */
  renewalno?: (device: InvoicedDevice) => string | number;
  /** Whether the server expects the number of devices as a string. */
  countsInText?: boolean;
  /** Whether the list is not reloaded if the user cancels the invoice. */
  staysWhenLeft?: boolean;
}

const empty = { text: '--' };
/** Returns the number of the device's next renewal. */
const nextRenewalOf = ({ renewalno }: InvoicedDevice) => (Number(renewalno) || 0) + 1;
const renewal = {
  saved: renewalSuccessText,
  kind: invoiceKinds.renewal,
  empty,
  renewalno: (device: InvoicedDevice) => String(nextRenewalOf(device)),
};
const certificates = {
  saved: certificateSuccessText,
  kind: invoiceKinds.certificate,
  empty: emptyCells.zeros,
};

export const invoicedServices = {
  renewal,
  nextRenewal: { ...renewal, empty: emptyCells.dashes, renewalno: nextRenewalOf },
  bulkRenewal: { ...renewal, staysWhenLeft: true },
  topup: { saved: topupSuccessText, kind: invoiceKinds.topup, empty },
  extension: { saved: extensionSuccessText, kind: invoiceKinds.extension, empty },
  certificate: { ...certificates, countsInText: true },
  certificates,
} satisfies Record<string, InvoicedService>;
