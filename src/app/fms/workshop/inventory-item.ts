/**
 * A spare part or asset in stock. Most fields contain the text "undefined" if their cell was blank in the uploaded
 * spreadsheet.
 */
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
