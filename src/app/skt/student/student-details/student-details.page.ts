import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion, emptyCells, buildExports, contactSupportMessage } from '../../registers';
import { getCompanyIds, getSchoolIds } from '../../school';
import { AddAlertsComponent } from '../add-alerts/add-alerts.component';
import { AddRouteComponent } from '../add-route/add-route.component';
import { AddStudentComponent } from '../add-student/add-student.component';
import { StudentRow } from '../student';

const columns: FieldColumn<StudentRow>[] = [
  { field: 'rollNo', title: 'Roll No', centred: true },
  { field: 'studentName', title: 'Student Name', centred: true, rowHeader: true },
  { field: 'tagId', title: 'Tag Id', centred: true },
  { field: 'sex', title: 'Gender', centred: true },
  { field: 'contactNo', title: 'Parent Phone Number', centred: true },
  { field: 'classId', title: 'Class', centred: true },
  { field: 'sectionId', title: 'Section', centred: true },
];

/** Lists the school's students. Their personal data, bus trips and alerts are edited in separate popups. */
@Component({
  selector: 'app-student-details',
  imports: [ListPage],
  template: `<app-list-page heading="Students" [table]="studentTable" />`,
})
export class StudentDetailsPage {
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);
  private readonly user = inject(Session).user();

  protected readonly studentTable = crudTable<StudentRow>({
    rows: listResource<StudentRow>(() => {
      const { schoolId, branchId } = getSchoolIds(this.user);
      return get('/student/getStudent', { SchoolId: schoolId, branchId });
    }),
    key: 'stin',
    columns,
    emptyCells,
    form: AddStudentComponent,
    edit: student => this.openEditPopup(student),
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ stin }) => remove('/student/deletestudent', { ...getCompanyIds(this.user), stin }),
        successMessage: 'Student Details Deleted successfully',
        successResponse: 'Success',
        refusalMessages: contactSupportMessage,
      },
    },
    exports: buildExports({ title: 'Student-details report', columns }),
  });

  /** Asks whether to edit the student's personal data, bus trips or alerts, then opens the matching popup. */
  private async openEditPopup({ stin }: StudentRow) {
    const inputs = { value: String(stin) };
    const editModes = ['Student info', 'Route info', 'alert info'] as const;
    const editMode = await this.questions.choose('Edit Mode', editModes, { closesOnTapOutside: true });
    if (editMode === 'Student info') await this.popups.open(AddStudentComponent, inputs);
    if (editMode === 'Route info') await this.popups.open(AddRouteComponent, inputs);
    if (editMode === 'alert info') await this.popups.open(AddAlertsComponent, inputs);
  }
}
