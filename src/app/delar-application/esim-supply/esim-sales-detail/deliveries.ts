import { excelFile } from '@app/blocks/grid-export';

/** Boxes that went to a dealer with an invoice; one invoice can have several deliveries. */
export interface Delivery {
  invoiceno: string;
  saledistributor: string;
  saledate: string;
  /** Numbers the invoice's deliveries. */
  slotno: string;
  totalbox: string;
  totalquantity: string;
  createdby: string;
}

export const deliveryExport = [excelFile('Esim Product Delivery Details')];
