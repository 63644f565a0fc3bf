import { FieldColumn } from '@app/blocks/data-grid/column';

/** A device in a request for a service. The server names the request alike for all kinds. */
export interface RequestedService {
  renewalrequestid: string;
  vltdsno: string;
  /** With which the device was sold. */
  invoiceno: string;
  iccidno1: string;
  imei: string;
  sim1: string;
  sim2: string;
  /** The customer. */
  companyname: string;
  plateno: string;
  contactno: string;
  validityperiod: string;
  renewalrequestdate: string;
  renewalrequestby: string;
  /** The dealer who has the device now. */
  companyid: string;
  createdby: string;
}

type RequestedColumn = FieldColumn<RequestedService>;

const requestNo: RequestedColumn = { field: 'renewalrequestid', title: 'Request No' };
const deviceColumns: RequestedColumn[] = [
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

/** What most lists of such devices show, under the service's own words for what was asked for, and when. */
export const requestedColumns = (asked: string, askedDate: string): RequestedColumn[] => [
  requestNo,
  ...deviceColumns,
  { field: 'validityperiod', title: asked },
  { field: 'renewalrequestdate', title: askedDate, kind: 'date' },
  { field: 'renewalrequestby', title: 'Requested By' },
  { field: 'companyid', title: 'Current Dealer' },
];

/** Certificates are looked for by who asked, and when. */
export const requestedCertificateColumns: RequestedColumn[] = [
  requestNo,
  { field: 'renewalrequestdate', title: 'Requested Date', kind: 'date' },
  { field: 'renewalrequestby', title: 'Request by' },
  { field: 'companyid', title: 'Current Dealer' },
  { field: 'validityperiod', title: 'Requested Period' },
  ...deviceColumns,
  { field: 'createdby', title: 'Created by' },
];
