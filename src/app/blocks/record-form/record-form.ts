import { computed, DestroyRef, inject, linkedSignal, signal, Signal, WritableSignal } from '@angular/core';
import { FieldTree, form, required, SchemaFn, SchemaPath } from '@angular/forms/signals';
import { Dialogs } from '@app/services/dialogs';
import { Request } from '@app/services/server/request';
import { Answers, Expected } from '../answers';
import { Popup } from '../popup/popup';
import { Question, Questions } from '../questions';

/** A record with the mark by which a popup knows that it is to be edited. */
export type Marked<R> = R & { submit?: string };
export const marked = <R>(record?: Marked<R>) => (record?.submit === 'available' ? record : undefined);

export interface RecordOptions<R, E> extends Omit<Expected<unknown>, 'loader'> {
  /** What a new record starts with. An existing one is taken over by the same keys. */
  fresh: () => E;
  /** Entries that differ from what the record holds. */
  taken?: (record: R) => Partial<E>;
  /** All other entries are required. */
  optional?: (keyof E)[];
  /** Further rules, as those in `form/days.ts`. */
  rules?: SchemaFn<E>;
  /**
   * Why the entries can't be sent yet, in words that the user reads on trying; "marked" where the fields say enough.
   * Without it, saving waits for them.
   */
  missing?: 'marked' | ((entries: E) => string | false | undefined | Promise<string | false | undefined>);
  /** The record that the form opens with. */
  opened?: () => R | undefined;
  /** What saves the entries. There is no edited record when they are a new one. */
  request: (entries: E, edited?: R, document?: File) => Request;
  loader?: boolean | (() => boolean);
  /** What differs in the answer for an edited record. */
  answered?: Partial<Expected<unknown>>;
  /** Deletes the edited record after a question, and tells whether it is gone. */
  removal?: { when: () => boolean; ask: Question; run: (record: R) => Promise<boolean> };
  /** The form is empty again by then, or its record deleted. */
  saved: () => void;
}

/** The entries of a new record, or of one that is being edited until the server has accepted it. */
export interface RecordForm<R = unknown, E = unknown> {
  readonly entries: FieldTree<E>;
  readonly edited: Signal<R | undefined>;
  /** For screens that keep one with each record. */
  readonly document: WritableSignal<File | undefined>;
  readonly canSave: Signal<boolean>;
  /** Only for who may. */
  readonly remove: Signal<(() => Promise<void>) | undefined>;
  edit(record: R): void;
  /** Leaves the edited record, and begins a new one. */
  clear(): void;
}

export function recordForm<R extends object, E extends object>(options: RecordOptions<R, E>): RecordForm<R, E> {
  const { fresh, taken, optional = [], rules, missing, opened, request, removal, saved } = options;
  const answers = inject(Answers);
  const dialogs = inject(Dialogs);
  const place = inject(DestroyRef);
  const popup = inject(Popup, { optional: true });
  const questions = inject(Questions);
  const held = linkedSignal<{ record?: R }>(() => ({ record: opened?.() }));
  const draft = linkedSignal(() => {
    const { record } = held();
    return record ? filled(fresh(), { ...record, ...taken?.(record) }) : fresh();
  });
  const document = signal<File | undefined>(undefined);
  const edit = (record?: R) => {
    held.set({ record });
    entries().reset();
  };
  const clear = () => {
    edit();
    document.set(undefined);
  };

  const isMissing = async () => {
    const problem = typeof missing === 'function' && (await missing(draft()));
    if (problem && !place.destroyed) void dialogs.showConfirm(problem);
    return !!problem || place.destroyed;
  };

  const save = async () => {
    const sent = held();
    const loader = typeof options.loader === 'function' ? options.loader() : options.loader;
    const expected = { ...options, ...(sent.record && options.answered), loader };
    if (!(await answers.tell(request(draft(), sent.record, document()), expected))) return;
    if (held() === sent) clear();
    saved();
  };

  const entries: FieldTree<E> = form(
    draft,
    path => {
      const fields = path as Record<keyof E, SchemaPath<unknown>>;
      for (const name of Object.keys(fresh()) as (keyof E)[]) if (!optional.includes(name)) required(fields[name]);
      rules?.(path);
    },
    {
      submission: {
        onInvalid: isMissing,
        action: async () => {
          if (await isMissing()) return;
          const saving = save();
          if (popup) popup.saving = saving;
          await saving;
        },
      },
    },
  );

  const remove = computed(() => {
    const { record } = held();
    if (!record || !removal?.when()) return undefined;
    return async () => {
      if ((await questions.ask({ removes: true, ...removal.ask })) && (await removal.run(record))) saved();
    };
  });

  return {
    entries,
    edited: computed(() => held().record),
    document,
    canSave: computed(() => !entries().submitting() && (!!missing || entries().valid())),
    remove,
    edit,
    clear,
  };
}

/** Fields take texts, which servers leave out or write as numbers. */
const filled = <E extends object>(fresh: E, record: object) =>
  Object.fromEntries(
    Object.entries({ ...fresh, ...record })
      .filter(([key]) => key in fresh)
      .map(([key, value]) => [key, typeof fresh[key as keyof E] === 'string' ? String(value ?? '') : value]),
  ) as E;
