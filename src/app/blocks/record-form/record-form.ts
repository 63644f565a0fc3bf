import { computed, DestroyRef, inject, linkedSignal, signal, Signal, WritableSignal } from '@angular/core';
import { disabled, FieldTree, form, required, SchemaFn, SchemaPath } from '@angular/forms/signals';
import { Dialogs } from '@app/services/dialogs';
import { Latest } from '@app/services/latest';
import { Request } from '@app/services/server/request';
import { Answers, Expected, Outcome } from '../answers';
import { Collection } from '../collection/collect';
import { Deletion, Deletions } from '../deletion';
import { isNumber, numberText } from '../form/numbers';
import { Popup } from '../popup/popup';
import { Question, Questions } from '../questions';
import { SheetUpload } from '../sheet/sheet-upload';
import { Saving } from './saving';

/** A record with the mark by which a popup knows that it is to be edited. */
export type Marked<R> = R & { submit?: string };
export const marked = <R>(record?: Marked<R>) => (record?.submit === 'available' ? record : undefined);

type Answer = Omit<Latest<unknown>, 'value'>;

interface EntryOptions<R, E> {
  /** What a new record starts with. An existing one is taken over by the same keys. */
  fresh: () => E;
  /** Entries that differ from what the record holds. */
  taken?: (record: R) => Partial<E>;
  /** All other entries are required. With 'all' the rules tell which are. */
  optional?: readonly (keyof E)[] | 'all';
  /** Amounts and units. They are texts too, but nobody can save "ten". */
  numbers?: readonly (keyof E)[];
  /** Further rules, as those in `form/days.ts`. */
  rules?: SchemaFn<E>;
  /** Why the entries can't be sent yet, in words that the user reads on trying, where the fields don't say enough. */
  missing?: (entries: E, isValid: boolean) => string | false | undefined | Promise<string | false | undefined>;
  by?: 'alert' | 'toast';
  /** A spreadsheet that is sent along. It goes with the entries, so that no other record gets its rows. */
  sheet?: Pick<SheetUpload, 'clear'>;
  /** What must be answered with a yes before anything is sent, say a question or a password. */
  before?: (entries: E) => Promise<unknown>;
  /** Saving waits for what is missing, instead of saying it. */
  waits?: boolean;
  /**
   * The record that the form opens with. While it is loading the fields wait, and nothing can be saved; an empty
   * record begins a new one.
   */
  opened?: (() => R | undefined) | Latest<R | undefined>;
  /** What else the fields wait for, since nothing could be saved without it. */
  needs?: Answer;
  /** Deletes the edited record after a question. */
  removal?: { when?: () => boolean; ask: Question; deletion: Deletion<R & object> };
}

interface Requested<R, E, A> extends Omit<Expected<A>, 'accepted' | 'loader' | 'unsure'> {
  /** What saves the entries. There is no edited record when they are a new one. */
  request: (entries: E, edited?: R, document?: File) => Request;
  accepted: Expected<A>['accepted'] | ((entries: E, edited?: R) => Expected<A>['accepted']);
  unsure?: string | (() => string);
  loader?: boolean | (() => boolean);
  /** What differs in the answer for an edited record. */
  answered?: Partial<Expected<A>>;
  /** What follows a refusal, where the entries should not just stay. */
  refusal?: () => unknown;
}

interface Stepwise<R, E, A> {
  /** Saves where one request is not enough; what comes of it is a yes, unless it is nothing. */
  save: (entries: E, edited?: R, document?: File) => Promise<A | false | undefined | void>;
  /** What makes other entries the same thing, as an IMEI makes a vehicle; else only equal entries are. */
  knownBy?: (entries: E) => unknown;
}

type RecordOptions<R, E, A> = EntryOptions<R, E> &
  (Requested<R, E, A> | Stepwise<R, E, A>) & {
    /** What follows, with what was sent. Without it a popup closes, and hands back the server's word. */
    saved?: (answer: A, entries: E, edited?: R) => unknown;
  };

/** The entries of a new record, or of one that is being edited until the server has accepted it. */
export interface RecordForm<R = unknown, E = unknown> {
  readonly entries: FieldTree<E>;
  readonly edited: Signal<R | undefined>;
  readonly copied: Signal<R | undefined>;
  /** For screens that keep one with each record. */
  readonly document: WritableSignal<File | undefined>;
  /** What the fields wait for. */
  readonly needs: readonly Answer[];
  /** Lines that are typed among the fields; `app-collection` adds them. */
  readonly collections: Set<Pick<Collection<never>, 'isTyping'> & Partial<Pick<Collection<never>, 'checked'>>>;
  readonly canSave: Signal<boolean>;
  /** Only for who may. */
  readonly remove: Signal<(() => Promise<void>) | undefined>;
  edit(record: R): void;
  /** Begins a new record with the entries of one that there is. */
  copy(record: R): void;
  /** Leaves the edited record, and begins a new one. */
  clear(): void;
}

export function recordForm<R extends object, E extends object, A = unknown>(
  options: RecordOptions<R, E, A>,
): RecordForm<R, E> {
  const { fresh, taken, optional = [], numbers = [], rules, missing, sheet, before, waits, opened, removal } = options;
  const answers = inject(Answers);
  const deletions = inject(Deletions);
  const dialogs = inject(Dialogs);
  const place = inject(DestroyRef);
  const popup = inject<Popup<unknown>>(Popup, { optional: true });
  const questions = inject(Questions);
  const saving = inject(Saving);
  const loaded = typeof opened === 'object' ? opened : undefined;
  const needs = [loaded, options.needs].filter(answer => !!answer);
  const isWaiting = computed(() => needs.some(({ known, loading, failed }) => !known() && (loading() || failed())));
  const known = (record?: R) => (record && Object.keys(record).length ? record : undefined);
  const held = linkedSignal<{ record?: R; copied?: R }>(() => ({
    record: known(typeof opened === 'function' ? opened() : loaded?.value()),
  }));
  const draft = linkedSignal(() => {
    const { record, copied = record } = held();
    return copied ? filled(fresh(), { ...copied, ...taken?.(copied) }, numbers) : fresh();
  });
  const document = signal<File | undefined>(undefined);
  const collections: RecordForm['collections'] = new Set();
  const take = (taken: { record?: R; copied?: R }) => {
    const { record, copied } = held();
    // What was chosen for a new record stays with it when the entries of another are copied.
    if (record || copied || !taken.copied) {
      document.set(undefined);
      sheet?.clear();
    }
    held.set(taken);
    entries().reset();
  };
  const clear = () => take({});

  const isMissing = async () => {
    const areTaken = await Promise.all([...collections].map(({ checked }) => checked?.()));
    // Whoever reads why a line was refused needs no second reason.
    if (areTaken.includes(false)) return true;
    const isTyping = [...collections].some(({ isTyping }) => isTyping());
    const problem = isTyping ? 'Add the line that you have typed first' : await missing?.(draft(), entries().valid());
    if (problem && !place.destroyed) {
      void (options.by === 'toast' ? dialogs.presentToast(problem) : dialogs.showConfirm(problem));
    }
    return !!problem || place.destroyed;
  };

  /** New entries that the server may have saved, though the user read nothing of it. */
  let unsure: E | undefined;

  const send = async ({ record }: { record?: R }): Promise<Outcome<A>> => {
    if ('save' in options) {
      const { save, knownBy = entries => entries } = options;
      const value = await saving.once(knownBy(draft()), () => save(draft(), record, document()));
      return { accepted: !!value, value: value || undefined };
    }
    const { request, accepted, loader, answered, refusal } = options;
    const asked = request(draft(), record, document());
    if (answers.isUnderWay(asked)) {
      saving.refuseTwin();
      return { accepted: false };
    }
    if (unsure === draft() && !(await questions.ask(again))) return { accepted: false };
    const outcome = await answers.send<A>(asked, {
      ...options,
      accepted: typeof accepted === 'function' ? accepted(draft(), record) : accepted,
      unsure: typeof options.unsure === 'function' ? options.unsure() : options.unsure,
      ...(record && answered),
      loader: typeof loader === 'function' ? loader() : loader,
    });
    const isSilent = !outcome.accepted && outcome.text === undefined;
    unsure = isSilent && !record && options.silence && !options.harmless ? draft() : undefined;
    if (!outcome.accepted && !isSilent) await refusal?.();
    return outcome;
  };

  const save = async () => {
    const [sent, entries] = [held(), draft()];
    const { accepted, text, value } = await send(sent);
    if (!accepted) return;
    if (!popup && held() === sent) clear();
    if (options.saved) await options.saved(value!, entries, sent.record);
    else await popup?.close(text || 'saved');
  };

  const entries: FieldTree<E> = form(
    draft,
    path => {
      disabled(path as SchemaPath<E>, { when: isWaiting });
      const fields = path as Record<keyof E, SchemaPath<unknown>>;
      const names = optional === 'all' ? [] : (Object.keys(fresh()) as (keyof E)[]);
      for (const name of names) if (!optional.includes(name as never)) required(fields[name]);
      for (const name of numbers) isNumber(fields[name] as SchemaPath<string>);
      rules?.(path);
    },
    {
      submission: {
        onInvalid: isMissing,
        action: async () => {
          if (isWaiting() || (await isMissing())) return;
          if (before && !(await before(draft()))) return;
          const sent = save();
          if (popup) popup.saving = sent;
          await saving.follow(sent);
        },
      },
    },
  );

  const remove = computed(() => {
    const { record } = held();
    if (!record || !removal || removal.when?.() === false) return undefined;
    return async () => {
      if (!(await questions.ask({ removes: true, ...removal.ask }))) return;
      if (!(await deletions.delete(record, removal.deletion)).isGone) return;
      if (popup) await popup.close('deleted');
      else clear();
    };
  });

  return {
    entries,
    edited: computed(() => held().record),
    copied: computed(() => held().copied),
    document,
    needs,
    collections,
    canSave: computed(() => !isWaiting() && !entries().submitting() && (!waits || entries().valid())),
    remove,
    edit: record => take({ record }),
    copy: copied => take({ copied }),
    clear,
  };
}

/** Asked where the text for a silent server does not tell that another try may do the same twice. */
const again: Question = {
  header: 'Send again?',
  message: 'The server did not answer before, and may have saved this already. Please see in the list first.',
  ok: 'Send again',
};

/** Fields take texts, which servers leave out or write as numbers. */
const filled = <E extends object>(fresh: E, record: object, numbers: readonly (keyof E)[]) =>
  Object.fromEntries(
    Object.entries({ ...fresh, ...record })
      .filter(([key]) => key in fresh)
      .map(([key, value]) => {
        if (numbers.includes(key as keyof E)) return [key, numberText(value)];
        return [key, typeof fresh[key as keyof E] === 'string' ? String(value ?? '') : value];
      }),
  ) as E;
