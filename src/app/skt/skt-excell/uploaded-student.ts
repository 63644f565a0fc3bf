/** A student in a row of the spreadsheet. Empty cells are empty strings. */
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
