import { computed } from '@angular/core';
import { ButtonColumn, Column, FieldColumn } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { hasValue } from '@app/services/missing-values';
import { get } from '@app/services/server/request';
import { DealerInvoiceKind, getInvoiceKindOptions, SavedInvoice } from '../shared/invoice-payments/dealer-invoices';
import { createInvoiceButtons } from '../shared/invoice-payments/invoice-buttons';

const payments: FieldColumn<SavedInvoice>[] = [
  { field: 'totalamountreceived', title: 'Received', kind: 'amount' },
  { field: 'balanceamount', title: 'Balance', kind: 'amount' },
];

/** The saved invoices of one kind, as they stand beneath the form for new ones. */
export function invoiceList(kind: DealerInvoiceKind, file: string, edit: ButtonColumn<SavedInvoice>) {
  const invoices = listResource<SavedInvoice>(() => get(getInvoiceKindOptions(kind).list));
  const buttons = createInvoiceButtons(kind, invoices, edit);
  /** Some servers tell only of a single invoice what was paid. */
  const tellsPayments = computed(() =>
    invoices.value().some(invoice => payments.some(({ field }) => hasValue(invoice[field]))),
  );
  const columns = computed((): Column<SavedInvoice>[] => [
    { field: 'dealerid', title: 'Dealer' },
    { field: 'invoiceno', title: 'Invoice No', rowHeader: true },
    { field: 'invoicedate', title: 'Invoice Date', kind: 'day' },
    { field: 'noofunits', title: 'No Of Units', kind: 'number' },
    { field: 'invoiceamount', title: 'Invoice Amount', kind: 'amount' },
    ...(tellsPayments() ? payments : []),
    ...buttons,
  ]);

  const table: Table<SavedInvoice> = {
    rows: invoices,
    key: 'headerid',
    emptyMessage: 'No invoices',
    columns,
    exports: [excelFile(file)],
  };
  return { invoices, table };
}
