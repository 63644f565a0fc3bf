import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { Entry } from '@app/components/books/entry';
import { listResource } from '@app/services/server-resource';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { createRecordRemoval } from '../shared/record-removal';
import { EntryKind } from './entry-kind';

/** Sets up the expense table or the income table, depending on `entryKind`. Changes here affect both. */
export function createEntryTable(entryKind: EntryKind, form: Type<{ value: InputSignal<Entry | undefined> }>) {
  const { groupLabel, noun, exportName, listPath } = entryKind;
  const session = inject(Session);

  const vehicle: FieldColumn<Entry> = { field: 'vin', title: 'Vehicle No' };
  const trip: FieldColumn<Entry> = { field: 'tripname', title: 'Trip Name' };
  const group: FieldColumn<Entry> = { field: 'incomeandexpense', title: groupLabel };
  const cost: FieldColumn<Entry> = { field: 'cost', title: 'Cost', kind: 'amount' };
  const date: FieldColumn<Entry> = { field: 'transactiondt', title: 'Date', kind: 'date' };
  const description: FieldColumn<Entry> = { field: 'description', title: 'Description' };
  const exportColumns = [vehicle, trip, cost, group, date, description];

  return crudTable<Entry>({
    rows: listResource<Entry>(() => get(serverUrl('fmsUrl', listPath), { companyid: session.user().companyId })),
    key: 'id',
    emptyMessage: `No ${noun}s`,
    columns: [vehicle, trip, group, cost, date, description],
    exports: [excelFile(exportName, exportColumns), pdfFile(exportName, exportColumns)],
    form,
    removal: { noRowMessage: 'Please select a row to Delete', ...createRecordRemoval(entryKind) },
    card: { headingField: 'vin', detailColumns: [trip, group, cost, date, description] },
  });
}
