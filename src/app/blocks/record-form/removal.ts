import { computed, inject } from '@angular/core';
import { Deletion, Deletions } from '../deletion';
import { Question, Questions } from '../questions';
import { HeldRecord } from './held-record';

/** How the edited record is deleted from its form. */
export interface Removal<R extends object> {
  when?: () => boolean;
  ask: Question;
  deletion: Deletion<R>;
}

/** Deletes the edited record after a question. There is nothing to call for who may not, or while there is none. */
export function removing<R extends object>(
  removal: Removal<R> | undefined,
  { held }: Pick<HeldRecord<R, object>, 'held'>,
  removed: () => unknown,
) {
  const deletions = inject(Deletions);
  const questions = inject(Questions);
  return computed(() => {
    const { record } = held();
    if (!record || !removal || removal.when?.() === false) return undefined;
    return async () => {
      if (!(await questions.ask({ removes: true, ...removal.ask }))) return;
      if (await deletions.delete(record, removal.deletion)) await removed();
    };
  });
}
