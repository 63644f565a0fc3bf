import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { Entry } from '@app/components/books/entry';
import { listResource } from '@app/services/server-resource';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { removalOf } from '../shared/removal';
import { EntryKind } from './entry-kind';

/** Creates the table of a company's expenses or incomes. */
export function entryRegister(kind: EntryKind, form: Type<{ value: InputSignal<Entry | undefined> }>) {
  const session = inject(Session);

  const vehicle: FieldColumn<Entry> = { field: 'vin', title: 'Vehicle No' };
  const trip: FieldColumn<Entry> = { field: 'tripname', title: 'Trip Name' };
  const group: FieldColumn<Entry> = { field: 'incomeandexpense', title: kind.transaction };
  const cost: FieldColumn<Entry> = { field: 'cost', title: 'Cost', kind: 'amount' };
  const rest: FieldColumn<Entry>[] = [
    { field: 'transactiondt', title: 'Date', kind: 'date' },
    { field: 'description', title: 'Description' },
  ];
  const inFiles = [vehicle, trip, cost, group, ...rest];

  return crudTable<Entry>({
    rows: listResource<Entry>(() => {
      const companyid = session.user().companyId;
      return get(serverUrl('fmsUrl', kind.entries), { companyid });
    }),
    key: 'id',
    emptyMessage: `No ${kind.noun}s`,
    columns: [vehicle, trip, group, cost, ...rest],
    exports: [excelFile(kind.file, inFiles), pdfFile(kind.file, inFiles)],
    form,
    removal: { noRowMessage: 'Please select a row to Delete', ...removalOf(kind) },
    card: { headingField: 'vin', detailColumns: [trip, group, cost, ...rest] },
  });
}
