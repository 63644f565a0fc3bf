import { computed } from '@angular/core';
import { ButtonColumn, Column, FieldColumn } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { hasValue } from '@app/services/missing-values';
import { get } from '@app/services/server/request';
import { DealerInvoiceKind, getInvoiceKindOptions, SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { createInvoiceButtons } from '../shared/invoice-payments/invoice-buttons';

const paymentColumns: FieldColumn<SavedInvoice>[] = [
  { field: 'totalamountreceived', title: 'Received', kind: 'amount' },
  { field: 'balanceamount', title: 'Balance', kind: 'amount' },
];

/**
 * Loads the saved invoices of one kind, and creates the table that lists them. `formButton` is the table's button for
 * editing or copying an invoice.
 */
export function createInvoiceList(
  kind: DealerInvoiceKind,
  exportTitle: string,
  formButton: ButtonColumn<SavedInvoice>,
) {
  const invoices = listResource<SavedInvoice>(() => get(getInvoiceKindOptions(kind).listPath));
  const buttons = createInvoiceButtons(kind, invoices, formButton);
  // Some servers leave the payment totals out of the invoice list. If no invoice has them, we hide their columns.
  const hasPayments = computed(() =>
    invoices.value().some(invoice => paymentColumns.some(({ field }) => hasValue(invoice[field]))),
  );
  const columns = computed((): Column<SavedInvoice>[] => [
    { field: 'dealerid', title: 'Dealer' },
    { field: 'invoiceno', title: 'Invoice No', rowHeader: true },
    { field: 'invoicedate', title: 'Invoice Date', kind: 'day' },
    { field: 'noofunits', title: 'No Of Units', kind: 'number' },
    { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount' },
    ...(hasPayments() ? paymentColumns : []),
    ...buttons,
  ]);

  const table: Table<SavedInvoice> = {
    rows: invoices,
    key: 'headerid',
    emptyMessage: 'No invoices',
    columns,
    exports: [excelFile(exportTitle)],
  };
  return { invoices, table };
}
