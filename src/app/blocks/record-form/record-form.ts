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
 * A record that is passed to a popup. The popup edits it if `submit` is 'available'; otherwise it creates a new record.
 */
export type Editable<R> = R & { submit?: string };
export const ifExisting = <R>(record?: Editable<R>) => (record?.submit === 'available' ? record : undefined);

type RecordFormOptions<R extends object, E, A> = FormStateOptions<R, E> &
  EntryOptions<E> &
  SenderOptions<R, E, A> & {
    /**
     * Disables the submit button while entries are missing or wrong, or while the function returns `true`. By default
     * the button is enabled, and pressing it shows what is missing.
     */
    disableUntilValid?: boolean | (() => boolean);
    /**
     * Runs after the entries were saved. By default, a popup closes and returns the server's text, and a form on a page
     * reloads the lists beside it.
     */
    afterSaving?: (response: A, entries: E, edited?: R) => unknown;
    removal?: Removal<R>;
  };

/** A form that creates records or edits existing ones. `app-record-form` shows it. */
export interface RecordForm<R = unknown, E = unknown> {
  readonly entries: FieldTree<E>;
  /**
   * What the form was filled from. Each call of `edit` and `copy` creates a new object, so that the form is filled
   * again even if the record is the same.
   */
  readonly source: Signal<FormSource<R>>;
  readonly editedRecord: Signal<R | undefined>;
  readonly copiedRecord: Signal<R | undefined>;
  /** A document that is saved with the record. */
  readonly document: WritableSignal<File | undefined>;
  /** Data that must load before the user can enter anything. */
  readonly waitFor: readonly ResourceState[];
  /** The collections of lines in the form. Each `app-collection` adds its own. */
  readonly collections: Collections;
  readonly canSave: Signal<boolean>;
  /** Deletes the edited record; `undefined` if there is none or the user may not delete it. */
  readonly remove: Signal<(() => Promise<void>) | undefined>;
  /** Starts to edit a record. Asks first if that discards unsaved entries. */
  edit(record: R): Promise<void>;
  /** Starts a new record with the entries of an existing one. */
  copy(record: R): void;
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
    // The user may have started to edit another record in the meantime.
    const isSameRecord = source() === sentSource;
    if (!popup && isSameRecord) clear();
    if (options.afterSaving) await options.afterSaving(value!, sentEntries, sentSource.editedRecord);
    else if (popup) await popup.close(text || 'saved');
    // Don't reload the lists of another page, because that would clear their ticked rows.
    else if (!destroyRef.destroyed) serverActions.reloadLists();
  };
  const entries = createEntriesForm(options, state, collections, () => {
    const pendingSave = save();
    if (popup) popup.pendingSave = pendingSave;
    return saving.trackSave(pendingSave);
  });

  // Default dates follow the calendar until the user has entered something.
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
      // While the form is submitting, keep its entries: the server may refuse them.
      if (entries().submitting()) return;
      const mayDiscardEntries = await pageChanges.confirmLeaving();
      if (mayDiscardEntries) startFrom({ editedRecord: record });
    },
    copy: record => startFrom({ copiedRecord: record }),
    clear,
  };
}
