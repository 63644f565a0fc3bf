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

const requestNo: RequestedColumn = { field: 'renewalrequestid', title: 'Request No', width: 110 };
const deviceColumns: RequestedColumn[] = [
  { field: 'vltdsno', title: 'VLTD No', width: 110 },
  { field: 'invoiceno', title: 'Invoice No', width: 110 },
  { field: 'iccidno1', title: 'ICCID No', width: 180 },
  { field: 'imei', title: 'IMEI No', width: 150, names: true },
  { field: 'sim1', title: 'SIM 1', width: 130 },
  { field: 'sim2', title: 'SIM 2', width: 130 },
  { field: 'companyname', title: 'Company Name', width: 160 },
  { field: 'plateno', title: 'Plate No', width: 120 },
  { field: 'contactno', title: 'Contact No', width: 120 },
];

/** What most lists of such devices show, under the service's own words for what was asked for, and when. */
export const requestedColumns = (asked: string, askedDate: string): RequestedColumn[] => [
  requestNo,
  ...deviceColumns,
  { field: 'validityperiod', title: asked, width: 160 },
  { field: 'renewalrequestdate', title: askedDate, width: 200, kind: 'date' },
  { field: 'renewalrequestby', title: 'Requested By', width: 120 },
  { field: 'companyid', title: 'Current Dealer', width: 130 },
];

/** Certificates are looked for by who asked, and when. */
export const requestedCertificateColumns: RequestedColumn[] = [
  requestNo,
  { field: 'renewalrequestdate', title: 'Requested Date', width: 140, kind: 'date' },
  { field: 'renewalrequestby', title: 'Request by', width: 110 },
  { field: 'companyid', title: 'Current Dealer', width: 130 },
  { field: 'validityperiod', title: 'Requested Period', width: 150 },
  ...deviceColumns,
  { field: 'createdby', title: 'Created by', width: 110 },
];
