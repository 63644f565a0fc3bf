import { inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { buildAuthorFields, buildOwnerFields } from '../shared/record-fields';
import { EntryKind } from './entry-kind';

/**
 * Creates the form for adding an expense or income group. After saving, the popup closes and returns the group's name.
 */
export function createEntryGroupForm({ transaction, groupSavedMessage, groupExistsMessage }: EntryKind) {
  const popup = inject<Popup<string>>(Popup);
  const session = inject(Session);
  return recordForm({
    defaults: () => ({ description: '' }),
    request: ({ description: groupName }) => {
      const user = session.user();
      return post(serverUrl('fmsUrl', '/incomeexpensegroup/fmsSaveIncomeAndExpenseGroup'), {
        ...buildOwnerFields(user),
        userid: '',
        id: '',
        description: groupName,
        transaction,
        status: true,
        ...buildAuthorFields(user, 'created'),
      });
    },
    successResponse: { 'Income & Expense Group Saved Successfully': groupSavedMessage },
    refusalMessages: {
      'Income & Expense Description Already Exists': groupExistsMessage,
      else: 'Please Contact Support Team',
    },
    noResponseHint: 'Please check the groups to see whether it was added.',
    showMessageAs: 'toast',
    afterSaving: (_, { description: groupName }) => popup.close(groupName),
  });
}
