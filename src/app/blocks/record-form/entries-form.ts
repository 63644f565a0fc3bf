import { DestroyRef, inject } from '@angular/core';
import { disabled, FieldTree, form, required, SchemaPath, SchemaPathTree } from '@angular/forms/signals';
import { Dialogs, Tone } from '@app/services/dialogs';
import { Collection } from '../collection/collect';
import { mustBeNumber, toNumberText } from '../form/numbers';
import { FormState, FormStateOptions } from './form-state';

/** Options for checking a form's entries before they're sent. */
export interface EntryOptions<E> {
  /** Fields that may be left empty. With `'all'`, only `rules` can make a field required. */
  optionalFields?: readonly (keyof E)[] | 'all';
  /**
   * Whether fields that are already empty in the stored record may stay empty, so that users can change other fields
   * without having to complete the record.
   */
  allowMissingStoredValues?: boolean | (() => boolean);
  /**
   * Additional validation rules, such as those in `form/days.ts`. `isStoredGap` returns whether
   * `allowMissingStoredValues` lets a field stay empty.
   */
  rules?: (entries: SchemaPathTree<E>, isStoredGap: (name: keyof E) => boolean) => void;
  /**
   * Returns an error message if the entries can't be sent. Only needed for problems that the messages below the fields
   * don't explain. By default, this validates the form's `sheet`.
   */
  validate?: (entries: E, isValid: boolean) => string | false | undefined | Promise<string | false | undefined>;
  showMessageAs?: 'alert' | 'toast';
  /** How to show the message from `validate`. Defaults to `showMessageAs`. */
  showProblemAs?: 'alert' | 'toast';
  /** Tone of the message from `validate`. Defaults to 'hint'. */
  problemTone?: Tone;
  /**
   * Runs before valid entries are sent, e.g. to ask for confirmation or a password. Nothing is sent if the result is
   * falsy.
   */
  beforeSaving?: (entries: E) => Promise<unknown>;
}

/** Parts of a form in which the user adds lines one by one, such as `app-collection`. */
export type Collections = Set<Pick<Collection<never>, 'isTyping'> & Partial<Pick<Collection<never>, 'waitForChecks'>>>;

/**
 * Creates a record form's fields and their validation rules. Calls `send` when the user submits the form and all checks
 * pass.
 */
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

  /**
   * Runs the checks that the fields' own rules don't cover, and tells the user if one of them fails. Returns whether
   * all of them passed. If the user has left the form in the meantime, returns `false` without a message.
   */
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
   * Removes thousands separators, which servers don't accept. Some fields do this themselves, but only when they lose
   * focus, which may not have happened yet.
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
    // Run `checkEntries` for invalid forms too, because the messages below the fields don't explain every problem.
    submission: { onInvalid: checkEntries, action: checkAndSend },
  });
  return entries;
}
