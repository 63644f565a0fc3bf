import { inject } from '@angular/core';
import { Answers, anyText } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { Entry } from '../shared/entry';
import { EntryKind } from './entry-kind';

/** How an expense or income is deleted, from its list and from its form. */
export function entryRemoval(kind: EntryKind) {
  const answers = inject(Answers);
  const session = inject(Session);
  return {
    when: () => true,
    ask: { header: ' delete', message: 'Are you sure you want to delete?' },
    run({ id }: Entry) {
      const { companyId: companyid, userId: deletedby } = session.user();
      return answers.tell(remove(kind.removal, { companyid, id, deletedby }, id), {
        accepted: anyText('Deleted successfully'),
        refused: 'Please contact support Team',
        silence: 'Please contact support Team',
        by: 'toast',
      });
    },
  };
}
