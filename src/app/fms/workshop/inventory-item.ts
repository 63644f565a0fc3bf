/** A spare part or an asset in stock. Fields that were empty in the uploaded spreadsheet contain "undefined". */
export interface InventoryItem {
  itemno: string;
  description: string;
  partno: string;
  type: string;
  documentno: string;
  locationcode: string;
  actualamount: string;
  expectedamount: string;
  quantity: string;
  facode: string;
  entrytype: string;
  companystructure: string;
  assettype: string;
  assetdescrption: string;
  remarks: string;
  fgtype: string;
  entryno: string;
  month: string;
}
