import { computed, DestroyRef, inject, Signal, WritableSignal } from '@angular/core';
import { FieldTree } from '@angular/forms/signals';
import { onNewDay } from '@app/services/today';
import { ServerActions } from '../server-actions';
import { UnsavedPageChanges } from '../unsaved-page-changes';
import { Popup } from '../popup/popup';
import { Collections, createEntriesForm, EntryOptions } from './entries-form';
import { createEntrySender, SenderOptions } from './entry-sender';
import { createFormState, FormSource, FormStateOptions, ResourceState } from './form-state';
import { createDeleteHandler, Removal } from './removal';
import { Saving } from './saving';

/**
 * A record passed to a popup. The popup edits the record if `submit` is 'available', and creates a new one otherwise.
 */
export type Editable<R> = R & { submit?: string };
export const ifExisting = <R>(record?: Editable<R>) => (record?.submit === 'available' ? record : undefined);

type RecordFormOptions<R extends object, E, A> = FormStateOptions<R, E> &
  EntryOptions<E> &
  SenderOptions<R, E, A> & {
    /**
     * With `true`, the submit button is disabled while the form is invalid. With a function, it's disabled while the
     * function returns `true`. By default, users can press the button to find out what's missing.
     */
    disableUntilValid?: boolean | (() => boolean);
    /**
     * Runs once the entries have been saved. By default, a popup closes and returns the server's text, or 'saved' if
     * there is none, and a form on a page reloads the lists next to it.
     */
    afterSaving?: (response: A, entries: E, edited?: R) => unknown;
    removal?: Removal<R>;
  };

/** A form for creating and editing records. `app-record-form` renders it. */
export interface RecordForm<R = unknown, E = unknown> {
  readonly entries: FieldTree<E>;
  /**
   * What the form was filled from. `edit` and `copy` set a new object each time, so that the form is refilled even if
   * the record is the same.
   */
  readonly source: Signal<FormSource<R>>;
  readonly editedRecord: Signal<R | undefined>;
  readonly copiedRecord: Signal<R | undefined>;
  /** A document that is saved with the record. */
  readonly document: WritableSignal<File | undefined>;
  /** Data that must load before the user can enter anything. */
  readonly waitFor: readonly ResourceState[];
  /** The form's collections of lines. Each `app-collection` registers itself here. */
  readonly collections: Collections;
  readonly canSave: Signal<boolean>;
  /**
   * Deletes the edited record after asking for confirmation. `undefined` if no record is being edited or it can't be
   * deleted from this form.
   */
  readonly remove: Signal<(() => Promise<void>) | undefined>;
  /**
   * Loads a record into the form for editing. Asks first if unsaved entries would be lost. Does nothing while the form
   * is being submitted.
   */
  edit(record: R): Promise<void>;
  /** Starts a new record, prefilled from an existing one. Asks first if unsaved entries would be lost. */
  copy(record: R): Promise<void>;
  /** Starts a new record with the default entries. */
  clear(): void;
}

export function recordForm<R extends object, E extends object, A = unknown>(
  options: RecordFormOptions<R, E, A>,
): RecordForm<R, E> {
  const serverActions = inject(ServerActions);
  const destroyRef = inject(DestroyRef);
  const pageChanges = inject(UnsavedPageChanges);
  const popup = inject<Popup<unknown>>(Popup, { optional: true });
  const saving = inject(Saving);
  const state = createFormState(options);
  const { source, draft, document, waitFor, isWaiting } = state;
  const send = createEntrySender(options, state);
  const collections: Collections = new Set();

  const save = async () => {
    const sentSource = source();
    const sentEntries = draft();
    const { accepted, text, value } = await send();
    if (!accepted) return;
    // Don't clear the form if the user has moved on to another record in the meantime.
    const isSameRecord = source() === sentSource;
    if (!popup && isSameRecord) clear();
    if (options.afterSaving) await options.afterSaving(value!, sentEntries, sentSource.editedRecord);
    else if (popup) await popup.close(text || 'saved');
    // If the user has left the page, don't reload the lists of the next one, because that would clear their ticked
    // rows.
    else if (!destroyRef.destroyed) serverActions.reloadLists();
  };
  const entries = createEntriesForm(options, state, collections, () => {
    const pendingSave = save();
    if (popup) popup.pendingSave = pendingSave;
    return saving.trackSave(pendingSave);
  });

  // Update default dates when a new day starts, unless the user is already filling in the form.
  onNewDay(() => {
    const isInUse = entries().dirty() || entries().submitting() || popup?.hasUnsavedChanges();
    if (!isInUse) state.updateDefaults();
  });

  const startFrom = (nextSource: FormSource<R>) => {
    state.startFrom(nextSource);
    entries().reset();
  };
  const clear = () => startFrom({});

  const { disableUntilValid } = options;
  const isSavingDisabled =
    typeof disableUntilValid === 'function' ? disableUntilValid : () => !!disableUntilValid && !entries().valid();

  return {
    entries,
    source,
    editedRecord: computed(() => source().editedRecord),
    copiedRecord: computed(() => source().copiedRecord),
    document,
    waitFor,
    collections,
    canSave: computed(() => !isWaiting() && !entries().submitting() && !isSavingDisabled()),
    remove: createDeleteHandler(options.removal, state, () => (popup ? popup.close('deleted') : clear())),
    async edit(record) {
      // Don't replace the entries while they're being submitted, because the server may refuse them.
      if (entries().submitting()) return;
      const mayDiscardEntries = await pageChanges.confirmLeaving();
      if (mayDiscardEntries) startFrom({ editedRecord: record });
    },
    async copy(record) {
      // Copying keeps the chosen files, so don't ask if there's nothing else to lose.
      const mayDiscardEntries = !entries().dirty() || (await pageChanges.confirmLeaving());
      if (mayDiscardEntries) startFrom({ copiedRecord: record });
    },
    clear,
  };
}
