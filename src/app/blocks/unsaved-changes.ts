/** Something that holds the user's entries, usually a form. */
export interface GuardedForm {
  hasUnsavedChanges: () => boolean;
  isSending?: () => boolean;
}

/** Knows whether a popup or page has entries that would be lost if the user left it. */
export class UnsavedChanges {
  readonly forms = new Set<GuardedForm>();

  hasUnsavedChanges() {
    return [...this.forms].some(form => form.hasUnsavedChanges());
  }

  isSending() {
    return [...this.forms].some(form => form.isSending?.());
  }
}
