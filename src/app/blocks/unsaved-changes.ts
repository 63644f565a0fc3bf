/** A form, or any other part of a popup or page that can contain unsaved input. */
export interface GuardedForm {
  hasUnsavedChanges: () => boolean;
  isSending?: () => boolean;
}

/** Keeps track of whether a popup or page has unsaved changes, or is sending a form. */
export class UnsavedChanges {
  readonly forms = new Set<GuardedForm>();

  hasUnsavedChanges() {
    return [...this.forms].some(form => form.hasUnsavedChanges());
  }

  isSending() {
    return [...this.forms].some(form => form.isSending?.());
  }
}
