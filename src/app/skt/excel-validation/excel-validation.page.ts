import { Component } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';

type CheckedStudent = Record<
  'StudentName' | 'RollNo' | 'ParentName' | 'ParentMobileNumber' | 'parentEmail' | 'Address' | 'City',
  string
>;

/** Tries a spreadsheet of students, and sends nothing. */
@Component({
  selector: 'app-excel-validation',
  imports: [PageComponent, SheetRowsComponent],
  template: `
    <app-page heading="Spreadsheet check" width="form">
      <app-sheet-rows [of]="students" />
    </app-page>
  `,
})
export class ExcelValidationPage {
  protected readonly students = sheetUpload<CheckedStudent>(
    {
      action: 'Check',
      columns: {
        StudentName: 'required',
        RollNo: 'required',
        ParentName: 'optional',
        ParentMobileNumber: 'required',
        parentEmail: 'optional',
        Address: 'required',
        City: 'optional',
      },
      wholeRow: true,
      texts: {
        wrongFile: 'please insert only excel file (.xlsx)',
        noRecords: "check your excell file,don't enter blank spaces",
      },
      tell: 'toast',
    },
    async () => false,
  );
}
