/** A tag that a student carries, so that readers on buses and at gates can identify the student. */
export interface Tag {
  tagId: string;
  tagType: string;
}
