/** A section of a class, identified by both ids. */
export interface SchoolClass {
  classId: string;
  sectionId: string;
  tutor: string;
  classDescription: string;
}
