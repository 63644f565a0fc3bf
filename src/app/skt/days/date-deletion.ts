import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { companyOf } from '../school';
import { SchoolDate } from './school-date';

export const schoolDates = () => get('/schoolEnableDisable/getschooldisabledate');

export function dateDeletion(): Deletion<SchoolDate> {
  const user = inject(Session).user();
  return {
    request: ({ id }) => remove('/schoolEnableDisable/deleteschooldisabledate', { id }, companyOf(user)),
    successMessage: 'Deleted successfully',
    verifyInList: { listRequest: schoolDates, idField: 'id' },
  };
}
