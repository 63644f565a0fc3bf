import { UnsavedChanges } from '../unsaved-changes';

/**
 * The popup that a component is shown in. The result that `Popups.open` returns is a `string`, unless the component
 * declares another type: `readonly popup = inject<Popup<'saved'>>(Popup)`.
 */
export class Popup<Result = void> extends UnsavedChanges {
  /**
   * The save that the user has started, if any. `Popups.open` waits for it even if the popup has already been closed.
   */
  pendingSave?: Promise<unknown>;

  /** `close` only ever closes this popup, so it's safe to call after the user has already closed it. */
  constructor(readonly close: (result?: Result) => Promise<unknown>) {
    super();
  }
}
