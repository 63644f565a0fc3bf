import { inject } from '@angular/core';
import { Answers, anyText } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';

/** How an expense, an income or a trip is deleted, from its list and from its form. */
export function removalBy(path: string) {
  const answers = inject(Answers);
  const session = inject(Session);
  return {
    when: () => true,
    ask: { header: ' delete', message: 'Are you sure you want to delete?' },
    run({ id }: { id: string }) {
      const { companyId: companyid, userId: deletedby } = session.user();
      return answers.tell(remove(path, { companyid, id, deletedby }, id), {
        accepted: anyText('Deleted successfully'),
        refused: 'Please contact support Team',
        silence: 'Please contact support Team',
        by: 'toast',
      });
    },
  };
}
