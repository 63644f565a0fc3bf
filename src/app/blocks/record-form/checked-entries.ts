import { DestroyRef, inject } from '@angular/core';
import { disabled, FieldTree, form, required, SchemaPath, SchemaPathTree } from '@angular/forms/signals';
import { Dialogs } from '@app/services/dialogs';
import { Collection } from '../collection/collect';
import { mustBeNumber, toNumberText } from '../form/numbers';
import { HeldOptions, HeldRecord } from './held-record';

/** What entries must be like before they are sent. */
export interface EntryOptions<E> {
  /** All other entries are required. With 'all' the rules tell which are. */
  optional?: readonly (keyof E)[] | 'all';
  /** What a stored record lacked when it came may stay empty, so that people can correct the rest of it. */
  allowStoredGaps?: boolean | (() => boolean);
  /** Further rules, as those in `form/days.ts`. Those that require something ask whether it is such a gap. */
  rules?: (entries: SchemaPathTree<E>, isGap: (name: keyof E) => boolean) => void;
  /**
   * Why the entries can't be sent yet, in words that the user reads on trying, where the fields don't say enough. Without
   * it, a `sheet` says why it has no rows to send.
   */
  validate?: (entries: E, isValid: boolean) => string | false | undefined | Promise<string | false | undefined>;
  showAs?: 'alert' | 'toast';
  /** How that reason is shown, where it differs from the answer. */
  showProblemAs?: 'alert' | 'toast';
  /** What must be answered with a yes before anything is sent, say a question or a password. */
  beforeSaving?: (entries: E) => Promise<unknown>;
}

/** Lines that are typed among the fields. */
export type Collections = Set<Pick<Collection<never>, 'isTyping'> & Partial<Pick<Collection<never>, 'checked'>>>;

/** The fields of a record. What they hold is sent once all of it is right. */
export function checkedEntries<R extends object, E extends object>(
  {
    defaults,
    numberFields = [],
    optional = [],
    allowStoredGaps,
    rules,
    sheet,
    validate = sheet?.validate,
    showAs,
    showProblemAs = showAs,
    beforeSaving,
  }: HeldOptions<R, E> & EntryOptions<E>,
  { held, begun, draft, isWaiting }: HeldRecord<R, E>,
  collections: Collections,
  send: () => Promise<unknown>,
) {
  const dialogs = inject(Dialogs);
  const place = inject(DestroyRef);

  const isMissing = async () => {
    const areTaken = await Promise.all([...collections].map(({ checked }) => checked?.()));
    // Whoever reads why a line was refused needs no second reason.
    if (areTaken.includes(false)) return true;
    const isTyping = [...collections].some(({ isTyping }) => isTyping());
    const problem = isTyping
      ? 'Please press “Add” to include the line you have typed'
      : await validate?.(draft(), entries().valid());
    if (problem && !place.destroyed)
      void (showProblemAs === 'toast' ? dialogs.presentToast(problem) : dialogs.showConfirm(problem));
    return !!problem || place.destroyed;
  };

  /** Servers take no commas, and whoever sends the form may still be in the field. */
  const tidyNumbers = () => {
    for (const name of numberFields) {
      const text = toNumberText(draft()[name]);
      if (text !== draft()[name]) draft.update(entries => ({ ...entries, [name]: text }));
    }
  };

  const mayLack = () => (typeof allowStoredGaps === 'function' ? allowStoredGaps() : !!allowStoredGaps);
  const isGap = (name: keyof E) => !!held().record && mayLack() && !String(begun()[name] ?? '');

  const entries: FieldTree<E> = form(
    draft,
    path => {
      disabled(path as SchemaPath<E>, { when: isWaiting });
      const fields = path as Record<keyof E, SchemaPath<unknown>>;
      const names = optional === 'all' ? [] : (Object.keys(defaults()) as (keyof E)[]);
      for (const name of names)
        if (!optional.includes(name as never)) required(fields[name], { when: () => !isGap(name) });
      for (const name of numberFields) mustBeNumber(fields[name] as SchemaPath<string>);
      rules?.(path, isGap);
    },
    {
      submission: {
        onInvalid: isMissing,
        action: async () => {
          tidyNumbers();
          if (isWaiting() || (await isMissing())) return;
          if (!beforeSaving || (await beforeSaving(draft()))) await send();
        },
      },
    },
  );
  return entries;
}
