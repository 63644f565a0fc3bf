/** A student's row in the spreadsheet. Empty cells become empty strings. */
export type UploadedStudent = Record<
  | 'StudentName'
  | 'RollNo'
  | 'ParentName'
  | 'ParentMobileNumber'
  | 'ParentEmail'
  | 'Sex'
  | 'ClassId'
  | 'SecId'
  | 'TagId',
  string
>;
