/** One section of a class; both ids together name it. */
export interface SchoolClass {
  classId: string;
  sectionId: string;
  tutor: string;
  classDescription: string;
}
