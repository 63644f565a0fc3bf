import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion, emptyCells, buildExports, contactSupportMessage } from '../../registers';
import { getSchoolIds } from '../../school';
import { ClassAdditionalComponent } from '../class-additional/class-additional.component';
import { SchoolClass } from '../school-class';

const columns: FieldColumn<SchoolClass>[] = [
  { field: 'classId', title: 'Class Id', centred: true },
  { field: 'sectionId', title: 'Section Id', centred: true },
  { field: 'tutor', title: 'Tutor', centred: true },
  { field: 'classDescription', title: 'Class Description', centred: true },
];

/** The school's classes, with one row for each section. */
@Component({
  selector: 'app-class-table',
  imports: [ListPage],
  template: `<app-list-page heading="Classes" [table]="classTable" />`,
})
export class ClassTablePage {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  protected readonly classTable = crudTable<SchoolClass>({
    rows: listResource<SchoolClass>(() => get('/class/getClass', this.schoolIds)),
    key: ({ classId, sectionId }) => `${classId} ${sectionId}`,
    columns,
    emptyCells,
    form: ClassAdditionalComponent,
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ sectionId, classId }) => remove('/class/deleteClass', { ...this.schoolIds, sectionId, classId }),
        successMessage: 'Class Details Deleted Sucessfully',
        successResponse: 'Deleted Successfully',
        refusalMessages: contactSupportMessage,
      },
    },
    exports: buildExports({ title: 'Class-details report', columns }),
  });
}
