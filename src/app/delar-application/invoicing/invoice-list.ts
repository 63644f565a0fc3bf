import { ButtonColumn } from '@app/blocks/data-grid/column';
import { sheet } from '@app/blocks/grid-export';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { DealerInvoiceKind, invoicesOf, SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { invoiceButtons } from '../shared/invoice-payments/invoice-buttons';

/** The saved invoices of one kind, as they stand beneath the form for new ones. */
export function invoiceList(kind: DealerInvoiceKind, file: string, edit: ButtonColumn<SavedInvoice>) {
  const invoices = listed<SavedInvoice>(() => get(invoicesOf(kind).list));

  const table: Table<SavedInvoice> = {
    rows: invoices,
    key: 'headerid',
    none: 'No invoices',
    columns: [
      { field: 'dealerid', title: 'Dealer', width: 110 },
      { field: 'invoiceno', title: 'Invoice No', width: 110, names: true },
      { field: 'invoicedate', title: 'Invoice Date', width: 120, kind: 'day' },
      { field: 'noofunits', title: 'No Of Units', width: 110, kind: 'number' },
      { field: 'invoiceamount', title: 'Invoice Amount', width: 130, kind: 'amount' },
      { field: 'totalamountreceived', title: 'Received', width: 110, kind: 'amount' },
      { field: 'balanceamount', title: 'Balance', width: 110, kind: 'amount' },
      ...invoiceButtons(kind, invoices, edit),
    ],
    exports: [sheet(file)],
  };
  return { invoices, table };
}
