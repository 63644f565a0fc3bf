import { inject } from '@angular/core';
import { Answers, anyText } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { Trip } from '../../shared/trip';

/** How a trip is deleted, from the list and from its form. What was booked on it stays in the books. */
export function tripRemoval() {
  const answers = inject(Answers);
  const session = inject(Session);
  return {
    when: () => true,
    ask: { header: ' delete', message: 'Are you sure you want to delete?' },
    run({ id }: Trip) {
      const { companyId: companyid, userId: deletedby } = session.user();
      return answers.tell(remove('/trip/deleteFmsTrip', { companyid, id, deletedby }, id), {
        accepted: anyText('Deleted successfully'),
        refused: 'Please contact support Team',
        silence: 'Please contact support Team',
        by: 'toast',
      });
    },
  };
}
