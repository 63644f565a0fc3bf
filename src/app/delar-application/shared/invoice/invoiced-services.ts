import { EmptyCells } from '@app/blocks/data-grid/column';
import {
  certificateSuccessText,
  extensionSuccessText,
  renewalSuccessText,
  topupSuccessText,
} from '../service-requests/request-lines';
import { emptyCells, InvoiceLineOptions, invoiceLineOptions } from './invoice-kinds';

/** A device in a service request, along with the dealer to invoice. */
export interface InvoicedDevice {
  imei: string;
  dealerid: string;
  /** The number of renewals so far. */
  renewalno?: string;
}

/** How to invoice one kind of service request. */
export interface InvoicedService {
  /** Tells the user that the service request has been saved. */
  successText: string;
  lineOptions: InvoiceLineOptions;
  emptyCells: EmptyCells;
  /** Returns the number of the renewal being invoiced, e.g. 2 for a device's second renewal. */
  getRenewalNumber?: (device: InvoicedDevice) => string | number;
  /** Whether to send the number of devices as a string. */
  sendsCountAsString?: boolean;
  /** Whether to skip reloading the page's list if the user closes the invoice without saving it. */
  keepsListIfCancelled?: boolean;
}

const getNextRenewalNumber = ({ renewalno }: InvoicedDevice) => (Number(renewalno) || 0) + 1;

const renewal = {
  successText: renewalSuccessText,
  lineOptions: invoiceLineOptions.renewal,
  emptyCells: { text: '--' },
  getRenewalNumber: device => String(getNextRenewalNumber(device)),
} satisfies InvoicedService;

const bulkCertificate = {
  successText: certificateSuccessText,
  lineOptions: invoiceLineOptions.certificate,
  emptyCells: emptyCells.zeros,
} satisfies InvoicedService;

/**
 * Invoicing options by service. Some services appear more than once, because their options depend on where and how the
 * service was requested.
 */
export const invoicedServices = {
  renewal,
  nextRenewal: { ...renewal, emptyCells: emptyCells.dashes, getRenewalNumber: getNextRenewalNumber },
  bulkRenewal: { ...renewal, keepsListIfCancelled: true },
  topup: { successText: topupSuccessText, lineOptions: invoiceLineOptions.topup, emptyCells: { text: '--' } },
  extension: {
    successText: extensionSuccessText,
    lineOptions: invoiceLineOptions.extension,
    emptyCells: { text: '--' },
  },
  certificate: { ...bulkCertificate, sendsCountAsString: true },
  certificates: bulkCertificate,
} satisfies Record<string, InvoicedService>;
