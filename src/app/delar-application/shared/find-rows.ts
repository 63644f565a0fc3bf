import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Request } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** Searches for records. Where there are none the user reads so. Silence brings nothing. */
export function findRows() {
  const answers = inject(Answers);
  return async <T extends object>(request: Request, none: string, shown: { by?: 'toast'; loader?: boolean } = {}) => {
    const { accepted, text, value } = await answers.send<T[]>(request, {
      accepted: { when: rows => isRecordList(rows) && rows.length > 0, say: '' },
      refused: { '': none },
      ...shown,
    });
    return accepted ? value : text === undefined ? undefined : [];
  };
}
