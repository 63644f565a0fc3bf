/** A form, or another part of a page that contains entries of the user. */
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
