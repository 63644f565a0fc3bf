import { computed, inject } from '@angular/core';
import { Deletion, Deletions } from '../deletion';
import { Question, Questions } from '../questions';
import { FormState } from './form-state';

/** Options for deleting a record from the form that edits it. */
export interface Removal<R extends object> {
  /** Whether the user is allowed to delete the record. By default, all users are. */
  when?: () => boolean;
  confirmation: Question;
  deletion: Deletion<R>;
}

/**
 * Returns a signal with a function that deletes the edited record after asking for confirmation. The signal is
 * `undefined` if no record is being edited or it can't be deleted from this form.
 */
export function createDeleteHandler<R extends object>(
  removal: Removal<R> | undefined,
  { source }: Pick<FormState<R, object>, 'source'>,
  afterRemoval: () => unknown,
) {
  const deletions = inject(Deletions);
  const questions = inject(Questions);
  return computed(() => {
    const { editedRecord } = source();
    if (!editedRecord || !removal || removal.when?.() === false) return undefined;
    return async () => {
      const isConfirmed = await questions.ask({ isDestructive: true, ...removal.confirmation });
      if (!isConfirmed) return;
      const isDeleted = await deletions.delete(editedRecord, removal.deletion);
      if (isDeleted) await afterRemoval();
    };
  });
}
