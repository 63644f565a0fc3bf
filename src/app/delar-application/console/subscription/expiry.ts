/** A device whose subscription ends in the requested period. The keys match the server's report. */
export interface ExpiringDevice {
  companyId: string;
  vin: string;
  plateNo: string;
  companyName: string;
  initialTrans: string;
  lastTrans: string;
  contactNo: string;
  email: string;
  imeiNo: string;
  simCardNo: string;
  status: string;
  suffix: string;
  warrantyExpiryDate: string;
}

export const expiryTitles: Record<keyof ExpiringDevice, string> = {
  companyId: 'Company ID',
  vin: 'Vin',
  plateNo: 'Plate No',
  companyName: 'Company Name',
  initialTrans: 'Initial Trans',
  lastTrans: 'Last Trans',
  contactNo: 'Contact No',
  email: 'Email',
  imeiNo: 'Imei No',
  simCardNo: 'SimCard No',
  status: 'Status',
  suffix: 'Suffix',
  warrantyExpiryDate: 'Warranty ExpiryDate',
};
