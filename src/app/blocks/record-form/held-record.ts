import { computed, linkedSignal, signal } from '@angular/core';
import { textOrEmpty } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { toNumberText } from '../form/numbers';
import { changedEntries } from '../form/changed-entries';
import { SheetUpload } from '../sheet/sheet-upload';

export type Answer = Omit<ServerResource<unknown>, 'value'>;

/** What a form is about, and what its fields hold at first. */
export interface HeldOptions<R, E> {
  /** What a new record starts with. An existing one is taken over by the same keys; texts that it lacks are empty. */
  defaults: () => E;
  /** Entries that differ from what the record holds. */
  fromRecord?: (record: R) => Partial<E>;
  /** Amounts and units. They are texts too, but nobody can save "ten". */
  numberFields?: readonly (keyof E)[];
  /** A spreadsheet that is sent along. It goes with the entries, so that no other record gets its rows. */
  sheet?: Pick<SheetUpload, 'clear' | 'validate'>;
  /**
   * The record that the form opens with. While it is loading the fields wait, and nothing can be saved; an empty
   * record begins a new one.
   */
  record?: (() => R | undefined) | ServerResource<R | undefined>;
  /**
   * What a new record takes its first entries from, say the device that is renewed. Each sending then counts anew,
   * where an edited record may be sent twice.
   */
  prefillFrom?: () => R | undefined;
  /** What else the fields wait for, since nothing could be saved without it. */
  waitFor?: Answer;
}

/** The record that is edited, or the one whose entries a new record begins with. */
export interface Held<R> {
  record?: R;
  copied?: R;
}

/** The record of a form, with the document and the entries that belong to it. */
export function heldRecord<R extends object, E extends object>(options: HeldOptions<R, E>) {
  const { defaults, fromRecord, numberFields = [], sheet, record: opened, prefillFrom } = options;
  const loaded = typeof opened === 'object' ? opened : undefined;
  const needs = [loaded, options.waitFor].filter(answer => !!answer);
  const known = (record?: R) => (record && Object.keys(record).length ? record : undefined);
  const held = linkedSignal<Held<R>>(() => ({
    record: known(typeof opened === 'function' ? opened() : loaded?.value()),
    copied: known(prefillFrom?.()),
  }));
  const begin = () => {
    const { record, copied = record } = held();
    if (!copied) return defaults();
    return filled(record ? withoutTexts(defaults()) : defaults(), { ...copied, ...fromRecord?.(copied) }, numberFields);
  };
  const begun = linkedSignal(begin);
  const draft = linkedSignal(begun);
  const document = signal<File | undefined>(undefined);

  return {
    held: held.asReadonly(),
    /** What the fields held at first. */
    begun: begun.asReadonly(),
    draft,
    document,
    needs,
    isWaiting: computed(() => needs.some(({ loaded, loading, failed }) => !loaded() && (loading() || failed()))),

    /** What the fields began with gives way to what they would begin with now. All else in them stays. */
    renew() {
      const changes = changedEntries(draft(), begun());
      begun.set(begin());
      draft.set({ ...begun(), ...changes });
    },

    /** What was chosen for a new record stays with it when the entries of another are copied. */
    take(next: Held<R>) {
      if (!next.copied) {
        document.set(undefined);
        sheet?.clear();
      }
      held.set(next);
    },
  };
}

export type HeldRecord<R extends object, E extends object> = ReturnType<typeof heldRecord<R, E>>;

/** An edited record has nothing where it lacks a text, and not what a new one starts with. */
const withoutTexts = <E extends object>(fresh: E) =>
  Object.fromEntries(
    Object.entries(fresh).map(([key, value]: [string, unknown]) => [key, typeof value === 'string' ? '' : value]),
  ) as E;

/** Fields take texts, which servers leave out, write as numbers, or fill with a sign for nothing. */
const filled = <E extends object>(fresh: E, record: object, numbers: readonly (keyof E)[]) =>
  Object.fromEntries(
    Object.entries({ ...fresh, ...record })
      .filter(([key]) => key in fresh)
      .map(([key, value]) => {
        if (numbers.includes(key as keyof E)) return [key, toNumberText(value)];
        return [key, typeof fresh[key as keyof E] === 'string' ? textOrEmpty(value as string) && String(value) : value];
      }),
  ) as E;
