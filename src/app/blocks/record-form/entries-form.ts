import { DestroyRef, inject } from '@angular/core';
import { disabled, FieldTree, form, required, SchemaPath, SchemaPathTree } from '@angular/forms/signals';
import { Dialogs, Tone } from '@app/services/dialogs';
import { Collection } from '../collection/collect';
import { mustBeNumber, toNumberText } from '../form/numbers';
import { FormState, FormStateOptions } from './form-state';

/** Rules that the entries must satisfy before they are sent. */
export interface EntryOptions<E> {
  /** Entries that may be empty. With 'all', only `rules` can require entries. */
  optionalFields?: readonly (keyof E)[] | 'all';
  /**
   * Whether entries that were already empty in the stored record may stay empty, so that the user can change the others
   * without completing the record.
   */
  allowMissingStoredValues?: boolean | (() => boolean);
  /**
   * Further rules, such as those in `form/days.ts`. `isStoredGap` returns whether an entry may stay empty according to
   * `allowMissingStoredValues`.
   */
  rules?: (entries: SchemaPathTree<E>, isStoredGap: (name: keyof E) => boolean) => void;
  /**
   * Returns why the entries can't be sent, for problems that the messages beneath the fields don't explain. By default,
   * only the form's `sheet` is validated.
   */
  validate?: (entries: E, isValid: boolean) => string | false | undefined | Promise<string | false | undefined>;
  showMessageAs?: 'alert' | 'toast';
  /** How the text of `validate` is shown, if not like `showMessageAs`. */
  showProblemAs?: 'alert' | 'toast';
  /** Tone of the message from `validate`. The default is 'hint'. */
  problemTone?: Tone;
  /** Asks a question or for a password before the entries are sent. Nothing is sent if the result is falsy. */
  beforeSaving?: (entries: E) => Promise<unknown>;
}

/** The collections of lines (`app-collection`) in a form. */
export type Collections = Set<Pick<Collection<never>, 'isTyping'> & Partial<Pick<Collection<never>, 'waitForChecks'>>>;

/** Creates the fields of a record form with their rules. `send` is called when the user submits valid entries. */
export function createEntriesForm<R extends object, E extends object>(
  {
    defaults,
    numberFields = [],
    optionalFields = [],
    allowMissingStoredValues,
    rules,
    sheet,
    validate = sheet?.validate,
    showMessageAs,
    showProblemAs = showMessageAs,
    problemTone,
    beforeSaving,
  }: FormStateOptions<R, E> & EntryOptions<E>,
  { source, initialEntries, draft, isWaiting }: FormState<R, E>,
  collections: Collections,
  send: () => Promise<unknown>,
) {
  const dialogs = inject(Dialogs);
  const destroyRef = inject(DestroyRef);

  const findProblem = () => {
    const hasUnfinishedLine = [...collections].some(({ isTyping }) => isTyping());
    if (hasUnfinishedLine) return 'Please press “Add” to include the line you have typed';
    return validate?.(draft(), entries().valid());
  };

  /** Returns whether the entries can be sent. If not, the user has read why. */
  const checkEntries = async () => {
    const collectionResults = await Promise.all([...collections].map(({ waitForChecks }) => waitForChecks?.()));
    // The collection has already shown why it refused a line.
    const isLineRefused = collectionResults.includes(false);
    if (isLineRefused) return false;
    const problem = await findProblem();
    if (destroyRef.destroyed) return false;
    if (!problem) return true;
    void (showProblemAs === 'toast'
      ? dialogs.presentToast(problem, problemTone)
      : dialogs.showAlert(problem, problemTone));
    return false;
  };

  /**
   * Removes the thousands separators, which servers don't accept. A field does so itself only when it loses the focus,
   * and the user may still be in it.
   */
  const normalizeNumbers = () => {
    for (const name of numberFields) {
      const text = toNumberText(draft()[name]);
      if (text !== draft()[name]) draft.update(entries => ({ ...entries, [name]: text }));
    }
  };

  const areGapsAllowed = () =>
    typeof allowMissingStoredValues === 'function' ? allowMissingStoredValues() : !!allowMissingStoredValues;
  const isStoredGap = (name: keyof E) =>
    !!source().editedRecord && areGapsAllowed() && !String(initialEntries()[name] ?? '');

  const getRequiredNames = () => {
    if (optionalFields === 'all') return [];
    const names = Object.keys(defaults()) as (keyof E)[];
    return names.filter(name => !optionalFields.includes(name));
  };
  const applyRules = (path: SchemaPathTree<E>) => {
    disabled(path as SchemaPath<E>, { when: isWaiting });
    const fields = path as Record<keyof E, SchemaPath<unknown>>;
    for (const name of getRequiredNames()) required(fields[name], { when: () => !isStoredGap(name) });
    for (const name of numberFields) mustBeNumber(fields[name] as SchemaPath<string>);
    rules?.(path, isStoredGap);
  };

  const checkAndSend = async () => {
    normalizeNumbers();
    const canSend = !isWaiting() && (await checkEntries());
    if (!canSend) return;
    const isConfirmed = !beforeSaving || (await beforeSaving(draft()));
    if (isConfirmed) await send();
  };

  const entries: FieldTree<E> = form(draft, applyRules, {
    // If entries are invalid, `checkEntries` shows the problems that the messages beneath the fields don't explain.
    submission: { onInvalid: checkEntries, action: checkAndSend },
  });
  return entries;
}
