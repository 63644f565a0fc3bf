import { inject } from '@angular/core';
import { Deletion } from '@app/blocks/deletion';
import { get, serverUrl, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';

interface RecordPaths {
  listPath: string;
  deletePath: string;
}

const deletionQuestion = { header: ' delete', message: 'Are you sure you want to delete?' };

/**
 * Returns the confirmation prompt and the request for deleting an expense, income or trip. Shared by the table and the
 * form.
 */
export function createRecordRemoval({ listPath, deletePath }: RecordPaths) {
  const session = inject(Session);
  const deletion: Deletion<{ id: string }> = {
    request: ({ id }) => {
      const { companyId, userId } = session.user();
      const query = { companyid: companyId, id, deletedby: userId };
      // The server expects the ID both in the query and as the body.
      return remove(deletePath, query, { body: id });
    },
    successMessage: 'Deleted successfully',
    verifyInList: {
      listRequest: () => get(serverUrl('fmsUrl', listPath), { companyid: session.user().companyId }),
      idField: 'id',
    },
  };
  return { confirmation: deletionQuestion, deletion };
}

export const createTripRemoval = () =>
  createRecordRemoval({ listPath: '/trip/getFmsTripAll', deletePath: '/trip/deleteFmsTrip' });
