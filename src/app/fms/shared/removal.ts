import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import { get, serverUrl, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';

/** Returns the question and the request for deleting an expense, an income or a trip. Used by both lists and forms. */
export function removalOf({ remove: path, entries }: { remove: string; entries: string }) {
  const session = inject(Session);
  const deletion: Deletion<{ id: string }> = {
    request: ({ id }) => {
      const { companyId: companyid, userId: deletedby } = session.user();
      return remove(path, { companyid, id, deletedby }, id);
    },
    successMessage: 'Deleted successfully',
    verifyInList: {
      listRequest: () => get(serverUrl('fmsUrl', entries), { companyid: session.user().companyId }),
      idField: 'id',
    },
  };
  return { confirmation: { header: ' delete', message: 'Are you sure you want to delete?' }, deletion };
}

export const tripRemoval = () => removalOf({ remove: '/trip/deleteFmsTrip', entries: '/trip/getFmsTripAll' });
