/** A section of a class. `classId` and `sectionId` together identify it. */
export interface SchoolClass {
  classId: string;
  sectionId: string;
  tutor: string;
  classDescription: string;
}
