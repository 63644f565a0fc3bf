import { computed, linkedSignal, signal } from '@angular/core';
import { knownText } from '@app/services/known';
import { Latest } from '@app/services/latest';
import { numberText } from '../form/numbers';
import { touched } from '../form/touched';
import { SheetUpload } from '../sheet/sheet-upload';

export type Answer = Omit<Latest<unknown>, 'value'>;

/** What a form is about, and what its fields hold at first. */
export interface HeldOptions<R, E> {
  /** What a new record starts with. An existing one is taken over by the same keys; texts that it lacks are empty. */
  fresh: () => E;
  /** Entries that differ from what the record holds. */
  taken?: (record: R) => Partial<E>;
  /** Amounts and units. They are texts too, but nobody can save "ten". */
  numbers?: readonly (keyof E)[];
  /** A spreadsheet that is sent along. It goes with the entries, so that no other record gets its rows. */
  sheet?: Pick<SheetUpload, 'clear' | 'missing'>;
  /**
   * The record that the form opens with. While it is loading the fields wait, and nothing can be saved; an empty
   * record begins a new one.
   */
  opened?: (() => R | undefined) | Latest<R | undefined>;
  /**
   * What a new record takes its first entries from, say the device that is renewed. Each sending then counts anew,
   * where an edited record may be sent twice.
   */
  proposed?: () => R | undefined;
  /** What else the fields wait for, since nothing could be saved without it. */
  needs?: Answer;
}

/** The record that is edited, or the one whose entries a new record begins with. */
export interface Held<R> {
  record?: R;
  copied?: R;
}

/** The record of a form, with the document and the entries that belong to it. */
export function heldRecord<R extends object, E extends object>(options: HeldOptions<R, E>) {
  const { fresh, taken, numbers = [], sheet, opened, proposed } = options;
  const loaded = typeof opened === 'object' ? opened : undefined;
  const needs = [loaded, options.needs].filter(answer => !!answer);
  const known = (record?: R) => (record && Object.keys(record).length ? record : undefined);
  const held = linkedSignal<Held<R>>(() => ({
    record: known(typeof opened === 'function' ? opened() : loaded?.value()),
    copied: known(proposed?.()),
  }));
  const begin = () => {
    const { record, copied = record } = held();
    if (!copied) return fresh();
    return filled(record ? withoutTexts(fresh()) : fresh(), { ...copied, ...taken?.(copied) }, numbers);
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
    isWaiting: computed(() => needs.some(({ known, loading, failed }) => !known() && (loading() || failed()))),

    /** What the fields began with gives way to what they would begin with now. All else in them stays. */
    renew() {
      const changes = touched(draft(), begun());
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
        if (numbers.includes(key as keyof E)) return [key, numberText(value)];
        return [key, typeof fresh[key as keyof E] === 'string' ? knownText(value as string) && String(value) : value];
      }),
  ) as E;
