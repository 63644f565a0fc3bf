/** A tag that a student carries, so that readers in buses and at gates can identify the student. */
export interface Tag {
  tagId: string;
  tagType: string;
}
