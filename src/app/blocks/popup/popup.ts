import { UnsavedChanges } from '../unsaved-changes';

/**
 * The popup that contains a component. To return a result to the caller of `Popups.open`, the component declares its
 * type: `readonly popup = inject<Popup<'saved'>>(Popup)`.
 */
export class Popup<Result = void> extends UnsavedChanges {
  /**
   * The request that saves the entries. If the user closes the popup earlier, the caller still waits for the result.
   */
  pendingSave?: Promise<unknown>;

  /** `close` closes only this popup, so it does nothing if the user has already closed it. */
  constructor(readonly close: (result?: Result) => Promise<unknown>) {
    super();
  }
}
