import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion, emptyCells, files, undeleted } from '../../registers';
import { schoolOf } from '../../school';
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
  template: `<app-list-page heading="Classes" [table]="classes" />`,
})
export class ClassTablePage {
  private readonly school = schoolOf(inject(Session).user());

  protected readonly classes = crudTable<SchoolClass>({
    rows: listResource<SchoolClass>(() => get('/class/getClass', this.school)),
    key: ({ classId, sectionId }) => `${classId} ${sectionId}`,
    columns,
    emptyCells: emptyCells,
    form: ClassAdditionalComponent,
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ sectionId, classId }) => remove('/class/deleteClass', { ...this.school, sectionId, classId }),
        successMessage: 'Class Details Deleted Sucessfully',
        successResponse: 'Deleted Successfully',
        ...undeleted,
      },
    },
    exports: files('Class-details report', columns),
  });
}
