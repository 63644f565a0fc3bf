import { UnsavedChanges } from '../unsaved-changes';

/**
 * The popup that a component stands in. A component that hands back a result declares it: `readonly popup =
 * inject<Popup<'saved'>>(Popup)`. Whoever opened it gets the result.
 */
export class Popup<Result = void> extends UnsavedChanges {
  /** What is under way to the server. Whoever leaves meanwhile gets the result all the same, when it comes. */
  pendingSave?: Promise<unknown>;

  /** Closes this popup and no other, also when the user has left it before the server's answer came. */
  constructor(readonly close: (result?: Result) => Promise<unknown>) {
    super();
  }
}
