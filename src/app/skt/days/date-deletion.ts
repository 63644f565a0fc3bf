import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getCompanyIds } from '../school';
import { SchoolDate } from './school-date';

/** Request for date ranges with special rules, e.g. when the school is closed or doesn't send notifications. */
export const buildSchoolDatesRequest = () => get('/schoolEnableDisable/getschooldisabledate');

/** Describes how to delete a date range. Used by both the list and the form. */
export function createDateDeletion(): Deletion<SchoolDate> {
  const user = inject(Session).user();
  return {
    request: ({ id }) => remove('/schoolEnableDisable/deleteschooldisabledate', { id }, { body: getCompanyIds(user) }),
    successMessage: 'Deleted successfully',
    verifyInList: { listRequest: buildSchoolDatesRequest, idField: 'id' },
  };
}
