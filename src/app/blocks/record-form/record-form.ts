import { computed, DestroyRef, inject, Signal, WritableSignal } from '@angular/core';
import { FieldTree } from '@angular/forms/signals';
import { onNewDay } from '@app/services/today';
import { ServerActions } from '../server-actions';
import { UnsavedPageChanges } from '../unsaved-page-changes';
import { Popup } from '../popup/popup';
import { checkedEntries, Collections, EntryOptions } from './checked-entries';
import { Answer, Held, heldRecord, HeldOptions } from './held-record';
import { Removal, removing } from './removal';
import { Saving } from './saving';
import { sending, SendingOptions } from './sending';

/** A record with the mark by which a popup knows that it is to be edited. */
export type Editable<R> = R & { submit?: string };
export const ifEditable = <R>(record?: Editable<R>) => (record?.submit === 'available' ? record : undefined);

type RecordOptions<R extends object, E, A> = HeldOptions<R, E> &
  EntryOptions<E> &
  SendingOptions<R, E, A> & {
    /** Saving waits for what is missing, instead of saying it; with a function, for as long as that says. */
    disableUntilValid?: boolean | (() => boolean);
    /**
     * What follows, with what was sent. Without it a popup closes, and hands back the server's word, and the lists beside
     * a form on a page load again.
     */
    afterSaving?: (answer: A, entries: E, edited?: R) => unknown;
    removal?: Removal<R>;
  };

/** The entries of a new record, or of one that is being edited until the server has accepted it. */
export interface RecordForm<R = unknown, E = unknown> {
  readonly entries: FieldTree<E>;
  /** Another one each time, also for the same record. */
  readonly held: Signal<Held<R>>;
  readonly editedRecord: Signal<R | undefined>;
  readonly copiedRecord: Signal<R | undefined>;
  /** For screens that keep one with each record. */
  readonly document: WritableSignal<File | undefined>;
  /** What the fields wait for. */
  readonly waitFor: readonly Answer[];
  /** `app-collection` adds its own. */
  readonly collections: Collections;
  readonly canSave: Signal<boolean>;
  /** Only for who may. */
  readonly remove: Signal<(() => Promise<void>) | undefined>;
  /** Asks before it takes the place of what was typed. */
  edit(record: R): Promise<void>;
  /** Begins a new record with the entries of one that there is. */
  copy(record: R): void;
  /** Leaves the edited record, and begins a new one. */
  clear(): void;
}

export function recordForm<R extends object, E extends object, A = unknown>(
  options: RecordOptions<R, E, A>,
): RecordForm<R, E> {
  const serverActions = inject(ServerActions);
  const place = inject(DestroyRef);
  const pageChanges = inject(UnsavedPageChanges);
  const popup = inject<Popup<unknown>>(Popup, { optional: true });
  const saving = inject(Saving);
  const record = heldRecord(options);
  const { held, draft, document, needs: waitFor, isWaiting } = record;
  const send = sending(options, record);
  const collections: Collections = new Set();

  const save = async () => {
    const [sent, entries] = [held(), draft()];
    const { accepted, text, value } = await send();
    if (!accepted) return;
    if (!popup && held() === sent) clear();
    if (options.afterSaving) await options.afterSaving(value!, entries, sent.record);
    else if (popup) await popup.close(text || 'saved');
    // A late answer would take the ticks from the list of the next page.
    else if (!place.destroyed) serverActions.reloadLists();
  };
  const entries = checkedEntries(options, record, collections, () => {
    const saved = save();
    if (popup) popup.pendingSave = saved;
    return saving.track(saved);
  });

  // Whoever has typed something goes on with the day that he saw.
  onNewDay(() => {
    const isUsed = entries().dirty() || entries().submitting() || popup?.hasUnsavedChanges();
    if (!isUsed) record.renew();
  });

  const take = (next: ReturnType<typeof held>) => {
    record.take(next);
    entries().reset();
  };
  const clear = () => take({});

  const { disableUntilValid } = options;
  const hasToWait =
    typeof disableUntilValid === 'function' ? disableUntilValid : () => !!disableUntilValid && !entries().valid();

  return {
    entries,
    held,
    editedRecord: computed(() => held().record),
    copiedRecord: computed(() => held().copied),
    document,
    waitFor,
    collections,
    canSave: computed(() => !isWaiting() && !entries().submitting() && !hasToWait()),
    remove: removing(options.removal, record, () => (popup ? popup.close('deleted') : clear())),
    async edit(record) {
      // Nobody knows yet whether the server takes what is on its way.
      if (!entries().submitting() && (await pageChanges.confirmLeaving())) take({ record });
    },
    copy: copied => take({ copied }),
    clear,
  };
}
