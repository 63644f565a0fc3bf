/** What has entries of its own. */
export interface EntryHolder {
  holdsEntries: () => boolean;
  isSending?: () => boolean;
}

/**
 * The popup that a component stands in. A component that hands back a result declares it: `readonly popup =
 * inject<Popup<'saved'>>(Popup)`. Whoever opened it gets the result.
 */
export class Popup<Result = void> {
  /**
   * What stands in it with entries of its own. Leaving by accident would throw away what it holds, and is out of the
   * question while that is on its way.
   */
  readonly forms = new Set<EntryHolder>();
  /** What is under way to the server. Whoever leaves meanwhile gets the result all the same, when it comes. */
  saving?: Promise<unknown>;

  /** Closes this popup and no other, also when the user has left it before the server's answer came. */
  constructor(readonly close: (result?: Result) => Promise<unknown>) {}

  holdsEntries() {
    return [...this.forms].some(form => form.holdsEntries());
  }

  isSending() {
    return [...this.forms].some(form => form.isSending?.());
  }
}
