import { inject } from '@angular/core';
import { Answers, anyText } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { undeleted } from '../registers';
import { companyOf } from '../school';
import { SchoolDate } from './school-date';

/** Tells whether the days are gone. */
export function dateDeletion() {
  const answers = inject(Answers);
  const user = inject(Session).user();
  return ({ id }: SchoolDate) =>
    answers.tell(remove('/schoolEnableDisable/deleteschooldisabledate', { id }, companyOf(user)), {
      accepted: anyText('Deleted successfully'),
      ...undeleted('Try again'),
    });
}
