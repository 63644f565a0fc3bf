import { computed, inject } from '@angular/core';
import { Deletion, Deletions } from '../deletion';
import { Question, Questions } from '../questions';
import { FormState } from './form-state';

/** How the edited record can be deleted from its form. */
export interface Removal<R extends object> {
  /** Whether the user may delete the record. By default every user may. */
  when?: () => boolean;
  confirmation: Question;
  deletion: Deletion<R>;
}

/**
 * Returns a signal with a function that asks for confirmation and deletes the edited record. The signal is `undefined`
 * if the user may not delete records, or while none is edited.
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
