/** Something with entries of its own, mostly a form. */
export interface EntryHolder {
  holdsEntries: () => boolean;
  isSending?: () => boolean;
}

/** What people have entered in a popup or on a page. Leaving by accident would throw it away. */
export class HeldEntries {
  readonly forms = new Set<EntryHolder>();

  holdsEntries() {
    return [...this.forms].some(form => form.holdsEntries());
  }

  isSending() {
    return [...this.forms].some(form => form.isSending?.());
  }
}
