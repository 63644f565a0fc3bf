import { Component } from '@angular/core';
import { SheetPageComponent } from '@app/blocks/sheet/sheet-page.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';

type CheckedStudent = Record<
  'StudentName' | 'RollNo' | 'ParentName' | 'ParentMobileNumber' | 'parentEmail' | 'Address' | 'City',
  string
>;

/**
 * This page only checks the file, so there's nothing to send. Returning `false` keeps the file from being removed
 * afterwards.
 */
const sendNothing = async () => false;

/** Checks a spreadsheet of students without sending it to the server. */
@Component({
  selector: 'app-excel-validation',
  imports: [SheetPageComponent],
  template: `<app-sheet-page heading="Spreadsheet check" [upload]="studentUpload" />`,
})
export class ExcelValidationPage {
  protected readonly studentUpload = sheetUpload<CheckedStudent>(
    {
      submitLabel: 'Check',
      columns: {
        StudentName: 'required',
        RollNo: 'required',
        ParentName: 'optional',
        ParentMobileNumber: 'required',
        parentEmail: 'optional',
        Address: 'required',
        City: 'optional',
      },
      includeOtherColumns: true,
      messages: {
        wrongFile: 'please insert only excel file (.xlsx)',
        noRecords: "check your excell file,don't enter blank spaces",
      },
      showErrorsAs: 'toast',
    },
    sendNothing,
  );
}
