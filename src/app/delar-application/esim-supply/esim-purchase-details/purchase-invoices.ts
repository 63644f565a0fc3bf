import { get } from '@app/services/server/request';

/** An invoice from a SIM provider. */
export interface PurchaseInvoice {
  headerid: number;
  serviceprovider: string;
  invoiceno: string;
  invoicedate: string;
  invoiceamount: string;
  totalamountpaid: string;
  balanceamount: string;
  totalquantity: string;
  createdby: string;
  uploaddocument: string | null;
}

export type PurchaseBalance = Pick<
  PurchaseInvoice,
  'serviceprovider' | 'invoiceno' | 'invoiceamount' | 'totalamountpaid' | 'balanceamount'
>;

export const buildBalanceRequest = (headerid: number) => get('/esim/getSingleEsimInvoice', { headerid });
