/**
 * A spare part or asset in stock. When we upload a spreadsheet, blank cells in most columns are sent as the text
 * "undefined".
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
