/** A pupil as a row of a spreadsheet. Empty cells are empty texts. */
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
