/** A device installed in a customer's vehicle. The keys match the server's report. */
export interface InstalledDevice {
  CompanyId: string;
  CompanyName: string;
  InitialTrans: string;
  LastTrans: string;
  Vin: string;
  PlateNo: string;
  ManufacturerName: string;
  ModelName: string;
  SimCardNo: string;
  Suffix: string;
  ContactNo: string;
  Fax: string;
  WarrantyExpiryDate: string;
  ExpiredDate: string;
}

export const installationTitles: Record<keyof InstalledDevice, string> = {
  CompanyId: 'Company Id',
  CompanyName: 'Company Name',
  InitialTrans: 'Initial Transmission',
  LastTrans: 'Last Transmission',
  Vin: 'Vin',
  PlateNo: 'Plate No',
  ManufacturerName: 'Manufacturer',
  ModelName: 'Model',
  SimCardNo: 'Sim Card No',
  Suffix: 'Suffix',
  ContactNo: 'Contact No',
  Fax: 'Fax',
  WarrantyExpiryDate: 'Warranty Expiry Date',
  ExpiredDate: 'Expired Date',
};
