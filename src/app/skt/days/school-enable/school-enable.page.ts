import { Component } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { deletionQuestion, emptyCells, buildExports } from '../../registers';
import { createDateDeletion, buildSchoolDatesRequest } from '../date-deletion';
import { EnableAdditionalComponent } from '../enable-additional/enable-additional.component';
import { SchoolDate } from '../school-date';

const columns: FieldColumn<SchoolDate>[] = [
  { field: 'fromDate', title: 'From Date', kind: 'day', centred: true },
  { field: 'toDate', title: 'To Date', kind: 'day', centred: true },
  { field: 'type', title: 'Type', centred: true },
  { field: 'reason', title: 'Reason', centred: true },
];

/** Lists date ranges with special rules, e.g. when the school is closed or doesn't send notifications. */
@Component({
  selector: 'app-school-enable',
  imports: [ListPage],
  template: `<app-list-page heading="School days" [table]="dateTable" />`,
})
export class SchoolEnablePage {
  protected readonly dateTable = crudTable<SchoolDate>({
    rows: listResource<SchoolDate>(buildSchoolDatesRequest),
    key: 'id',
    columns,
    emptyCells,
    form: EnableAdditionalComponent,
    removal: { confirmation: deletionQuestion, deletion: createDateDeletion() },
    card: { headingField: 'fromDate' },
    exports: buildExports({ title: 'School E&D report', columns }),
  });
}
