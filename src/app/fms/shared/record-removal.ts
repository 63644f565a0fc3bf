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
 * Returns the question and the request for deleting an expense, an income or a trip. The list and the form of the
 * records share them.
 */
export function createRecordRemoval({ listPath, deletePath }: RecordPaths) {
  const session = inject(Session);
  const deletion: Deletion<{ id: string }> = {
    request: ({ id }) => {
      const { companyId, userId } = session.user();
      const query = { companyid: companyId, id, deletedby: userId };
      // The server expects the id in the query and as the body.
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
