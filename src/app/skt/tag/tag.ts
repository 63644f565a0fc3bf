/** What pupils carry, so that buses and gates notice them. */
export interface Tag {
  tagId: string;
  tagType: string;
}
