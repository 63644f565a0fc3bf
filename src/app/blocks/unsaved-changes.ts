/** Something with entries of its own, mostly a form. */
export interface EntryHolder {
  hasUnsavedChanges: () => boolean;
  isSending?: () => boolean;
}

/** What people have entered in a popup or on a page. Leaving by accident would throw it away. */
export class UnsavedChanges {
  readonly forms = new Set<EntryHolder>();

  hasUnsavedChanges() {
    return [...this.forms].some(form => form.hasUnsavedChanges());
  }

  isSending() {
    return [...this.forms].some(form => form.isSending?.());
  }
}
