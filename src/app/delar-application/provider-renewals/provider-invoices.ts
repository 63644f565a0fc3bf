import { inject } from '@angular/core';
import { ButtonColumn } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { StoredDocuments } from '../shared/supply/stored-documents';

/** An invoice from the provider. `usedunits` is the number of units supplied so far. */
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

/** The server's success text for invoices and bills. */
export const invoiceSavedText = 'Sensorise Invoice Saved Successfully';

/**
 * Creates the table of provider invoices, with a button that opens the invoice document. Pages can add their own
 * buttons.
 */
export function createProviderInvoiceTable(
  fileName: string,
  ...pageButtons: ButtonColumn<ProviderInvoice>[]
): Table<ProviderInvoice> {
  const documents = inject(StoredDocuments);
  return {
    rows: listResource<ProviderInvoice>(() => get('/sensorise/getSensoriseInvoiceDetail')),
    key: 'headerid',
    emptyMessage: 'No invoices',
    emptyCells: { text: '0' },
    columns: [
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'invoicedate', title: 'Invoice Date', kind: 'day' },
      { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount' },
      { field: 'actionname', title: 'Action Name' },
      { field: 'productname', title: 'Product Name' },
      { field: 'noofunits', title: 'No Of Units', kind: 'number' },
      { field: 'usedunits', title: 'Total Supplied Units', kind: 'number' },
      { field: 'balanceunits', title: 'Balance Units', kind: 'number' },
      ...pageButtons,
      {
        button: 'Invoice',
        exportField: 'uploaddocument',
        onClick: ({ uploaddocument }) => documents.open(uploaddocument),
      },
    ],
    exports: [{ ...excelFile(fileName), skipIfEmpty: true }],
  };
}
