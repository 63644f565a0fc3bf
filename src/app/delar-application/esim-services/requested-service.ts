import { FieldColumn } from '@app/blocks/data-grid/column';

/**
 * A device in a request for a top-up, extension or certificate. Despite their names, the "renewal" fields describe that
 * request.
 */
export interface RequestedService {
  renewalrequestid: string;
  vltdsno: string;
  /** The sales invoice for the device. */
  invoiceno: string;
  iccidno1: string;
  imei: string;
  sim1: string;
  sim2: string;
  /** Name of the customer's company. */
  companyname: string;
  plateno: string;
  contactno: string;
  validityperiod: string;
  renewalrequestdate: string;
  renewalrequestby: string;
  /** The dealer who currently has the device. */
  companyid: string;
  createdby: string;
}

type RequestedServiceColumn = FieldColumn<RequestedService>;

const requestNumberColumn: RequestedServiceColumn = { field: 'renewalrequestid', title: 'Request No' };
const deviceColumns: RequestedServiceColumn[] = [
  { field: 'vltdsno', title: 'VLTD No' },
  { field: 'invoiceno', title: 'Invoice No' },
  { field: 'iccidno1', title: 'ICCID No' },
  { field: 'imei', title: 'IMEI No', rowHeader: true },
  { field: 'sim1', title: 'SIM 1' },
  { field: 'sim2', title: 'SIM 2' },
  { field: 'companyname', title: 'Company Name' },
  { field: 'plateno', title: 'Plate No' },
  { field: 'contactno', title: 'Contact No' },
];

/**
 * Builds the columns that most lists of requested services share. The titles of the validity and request date columns
 * depend on the service.
 */
export const buildRequestedServiceColumns = (
  validityTitle: string,
  requestDateTitle: string,
): RequestedServiceColumn[] => [
  requestNumberColumn,
  ...deviceColumns,
  { field: 'validityperiod', title: validityTitle },
  { field: 'renewalrequestdate', title: requestDateTitle, kind: 'date' },
  { field: 'renewalrequestby', title: 'Requested By' },
  { field: 'companyid', title: 'Current Dealer' },
];

/**
 * Columns for certificate requests. The date and dealer come before the device details, because that's how users look
 * for certificates.
 */
export const requestedCertificateColumns: RequestedServiceColumn[] = [
  requestNumberColumn,
  { field: 'renewalrequestdate', title: 'Requested Date', kind: 'date' },
  { field: 'renewalrequestby', title: 'Request by' },
  { field: 'companyid', title: 'Current Dealer' },
  { field: 'validityperiod', title: 'Requested Period' },
  ...deviceColumns,
  { field: 'createdby', title: 'Created by' },
];
