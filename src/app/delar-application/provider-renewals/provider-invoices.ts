import { inject } from '@angular/core';
import { ButtonColumn } from '@app/blocks/data-grid/column';
import { sheet } from '@app/blocks/grid-export';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { StoredDocuments } from '../shared/supply/stored-documents';

/** An invoice of the provider, and how many of its units have been supplied. */
export interface ProviderInvoice {
  headerid: number;
  invoiceno: string;
  invoicedate: string;
  invoiceamount: string;
  actionname: string;
  productname: string;
  noofunits: string;
  usedunits: string;
  balanceunits: string;
  uploaddocument: string | null;
}

/** The server's words for saved invoices and bills. */
export const providerInvoiceSaved = 'Sensorise Invoice Saved Successfully';

/** Lists the provider's invoices with their documents, and what else a page does with one. */
export function providerInvoices(file: string, ...buttons: ButtonColumn<ProviderInvoice>[]): Table<ProviderInvoice> {
  const documents = inject(StoredDocuments);
  return {
    rows: listed<ProviderInvoice>(() => get('/sensorise/getSensoriseInvoiceDetail')),
    key: 'headerid',
    none: 'No invoices',
    empty: { text: '0' },
    columns: [
      { field: 'invoiceno', title: 'Invoice No', width: 100 },
      { field: 'invoicedate', title: 'Invoice Date', width: 110, kind: 'date' },
      { field: 'invoiceamount', title: 'Invoice Amount', width: 125, kind: 'amount' },
      { field: 'actionname', title: 'Action Name', width: 110 },
      { field: 'productname', title: 'Product Name', width: 130 },
      { field: 'noofunits', title: 'No Of Units', width: 100, kind: 'number' },
      { field: 'usedunits', title: 'Total Supplied Units', width: 150, kind: 'number' },
      { field: 'balanceunits', title: 'Balance Units', width: 110, kind: 'number' },
      ...buttons,
      { button: 'Invoice', file: 'uploaddocument', press: ({ uploaddocument }) => documents.open(uploaddocument) },
    ],
    exports: [sheet<ProviderInvoice>(file, undefined, '')],
  };
}
