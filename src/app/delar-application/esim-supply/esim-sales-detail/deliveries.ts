import { excelFile } from '@app/blocks/grid-export';

/** A delivery of boxes to a dealer. An invoice can have several deliveries. */
export interface Delivery {
  invoiceno: string;
  saledistributor: string;
  saledate: string;
  /** Delivery number. Only unique within an invoice. */
  slotno: string;
  totalbox: string;
  totalquantity: string;
  createdby: string;
}

export const deliveryExports = [excelFile('Esim Product Delivery Details')];
